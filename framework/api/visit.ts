import { getValueFromFilterRow, type Layout } from '../common/lists/rowValues';
import type { FilterRow } from '../common/records/lists';

/** What one row of a list of jobs stands for. An operation that takes several visits has an element and a row for each. */
export interface Visit {
  readonly id: string;
  readonly assignmentId: string;
}

export function visitOf(layout: Layout, row: FilterRow): Visit {
  const elementId = getValueFromFilterRow(layout, row, 'ServiceAssignmentElement.ServiceAssignmentElementID');
  return { id: String(elementId ?? '') || row.PrimaryKey, assignmentId: row.PrimaryKey };
}
