import { isRecord } from '../../core/isRecord';
import type { Leaving } from '../../core/queue/hooks';
import { EntityService } from '../EntityService';
import { unreportedQuantity } from '../transactions/pendingLines';

type Fields = Readonly<Record<string, unknown>>;

const OF_LINES = /^\/(ServiceLine|ServiceMiscCostLine)\/Update/;
/** The statuses of a line, each with the columns that only go along with it. */
const STATUSES: Readonly<Record<string, readonly string[]>> = {
  LineStatus: [],
  MiscCostStatus: ['SubmitForApproval'],
};

/** Leaves out each status that the office has meanwhile left behind. */
function withoutOldStatus(line: Fields, present: Fields): Fields {
  const old = Object.entries(STATUSES).filter(([status]) => Number(present[status]) > Number(line[status]));
  const names = old.flatMap(([status, others]) => [status, ...others]);
  return Object.fromEntries(Object.entries(line).filter(([name]) => !names.includes(name)));
}

/** Reports what is still to be reported. Nothing may be left: the line is complete all the same. */
function withPresentRest({ UsedQty: _, ...line }: Fields, present: Fields): Fields {
  const UsedQty = unreportedQuantity(present);
  return UsedQty ? { ...line, UsedQty } : line;
}

/**
 * Fits the change of a line, as it leaves, to what others have done with the line since it was queued: it opens nothing again
 * that the office has closed, and reports no picked part twice.
 */
export async function fitToLine(leaving: Leaving): Promise<Leaving> {
  if (!leaving || leaving === 'NEEDLESS' || 'refusal' in leaving) return leaving;
  const { urlResource, data, zelk } = leaving;
  const [, table = ''] = OF_LINES.exec(urlResource) ?? [];
  const line = Array.isArray(data) ? data[0]?.Value : data;
  if (!table || !isRecord(line)) return leaving;
  if (!zelk?.reportsRest && !Object.keys(STATUSES).some((status) => status in line)) return leaving;
  const present = await EntityService.get(table, String(line.PrimaryKey), false, 'WAIT_FOR_NETWORK');
  if (!present) return leaving;
  const fitting = withoutOldStatus(zelk?.reportsRest ? withPresentRest(line, present) : line, present);
  const body = Array.isArray(data) ? [{ ...data[0], Value: fitting }, ...data.slice(1)] : fitting;
  return { ...leaving, data: body };
}
