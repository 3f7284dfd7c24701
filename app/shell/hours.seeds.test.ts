// Random days on which status and time are entered in any order.
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { allowAnyTime, HOURS_STEPS, wrongSpans } from './testing/day/hours';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

/** Each way of dealing with a second started job, with automatic reports and without. */
const DAYS = ['0', '1', '2'].flatMap((AllowParallelOperation) =>
  [true, false].map(
    (isAutomatic): KindOfDay => ({
      faults: [],
      screen: 'tablet',
      steps: HOURS_STEPS,
      settings: { AllowParallelOperation, autoreporttime: String(isAutomatic) },
      prepare: allowAnyTime,
      law: wrongSpans(isAutomatic),
    }),
  ),
);

testSeeds('the office has the hours that were meant, each once', seedsUpTo(DAYS.length), (seed) =>
  liveThrough(seed, app, DAYS),
);
