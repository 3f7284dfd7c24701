// A request on its way out: what it says of each record, beside what the office has there by then. Each row is read once.
import { LocalCache } from '../../common/cache/LocalCache';
import { TableIDs } from '../../common/constants';
import type { EntityListItem, EntityUploadRecord } from '../../common/records/uploads';
import { isRecord } from '../../core/isRecord';
import { NOT_FOUND } from '../../core/queue/request';
import { idsInAddress, isRemoval, keyOf } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { RequestOptions } from '../../core/types';
import { DialogService } from '../DialogService';
import { EntityService } from '../EntityService';
import { refusalStatus } from '../executor/errorText';
import { becomesFinal } from './finalStatuses';

export type Fields = Readonly<Record<string, unknown>>;

export interface Row {
  readonly table: string;
  /** What was changed in it, with the columns that name it. */
  readonly change: Fields;
  /** The office's row; undefined where it has none, or no rule asks for it. */
  readonly present?: Fields;
  /** Whether the address wants all columns: those that were not changed are the office's. */
  readonly isWhole?: boolean;
  /** The row's place in a list of tables and their rows. */
  readonly item?: EntityListItem;
}
export interface Departure {
  readonly event: StoredEvent;
  readonly request: RequestOptions;
  /** The first is the record that the request is about. */
  readonly rows: readonly Row[];
  /** The pending record of that; of notes, their job's. */
  readonly own: EntityUploadRecord | null;
}

const CORRECTION = /^\/Transaction\/(?:Update)?(\w+)(?:\/\w+)?\/Correction/;

/** Whether a request takes the place of one that the back office has refused. */
export const isCorrection = ({ urlResource }: RequestOptions): boolean => CORRECTION.test(urlResource);

/** The columns that say nothing of a row beside the others. */
const NAMING: readonly string[] = ['PrimaryKey', 'ServiceAssignmentID', 'UpdateDATE'];
/** Whether nothing of the row was changed, or is left of that. */
export const saysNothing = ({ change }: Row): boolean =>
  Object.keys(change).every((column) => NAMING.includes(column));

/** The row with all that its address wants of it. */
export const filledUp = ({ change, present, isWhole }: Row): Fields =>
  isWhole ? { ...present, ...change } : change;

const tableOf = (id: string): string =>
  Object.entries(TableIDs).find(([, tableId]) => tableId === id.toUpperCase())?.[0] ?? '';
/** The table that an address names: "/ServiceLine/Update", "/Transaction/UpdateServiceRepairNotebook/Correction". */
const tableIn = ({ urlResource }: RequestOptions): string =>
  CORRECTION.exec(urlResource)?.[1] ?? urlResource.split('/')[1] ?? '';

function rowsOf(request: RequestOptions, event: StoredEvent): readonly Row[] {
  const { data, zelk } = request;
  const ofAddress = tableIn(request);
  if (isRemoval(event)) return [{ table: ofAddress, change: { PrimaryKey: idsInAddress(event)[0]?.[1] } }];
  const toRow = (change: Fields, tableId?: string): Row => {
    const wanted = zelk?.whole?.[keyOf(change) ?? ''];
    const table = wanted ?? (tableId === undefined ? ofAddress : tableOf(tableId));
    return { table, change, isWhole: wanted !== undefined };
  };
  if (isRecord(data)) return [toRow(data)];
  if (!Array.isArray(data) || !data.every((item) => isRecord(item?.Value))) return [];
  return data.map((item: EntityListItem) => ({ ...toRow(item.Value, item.TableID), item }));
}

/** Reads what the office has of the rows about which a rule asks, and the pending record. */
export async function lookAt(event: StoredEvent, request: RequestOptions): Promise<Departure> {
  const rows = rowsOf(request, event);
  const isNotes = ({ table }: Row): boolean => table === 'ServiceRepairNotebook';
  const notes = rows.find(isNotes)?.change;
  const jobId = notes && String(notes.ServiceAssignmentID ?? event.carries[0]?.id);
  const presentOf = async (row: Row, index: number): Promise<Fields | undefined> => {
    const { table, change, isWhole } = row;
    if (jobId && isNotes(row)) {
      // A job has one notebook, also for notes that were begun before it was known here.
      const asked = [TableIDs.ServiceAssignment, jobId, TableIDs.ServiceRepairNotebook, undefined] as const;
      const notebook = await DialogService.getSubTableContent(...asked, 'WAIT_FOR_NETWORK');
      return notebook.PrimaryKey ? notebook : undefined;
    }
    const isJudged = 'ServiceReportStatus' in change || (index === 0 && becomesFinal(tableIn(request)));
    if (!isWhole && (!isJudged || event.type === 'CREATE')) return undefined;
    return EntityService.get(table, String(change.PrimaryKey), false, 'WAIT_FOR_NETWORK').catch((error) => {
      if (refusalStatus(error) !== NOT_FOUND) throw error;
      return undefined;
    });
  };
  const [own, ...present] = await Promise.all([
    LocalCache.getEntityUpload(jobId ?? keyOf(rows[0]?.change) ?? ''),
    ...rows.map(presentOf),
  ]);
  return { event, request, own, rows: rows.map((row, index) => ({ ...row, present: present[index] })) };
}

/** The request with its rows as the rules have left them. */
export function requestOf({ request, rows }: Departure): RequestOptions {
  const [first] = rows;
  if (!first || request.data === undefined) return request;
  const data = first.item ? rows.map((row) => ({ ...row.item, Value: filledUp(row) })) : filledUp(first);
  return { ...request, data };
}

/** What a rule makes of a request: other rows, or its end. */
export type Verdict = {
  readonly rows?: readonly Row[];
  /** NOT_DELETED: the office keeps the record that was to be deleted, and nothing may hide it any more. */
  readonly ends?: 'NEEDLESS' | 'NOT_DELETED' | { readonly refusal: string };
};
export type Rule = (departure: Departure) => Verdict;

/** The verdict that another change of the first row leaves. */
export const withChange = ([row, ...others]: readonly Row[], change: Fields): Verdict =>
  row ? { rows: [{ ...row, change }, ...others] } : {};
