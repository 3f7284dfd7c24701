import { authorize } from '../auth/authorization';
import { currentOwner } from '../auth/owner';
import { environment } from '../environment';
import { ZelkError } from '../errors';
import { isRecord } from '../isRecord';
import { sendRequest } from '../net/http';
import type { RequestOptions } from '../types';
import { isName } from './names';
import type { TableData, TableEntry } from './protocol';

const APPLICATION_TYPE = 'VOKL';
/** The time limit leaves room for a large table over a slow connection: it is stored as a whole or not at all. */
const TABLE_TIMEOUT_MS = 600_000;
/** A browser keeps six connections to one server. */
const TABLES_AT_ONCE = 6;

/** Asks which tables a full load has. */
export async function askForTableList(owner: string): Promise<readonly TableEntry[]> {
  const body = await ask(
    { urlResource: '/OfflineRequest/AllBaseDataTable', data: { ApplicationType: APPLICATION_TYPE } },
    owner,
  );
  if (!Array.isArray(body) || !body.every(isTableEntry)) {
    throw new ZelkError('The list of base-data tables cannot be used: it is not a list of tables');
  }
  return body;
}

export interface TableRequest {
  readonly tableId: string;
  readonly tableName?: string;
  /** The time from which changes are wanted, as UTC text. Without it all rows are wanted. */
  readonly since?: string;
}

export async function askForTable(request: TableRequest, owner: string): Promise<TableData> {
  const askedAt = new Date(environment.now()).toISOString();
  const { tableId, tableName, since = '' } = request;
  const body = await ask(
    {
      urlResource: '/OfflineRequest/TableData',
      data: { TableID: tableId, Since: since },
      timeout: TABLE_TIMEOUT_MS,
    },
    owner,
  );
  const data = { Deleted: [], Timestamp: askedAt, ...(body as Partial<TableData> | null) };
  const fault = faultOf(data, tableName);
  if (fault) throw new ZelkError(`The base-data table ${tableName ?? tableId} cannot be used: ${fault}`);
  return data as TableData;
}

/** Asks for a few tables at a time and gives their answers in the order of the requests. */
export async function* askForTables(
  requests: readonly TableRequest[],
  owner: string,
  onStart: (request: TableRequest) => void = () => undefined,
): AsyncGenerator<readonly [TableRequest, TableData]> {
  const coming: Promise<readonly [TableRequest, TableData]>[] = [];
  const start = (request: TableRequest): void => {
    onStart(request);
    const answer = askForTable(request, owner).then((data) => [request, data] as const);
    answer.catch(() => undefined); // it is heard when its turn comes, if it ever does
    coming.push(answer);
  };
  requests.slice(0, TABLES_AT_ONCE).forEach(start);
  for (let next = TABLES_AT_ONCE; coming.length; next++) {
    const answer = await coming.shift();
    requests.slice(next, next + 1).forEach(start);
    if (answer) yield answer;
  }
}

async function ask(options: RequestOptions, owner: string): Promise<unknown> {
  const authorized = await authorize(options, null);
  if (!authorized) throw new ZelkError('Base data cannot be loaded: nobody is signed in');
  const { body } = await sendRequest(authorized);
  if (currentOwner() !== owner) throw new ZelkError('Base data cannot be loaded: the user has changed');
  return body;
}

const isTableEntry = (entry: unknown): entry is TableEntry =>
  isRecord(entry) &&
  typeof entry.TableID === 'string' &&
  (entry.TableName === undefined || isName(entry.TableName));

/** Says why the answer is not the table that was asked for; undefined when it is. */
function faultOf(data: { [Field in keyof TableData]?: unknown }, wantedName?: string): string | undefined {
  const { TableName, Columns, Rows, Deleted, Timestamp } = data;
  if (!isName(TableName)) return 'the answer names no table';
  if (wantedName && wantedName.toLowerCase() !== TableName.toLowerCase())
    return `the answer is the table ${TableName}`;
  if (!Array.isArray(Columns) || !Columns.length || !Columns.every(isName)) return 'it has no proper columns';
  if (new Set(Columns.map((name) => name.toLowerCase())).size < Columns.length) return 'a column comes twice';
  if (!Array.isArray(Rows) || !Array.isArray(Deleted)) return 'it has no list of rows';
  const broken = Rows.findIndex((row) => !isRow(row, Columns.length));
  if (broken >= 0) return `row ${broken + 1} does not fit its ${Columns.length} columns`;
  if (!isRow(Deleted, Deleted.length)) return 'its list of deleted rows is broken';
  if (Number.isNaN(Date.parse(String(Timestamp)))) return 'its timestamp is no time';
  return undefined;
}

function isRow(row: unknown, length: number): boolean {
  if (!Array.isArray(row) || row.length !== length) return false;
  for (const cell of row) if (typeof cell === 'object' && cell !== null) return false;
  return true;
}
