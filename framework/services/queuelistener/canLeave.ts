/*
 * Tells whether a queued event could be sent now, judging its queue first and then the server it
 * is addressed to.
 */
import { isCoreServer } from '../../core/net/serverAddress';
import { serverProof } from '../../core/net/serverProof';
import { mustWait } from '../../core/queue/mustWait';
import { readEvents } from '../../core/queue/queueTables';
import { hasStopped, type StoredEvent } from '../../core/queue/storedEvent';
import { toDocumentServer } from '../kabro/leaving';

/** Whether nothing but its own turn keeps an event here. */
export async function canLeave(event: StoredEvent): Promise<boolean> {
  const { ajaxOptions, owner, queueId } = event;
  if ((await mustWait(event)) || hasStopped(await readEvents(owner, queueId))) return false;
  if (isCoreServer(ajaxOptions.endpointUrl)) return true;
  // Null means that the request has to wait; only otherwise does the server's proof count.
  return (await toDocumentServer(event)) !== null && serverProof.isThere(ajaxOptions);
}
