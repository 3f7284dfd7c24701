/**
 * The table of queue events: every unsent change is one row here. What was sent is removed: nothing grows with time.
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
  // The index holds the state, so that finding the queues to send reads no change, however many wait.
  'CREATE INDEX QueueEvent_queue ON QueueEvent(owner, queueId, eventId, state)',
  "CREATE INDEX QueueEvent_depended ON QueueEvent(owner, dependedQueueId) WHERE dependedQueueId <> ''",
];

/**
 * What an event knows of its records and of its own past, and the outcomes that their records have not heard yet.
 *
 * - `carries`: the pending records in it, each with its revision.
 * - `stoppedBy`: why it last stopped. It stays when the event is resent, until the server takes it.
 * - `openPosts`: how many of its posts the server may have applied. It is counted up before each post.
 * - `inheritedPosts`: the same of the events whose place it has taken.
 */
export const OUTCOME_SCHEMA: readonly string[] = [
  'ALTER TABLE QueueEvent ADD COLUMN carries TEXT',
  "ALTER TABLE QueueEvent ADD COLUMN stoppedBy TEXT NOT NULL DEFAULT ''",
  'ALTER TABLE QueueEvent ADD COLUMN openPosts INTEGER NOT NULL DEFAULT 0',
  'ALTER TABLE QueueEvent ADD COLUMN inheritedPosts INTEGER NOT NULL DEFAULT 0',
  // Nobody has counted the posts of the events that are there already.
  "UPDATE QueueEvent SET openPosts = 1, stoppedBy = iif(state = 'STOPPED', 'REFUSED', '')",
  `CREATE TABLE QueueOutcome(
    id INTEGER PRIMARY KEY, owner TEXT NOT NULL, kind TEXT NOT NULL, event TEXT NOT NULL, response TEXT)`,
];

/** The queue of an outcome, '' where its event cannot be read. Stored with the index, so it never changes. */
export const QUEUE_OF_OUTCOME = "iif(json_valid(event), event ->> 'queueId', '')";

/**
 * Each post first looks for its queue's outcomes among all that wait, which may be a thousand. The owner stands last in
 * the index, so that a query for all of his outcomes still reads them in their order.
 */
export const OUTCOME_INDEX: readonly string[] = [
  `CREATE INDEX QueueOutcome_queue ON QueueOutcome(${QUEUE_OF_OUTCOME}, owner)`,
];
