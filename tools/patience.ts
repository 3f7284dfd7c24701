// How long a test waits for something to come true. A busy machine is no fault, and one second is soon gone on it.
import { vi } from 'vitest';

const timeout = 30_000;
const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options = { timeout }) => waitFor(callback, options);
vi.waitUntil = (callback, options = { timeout }) => waitUntil(callback, options);
if (typeof document !== 'undefined') {
  const { configure } = await import('@testing-library/dom');
  configure({ asyncUtilTimeout: timeout });
}
