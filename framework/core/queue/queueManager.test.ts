/*
 * Follows changes from the app's calls through the stored queues to a model server, on a simulated
 * device whose time passes when a test advances it. Each test gets its own device, server and app
 * from setUp; calling startApp again on the same device acts as a restart, or as another user's
 * start, over the same stored data. Tests steer what happens through the connection, the server's
 * fate or a replaced fetch, and judge it by the server's saves and requests, the queue's state and
 * the announcements.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';
import { type App, type Fate, ModelServer, startApp } from '../testing/modelServer';
import type { RequestOptions } from '../types';

const MINUTE_MS = 60_000;

async function setUp() {
  const device = await createDevice();
  const server = new ModelServer();
  device.fetch = server.fetch;
  const app = await startApp(device);
  return { device, server, app };
}

/**
 * The key joins queue and number, so save(2, 'B') arrives as 'B-2' and tells both where it belongs
 * and its place. Fields in more replace whole top-level fields.
 */
const save = (number: number, queueId = 'A1', more?: Partial<RequestOptions>): RequestOptions => ({
  urlResource: '/ServiceLine/Save',
  data: { PrimaryKey: `${queueId}-${number}`, user: 'ANNA', queueId, number },
  zelk: { cache: false },
  ...more,
});
const arrived = (server: ModelServer): string[] => server.saves.map(({ PrimaryKey }) => PrimaryKey);

/** The core's announcements, as lists of name and first arguments. */
function listen({ eventEmitter }: App): unknown[][] {
  // Holds just what is announced after this call, so a test listens before it queues the change in
  // question.
  const heard: unknown[][] = [];
  for (const name of ['EVENT_SYNCED_WITH_SUCCESS', 'SYNC_STOPPED_ON_ERROR', 'SYNC_STOPPED_ON_TIMEOUT']) {
    eventEmitter.on(name, (...args: unknown[]) => heard.push([name, ...args]));
  }
  return heard;
}

test('1,000 changes over 50 queues, made offline, arrive after a restart: in order, queues side by side', async () => {
  const { device, server, app } = await setUp();
  device.setConnection('none');
  // The numbers form the outer loop, so the queues are stored interleaved: A0-0, A1-0 up to A49-0,
  // then A0-1. Order within a queue therefore has to come from the queue itself, not from
  // neighbouring rows.
  for (let number = 0; number < 20; number++) {
    for (let queue = 0; queue < 50; queue++) await app.create(save(number, `A${queue}`), `a${queue}`);
  }
  // The first app queued everything offline; what arrives now was read back from the database.
  const restarted = await startApp(device);
  device.setConnection('wifi');
  await device.advance(20 * MINUTE_MS);

  expect(server.saves).toHaveLength(1000);
  for (let queue = 0; queue < 50; queue++) {
    const numbers = server.saves.filter(({ queueId }) => queueId === `A${queue}`).map(({ number }) => number);
    expect(numbers).toEqual(Array.from({ length: 20 }, (_, number) => number));
  }
  expect(server.sideBySide).toBe(4);
  expect(await restarted.queueManager.getQueueIdForAllNonEmptyQueues()).toEqual([]);
});

// Each row gives the server's behaviour, the announcement that must follow and the response it
// carries. A pending change ends without a response to compare, hence undefined.
test.each<[fate: Fate, outcome: string, response: unknown]>([
  ['refused', 'SYNC_STOPPED_ON_ERROR', { status: 400, responseText: '{"Title":"No"}' }],
  ['broken', 'SYNC_STOPPED_ON_ERROR', { status: 500, responseText: 'oops' }],
  ['failing', 'SYNC_STOPPED_ON_ERROR', { Error: 'The line is locked' }],
  ['pending', 'SYNC_STOPPED_ON_TIMEOUT', undefined],
])('a change that ends as "%s" stops its queue until it is resent', async (fate, outcome, response) => {
  const { device, server, app } = await setUp();
  const heard = listen(app);
  server.fate = () => fate;
  await app.update(save(1), 'A1');
  await app.update(save(2), 'A1');
  await device.advance(MINUTE_MS);

  const [queue] = await app.queue.getCurrentState();
  expect(queue).toMatchObject({ queueId: 'A1', syncMode: 'MANUAL', syncStatus: 'SYNC_ERROR' });
  // Both changes are still there: the second waits behind the first, although it was never refused
  // itself.
  expect(queue && app.isStopped(queue) && queue.events.length).toBe(2);
  // One announcement in a whole minute shows that a stopped queue is not tried again by itself.
  expect(heard).toHaveLength(1);
  expect(heard[0]?.[0]).toBe(outcome);
  if (response) expect(heard[0]).toMatchObject([outcome, 'A1', { url: '/ServiceLine/Save' }, response]);
  // The reason comes from reasonNotToStart, which finds the queue in manual mode with a sync
  // error.
  expect(await app.queue.sync('A1')).toMatchObject({ isStarted: false });

  // The server would now accept the change, yet nothing arrives after the restart: the stop is
  // stored and does not end with the app.
  server.fate = () => 'ok';
  const restarted = await startApp(device);
  await device.advance(MINUTE_MS);
  expect(arrived(server)).toEqual([]);
  // This call lifts the stop but starts nothing; sync does that. Without the first call, sync
  // would be turned down again.
  await restarted.queue.setAutoSyncMode('A1');
  expect(await restarted.queue.sync('A1')).toEqual({ isStarted: true });
  await device.advance(MINUTE_MS);
  expect(arrived(server)).toEqual(['A1-1', 'A1-2']);
});

