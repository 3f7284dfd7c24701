// The lock is held until this worker ends, so one window owns the data.
import { SqlEngine } from './engine';

type Call = { id: number; op: 'open' | 'run' | 'close' | 'remove'; a: [string, ...unknown[]] };

const ready = new Promise<SqlEngine>((resolve, reject) => {
  void navigator.locks.request('platform-sql', () =>
    SqlEngine.create(true).then((engine) => {
      resolve(engine);
      return new Promise(() => undefined);
    }, reject),
  );
});

addEventListener('message', (event: MessageEvent<Call>) => {
  const { id, op, a } = event.data;
  void ready
    .then((engine) => (engine[op] as (...args: unknown[]) => unknown).apply(engine, a))
    .then(
      (ok) => postMessage({ id, ok }),
      (error: unknown) => postMessage({ id, error: error instanceof Error ? error.message : String(error) }),
    );
});
