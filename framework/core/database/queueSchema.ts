/**
 * Every unsent change is one row here and nowhere else. What was sent is removed: nothing grows with time.
 *
 * - `eventId`: epoch ms of its making, or one more than the last. It orders a queue and is not used again,
 *   not even after the database was built anew.
 * - `owner`: the user and server that it belongs to.
 * - `state`: WAITING; STOPPED where the server refused it or never finished it; UNREADABLE where its text is broken.
 * - `transactionId`: the server has taken it and is at work on it.
 * - `delta`: what it changed in a kept answer.
 *
 * The long texts stand last, so that SQLite finds the others without reading through them.
 */
export const QUEUE_SCHEMA: readonly string[] = [
  `CREATE TABLE QueueEvent(
    eventId INTEGER PRIMARY KEY, owner TEXT NOT NULL, queueId TEXT NOT NULL, dependedQueueId TEXT NOT NULL,
    state TEXT NOT NULL DEFAULT 'WAITING', transactionId TEXT, type TEXT NOT NULL, url TEXT NOT NULL,
    createDate TEXT NOT NULL, ajaxOptions TEXT NOT NULL, fileInformation TEXT, postData TEXT, delta TEXT NOT NULL)`,
  // With the state, so that finding the queues to send reads no change, however many wait.
  'CREATE INDEX QueueEvent_queue ON QueueEvent(owner, queueId, eventId, state)',
  "CREATE INDEX QueueEvent_depended ON QueueEvent(owner, dependedQueueId) WHERE dependedQueueId <> ''",
];
