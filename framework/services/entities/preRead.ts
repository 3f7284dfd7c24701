import { EntityUtils } from '../../common/entities/EntityUtils';
import type { DialogTable } from '../../common/records/dialogs';
import type { EntityListItem } from '../../common/records/uploads';
import type { ReadMode, RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { isList, isRecordList, isStoredRecord } from '../answerForms';
import { requireAll } from '../assignments/requireAll';
import { allSubTablesRequest, DialogService, subTableRequest } from '../DialogService';
import { refusalStatus } from '../executor/errorText';
import { inGroups } from '../executor/inGroups';
import { address } from '../executor/queueWrite';
import { WebAPIExecutor } from '../WebAPIExecutor';

const DOWNLOAD_TIMEOUT_MS = 60_000;

/** A record and its sub-tables, to be read now so that the kept answers serve them offline. */
export interface EntityToKeep {
  readonly mainTableId: string;
  readonly entityName: string;
  readonly primaryKey: string;
  readonly subTableIds?: readonly string[];
  /** The element of an assignment whose sub-tables are meant. */
  readonly elementId?: string | null;
  readonly mode?: ReadMode;
}
/** The outcome of each request of a pre-read: the record first, then its sub-tables in the order given. */
export type PreReadResults = PromiseSettledResult<{ body: unknown; timestamp: string }>[];

export const recordRequest = (entityName: string, id: string): RequestOptions => ({
  urlResource: address([entityName, 'Get']),
  data: { [`${entityName}ID`]: id },
  zelk: { isWellFormed: isStoredRecord },
});
export const childListRequest = (entityName: string, childName: string, id: string): RequestOptions => ({
  urlResource: address([entityName, `Get${childName}List`]),
  data: { [`${entityName}ID`]: id },
  zelk: { isWellFormed: isList },
});

/** Reads what is wanted later, without a network. Recent answers do, unless something has happened since. */
export const readForLater = <T = unknown>(options: RequestOptions, mode: ReadMode = 'TAKE_ALONG') =>
  WebAPIExecutor.getRequestWithTimestamp<T>({ ...options, zelk: { ...options.zelk, mode } });

/** Reads a record's rows in these sub-tables by one request, if the server has such an answer. */
async function readTogether(
  read: (request: RequestOptions) => ReturnType<typeof readForLater>,
  ...asked: Parameters<typeof allSubTablesRequest>
) {
  const { body, timestamp } = await read(allSubTablesRequest(...asked)).catch((error: unknown) => {
    if (refusalStatus(error) === undefined) throw error;
    return { body: [], timestamp: '' };
  });
  const found = isRecordList(body) ? (body as readonly EntityListItem[]) : [];
  return { rows: new Map(found.map(({ TableID, Value }) => [TableID.toUpperCase(), Value])), timestamp };
}

/** Reads a record, and its sub-tables in one answer; a notebook table is read as its list of notes. Never rejects. */
export function getAllForOffline(wanted: EntityToKeep): Promise<PreReadResults> {
  const { mainTableId, entityName, primaryKey, subTableIds = [], elementId, mode = 'TAKE_ALONG' } = wanted;
  const read = (request: RequestOptions) => readForLater(request, mode);
  const tables = subTableIds.filter((id) => !EntityUtils.isHuxNotebook(id));
  const together = tables.length ? readTogether(read, mainTableId, primaryKey, elementId, tables) : undefined;
  const readSubTable = async (id: string) => {
    if (!tables.includes(id))
      return read(childListRequest(entityName, `${entityName}Notebook`, primaryKey.toUpperCase()));
    const request = subTableRequest(mainTableId, primaryKey, id, elementId);
    const { rows, timestamp = '' } = (await together) ?? {};
    const body = rows?.get(id.toUpperCase());
    if (!body) return read(request);
    await zelk.cache.keep(request, body, timestamp);
    return { body, timestamp };
  };
  return Promise.allSettled([read(recordRequest(entityName, primaryKey)), ...subTableIds.map(readSubTable)]);
}

/** The batch download's pre-read: it has a shorter time limit, and reads a notebook table like any other. */
export function getAllForOfflineBlue(wanted: EntityToKeep): Promise<PreReadResults> {
  const { mainTableId, entityName, primaryKey, subTableIds = [], elementId } = wanted;
  const requests = [
    recordRequest(entityName, primaryKey),
    ...subTableIds.map((subTableId) => subTableRequest(mainTableId, primaryKey, subTableId, elementId)),
  ];
  return Promise.allSettled(
    requests.map((options) => readForLater({ ...options, timeout: DOWNLOAD_TIMEOUT_MS })),
  );
}

/** Reads a record with the sub-tables of its form. */
function readForForm(
  primaryKey: string,
  mainTable: DialogTable,
  subTables: readonly DialogTable[],
  mode?: ReadMode,
): Promise<PreReadResults> {
  const { name, tableid } = mainTable['@attributes'];
  return getAllForOffline({
    mode,
    mainTableId: tableid,
    entityName: name,
    primaryKey,
    subTableIds: subTables.map((table) => table['@attributes'].tableid),
  });
}

/** Pre-reads a record for the form of its table. Rejects while something is missing that another try may bring. */
export async function readRecordAhead(tableId: string, primaryKey: string, mode: ReadMode): Promise<void> {
  const { mainTable, subtables } = await DialogService.getDialogTables(tableId);
  requireAll(await readForForm(primaryKey, mainTable, subtables, mode));
}

/** Pre-reads a record with the sub-tables of its form, and gives the answers that came. */
export async function retrieveEntities(
  primaryKey: string,
  mainTable: DialogTable,
  subTables: readonly DialogTable[],
): Promise<unknown[]> {
  const results = await readForForm(primaryKey, mainTable, subTables);
  return results.flatMap((result) => (result.status === 'fulfilled' ? [result.value.body] : []));
}

/**
 * Pre-reads many records of one table, five at a time. Gives the answers of each record for which any came, in the
 * order of the ids. Rejects only when the table has no form.
 */
export async function getListEntityDetails(
  tableId: string,
  recordIds: readonly string[],
): Promise<unknown[][]> {
  const { mainTable, subtables } = await DialogService.getDialogTables(tableId);
  const answers = new Map<string, unknown[]>();
  await inGroups(recordIds, async (id) => answers.set(id, await retrieveEntities(id, mainTable, subtables)));
  return recordIds.map((id) => answers.get(id) ?? []).filter((ofRecord) => ofRecord.length);
}
