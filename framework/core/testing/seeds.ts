import { Worker } from 'node:worker_threads';
import { test } from 'vitest';

/** One run takes a fraction of a second, and some seconds on a very busy machine. */
const PATIENCE_MS = 60_000;

/**
 * The watchdog is a thread of its own: a run that spins lets no timer of the test's thread fire, and cannot be stopped
 * but with its process.
 */
const WATCHDOG = `
  const { parentPort, workerData } = require('node:worker_threads');
  let timer;
  parentPort.on('message', (lastWords) => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      require('node:fs').writeSync(2, lastWords);
      process.kill(process.pid, 'SIGKILL');
    }, workerData);
  });`;

/** The seeds from 1 to `count`, or those that the environment asks for: SEEDS=17 or SEEDS=1-10000. */
export function seedsUpTo(count: number): number[] {
  const [first = 1, last = first] = (process.env.SEEDS || `1-${count}`).split('-').map(Number);
  return Array.from({ length: last - first + 1 }, (_, index) => first + index);
}

/** Declares a test that makes one run for each seed. A seed that fails or hangs prints itself. */
export function testSeeds(
  name: string,
  seeds: readonly number[],
  run: (seed: number) => Promise<void>,
): void {
  test.runIf(seeds.length)(`${name} in ${seeds.length} runs`, { timeout: 0 }, async ({ onTestFinished }) => {
    const watchdog = new Worker(WATCHDOG, { eval: true, workerData: PATIENCE_MS });
    onTestFinished(async () => void (await watchdog.terminate()));
    for (const seed of seeds) {
      watchdog.postMessage(`\n"${name}" hangs. Replay it with SEEDS=${seed}\n`);
      await run(seed).catch((error: unknown) => {
        throw new Error(`Replay it with SEEDS=${seed}`, { cause: error });
      });
    }
  });
}
