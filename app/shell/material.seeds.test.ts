// Random days on which material is ordered, used, returned, corrected, and reported when the work is finished.
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { CORRECTING_STEPS } from './testing/day/correcting';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { emptyLines, fillWarehouses, MATERIAL_STEPS } from './testing/day/material';
import { STEPS, type Steps } from './testing/day/steps';

const app = await loadApp();

const USUAL = ['orderPart', 'correctLine', 'useInList'];
/**
 * The usual steps are picked by the name of their function, so a renamed function would drop out
 * here without an error.
 */
const steps: Steps = [
  ...[...STEPS, ...CORRECTING_STEPS].filter(([, take]) => USUAL.includes(take.name)),
  ...MATERIAL_STEPS,
];
/**
 * Without as const the screen would widen from 'tablet' to string.
 */
const shared = {
  steps,
  law: emptyLines,
  prepare: fillWarehouses,
  screen: 'tablet',
  settings: { seviceerrorreport: 'false', reportingsafetyinspectionmandatory: 'false' },
} as const;
/**
 * Both kinds of day share steps, law and settings, so the network is all that differs between
 * them.
 */
const DAYS: readonly KindOfDay[] = [
  { faults: [], ...shared },
  { faults: ['there is no network'], ...shared },
];

testSeeds('each line of material has the quantity that was given last', seedsUpTo(10), (seed) =>
  liveThrough(seed, app, DAYS),
);
