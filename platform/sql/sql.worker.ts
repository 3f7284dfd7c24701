// The worker that runs the SQL engine. It holds a lock until it ends, so that one window owns the data.
import { callEngine, type SqlCall, SqlEngine, type SqlOperation } from './engine';
import { SqlError } from './errors';
import type { SqlAnswer, SqlRequest, WorkerMessage } from './messages';

/** How long the lock may take before the page is told to wait. A window that closes or reloads needs a moment. */
const WAITING_NOTICE_MS = 1000;

const tellPage = (message: WorkerMessage): void => postMessage(message);
const textOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/** A lock that the browser frees when this worker dies, of which the page would hear nothing otherwise. */
const lifeLock = `platform-sql-${crypto.randomUUID()}`;
const forEver = new Promise<never>(() => undefined);

const ready = new Promise<SqlCall>((resolve, reject) => {
  const notice = setTimeout(() => tellPage({ kind: 'waiting' }), WAITING_NOTICE_MS);
  const startEngine = async (): Promise<void> => {
    clearTimeout(notice);
    const engine = await SqlEngine.create(true);
    await navigator.locks.request(lifeLock, () => {
      resolve(callEngine(engine));
      return forEver;
    });
  };
  navigator.locks.request('platform-sql', startEngine).catch(reject);
});

ready.then(
  () => tellPage({ kind: 'ready', lifeLock }),
  (error: unknown) => tellPage({ kind: 'failed', message: textOf(error) }),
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
  tellPage({ kind: 'answers', answers: await Promise.all(data.map(answer)) });
});
