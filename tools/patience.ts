// How long a test waits, for which a busy machine is no fault.
import { afterAll, vi } from 'vitest';

/** How long something may take to come true. One second is soon gone on a busy machine. */
const timeout = 30_000;
const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options = { timeout }) => waitFor(callback, options);
vi.waitUntil = (callback, options = { timeout }) => waitUntil(callback, options);
if (typeof document !== 'undefined') {
  const { configure } = await import('@testing-library/dom');
  configure({ asyncUtilTimeout: timeout });
}

// The app loads some screens ahead. If a file's environment went while they still come, the whole run would fail, though
// all tests have passed.
afterAll(() => vi.dynamicImportSettled());
