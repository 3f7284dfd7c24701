// What others have done with a line since its change was queued: that opens nothing again, and reports no part twice.
import { isPartType } from '../../common/constants';
import { isLastUseReported, sumOfQuantities } from '../../common/entities/lineQuantities';
import { bookedSince, leftToBook, replacedUseOf, toBeBooked } from '../../common/entities/replacedUse';
import { getString } from '../../common/facts/texts';
import type { RequestOptions } from '../../core/types';
import { unreportedQuantity } from '../transactions/pendingLines';
import {
  type Departure,
  type Fields,
  filledUp,
  isCorrection,
  type Row,
  type Rule,
  type Verdict,
  withChange,
} from './departure';

const OF_LINES = /^\/(ServiceLine|ServiceMiscCostLine)\/Update/;
/** The statuses of a line or a report, each with the columns that only go along with it. */
const STATUSES: Readonly<Record<string, readonly string[]>> = {
  ServiceReportStatus: [],
  LineStatus: [],
  MiscCostStatus: ['SubmitForApproval'],
};

/** Leaves out each status that the office has meanwhile left behind: a report that was printed is no draft again. */
export const noStepBack: Rule = ({ request, rows }) => {
  if (isCorrection(request)) return {};
  const withoutOld = ({ change, present = {} }: Row): Fields => {
    const old = Object.keys(STATUSES).filter((status) => Number(present[status]) > Number(change[status]));
    const names = old.flatMap((status) => [status, ...(STATUSES[status] ?? [])]);
    return Object.fromEntries(Object.entries(change).filter(([name]) => !names.includes(name)));
  };
  return { rows: rows.map((row) => ({ ...row, change: withoutOld(row) })) };
};

/**
 * Gives what is still to be reported of a used quantity, or of one that is given back, below 0; with the other sign when the
 * office has booked more of it. A quantity that the server has already is none that it would count again, unless it was booked
 * since, and one that goes the other way takes the place of nothing.
 */
function unreportedUse(
  used: number,
  present: Fields,
  { reportsRest, replacedUse }: NonNullable<RequestOptions['zelk']>,
  wasPosted: boolean,
): number {
  if (reportsRest) return unreportedQuantity(present);
  if (!replacedUse) return used;
  const { unbooked } = replacedUse;
  const mayStandThere = [used, sumOfQuantities(used, -unbooked)]; // as it was, or without what was booked by then
  if (wasPosted && mayStandThere.includes(Number(present.UsedQty)))
    return leftToBook(replacedUse, used, present.ReportedQty);
  if (used * unbooked < 0) return used;
  const hasArrived = used === Number(present.UsedQty) && used !== unbooked;
  return hasArrived ? used : sumOfQuantities(used, -bookedSince(replacedUse, present.ReportedQty));
}

/** Refuses a quantity of which the office has booked more: only the technician knows what is to become of the rest. */
const tooLate = (booked: number, rest: number): Verdict => ({
  ends: {
    refusal:
      booked < 0
        ? getString(
            'MessageBox_ReturnBookedMeanwhile',
            'The office has booked {0} as given back meanwhile. To use {1} of it after all, add the part once more.',
            -booked,
            rest,
          )
        : getString(
            'MessageBox_UseBookedMeanwhile',
            'The office has booked {0} as used meanwhile. To send {1} back, open the part and enter -{1}.',
            booked,
            -rest,
          ),
  },
});

/**
 * What the office is still to book of a part whose correction says something else, such as a remark: the address wants the whole
 * line.
 */
function unbookedUse({ own }: Departure, { UsedQty, ReportedQty, LineType }: Fields): unknown {
  if (!UsedQty || !isPartType(Number(LineType))) return UsedQty;
  if (own && replacedUseOf(own)) return toBeBooked(own, UsedQty, ReportedQty) ?? 0;
  return isLastUseReported(UsedQty, ReportedQty) ? 0 : UsedQty;
}

/** Reports no more of a used quantity than the office has not booked yet. */
export const notBookedTwice: Rule = (departure) => {
  const { event, request, rows } = departure;
  const { urlResource, zelk = {} } = request;
  const [row] = rows;
  const corrects = isCorrection(request);
  if (!row || !(corrects || OF_LINES.test(urlResource))) return {};
  const line = filledUp(row);
  if (!('UsedQty' in line)) return {};
  if (corrects && !zelk.replacedUse)
    return withChange(rows, { ...row.change, UsedQty: unbookedUse(departure, line) });
  // A first quantity that was never sent is another one than a colleague's, also where both are the same.
  const wasPosted = event.openPosts + event.inheritedPosts > 1;
  if (!zelk.reportsRest && !(wasPosted ? zelk.replacedUse : zelk.replacedUse?.unbooked)) return {};
  // A correction takes the place of the quantity that was refused.
  const present = corrects ? { ...line, UsedQty: undefined } : row.present;
  if (!present) return {};
  const used = Number(line.UsedQty);
  const left = unreportedUse(used, present, zelk, wasPosted);
  const { unbooked = 0 } = zelk.replacedUse ?? {};
  if (left * unbooked < 0 && used * unbooked >= 0) return tooLate(sumOfQuantities(used, -left), left);
  if (left === used) return {};
  // Where nothing is left to report, the line may be complete all the same.
  const { UsedQty: _, ...others } = row.change;
  return withChange(rows, left || corrects ? { ...others, UsedQty: left } : others);
};
