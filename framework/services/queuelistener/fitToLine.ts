import { LocalCache } from '../../common/cache/LocalCache';
import { isPartType } from '../../common/constants';
import { isLastUseReported, sumOfQuantities } from '../../common/entities/lineQuantities';
import { bookedSince, replacedUseOf, toBeBooked } from '../../common/entities/replacedUse';
import { getString } from '../../common/facts/texts';
import { isRecord } from '../../core/isRecord';
import type { Leaving } from '../../core/queue/hooks';
import type { RequestOptions } from '../../core/types';
import { EntityService } from '../EntityService';
import { unreportedQuantity } from '../transactions/pendingLines';

type Fields = Readonly<Record<string, unknown>>;

const OF_LINES = /^\/(ServiceLine|ServiceMiscCostLine)\/Update/;
const CORRECTION = /^\/Transaction\/\w+\/Correction/;
/** The statuses of a line, each with the columns that only go along with it. */
const STATUSES: Readonly<Record<string, readonly string[]>> = {
  LineStatus: [],
  MiscCostStatus: ['SubmitForApproval'],
};
/** The columns that say nothing of a line beside the others. */
const NAMING: readonly string[] = ['PrimaryKey', 'ServiceAssignmentID', 'UpdateDATE'];

/** Leaves out each status that the office has meanwhile left behind. */
function withoutOldStatus(line: Fields, present: Fields): Fields {
  const old = Object.entries(STATUSES).filter(([status]) => Number(present[status]) > Number(line[status]));
  const names = old.flatMap(([status, others]) => [status, ...others]);
  return Object.fromEntries(Object.entries(line).filter(([name]) => !names.includes(name)));
}

/**
 * Gives what is still to be reported of a used quantity, or of one that is given back, below 0; with the other sign when the
 * office has booked more of it. A quantity that the server has already is none that it would count again, and one that goes
 * the other way takes the place of nothing.
 */
function unreportedUse(used: number, present: Fields, zelk: RequestOptions['zelk'] = {}): number {
  const { reportsRest, replacedUse } = zelk;
  if (reportsRest) return unreportedQuantity(present);
  if (!replacedUse || used * replacedUse.unbooked < 0) return used;
  const hasArrived = used === Number(present.UsedQty) && used !== replacedUse.unbooked;
  return hasArrived ? used : sumOfQuantities(used, -bookedSince(replacedUse, present.ReportedQty));
}

/** Refuses a quantity of which the office has booked more: only the technician knows what is to become of the rest. */
const tooLate = (booked: number, rest: number): Leaving => ({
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
});

/** The line with another used quantity. Where nothing is left to report, it may be complete all the same. */
function withUse({ UsedQty: _, ...line }: Fields, used: number): Fields {
  return used ? { ...line, UsedQty: used } : line;
}

/**
 * Gives the correction of a part with no more of its used quantity than the office is still to book. The technician has
 * corrected something else, such as a remark, and the address wants the whole line.
 */
async function withoutBookedUse(line: Fields): Promise<Fields> {
  const { UsedQty, ReportedQty, LineType } = line;
  if (!UsedQty || !isPartType(Number(LineType))) return line;
  const change = await LocalCache.getEntityUpload(String(line.PrimaryKey));
  if (change && replacedUseOf(change))
    return { ...line, UsedQty: toBeBooked(change, UsedQty, ReportedQty) ?? 0 };
  return isLastUseReported(UsedQty, ReportedQty) ? { ...line, UsedQty: 0 } : line;
}

const saysNothing = (line: Fields): boolean => Object.keys(line).every((name) => NAMING.includes(name));

/** The request with another line. It stands first among the records of a list. */
function withLine({ data, ...leaving }: RequestOptions, line: Fields): RequestOptions {
  return { ...leaving, data: Array.isArray(data) ? [{ ...data[0], Value: line }, ...data.slice(1)] : line };
}

/**
 * Fits the change of a line, as it leaves, to what others have done with the line since it was queued: it opens nothing again
 * that the office has closed, and reports no part twice.
 */
export async function fitToLine(leaving: Leaving): Promise<Leaving> {
  if (!leaving || leaving === 'NEEDLESS' || 'refusal' in leaving) return leaving;
  const { urlResource, data, zelk } = leaving;
  const [, table = ''] = OF_LINES.exec(urlResource) ?? [];
  const [line, ...others] = Array.isArray(data) ? data.map(({ Value }) => Value) : [data];
  const isCorrection = CORRECTION.test(urlResource);
  if (!(table || isCorrection) || !isRecord(line)) return leaving;
  const reportsUse = 'UsedQty' in line && Boolean(zelk?.reportsRest || zelk?.replacedUse?.unbooked);
  const tellsStatus = !isCorrection && Object.keys(STATUSES).some((status) => status in line);
  if (isCorrection && !zelk?.replacedUse) return withLine(leaving, await withoutBookedUse(line));
  if (!reportsUse && !tellsStatus) return leaving;
  // A correction has the office's word in it already, and takes the place of the quantity that was refused.
  const present = isCorrection
    ? { ...line, UsedQty: undefined }
    : await EntityService.get(table, String(line.PrimaryKey), false, 'WAIT_FOR_NETWORK');
  if (!present) return leaving;

  const used = Number(line.UsedQty);
  const left = reportsUse ? unreportedUse(used, present, zelk) : used;
  const { unbooked = 0 } = zelk?.replacedUse ?? {};
  if (left * unbooked < 0 && used * unbooked >= 0) return tooLate(sumOfQuantities(used, -left), left);
  const fitted = isCorrection ? { ...line, UsedQty: left } : withUse(line, left);
  const reported = reportsUse && left !== used ? fitted : line;
  if (reported !== line && !others.length && saysNothing(reported)) return 'NEEDLESS';
  return withLine(leaving, withoutOldStatus(reported, present));
}
