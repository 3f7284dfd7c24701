import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { TransactionQueueStatus } from 'tavrin-common/common/constants';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { takenAway } from 'tavrin-common/services/assignments/takenAway';
import { ENDS_WORK } from '../../status/statusNames';

/** The closing follows an approval, so it is the last thing that a stop of the app can leave behind. */
const endsWork = ({ entityName, entityMap }: EntityUploadRecord): boolean =>
  entityName === 'ServiceAssignment_Close' ||
  (entityName === 'ServiceAssignment' &&
    ENDS_WORK.includes(ParseUtils.parseInt(entityMap.ServiceAssignmentElement?.Status)));

/**
 * Uploads the changes of work that was approved or handed on just before the app was stopped. Its card is gone or
 * finished, so no sync point would ever come. Work that is somebody else's by now is left to `settleDeallocatedWork`.
 */
export async function uploadLeftBehind(): Promise<void> {
  const waiting = await LocalCache.retrieveCacheTransactions(-1, 0, TransactionQueueStatus.queued.id, 0, 0);
  const ending = waiting.map(({ dataForCache }) => dataForCache).filter(endsWork);
  const ids = new Set(ending.map(({ entityId }) => entityId.replace(/_.*/, '')));
  const own = [...ids].filter((id) => !takenAway.has(id));
  if (own.length) await uploadPendingChanges(own);
}
