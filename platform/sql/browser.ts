import type { SqlCall } from './database';

/** One worker for the page; every call is a message and its answer. */
export function startSqlWorker(): SqlCall {
  const worker = new Worker(new URL('./sql.worker.ts', import.meta.url), { type: 'module' });
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  let last = 0;
  worker.addEventListener('message', (event: MessageEvent<{ id: number; ok?: unknown; error?: string }>) => {
    const { id, ok, error } = event.data;
    const call = waiting.get(id);
    waiting.delete(id);
    if (error === undefined) call?.resolve(ok);
    else call?.reject(new Error(error));
  });
  return (op, name, ...a) =>
    new Promise((resolve, reject) => {
      waiting.set(++last, { resolve, reject });
      worker.postMessage({ id: last, op, a: [name, ...a] });
    });
}
