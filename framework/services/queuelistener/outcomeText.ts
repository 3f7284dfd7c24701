import { assignmentOf } from '../../common/cache/jobOf';
import { LocalCache } from '../../common/cache/LocalCache';
import { readOn } from '../../common/cache/sharedRecords';
import { getString } from '../../common/facts/texts';
import { ListedJobsLocalStorage } from '../../common/storage/ListedJobsLocalStorage';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import type { QmEvent, ServerResponse } from '../../core/types';

const OK = 200;

/** What the server says in its answer, which is a record or its JSON text. */
function messageIn(answer: unknown): string {
  try {
    const { Error: text, Title } = Object(typeof answer === 'string' ? JSON.parse(answer) : answer);
    return String(text ?? Title ?? '');
  } catch {
    return '';
  }
}

function refusalIn(response: ServerResponse): string {
  const { status, statusText, body, responseText } = response;
  if (status === undefined) return response.Error || 'Error';
  const message = messageIn(body || responseText);
  if (status === OK) return message || 'Error';
  return [statusText, message].filter(Boolean).join(': ') || `Error ${status}`;
}

/**
 * Says why a queued change was refused, as the technician reads it on its record. That of a meter shows the reading of its last
 * job, which waits when an earlier job's was refused.
 */
export async function outcomeText({ carries: [save] }: QmEvent, response: ServerResponse): Promise<string> {
  const message = refusalIn(response);
  const job = save && readOn(save);
  const record = job ? await LocalCache.getEntityUpload(save.id) : null;
  if (!record || assignmentOf(record) === job) return message;
  const jobs = ListedJobsLocalStorage.ofUser(UserLocalStorage.getCrmUserId() ?? '').get();
  const refused = jobs.find(({ assignmentId }) => assignmentId.toUpperCase() === job);
  if (!refused) return message;
  return getString(
    'MessageBox_EarlierReadingRefused',
    'The reading on {0} | {1} was refused ({2}). Enter it there again: later ones wait for it.',
    refused.orderNumber,
    refused.operationNumber,
    message,
  );
}
