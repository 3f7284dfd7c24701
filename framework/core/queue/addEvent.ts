import { currentOwner } from '../auth/owner';
import { database } from '../database/database';
import { environment } from '../environment';
import { readLocks } from '../read/readLocks';
import type { QmEvent } from '../types';
import { changeAnswer, changedAnswer, deltaOf } from '../write/localChanges';
import { insertEvent, nextEventId, queueName } from './queueTables';
import { syncAll } from './syncLoop';

/** Puts a change at the end of its queue and gives its event's id: from then on it is stored. */
export async function addEvent(
  change: Pick<QmEvent, 'type' | 'queueId' | 'dependedQueueId' | 'ajaxOptions' | 'fileInformation'>,
): Promise<string> {
  const owner = currentOwner();
  const event: QmEvent = {
    ...change,
    eventId: await nextEventId(),
    queueId: queueName(change.queueId),
    dependedQueueId: queueName(change.dependedQueueId),
    url: change.ajaxOptions.urlResource,
    createDate: new Date(environment.now()).toISOString(),
    postData: change.ajaxOptions.data,
    delta: '',
  };
  const key = changedAnswer(event);
  if (key === undefined) await database().batch([insertEvent(event, owner, { sql: '?', values: [''] })]);
  else await storeWithAnswer(event, key, owner);
  void syncAll();
  return event.eventId;
}

async function storeWithAnswer(event: QmEvent, key: string, owner: string): Promise<void> {
  readLocks.add(event.eventId, key, owner); // first: an answer on its way must not replace the change
  let isShown = false;
  try {
    const insert = insertEvent(event, owner, deltaOf(event, key, owner));
    const [, shown] = await database().batch([insert, changeAnswer(event, key, owner)]);
    isShown = Boolean(shown?.changes);
  } finally {
    if (!isShown) readLocks.release(event.eventId);
  }
}