test('without a sign-in the queues wait, and go on after the next one', async () => {
  const { device, server, app } = await setUp();
  await app.signOut();
  await app.update(save(1), 'A1');
  await device.advance(MINUTE_MS);
  // Waiting for a sign-in is not an error: the queue stays idle, and no request is made.
  expect([server.requests, await app.queue.getSyncStatus('A1')]).toEqual([[], 'IDLE']);

  let refuse = (): void => undefined;
  // Keeps the answer back until refuse is called. The advance after the sign-in lets the request
  // go out first; otherwise refuse would still be the empty function.
  device.fetch = () =>
    new Promise((resolve) => {
      refuse = () => resolve(Response.json({}, { status: 401 }));
    });
  await app.signIn('ANNA');
  await device.advance();
  device.fetch = server.fetch;
  await app.signIn('ANNA');
  refuse(); // the answer to the old credentials comes after the new ones
  await device.advance(1_000);
  // Had the late 401 been taken for an answer to the new credentials, the queue would still be
  // waiting for a sign-in.
  expect(arrived(server)).toEqual(['A1-1']);
});

test('a change that the server has taken is followed after a restart, not sent again', async () => {
  const { device, server, app } = await setUp();
  // The POST gets through but each GET fails, so the app knows that the server has the change and
  // not how it ended.
  server.fate = ({ method }) => (method === 'GET' ? 'unreachable' : 'ok');
  await app.update(save(1), 'A1');
  await device.advance(100);
  server.fate = () => 'ok';
  await startApp(device);
  await device.advance(MINUTE_MS);
  // Counts the POSTs alone, since following a change may take several GETs.
  expect(server.requests.filter((request) => request.startsWith('POST'))).toHaveLength(1);
  expect(arrived(server)).toEqual(['A1-1']);
});

test('a change waits for the queue that it depends on; a ring opens at its oldest change', async () => {
  const { device, server, app } = await setUp();
  server.fate = () => 'refused';
  await app.create(save(1, 'ORDER'), 'ORDER', 'ORDER'); // its own parent
  // The parent is named in lower case and must still be found as the queue ORDER.
  await app.create(save(1, 'LINE'), 'LINE', 'order');
  await device.advance(MINUTE_MS);
  server.fate = () => 'ok';
  // The server accepts again, but LINE may not overtake ORDER, which is still stopped.
  await app.queue.sync('LINE');
  await device.advance(MINUTE_MS);
  expect(arrived(server)).toEqual([]);
  await app.queueManager.syncAllWithSyncStatusError();
  await device.advance(MINUTE_MS);
  expect(arrived(server)).toEqual(['ORDER-1', 'LINE-1']);

  device.setConnection('none');
  // C waits for A, A waits for B, and B's second change waits for C. B-1 depends on nothing and
  // goes first. Then B-2, C-1 and A-1 wait for each other in a ring, which opens at the oldest,
  // C-1. That frees B-2, and the emptied B frees A-1.
  await app.create(save(1, 'C'), 'C', 'A');
  await app.create(save(1, 'A'), 'A', 'B');
  await app.create(save(1, 'B'), 'B');
  await app.create(save(2, 'B'), 'B', 'C');
  device.setConnection('wifi');
  await device.advance(MINUTE_MS);
  // The slice leaves out ORDER-1 and LINE-1 from the first half.
  expect(arrived(server).slice(2)).toEqual(['B-1', 'C-1', 'B-2', 'A-1']);
});

