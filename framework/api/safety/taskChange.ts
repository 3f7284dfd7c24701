import { DateUtils } from '../../common/dates/DateUtils';
import type { EntityMap, EntityUpload } from '../../common/records/uploads';
import { SigninStore } from '../../stores/SigninStore';
import { VALUE } from './tasks';

/** The assignment and the list to which an inspection task belongs. */
export interface TaskPlace {
  readonly assignmentId: string;
  readonly filterGroupId: string;
}

/** The change that saves an inspection task's value, as reported today by the signed-in technician. */
export function changeOfTask(records: EntityMap, { assignmentId, filterGroupId }: TaskPlace): EntityUpload {
  const value = records[VALUE] ?? {};
  const reported = {
    ...value,
    ReportingReponsible: SigninStore.getCurrentUser()?.user.EmployeeNumber,
    ReportingDATE: DateUtils.nowToLocalTime('YYYY-MM-DD'),
    UpdateDATE: DateUtils.nowToEpochTime(),
    ...(value.CRMUserID === '' && { CRMUserID: null }),
  };
  return {
    entityId: String(value.PrimaryKey),
    queueId: String(value.PrimaryKey),
    entityName: VALUE,
    entityMap: { ...records, [VALUE]: reported },
    status: 'CACHED',
    filterGroupId,
    childFilterParams: { P0: assignmentId },
  };
}
