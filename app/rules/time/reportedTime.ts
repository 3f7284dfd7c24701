/*
 * Judges one time report and answers with a finding, or with undefined if nothing stands against
 * it. The line type picks the path: a report by hours only needs an amount, while one by start and
 * stop becomes an interval and runs through checks in a fixed order, where the first that fails
 * decides. The same refusals serve that whole path, built once for this table.
 */
import { isByHours } from 'tavrin-common/common/constants';
import { getString } from 'tavrin-common/common/facts/texts';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { extractEntity, type Rule, refuse } from '../RecordCheck';
import { checkIfReportedTimeIsOverlapping, intervalOf, isLongerThanDay, liesAhead } from './overlap';
import { timeRefusals } from './timeRefusals';

export const REPORT = 'ServiceAssignmentReportedTime';
const refusals = timeRefusals(REPORT);

/** Whether a status change has started the report, and another one will finish it. */
export const isAutomaticAndOpen = (report: EntityRecord): boolean =>
  !report.ActualFinishDATE && Boolean(Number(report.AutoReporting));

/** Whether these records hold a time report by start and stop. No other has a place in time, and can overlap. */
export const isTimedReport = ({ [REPORT]: report }: EntityMap): boolean =>
  report !== undefined && !isByHours(ParseUtils.parseInt(report.TimeReportLineType));

/**
 * One column other than zero is enough: '0.00' labour without travel is refused, 0.15 of travel
 * passes.
 */
const byHours: Rule = ({ current, settings }) => {
  const { LaborRunTimeHrs, TravelTimeHrs } = extractEntity(current, REPORT);
  const hasHours = [LaborRunTimeHrs, TravelTimeHrs].some((hours) => ParseUtils.parseFloat(hours) !== 0);
  return hasHours || settings.allowsZeroHours
    ? undefined
    : refuse(
        'MessageBox_HoursMissing',
        'Reported value should not be equal to zero.',
        `${REPORT}.LaborRunTimeHrs`,
        `${REPORT}.TravelTimeHrs`,
      );
};

const byStartAndStop: Rule = ({ current, loaded, otherReports, settings, now }) => {
  const own = intervalOf(extractEntity(current, REPORT));
  // Read from the loaded record, so typing a finish into the form does not end the running state.
  const isRunning = settings.reportsTimeAutomatically && isAutomaticAndOpen(extractEntity(loaded, REPORT));

  // Running excuses a missing finish, never a missing start. A NaN finish then fails the
  // comparisons below and passes them.
  if (!own.start || !(own.finish || isRunning)) return refusals.incomplete();
  if (own.start === own.finish) return refusals.equal();
  if (own.start > own.finish) return refusals.reversed();
  if (liesAhead(own, now) && !settings.draftsFutureTime) return refusals.future();

  const collision = checkIfReportedTimeIsOverlapping(own, otherReports, isRunning);
  if (collision) {
    const { kind, other } = collision;
    if (kind === 'laterStart') return refusals.laterStart(other);
    return settings.controlsSeveralOperations ? refusals.alreadyReported(other) : refusals.overlap(other);
  }
  if (isLongerThanDay(own)) return refusals.tooLong();
  if (!liesAhead(own, now)) return undefined;
  // Comes last, so a draft is offered only for time that passed the other checks.
  return {
    kind: 'futureDraft',
    text: getString(
      'MessageBox_SaveFutureTimeAsDraft',
      'Time entered is set in the future, save it as draft?',
    ),
  };
};

/** Checks a time report. */
export const validateServiceAssignmentReportedTime: Rule = (check) =>
  isByHours(ParseUtils.parseInt(extractEntity(check.current, REPORT).TimeReportLineType))
    ? byHours(check)
    : byStartAndStop(check);
