// The engine's own files with its usual settings, in a worker as it wants them.
const worker = new Worker(new URL('plainDatabase.worker.ts', import.meta.url), { type: 'module' });
await new Promise((resolve) => worker.addEventListener('message', resolve));
performance.mark('ready');
