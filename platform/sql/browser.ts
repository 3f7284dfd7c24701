import type { SqlCall } from './engine';
import { sqlError } from './errors';
import type { SqlAnswer, SqlRequest, WorkerMessage } from './messages';

/** How long a page that is left gives its worker for what this has been asked to do. */
const LAST_WORK_MS = 100;

interface Caller {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

/** Hears what becomes of a worker. */
export interface WorkerListener {
  /** Another window holds the databases. */
  waiting?(): void;
  ready?(): void;
  /** The worker never answers again. Called before the calls that wait for an answer are rejected. */
  stopped?(error: Error): void;
}

/**
 * A worker that the page's own markup has started before any script of the app was there, with the events that it has sent
 * since. A built app has one: every start waits for the databases.
 */
interface EarlyWorker {
  readonly worker: Worker;
  readonly events: readonly Event[];
}
declare global {
  var earlySqlWorker: EarlyWorker | undefined;
}

function takeWorker(): EarlyWorker {
  const early = globalThis.earlySqlWorker;
  globalThis.earlySqlWorker = undefined;
  if (early) early.worker.onmessage = early.worker.onerror = null;
  return (
    early ?? {
      worker: new Worker(new URL('./sql.worker.ts', import.meta.url), { type: 'module' }),
      events: [],
    }
  );
}

/** Starts the page's one SQL worker. Calls made together travel as one message, and so do their answers. */
export function startSqlWorker(listener: WorkerListener = {}): SqlCall {
  const { worker, events } = takeWorker();
  const callers = new Map<number, Caller>();
  let lastId = 0;
  let requests: SqlRequest[] = [];
  let death: Error | undefined;

  const settle = (answer: SqlAnswer): void => {
    const caller = callers.get(answer.id);
    callers.delete(answer.id);
    if (!('error' in answer)) caller?.resolve(answer.value);
    else if (answer.code === undefined) caller?.reject(new Error(answer.error));
    else caller?.reject(sqlError(answer.error, answer.code));
  };

  const send = (): void => {
    const together = requests;
    requests = [];
    try {
      worker.postMessage(together);
    } catch {
      // One holds a value that cannot travel; the others must not wait for ever because of it.
      for (const request of together) {
        try {
          worker.postMessage([request]);
        } catch (error) {
          settle({ id: request.id, error: String(error), code: undefined });
        }
      }
    }
  };

  const end = (message: string): void => {
    if (death) return;
    death = new Error(message);
    worker.terminate(); // after an error it may still live, and hold the files
    listener.stopped?.(death);
    for (const { reject } of callers.values()) reject(death);
    callers.clear();
  };

  worker.addEventListener('message', ({ data }: MessageEvent<WorkerMessage>) => {
    switch (data.kind) {
      case 'answers':
        return data.answers.forEach(settle);
      case 'waiting':
        return listener.waiting?.();
      case 'failed':
        return end(data.message);
      case 'ready':
        void navigator.locks.request(data.lifeLock, () => end('The database has stopped: its worker died'));
        return listener.ready?.();
    }
  });
  worker.addEventListener('error', ({ message }) =>
    end(`The database has stopped: ${message || 'its program did not load'}`),
  );
  // Some browsers keep a page that is left for their back button, and its worker with the lock on the databases: the app
  // would never start again elsewhere. Without its worker the page is of no use, and is loaded anew when it comes back.
  addEventListener('pagehide', ({ persisted }) => {
    if (!persisted || death) return;
    const end = performance.now() + (callers.size ? LAST_WORK_MS : 0);
    while (performance.now() < end); // an answer would come too late to be heard
    death = new Error('The page has been left');
    worker.terminate();
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) location.reload();
  });
  // Not at once: whoever listens may want to use what this function gives.
  if (events.length)
    queueMicrotask(() => {
      for (const event of events) worker.dispatchEvent(event);
    });

  return (op, name, ...args) =>
    new Promise((resolve, reject) => {
      if (death) return reject(death);
      const id = ++lastId;
      callers.set(id, { resolve, reject } as Caller);
      if (requests.push({ id, op, name, args } as SqlRequest) === 1) queueMicrotask(send);
    });
}
