/*
 * Finds the form for a table and fills its sub-tables with records. The main record is opened
 * first and wrapped in a joined row, and that row is then asked for the record of each sub-table.
 * An unknown main table or key ends in a 404, whereas an unknown sub-table only leaves its content
 * out.
 */
import type { Resources } from '../Demo';
import { parameter, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import { JoinedRow } from '../lists/JoinedRow';
import type { Store } from '../store/Store';
import { withRights } from './rights';

/** The record that a form is about, with those that it shows beside it. */
function openRecord(store: Store, tableId: string, key: string, secondKey: string | undefined): JoinedRow {
  const table = store.find(tableId);
  if (!table) throw new Refusal(404, `There is no table ${tableId}`);
  const record = table.get(key);
  if (!record) throw new Refusal(404, `There is no ${table.definition.name} ${key}`);
  // An assignment is opened by one of its elements.
  const element = table.definition.name === 'ServiceAssignment' && secondKey;
  // The second key goes over any ServiceAssignmentElementID of the record itself. For other
  // tables, or without a second key, there is nothing to spread and the record stays as it is.
  return new JoinedRow(store, table.definition.name, {
    ...record,
    ...(element && { ServiceAssignmentElementID: element.toUpperCase() }),
  });
}

/** Detail forms and what stands in them. */
export const forms: Resources = (server, demo) => {
  const { store } = demo;

  server.get('/Dialog/Get', (c) => {
    const [form] = store.table('Dialog').where({ MainTableID: requiredParameter(c, 'TableID') });
    return c.json(form ?? {});
  });

  server.get('/Dialog/GetSubtableContent', (c) => {
    const row = openRecord(
      store,
      requiredParameter(c, 'MainTableID'),
      requiredParameter(c, 'MainTablePrimaryKey'),
      parameter(c, 'SubTablePrimaryKey'),
    );
    const table = store.find(requiredParameter(c, 'SubTableID'));
    return c.json(table ? withRights(demo, table, row.record(table.definition.name)) : {});
  });

  server.get('/Dialog/GetAllSubtableContent', (c) => {
    const row = openRecord(
      store,
      requiredParameter(c, 'MainTableID'),
      requiredParameter(c, 'MainTablePrimaryKey'),
      parameter(c, 'SecondaryTablePrimaryKey'),
    );
    // Unknown IDs are dropped, so of three IDs with one unknown two entries come back. Entries
    // must therefore be matched by TableID, not by position.
    return c.json(
      requiredParameter(c, 'SubTableIDList')
        .split(',')
        .flatMap((id) => {
          const table = store.find(id);
          if (!table) return [];
          const { id: TableID, name } = table.definition;
          return [{ TableID, Value: withRights(demo, table, row.record(name)) }];
        }),
    );
  });
};