test('a broken stored record is named once, stays visible and blocks no other', async () => {
  const { device, server, app } = await setUp();
  const heard = listen(app);
  device.setConnection('none');
  const broken = await app.update(save(1), 'A1');
  await app.update(save(2), 'A1');
  await app.update(save(1, 'A2'), 'A2', 'A1');
  // Cuts the stored body off in the middle, so that it no longer parses as JSON.
  await app
    .database()
    .exec('UPDATE QueueEvent SET postData = ? WHERE eventId = ?', ['{"Prim', Number(broken)]);
  device.setConnection('wifi');
  await device.advance(MINUTE_MS);

  // The broken change is passed over by the later one in its own queue, and by A2, which depends
  // on that queue even though the broken change still lies there.
  expect(arrived(server)).toEqual(['A1-2', 'A2-1']);
  // A1 alone is left, and its event shows the stored text as it stands, so the user can see what
  // could not be sent.
  const [queue, ...others] = await app.queue.getCurrentState();
  expect(others).toEqual([]);
  expect(queue).toMatchObject({
    syncStatus: 'SYNC_ERROR',
    events: [{ eventId: broken, postData: '{"Prim' }],
  });
  const text = `Change ${broken} (/ServiceLine/Save) in queue A1 cannot be sent: its stored postData is broken`;
  expect(heard.filter(([name]) => name === 'SYNC_STOPPED_ON_ERROR')).toMatchObject([
    [{}, 'A1', {}, { Error: text }],
  ]);
  // Deleting the last event makes the queue cease to exist, so its status is undefined and not
  // idle.
  await app.queue.deleteEvent(broken);
  expect(await app.queue.getSyncStatus('A1')).toBeUndefined();
});

test("another user's changes wait untouched, and no credentials are stored", async () => {
  const { device, server, app } = await setUp();
  device.setConnection('none');
  const change = await app.update(
    save(1, 'A1', { headers: { authorization: 'Basic c2VjcmV0', Accept: 'x' } }),
    'A1',
  );
  const stored = JSON.stringify((await app.database().exec('SELECT * FROM QueueEvent')).rows);
  // Finding Accept shows that the headers are stored at all; without it, the next check could pass
  // on an empty table.
  expect(stored).toContain('Accept');
  expect(stored).not.toContain('c2VjcmV0');

  device.setConnection('wifi');
  const ben = await startApp(device, 'BEN');
  await device.advance(MINUTE_MS);
  expect(await ben.queue.getEvents('A1')).toEqual([]);
  // Events are read by their owner, so Ben's call finds none and leaves Anna's change alone. Its
  // arrival after her next start proves it.
  await ben.queueManager.temporaryDeleteEvent(change);
  expect(server.requests).toEqual([]);

  await startApp(device);
  await device.advance(MINUTE_MS);
  expect(arrived(server)).toEqual(['A1-1']);
});

test('a change is not sent with the credentials of someone who signed in while they were asked for', async () => {
  const { device, server, app } = await setUp();
  const { registerAuthorization } = await import('../auth/authorization');
  let answer = (): void => undefined;
  // Holds the request for credentials open, so that the user can change between the question and
  // its answer.
  registerAuthorization(
    (options) =>
      new Promise((resolve) => {
        answer = () => resolve({ ...options, headers: { Authorization: 'BEN' } });
      }),
  );
  await app.update(save(1), 'A1');
  // Brings the sending to the point where it waits for the credentials; answer does nothing before
  // that.
  await device.advance();
  await app.signIn('BEN');
  answer();
  await device.advance(MINUTE_MS);
  // The answer carries BEN's credentials while the change is ANNA's, so it has to stay unsent.
  expect(server.requests).toEqual([]);
});

test('a database that dies under the running app loses nothing, and the queue goes on by itself', async () => {
  const { device, server, app } = await setUp();
  for (let number = 1; number <= 50; number++) {
    await app.update(save(number), 'A1');
    // Each turn lets pending promises move one step. The first round kills the worker after 1 turn
    // and the last after 50, so the loss strikes at many different steps of storing and sending.
    for (let turns = number; turns > 0; turns--) await null;
    device.killWorker(); // sooner or later while the queue waits for it
    await device.advance(2 * MINUTE_MS);
    // No sync is called here: within two minutes the queue has to recover and empty itself.
    expect(await app.queue.getEvents('A1')).toEqual([]);
  }
  // Counts different keys, not saves. A worker that dies before the sending is recorded may cause
  // a change to arrive twice, which this test allows; a missing one it does not.
  expect(new Set(arrived(server)).size).toBe(50);
});

