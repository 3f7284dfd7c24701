/** Takes two ways of doing the same thing in turns and gives the ratio of their medians. */
export async function compare(
  name: string,
  ways: {
    bare(): unknown;
    ours(): unknown;
    /** What the line calls the way `bare` when that is our own code too, as where a figure shows how cost grows. */
    beside?: string;
    rounds?: number;
    limit: number;
  },
): Promise<void> {
  const { bare, ours, beside = 'bare', rounds = 15, limit } = ways;
  const times: { bare: number[]; ours: number[] } = { bare: [], ours: [] };
  await bare(); // the first run of each warms up
  await ours();
  for (let round = 0; round < rounds; round++) {
    times.bare.push(await timeOf(bare));
    times.ours.push(await timeOf(ours));
  }
  const [a, b] = [median(times.bare), median(times.ours)];
  const ratio = b / a;
  console.log(
    `BENCH ${name}: ${b.toFixed(2)} ms, ${beside} ${a.toFixed(2)} ms, ${ratio.toFixed(2)} times (at most ${limit})`,
  );
  if (!(ratio <= limit))
    throw new Error(`${name} takes ${ratio.toFixed(2)} times as long, ${limit} are allowed`);
}

/** A way that measures by itself gives `{ ms }`. */
async function timeOf(run: () => unknown): Promise<number> {
  const start = performance.now();
  const own = (await run()) as { ms?: unknown } | undefined;
  return typeof own?.ms === 'number' ? own.ms : performance.now() - start;
}
const median = (times: readonly number[]): number =>
  times.toSorted((a, b) => a - b)[times.length >> 1] ?? Number.NaN;
