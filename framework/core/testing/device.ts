import { IDBFactory } from 'fake-indexeddb';
import type { SqlCall, SqlDatabase } from 'platform/sql/database';
import type { sqlError } from 'platform/sql/errors';
import { MemoryDevice } from 'platform/sql/memory';
import { vi } from 'vitest';
import type { setEnvironment } from '../environment';
import { randomFrom } from './random';

type Timer = { at: number; run: () => void };
/** The modules of one run of the app through which it meets the device. */
export interface Sockets {
  readonly setEnvironment: typeof setEnvironment;
  readonly SqlDatabase: typeof SqlDatabase;
  readonly sqlError: typeof sqlError;
}

const [SQLITE_IOERR, SQLITE_FULL] = [10, 13];
const WRITE = /^\s*(INSERT|UPDATE|DELETE)\b/;

const silence = (): Promise<never> => new Promise(() => undefined);
export const nextTurn = (): Promise<void> => new Promise((resolve) => setImmediate(resolve));

/**
 * A device in memory, on the real database engine. The app on it can be killed at any moment and started again
 * on what it had stored by then. Time stands still until the test moves it; the test is the server.
 *
 *   const device = await createDevice();
 *   device.fetch = async () => Response.json({});
 *   const { read } = await device.start(() => import('../read/read'));
 */
