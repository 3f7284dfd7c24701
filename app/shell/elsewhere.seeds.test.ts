// Random days on which answers take seconds, and the technician opens something else meanwhile.
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { DELETING_STEPS, SIGNING_STEPS, STEPS } from './testing/day/steps';

const app = await loadApp();

const faults = ['the technician is elsewhere by the time of the answer'] as const;
/**
 * The fault is the same on all days; steps, features and settings differ. The second kind takes
 * the usual steps with the additional checks on and no mandatory signature.
 */
const DAYS: readonly KindOfDay[] = [
  { faults, steps: STEPS },
  {
    faults,
    steps: STEPS,
    features: { AdditionalChecksOnWorkCompletionForTimeReports: true },
    settings: { techniciansignaturemandatory: 'false', customersignaturemandatory: 'false' },
  },
  { faults, steps: DELETING_STEPS },
  { faults, steps: SIGNING_STEPS },
];

// The number of seeds grows with the list: four kinds make eight, two for each kind.
testSeeds(
  'what was tapped is done to that, and to nothing that is open by the time of the answer',
  seedsUpTo(2 * DAYS.length),
  (seed) => liveThrough(seed, app, DAYS),
);
