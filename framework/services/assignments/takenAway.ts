// Work that the office has given to somebody else, or called off, as far as this device knows. `whoseJob` asks the server.
import { StatusType } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { storedIdList } from '../../common/storage/LocalStore';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';

/**
 * Assignments that are somebody else's by now, or that the office has called off. Their unsent changes stay, but bring no card
 * back, and nothing of them is sent unasked.
 */
export const takenAway = storedIdList('KEY_DEALLOCATED_ASSIGNMENT_IDS_STORAGE');

/** Whether a status says that the office has completed the work. Where it doesn't do that, the technician's own goes on. */
export const isCompletedByOffice = (status: unknown): boolean =>
  ParseUtils.parseInt(status) === StatusType.WorkApprovedByCustomer &&
  IsFeatureEnabled('SyncCompletedStatusFromK8');

/**
 * Whether a change says how the work goes on: by a new status, by new dates, or by its end. Only whoever has the work may
 * say so; what somebody has reported on it is taken from everyone. These changes are records beside the assignment's own.
 */
export const steersWork = ({ entityName, entityId }: EntityUploadRecord): boolean =>
  entityName === 'ServiceAssignment_Close' ||
  (entityName === 'ServiceAssignment' && !StringUtils.isGUID(entityId));
