export interface Clock {
  /** The time in epoch milliseconds. */
  now(): number;
  wait(delayMs: number): Promise<void>;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  wait: (delayMs) => new Promise((resolve) => setTimeout(resolve, delayMs)),
};
