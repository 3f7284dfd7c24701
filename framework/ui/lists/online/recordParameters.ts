import { DetailStore } from '../../../stores/DetailStore';

/**
 * Reads the parameters of a search from the open record with its pending changes. `columns` gives each parameter's
 * "Table.Column". Keys are sent in upper case, and a column without a value is left out.
 */
export function recordParameters(columns: unknown): Record<string, unknown> {
  if (typeof columns !== 'object' || !columns) return {};
  const entities = DetailStore.getCurrentEntities(true);
  const parameters = Object.entries(columns).flatMap(([name, columnName]) => {
    const [table = '', column = ''] = String(columnName).split('.');
    const value = entities[table]?.[column];
    if (value === undefined || value === null) return [];
    return [[name, column.endsWith('ID') && typeof value === 'string' ? value.toUpperCase() : value]];
  });
  return Object.fromEntries(parameters);
}
