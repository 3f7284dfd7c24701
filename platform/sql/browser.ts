import type { SqlCall } from './engine';
import { sqlError } from './errors';
import type { SqlAnswer, SqlRequest, WorkerMessage, WorkerNews } from './messages';

interface Caller {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

/** One worker for the page. Calls made together travel as one message, and so do their answers. */
export function startSqlWorker(onNews: (news: WorkerNews) => void = () => undefined): SqlCall {
  const worker = new Worker(new URL('./sql.worker.ts', import.meta.url), { type: 'module' });
  const callers = new Map<number, Caller>();
  let lastId = 0;
  let requests: SqlRequest[] = [];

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

  worker.addEventListener('message', ({ data }: MessageEvent<WorkerMessage>) => {
    if (data.kind === 'answers') data.answers.forEach(settle);
    else onNews(data);
  });
  worker.addEventListener('error', (event) => {
    // It did not load, or died: nobody would ever answer.
    const message = `The database has stopped: ${event.message || 'its program did not load'}`;
    for (const id of [...callers.keys()]) settle({ id, error: message, code: undefined });
    onNews({ kind: 'failed', message });
  });

  return (op, name, ...args) =>
    new Promise((resolve, reject) => {
      const id = ++lastId;
      callers.set(id, { resolve, reject } as Caller);
      if (requests.push({ id, op, name, args } as SqlRequest) === 1) queueMicrotask(send);
    });
}
