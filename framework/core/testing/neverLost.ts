/*
 * Plays random weeks of work for one seed against a model server and checks that no save is lost
 * or out of order. A save counts as confirmed when the promise of its `create` resolves, and the
 * checks for loss demand no others. After the random steps each confirmed save must be in a queue
 * or on the server; once the troubles have ended, it must be on the server. The steps share `user`
 * and `app`, so a restart must replace `app` for those that follow.
 */
import { expect } from 'vitest';
import { createDevice } from './device';
import { type Fate, ModelServer, type Save, startApp } from './modelServer';
import { seedsUpTo, testSeeds } from './seeds';

const USERS = ['ANNA', 'BEN'];
const QUEUES = ['Q1', 'Q2', 'Q3', 'Q4'];
const TROUBLES: readonly Fate[] = [
  'unauthorized',
  'refused',
  'broken',
  'unreachable',
  'unheard',
  'failing',
  'pending',
];
const STEPS = 200;
const HOUR_MS = 3_600_000;
const keysOf = (saves: readonly Save[]): string[] => saves.map(({ PrimaryKey }) => PrimaryKey);

/** Nobody waits for it. When the database dies meanwhile, nobody knows whether it was done. */
const tap = (work: Promise<unknown>): void => void work.catch(() => undefined);

/** A technician's worst weeks: all that can go wrong does, at random moments. */
async function run(seed: number): Promise<void> {
  const device = await createDevice(seed);
  const pick = <T>(list: readonly T[]): T => list[Math.floor(device.random() * list.length)] as T;
  let troubles = 0.2;
  // `troubles` is read at each call, so that setting it to 0 later ends them on this same server.
  const server = new ModelServer(() => (device.random() < troubles ? pick(TROUBLES) : 'ok'), device.random);
  device.fetch = server.fetch;

  let user = 'ANNA';
  let app = await startApp(device, user);
  const made = new Map<string, number>();
  const confirmed: Save[] = [];

  const change = (): void => {
    const queueId = pick(QUEUES);
    // Counted for each user and queue, whether or not the save succeeds: ANNA's third change in Q2
    // is ANNA-Q2-3.
    const number = (made.get(user + queueId) ?? 0) + 1;
    made.set(user + queueId, number);
    const save: Save = { PrimaryKey: `${user}-${queueId}-${number}`, user, queueId, number };
    const options = { urlResource: '/ServiceLine/Save', data: save, zelk: { cache: device.random() < 0.3 } };
    const dependedQueueId = device.random() < 0.2 ? pick(QUEUES) : '';
    tap(app.create(options, queueId, dependedQueueId).then(() => confirmed.push(save)));
  };
  const killAndReopen = async (): Promise<void> => {
    device.killAfter(1 + Math.floor(device.random() * 12));
    for (const _ of QUEUES) change();
    await device.advance(5_000);
    app = await startApp(device, user);
  };
  /** Less than the app has to do. */
  const moment = async (): Promise<void> => {
    // A fraction counts as a whole turn: 2.5 gives three, at 2.5, 1.5 and 0.5.
    for (let turns = device.random() * 20; turns > 0; turns--)
      await new Promise((resolve) => setImmediate(resolve));
  };
  const killWorker = async (): Promise<void> => {
    change();
    for (let turns = device.random() * 100; turns > 0; turns--) await null; // in the middle of some question
    device.killWorker();
  };
  const signInAs = async (next: string): Promise<void> => {
    user = next;
    void app.signIn(next);
    await device.advance();
  };
  const handOver = async (): Promise<void> => {
    change();
    await moment(); // it is on its way
    await signInAs(pick(USERS));
  };
  const steps: readonly [weight: number, step: () => unknown][] = [
    [3, change],
    [3, () => device.advance(Math.floor(device.random() * 30_000))],
    [1.5, () => device.setConnection(pick(['none', 'wifi']))],
    [1, () => tap(app.queueManager.syncAllWithSyncStatusError())],
    [1, () => tap(app.queue.sync(pick(QUEUES)))],
    [0.4, handOver],
    [0.15, killAndReopen],
    [0.2, killWorker],
    [0.2, () => (device.now -= 600_000)], // someone sets the clock
  ];
  const lots = steps.reduce((sum, [weight]) => sum + weight, 0);
  for (let count = 0; count < STEPS; count++) {
    let lot = device.random() * lots;
    // Takes the weights off the lot until it falls below 0. A lot of 6.2 becomes 3.2, then 0.2,
    // then -1.3, which picks the third step, the connection.
    const step = steps.find(([weight]) => {
      lot -= weight;
      return lot < 0;
    });
    await step?.[1]();
  }

  app = await startApp(device, user);
  const queued: Save[] = [];
  for (const next of USERS) {
    await signInAs(next);
    for (const { events } of await app.queue.getCurrentState()) {
      queued.push(...events.map(({ postData }) => postData as Save));
    }
  }
  // The server's saves are looked at after the queues. A save that leaves its queue in between is
  // then found in at least one of them; the other way round it could be missed in both.
  const there = new Set(keysOf([...queued, ...server.saves]));
  expect(keysOf(confirmed).filter((key) => !there.has(key))).toEqual([]);

  // In the end everything works. Stopped queues are resent; what comes then needs nobody's help.
  troubles = 0;
  device.setConnection('wifi');
  for (const next of USERS) {
    await signInAs(next);
    for (const _ of [...QUEUES, 'and what waited for them']) {
      void app.queueManager.syncAllWithSyncStatusError();
      await device.advance(HOUR_MS);
    }
    // No resend follows these changes, so the empty queues below show that they left by
    // themselves.
    for (const _ of QUEUES) {
      change();
      await moment();
    }
    await device.advance(HOUR_MS);
    expect(await app.queue.getCurrentState()).toEqual([]);
  }
  const arrived = new Set(keysOf(server.saves));
  expect(keysOf(confirmed).filter((key) => !arrived.has(key))).toEqual([]);
  expect(server.misattributed).toEqual([]);
  for (const name of made.keys()) {
    const order = server.saves
      .filter((save) => save.user + save.queueId === name)
      .map(({ number }) => number);
    // Repeats and gaps pass, a step back does not: 1, 2, 2, 4 is in order, 1, 3, 2 is not.
    expect(order).toEqual(order.toSorted((a, b) => a - b));
  }
}

const SEEDS = 200;
const SHARES = 4;

/** Each share stands in a file of its own, so that they run side by side. */
export function testShare(share: number): void {
  // Share 1 takes 1, 5, 9 and so on up to 197. When SEEDS asks for 17 alone, the other shares get
  // an empty list and their test is skipped.
  const seeds = seedsUpTo(SEEDS).filter((seed) => seed % SHARES === share % SHARES);
  testSeeds('nothing is lost', seeds, run);
}
