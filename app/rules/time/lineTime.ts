/*
 * Runs one service line through a fixed sequence of checks and returns the first finding, so their
 * order decides what the user is told. The line's own interval is held against the times of the
 * other lines, from which `withReportedTime` has already removed the line itself.
 */
import { getString } from 'tavrin-common/common/facts/texts';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { extractEntity, type Rule, refuse } from '../RecordCheck';
import { intervalOf, isLongerThanDay, liesAhead, sharesTime } from './overlap';
import { timeRefusals } from './timeRefusals';

const LINE = 'ServiceLine';
const refusals = timeRefusals(LINE);
/** What is missing in one of these may be given in another. */
const alsoAbout = ['UsedQty', 'ActualStartDATE', 'ActualFinishDATE'].map((column) => `${LINE}.${column}`);

/** Checks a labour or travel line, which is reported either as a quantity or by start and finish. */
export const validateTimeReport: Rule = ({ current, otherLineTimes, now }) => {
  const line = extractEntity(current, LINE);
  const own = intervalOf(line);
  const hasQuantity = ParseUtils.parseFloat(line.UsedQty) !== 0;
  const [hasAnEnd, hasBothEnds] = [Boolean(own.start || own.finish), Boolean(own.start && own.finish)];
  const others = otherLineTimes.map(({ StartDate, FinishDate }) => ({
    ActualStartDATE: StartDate,
    ActualFinishDATE: FinishDate,
  }));

  if (!hasAnEnd)
    return hasQuantity
      ? undefined
      : { ...refuse('MessageBox_InputUsedQuantity', undefined, `${LINE}.UsedQty`), alsoAbout };
  if (own.start > own.finish) return refusals.reversed();
  if (hasBothEnds && liesAhead(own, now)) return refusals.future();
  const shared = others.find((other) => sharesTime(own, intervalOf(other)));
  if (shared) return refusals.overlap(shared);
  if (isLongerThanDay(own)) return refusals.tooLong();
  if (hasBothEnds)
    return hasQuantity ? { kind: 'dateOrQuantity', text: getString('MessageBox_TimeReportMode') } : undefined;
  // Exactly one end is given here, since lines with none or both have returned above. The last
  // spread must stay last: with a quantity it replaces the kind that `incomplete` set.
  return { ...refusals.incomplete(), alsoAbout, ...(hasQuantity && { kind: 'reportQuantityOnly' }) };
};
