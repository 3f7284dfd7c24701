import { selectUploads } from '../../common/cache/uploadRows';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { isRequest, queueAgain } from '../../services/executor/queueRequest';

/**
 * Queues the requests that wait in no queue, because the app was killed or their event was lost. They are for no sync
 * point, and one that belongs to no job would never get one.
 */
export async function sendWaitingRequests(): Promise<void> {
  const waiting = await selectUploads(
    `revision > queued_revision AND link_entity_params LIKE '%"request":%' ORDER BY revision`,
    [],
  );
  for (const record of waiting.filter(isRequest))
    await queueAgain(record).catch((error: unknown) =>
      LoggerUtils.logZelkError(`[waitingRequests] ${record.entityId} is not queued:`, error),
    );
}