test('an upload is stored without its file, which is put in when it is sent', async () => {
  const { device, server, app } = await setUp();
  const { uploadFileInterceptor } = await import('./uploadFileInterceptor');
  const file = { type: 'KABRO_FILE_TO_BASE64', info: { localURL: 'photo.jpg' } } as const;
  // A failure while the file is put in stops the queue like a refusal, with the error's message as
  // the response.
  uploadFileInterceptor.registerFunction(async () => {
    throw new Error('photo.jpg is gone');
  });
  const heard = listen(app);
  await app.update(save(1), 'A1', '', file);
  await device.advance(MINUTE_MS);
  expect(heard).toMatchObject([['SYNC_STOPPED_ON_ERROR', 'A1', {}, { Error: 'photo.jpg is gone' }]]);

  // Takes the place of the failing function. It writes the description into the key, so the
  // server's save reveals what was kept with the change.
  uploadFileInterceptor.registerFunction(async (options, description) => ({
    ...options,
    data: { ...Object(options.data), PrimaryKey: JSON.stringify(description?.info) },
  }));
  await app.queueManager.syncAllWithSyncStatusError();
  await device.advance(MINUTE_MS);
  expect(arrived(server)).toEqual(['{"localURL":"photo.jpg"}']);
});

test('no setting makes a loop run without a pause', async () => {
  const { device, server, app } = await setUp();
  // With so many polls allowed, the change stays pending through all four intervals and does not
  // time out in between.
  await app.settings.set('transactionPollCount', '1000000');
  server.fate = () => 'pending';
  await app.update(save(1), 'A1');
  for (const interval of ['0', '-5', 'soon', '']) {
    await app.settings.set('transactionPollRetryInterval', interval);
    const before = server.requests.length;
    await device.advance(10_000);
    // Fewer than 110 requests in 10,000 ms means a pause of some 91 ms or more on average,
    // whatever the setting says.
    expect(server.requests.length - before).toBeLessThan(110);
  }
});

test('on a full disk everything confirmed stays, and later changes are taken again', async () => {
  const { device, server, app } = await setUp();
  device.setConnection('none');
  await app.update(save(1), 'A1');
  const { rows } = await app.database().exec('PRAGMA page_count');
  // Caps the file at its present size, so SQLite reports a full disk as soon as it needs another
  // page.
  await app.database().exec(`PRAGMA max_page_count = ${Number(rows[0]?.page_count)}`);
  // 100,000 characters do not fit into what is free in the existing pages, as a small change
  // might.
  const large = save(2, 'A1', { headers: { note: 'x'.repeat(100_000) } });
  // The caller has to hear of the failure, because this change is not queued: one event remains,
  // and A1-2 never arrives.
  await expect(app.update(large, 'A1')).rejects.toThrow('full');
  expect(await app.queue.getEvents('A1')).toHaveLength(1);

  await app.database().exec('PRAGMA max_page_count = 100000');
  await app.update(save(3), 'A1');
  device.setConnection('wifi');
  await device.advance(MINUTE_MS);
  expect(arrived(server)).toEqual(['A1-1', 'A1-3']);
});

test('a change that the server took while the disk was full is not sent again and again', async () => {
  const { device, server, app } = await setUp();
  const heard = listen(app);
  // With query_only on, SQLite still reads but refuses each write.
  const setFull = (isFull: boolean) => app.database().exec(`PRAGMA query_only = ${isFull}`);
  device.fetch = async (request) => {
    // The switch comes after the change is stored and before the server gets it, so what fails is
    // recording that it was sent.
    await setFull(true);
    return server.fetch(request);
  };
  await app.update(save(1), 'A1');
  await device.advance(10 * MINUTE_MS);
  // Nothing is announced for ten minutes, as the result cannot be stored yet.
  expect(heard).toEqual([]);
  await setFull(false);
  device.fetch = server.fetch;
  await device.advance(2 * MINUTE_MS);
  // The exact list also rules out a second save: once writing works, the change is finished
  // without being sent anew, and announced once.
  expect(arrived(server)).toEqual(['A1-1']);
  expect(heard).toHaveLength(1);
  expect(await app.queue.getEvents('A1')).toEqual([]);
});
