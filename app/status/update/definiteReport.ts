/*
 * Works out whether a status change also turns the assignment's service report from preliminary to
 * definite, and builds the upload for it. The request and the settings are consulted first, so the
 * record is read only for a change that could matter. The envelope around the changed records is
 * shared with the saving of sign-offs in the repair notes.
 */
import { ServiceReportStatus, StatusType } from 'tavrin-common/common/constants';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { getServiceAssignmentRecord } from '../checks/assignmentRecord';
import { isReportFiled } from '../checks/serviceReport';
import type { StatusChangeRequest } from '../StatusChange';
import { targetOf } from '../statusNames';

const NEED_A_REPORT: readonly number[] = [StatusType.WorkCompleted, StatusType.WorkApprovedByCustomer];

/** The change that saves these records of an assignment's service report. */
export const reportChange = (
  { assignmentID, filterGroupId }: Pick<StatusChangeRequest, 'assignmentID' | 'filterGroupId'>,
  entityMap: EntityMap,
): EntityUpload => ({
  entityId: assignmentID,
  queueId: assignmentID,
  status: 'CACHED',
  entityName: 'ServiceAssignment',
  linkEntityName: 'ServiceErrorReport',
  entityMap,
  filterGroupId,
  childFilterParams: { P0: assignmentID },
});

/** The change that makes a preliminary service report definite, at the status that the settings name for that. */
export async function definiteReport(
  request: StatusChangeRequest,
  checkedRecord?: EntityMap,
): Promise<EntityUpload | undefined> {
  const status = targetOf(request);
  // The setting alone is not enough: if it names a status outside the list, no report becomes
  // definite.
  const isDue =
    NEED_A_REPORT.includes(status) && status === SettingsStore.getConfirmServiceReportAsDefinite();
  if (!isDue || request.isRevert) return undefined;
  // A record that the caller has already checked spares a second read.
  const record = checkedRecord ?? (await getServiceAssignmentRecord(request, ['ServiceRepairNotebook']));
  const reportStatus = ParseUtils.parseInt(record.ServiceAssignment?.ServiceReportStatus);
  // A report that is definite already yields nothing, so setting the same status again queues no
  // further change.
  if (reportStatus !== ServiceReportStatus.Preliminary || !isReportFiled(record)) return undefined;
  const { PrimaryKey } = record.ServiceAssignment ?? {};
  return reportChange(request, {
    ServiceAssignment: { PrimaryKey, ServiceReportStatus: ServiceReportStatus.Definite },
  });
}
