const REQUESTS_SIDE_BY_SIDE = 4;

let free = REQUESTS_SIDE_BY_SIDE;
const inLine: (() => void)[] = [];

/** Runs a step of a queue as soon as fewer than four others are running. */
export async function sideBySide<T>(job: () => Promise<T>): Promise<T> {
  if (free > 0) free--;
  else await new Promise<void>((resolve) => inLine.push(resolve));
  try {
    return await job();
  } finally {
    const next = inLine.shift();
    if (next) next();
    else free++;
  }
}
