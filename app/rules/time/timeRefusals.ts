/*
 * Builds the findings with which reported time is turned down, for whichever table the caller
 * names. Each entry is a function, so its text is made only when a check fails. Those about a
 * collision also take the other report and add its time and job to the message.
 */
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { getString } from 'tavrin-common/common/facts/texts';
import { type Finding, type OtherReport, refuse, refuseOrder } from '../RecordCheck';
import { intervalOf } from './overlap';

const [DATE_AND_TIME, TIME, DATE] = [1, 3, 5] as const;

/** The refusal with the time that stands in its way, and the job on which that is reported, unless it is the same one. */
function besides(finding: Finding, other: OtherReport): Finding {
  const { start, finish } = intervalOf(other);
  const write = DateUtils.utcDateTimeToLocalDateTime;
  const from = write(start, DATE_AND_TIME);
  // Counts only if there is a finish. A span within one local day gives the date once, and a
  // longer one gives it at both ends.
  const isOneDay = write(start, DATE) === write(finish, DATE);
  const time = finish
    ? getString('Label_RangeFromTo', '{0} to {1}', from, write(finish, isOneDay ? TIME : DATE_AND_TIME))
    : getString('Label_TimeSince', 'since {0}', from);
  // An absent job drops out here, so no stray comma follows the time.
  const found = [time, other.otherJob].filter(Boolean).join(', ');
  const already = getString('Label_ReportedAlready', 'Reported already: {0}.', found);
  return { ...finding, text: `${finding.text} ${already}` };
}

/** What both kinds of reported time, service lines and time reports, are refused with. */
export function timeRefusals(table: string) {
  const [start, finish] = [`${table}.ActualStartDATE`, `${table}.ActualFinishDATE`];
  return {
    incomplete: () =>
      refuse(
        'MessageBox_DateTimeQuantityMustBeEntered',
        'Date/Time or Quantity must be entered',
        start,
        finish,
      ),
    reversed: () => refuseOrder('MessageBox_StartDateTimevsFinishDateTime', start, finish),
    equal: () =>
      refuseOrder(
        'MessageBox_StartDateTimeAndFinishDateTimeCannotBeEqual',
        start,
        finish,
        'Entered Finish Date and Time must be greater than the Start Date and Time.',
      ),
    // Points at the finish alone: when both ends are known and in order, a start that lies ahead
    // means that the finish does too.
    future: () => refuse('MessageBox_FutureDateNotAllowed', undefined, finish),
    overlap: (other: OtherReport) =>
      besides(refuse('MessageBox_OverlappingTime', undefined, start, finish), other),
    alreadyReported: (other: OtherReport) =>
      besides(refuse('MessageBox_StartStopAlreadyReported', undefined, start, finish), other),
    // Names only the start, since a running report may have no finish yet.
    laterStart: (other: OtherReport) =>
      besides(refuse('MessageBox_OverlappingStartTime', undefined, start), other),
    tooLong: () =>
      refuseOrder(
        'MessageBox_TimeReportExceeds',
        start,
        finish,
        'Only a one-day difference between start and stop is allowed.',
      ),
  };
}
