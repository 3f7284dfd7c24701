import { beforeAll, vi } from 'vitest';
import { bundled } from '../core/testing/bundled';
import { seedsUpTo, testSeeds } from '../core/testing/seeds';
import { journey, RequestWithoutSignal } from './testing/road/journey';
import type { LoadApp } from './testing/road/World';

let load: LoadApp;

beforeAll(async () => {
  load = await bundled(new URL('./testing/road/app.ts', import.meta.url));
  vi.stubGlobal('Request', RequestWithoutSignal);
  vi.stubGlobal('console', { ...console, error: () => undefined }); // the app logs every fault that it meets
});

// From the technician's save to the server's record and back: `testing/road/model` says what must hold.
testSeeds('every change arrives, or the device says that it has not', seedsUpTo(80), (seed) =>
  journey(seed, load),
);
