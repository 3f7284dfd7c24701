import { splitColumnName } from '../../../../common/entities/entityMaps';
import { getValueFromFilterRow } from '../../../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../../../common/records/lists';
import type { ColumnName } from '../../../../common/records/tables';
import type { EntityRecord } from '../../../../common/records/uploads';

export const UNIT = 'ServiceAssignmentElementValue.UnitCODE';

/** An inspection task, known by its row in a list or by its record. */
export interface InspectionTask {
  /** The key of the task's element value. */
  readonly primaryKey: string;
  /** The key of the result that says what may be reported. */
  readonly checkListResultId?: string | null;
  readonly serviceAssignmentElementValue?: EntityRecord | null;
  readonly layout?: FilterLayoutResponse;
  readonly filterRow?: FilterRow;
}

/** Reads a value of the task from its row, or else from its record. */
export function taskValue(task: InspectionTask, column: ColumnName): unknown {
  const ofRow = getValueFromFilterRow(task.layout, task.filterRow, column);
  const [, name] = splitColumnName(column);
  return ofRow === null || ofRow === '' ? task.serviceAssignmentElementValue?.[name] : ofRow;
}

/** What goes to the store with each value of the task. */
export const placeOfTask = (task: InspectionTask) => ({
  primaryKey: task.primaryKey,
  serviceAssignmentElementID: String(
    taskValue(task, 'ServiceAssignmentElement.ServiceAssignmentElementID') ?? '',
  ),
  resultIdentity: String(taskValue(task, 'ServiceAssignmentElementValue.ResultIdentity') ?? ''),
  sequenceNumber: (taskValue(task, 'ServiceAssignmentElementValue.SequenceNumber') ?? '') as number | string,
});
