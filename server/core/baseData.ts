/*
 * Serves the tables that a device copies into its own database. Two routes tell which tables there
 * are, split by the baseData mark of their definition, and the third delivers the rows of one
 * table, whole or only what changed since a given time. A row is a bare array, so its values line
 * up with the Columns of the same answer.
 */
import type { Cell, TableData, TableEntry } from 'tavrin-common/core/staticData/protocol';
import type { Resources } from '../Demo';
import { parameter, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';

/** Date-time text in UTC without a zone, as lists and whole tables have it. */
export const utcText = (time: number): string => new Date(time).toISOString().slice(0, 19);

/**
 * Dates are told by the column's name alone: 0 in a column ending in DATE becomes
 * "1970-01-01T00:00:00", elsewhere it stays 0. Undefined, objects and other types become null.
 */
function cell(column: string, value: unknown): Cell {
  if (typeof value === 'number') return column.endsWith('DATE') ? utcText(value) : value;
  return typeof value === 'string' || typeof value === 'boolean' ? value : null;
}

/** Whole tables for the database of a device. */
export const baseData: Resources = (server, { store, clock }) => {
  server.get('/OfflineRequest/AllBaseDataTable', (c) =>
    c.json(
      store
        .tables()
        .filter(({ definition }) => definition.baseData === 'first')
        .map(
          ({ definition }): TableEntry => ({
            TableID: definition.id,
            TableName: definition.name,
            DeltaUpdate: 1,
          }),
        ),
    ),
  );

  server.get('/OfflineRequest/DeferredTableID', (c) =>
    c.json(
      Object.fromEntries(
        store
          .tables()
          .filter(({ definition }) => definition.baseData === 'deferred')
          .map(({ definition }) => [definition.name, definition.id]),
      ),
    ),
  );

  server.get('/OfflineRequest/TableData', (c) => {
    const id = requiredParameter(c, 'TableID');
    const table = store.find(id);
    // An unknown table and one without a baseData mark are refused alike.
    if (!table?.definition.baseData) throw new Refusal(404, `${id} is no table of the base data`);
    const since = parameter(c, 'Since');
    // Date-time text without a zone would be read as local time, so a Z is added where it lacks
    // one. Without Since the time is 0, and the device gets a full copy with nothing listed as
    // deleted.
    const time = since ? Date.parse(/Z$/.test(since) ? since : `${since}Z`) : 0;
    if (Number.isNaN(time)) throw new Refusal(400, 'Since is no date');
    const { records, removed } = table.changedSince(time);
    const columns = ['PrimaryKey', ...table.definition.columns];
    const answer: TableData = {
      TableName: table.definition.name,
      Columns: columns,
      Rows: records.map((record) => columns.map((column) => cell(column, record[column]))),
      Deleted: since ? removed : [],
      Timestamp: new Date(clock.now()).toISOString(),
    };
    return c.json(answer);
  });
};
