import { StatusType } from '../../../../common/constants';
import { getValueFromFilterRow } from '../../../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../../../common/records/lists';
import type { ColumnName, ColumnOf } from '../../../../common/records/tables';
import { ParseUtils } from '../../../../common/utils/ParseUtils';

/** An inspection that the back office has cancelled, or replaced by a new version. */
export interface InspectionNotice {
  readonly kind: 'CANCELLED' | 'NEW_VERSION';
  /** The element's id in upper case. */
  readonly elementId: string;
  readonly elementNumber: string;
  readonly inspectionIdentity: string;
  /** The keys of the values of its tasks. */
  readonly valueIds: readonly string[];
}

/** Finds the inspections among the rows of tasks that the technician must be told about. */
export function inspectionNotices(
  layout: FilterLayoutResponse,
  rows: readonly FilterRow[],
): InspectionNotice[] {
  const textIn = (row: FilterRow | undefined, column: ColumnName): string =>
    String(getValueFromFilterRow(layout, row, column) ?? '');
  const elementOf = (row: FilterRow): string =>
    textIn(row, 'ServiceAssignmentElement.ServiceAssignmentElementID').toUpperCase();

  return [...new Set(rows.map(elementOf))].filter(Boolean).flatMap((elementId) => {
    const tasks = rows.filter((row) => elementOf(row) === elementId);
    const read = (column: ColumnOf<'ServiceAssignmentElement'>): string =>
      textIn(tasks[0], `ServiceAssignmentElement.${column}`);
    const status = ParseUtils.parseInt(read('Status'));
    const isCancelled = status === StatusType.CancelledNotification;
    if (!isCancelled && (status === StatusType.Cancelled || read('NewVersion') !== '1')) return [];
    return {
      kind: isCancelled ? 'CANCELLED' : 'NEW_VERSION',
      elementId,
      elementNumber: read('ElementNumber'),
      inspectionIdentity: read('InspectionIdentity'),
      valueIds: tasks.map(
        (row) =>
          textIn(row, 'ServiceAssignmentElementValue.ServiceAssignmentElementValueID') || row.PrimaryKey,
      ),
    };
  });
}
