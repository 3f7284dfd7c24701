import type { SqlDatabase } from 'platform/sql/database';

export interface Secrets {
  get(key: string): string | null;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/** What the core asks of the device. Tests hand in their own, to stop the clock or lose an answer. */
export interface Environment {
  /** Gives the time in epoch ms. */
  now(): number;
  /** Gives a random number from 0 to 1. */
  random(): number;
  /** Gives the function that cancels it. */
  schedule(run: () => void, delayMs: number): () => void;
  fetch(request: Request): Promise<Response>;
  /** Fetches the app's own page from its web server, past everything that is kept of it. */
  ownPage(): Promise<Response>;
  openDatabase(name: string): Promise<SqlDatabase>;
  /** Keeps a damaged database under another name, which it gives; the next one opened under this name is empty. */
  setDatabaseAside(name: string): Promise<string>;
  /** 'none' when offline. */
  connectionType(): string;
  onConnectionChange(listener: () => void): void;
  /** Gives the free storage in bytes. */
  freeSpace(): Promise<number>;
  secrets: Secrets;
}

const missing = (what: string) => (): never => {
  throw new Error(`The environment has no ${what}: setEnvironment was not called`);
};

/** A browser's timer that is given more runs at once. */
const LONGEST_DELAY_MS = 2 ** 31 - 1;

/** Plain web standards; the page adds the device's own when it starts (`common/device/browserEnvironment`). */
export const environment: Environment = {
  now: () => Date.now(),
  random: () => Math.random(),
  schedule(run, delayMs) {
    const timer = setTimeout(run, Math.min(delayMs, LONGEST_DELAY_MS));
    return () => clearTimeout(timer);
  },
  fetch: (request) => fetch(request),
  // The service worker answers for the address without a query.
  ownPage: () => fetch(`/index.html?asked=${Date.now()}`, { cache: 'no-store' }),
  openDatabase: missing('database'),
  setDatabaseAside: missing('database'),
  connectionType: () => 'unknown',
  onConnectionChange: () => undefined,
  freeSpace: async () => Number.POSITIVE_INFINITY,
  secrets: {
    get: missing('protected store'),
    set: missing('protected store'),
    remove: missing('protected store'),
  },
};

export function setEnvironment(own: Partial<Environment>): void {
  Object.assign(environment, own);
}
