import { getString } from 'tavrin-common/common/facts/texts';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { extractEntity, type Rule, refuse, timeOf } from '../RecordCheck';
import { intervalOf, isLongerThanDay, liesAhead, sharesTime } from './overlap';
import { timeRefusals } from './timeRefusals';

/** Checks a labour or travel line, which is reported either as a quantity or by start and finish. */
export const validateTimeReport: Rule = ({ current, otherLineTimes, now }) => {
  const line = extractEntity(current, 'ServiceLine');
  const own = intervalOf(line);
  const hasQuantity = ParseUtils.parseFloat(line.UsedQty) !== 0;
  const [hasAnEnd, hasBothEnds] = [Boolean(own.start || own.finish), Boolean(own.start && own.finish)];
  const others = otherLineTimes.map((time) => ({
    start: timeOf(time.StartDate),
    finish: timeOf(time.FinishDate),
  }));

  if (!hasAnEnd) return hasQuantity ? undefined : refuse('MessageBox_InputUsedQuantity');
  if (own.start > own.finish) return timeRefusals.reversed();
  if (hasBothEnds && liesAhead(own, now)) return timeRefusals.future();
  if (others.some((other) => sharesTime(own, other))) return timeRefusals.overlap();
  if (isLongerThanDay(own)) return timeRefusals.tooLong();
  if (hasBothEnds)
    return hasQuantity ? { kind: 'dateOrQuantity', text: getString('MessageBox_TimeReportMode') } : undefined;
  return { ...timeRefusals.incomplete(), ...(hasQuantity && { kind: 'reportQuantityOnly' }) };
};
