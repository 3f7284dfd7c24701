export interface Clock {
  /** Epoch ms. */
  now(): number;
  wait(delayMs: number): Promise<void>;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  wait: (delayMs) => new Promise((resolve) => setTimeout(resolve, delayMs)),
};
