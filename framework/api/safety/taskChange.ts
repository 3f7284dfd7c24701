import { DateUtils } from '../../common/dates/DateUtils';
import { withoutColumns } from '../../common/entities/entityMaps';
import type { EntityMap, EntityUpload } from '../../common/records/uploads';
import type { TaskEdit } from '../../stores/InspectionTaskStore';
import { SigninStore } from '../../stores/SigninStore';
import { VALUE } from './tasks';

/** The assignment and the list to which an inspection task belongs. */
export interface TaskPlace {
  readonly assignmentId: string;
  readonly filterGroupId: string;
}

/**
 * The change that saves an inspection task's value, as reported today by the signed-in technician. `entered` names the
 * columns that are the technician's, as "Table.Column".
 */
export function changeOfTask(
  records: EntityMap,
  { assignmentId, filterGroupId }: TaskPlace,
  entered: readonly string[] = [`${VALUE}.ReportedValue`],
): EntityUpload {
  const { CRMUserID, ...value } = records[VALUE] ?? {};
  const known = { ...value, ...(CRMUserID !== undefined && { CRMUserID: CRMUserID || null }) };
  const report = {
    ReportingReponsible: SigninStore.getCurrentUser()?.user.EmployeeNumber,
    ReportingDATE: DateUtils.nowToLocalTime('YYYY-MM-DD'),
    UpdateDATE: DateUtils.nowToEpochTime(),
  };
  const told = [...entered, ...Object.keys(report).map((column) => `${VALUE}.${column}`)];
  return {
    entityId: String(value.PrimaryKey),
    queueId: String(value.PrimaryKey),
    entityName: VALUE,
    entityMap: { ...records, [VALUE]: { ...known, ...report } },
    known: withoutColumns({ ...records, [VALUE]: known }, told),
    status: 'CACHED',
    filterGroupId,
    childFilterParams: { P0: assignmentId },
  };
}

/** What was entered for one task, as its value record. */
export interface EnteredValue {
  readonly PrimaryKey: string;
  readonly ReportedValue: unknown;
  readonly ServiceAssignmentElementID: unknown;
  readonly ResultIdentity: unknown;
  readonly SequenceNumber: unknown;
}
export const enteredValue = (edit: TaskEdit): EnteredValue => ({
  PrimaryKey: edit.primaryKey,
  ReportedValue: edit.value,
  ServiceAssignmentElementID: edit.serviceAssignmentElementID,
  ResultIdentity: edit.resultIdentity,
  SequenceNumber: edit.sequenceNumber,
});
