// The lock is held until this worker ends, so one window owns the data.
import { callEngine, type SqlCall, SqlEngine, type SqlOperation } from './engine';
import { SqlError } from './errors';
import type { SqlAnswer, SqlRequest, WorkerMessage } from './messages';

/** A window that is just closing, or reloading, needs a moment to let go. */
const PATIENCE_MS = 1000;

const say = (message: WorkerMessage): void => postMessage(message);
const textOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** The browser frees it when this worker dies, of which the page would hear nothing otherwise. */
const lifeLock = `platform-sql-${crypto.randomUUID()}`;
const forEver = new Promise<never>(() => undefined);

const ready = new Promise<SqlCall>((resolve, reject) => {
  const notice = setTimeout(() => say({ kind: 'waiting' }), PATIENCE_MS);
  const own = async (): Promise<void> => {
    clearTimeout(notice);
    const engine = await SqlEngine.create(true);
    await navigator.locks.request(lifeLock, () => {
      resolve(callEngine(engine));
      return forEver;
    });
  };
  navigator.locks.request('platform-sql', own).catch(reject);
});

ready.then(
  () => say({ kind: 'ready', lifeLock }),
  (error: unknown) => say({ kind: 'failed', message: textOf(error) }),
);

async function answer<Op extends SqlOperation>(request: SqlRequest<Op>): Promise<SqlAnswer> {
  const { id, op, name, args } = request;
  try {
    const call = await ready;
    return { id, value: await call(op, name, ...args) };
  } catch (error) {
    return { id, error: textOf(error), code: error instanceof SqlError ? error.code : undefined };
  }
}

addEventListener('message', async ({ data }: MessageEvent<SqlRequest[]>) => {
  say({ kind: 'answers', answers: await Promise.all(data.map(answer)) });
});
