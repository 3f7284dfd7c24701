import { RowLinks } from '../constants';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import { getValueFromFilterRow } from './rowValues';

/**
 * The table of the record that a row of a list on its own screen opens: that of its menu entry. Order lines come from
 * several tables: each row names its own.
 */
export function tableOfRow<T>(ofEntry: T, layout: FilterLayoutResponse, row: FilterRow): T | string {
  const own = layout.RowLink === RowLinks.orderLines && getValueFromFilterRow(layout, row, 'MainTableID');
  return own ? String(own) : ofEntry;
}
