import { dueChanges, isToBeSent } from 'tavrin-common/api/upload/due';
import { ServiceReportStatus } from 'tavrin-common/common/constants';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';

/** Whether the change is the service report of a known assignment, and nothing has been reported in it yet. */
function isEmptyReport({
  entityId,
  entityName,
  entityMap,
  linkEntityName,
  serverHasIt,
}: EntityUploadRecord): boolean {
  const status = entityMap.ServiceAssignment?.ServiceReportStatus;
  const isReport =
    entityName === 'ServiceAssignment' &&
    StringUtils.isGUID(entityId) &&
    linkEntityName !== 'ServiceOrderHead' &&
    serverHasIt === 'YES';
  return isReport && status !== undefined && ParseUtils.parseInt(status) < ServiceReportStatus.Draft;
}

/** Reads what the upload button would send. Drafts and an empty report are no reason for an upload. */
export const changesToUpload = async (assignmentId: string): Promise<EntityUploadRecord[]> =>
  (await dueChanges([assignmentId]))
    .map(({ dataForCache }) => dataForCache)
    .filter((change) => isToBeSent(change) && !isEmptyReport(change));