export async function createDevice(seed = 1) {
  const databases = await MemoryDevice.create();
  const secrets = new Map<string, string>();
  let run = 0;
  let timers: Timer[] = [];
  let connectionListeners: (() => void)[] = [];
  let callsLeft = Number.POSITIVE_INFINITY;
  let activity = 0;
  let killWorker = (): void => undefined;

  const device = {
    now: Date.UTC(2026, 0, 5, 8),
    connection: 'wifi',
    freeSpace: 1e10,
    /** Where a page stores files. */
    files: new IDBFactory(),
    /** The server. An answer that is lost: give a promise that never settles. */
    fetch: (_request: Request): Promise<Response> => Promise.reject(new TypeError('Failed to fetch')),
    /** The web server that the app comes from. */
    ownPage: async (): Promise<Response> => new Response('<div id="react"></div>'),

    /** The app draws from it too. */
    random: randomFrom(seed),
    /** Turns of the event loop that the next answer of the databases takes, as one from their worker does. */
    lag: undefined as (() => number) | undefined,
    /** Asked at each write to a database. True: the disk takes nothing of it. */
    isDiskFull: (): boolean => false,
    /** Asked at each read of a database. True: the disk gives nothing of it. */
    isUnreadable: (_sql: string): boolean => false,
    isRunning: false,

    /** Kills a running app, then opens the core in modules of its own and gives what `load` imports. */
    start<T>(load: () => Promise<T>): Promise<T> {
      return device.startBare(async () => {
        const { openCoreDatabase } = await import('../database/database');
        const { settings } = await import('../settings');
        await openCoreDatabase();
        await settings.load({ endpointUrl: 'https://server.test/REST' });
        return load();
      });
    },
    /** Does the same, and leaves it to `load` to open the core. */
    async startBare<T>(load: () => Promise<T>): Promise<T> {
      device.kill();
      vi.resetModules();
      const { setEnvironment } = await import('../environment');
      const { SqlDatabase } = await import('platform/sql/database');
      const { sqlError } = await import('platform/sql/errors');
      device.plugIn({ setEnvironment, SqlDatabase, sqlError });
      return load();
    },

    /** Kills a running app, and hands the device to one that has opened nothing yet. */
    plugIn(sockets: Sockets): void {
      device.kill();
      device.isRunning = true;
      setUp(run, sockets);
    },

    /** The killed app hears nothing more; what it had not committed is gone. */
    kill(): void {
      run++;
      device.isRunning = false;
      callsLeft = Number.POSITIVE_INFINITY;
      timers = [];
      connectionListeners = [];
      databases.kill();
    },
    /** The app's next `calls` calls into the database still take effect; the answer to the last one is not heard. */
    killAfter(calls: number): void {
      callsLeft = calls;
    },

    /** The databases' worker alone: the app lives on and gets another one. */
    killWorker: (): void => killWorker(),

    /** Kills the app, and zeroes the page that `choose` picks from those of these indexes, or tables with theirs. */
    async damage(file: string, tables: readonly string[], choose: (pages: number[]) => number | undefined) {
      device.kill();
      const call = databases.start();
      await call('open', file);
      const pages = `SELECT pageno FROM dbstat JOIN sqlite_schema USING(name)
        WHERE EXISTS(SELECT 1 FROM json_each(?) WHERE value IN (tbl_name, name)) ORDER BY name, path`;
      const { rows } = await call('run', file, pages, [[JSON.stringify(tables)]]);
      if (!rows.length) return;
      const page = [[choose(rows.map(({ pageno }) => Number(pageno))) ?? 0]];
      const zero = 'UPDATE sqlite_dbpage SET data = zeroblob(length(data)) WHERE pgno = ?';
      await call('run', file, zero, page);
      // A rollback makes the engine forget what it knew of the page.
      await call('run', file, 'BEGIN');
      await call('run', file, zero, page);
      await call('run', file, 'ROLLBACK');
    },

    /** Sets the clock back. Timers keep their lengths, as a browser's do. */
    setClockBack(ms: number): void {
      device.now -= ms;
      for (const timer of timers) timer.at -= ms;
    },
    /** Resolves after so long on the device's clock, unless the app is killed before. */
    wait: (ms: number): Promise<void> =>
      new Promise((resolve) => timers.push({ at: device.now + ms, run: resolve })),

    setConnection(connection: string): void {
      device.connection = connection;
      for (const listener of connectionListeners) listener();
    },

    /** Moves the clock, timer by timer, and lets all work come to rest in between. */
    async advance(ms = 0): Promise<void> {
      const end = device.now + ms;
      await settle();
      for (let next = nextTimer(end); next; next = nextTimer(end)) {
        device.now = Math.max(device.now, next.at);
        timers = timers.filter((timer) => timer !== next);
        next.run();
        await settle();
      }
      device.now = end;
    },
  };

  const nextTimer = (end: number): Timer | undefined =>
    timers.filter(({ at }) => at <= end).sort((one, other) => one.at - other.at)[0];

  async function settle(): Promise<void> {
    for (let seen = -1, quiet = 0; quiet < 3; quiet = seen === activity ? quiet + 1 : 0) {
      seen = activity;
      await nextTurn();
    }
  }

  /** Makes the function that holds one worker's answers back by the device's lag. They keep their order. */
  function createLag() {
    let last: Promise<unknown> = Promise.resolve();
    return <T>(answer: Promise<T>): Promise<T> => {
      if (!device.lag) return answer;
      const turns = device.lag();
      last = Promise.allSettled([last, answer]).then(async () => {
        for (let left = turns; left > 0; left--, activity++) await nextTurn();
      });
      return last.then(() => answer);
    };
  }

  function setUp(own: number, { setEnvironment, SqlDatabase, sqlError }: Sockets): void {
    const isAlive = () => own === run;

    /** Passes an answer on, unless the app was killed before it came. */
    async function heard<T>(answer: Promise<T>): Promise<T> {
      activity++;
      const [outcome] = await Promise.allSettled([answer]);
      activity++;
      if (!isAlive()) return silence();
      if (outcome.status === 'fulfilled') return outcome.value;
      const { message, code } = outcome.reason as { message: string; code?: unknown };
      // In the classes of this run, as they come from the worker.
      throw typeof code === 'number' ? sqlError(message, code) : outcome.reason;
    }
    let call = startWorker();
    function startWorker(): SqlCall {
      const engine = databases.start();
      const lagging = createLag();
      /**
       * The reject functions of the database calls that are not answered yet: a worker that dies fails them all. Calls that
       * raced against one promise of its death would keep every answer in memory as long as it lives.
       */
      const waiting = new Set<(error: Error) => void>();
      let death: Error | undefined;
      const unlessItDies = <T>(answer: Promise<T>): Promise<T> =>
        new Promise((resolve, reject) => {
          if (death) reject(death);
          waiting.add(reject);
          void answer.then(resolve, reject).then(() => waiting.delete(reject));
        });
      killWorker = () => {
        databases.kill();
        const dead = call;
        call = startWorker();
        SqlDatabase.moveAll(dead, Promise.resolve(call));
        death = new Error('The database has stopped');
        for (const fail of waiting) fail(death);
      };
      return (op, name, ...args) => {
        if (!isAlive()) return silence();
        const isRefused =
          (op === 'batch' || (op === 'run' && WRITE.test(String(args[0])))) && device.isDiskFull();
        const isUnreadable =
          op === 'run' && !WRITE.test(String(args[0])) && device.isUnreadable(String(args[0]));
        const done = isRefused
          ? Promise.reject(sqlError('The disk is full', SQLITE_FULL))
          : isUnreadable
            ? Promise.reject(sqlError('disk I/O error', SQLITE_IOERR))
            : engine(op, name, ...args);
        const answer = heard(unlessItDies(lagging(done)));
        if (--callsLeft <= 0) device.kill();
        return answer;
      };
    }

    setEnvironment({
      now: () => device.now,
      random: device.random,
      schedule(job, delayMs) {
        const timer = { at: device.now + delayMs, run: job };
        if (isAlive()) timers.push(timer);
        return () => {
          timers = timers.filter((other) => other !== timer);
        };
      },
      fetch: (request) => (isAlive() ? heard(device.fetch(request)) : silence()),
      ownPage: () => (isAlive() ? heard(device.ownPage()) : silence()),
      openDatabase: (name) => SqlDatabase.open(call, name),
      setDatabaseAside: (name) => SqlDatabase.setAside(call, name),
      connectionType: () => device.connection,
      onConnectionChange: (listener) => {
        if (isAlive()) connectionListeners.push(listener);
      },
      freeSpace: async () => device.freeSpace,
      secrets: {
        get: (key) => secrets.get(key) ?? null,
        set: async (key, value) => {
          if (isAlive()) secrets.set(key, value);
        },
        remove: async (key) => {
          if (isAlive()) secrets.delete(key);
        },
      },
    });
  }

  return device;
}

export type Device = Awaited<ReturnType<typeof createDevice>>;
