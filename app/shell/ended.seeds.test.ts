/*
 * Lives through one simulated day for each seed, in two groups: in one the app ends amid typing,
 * in the other jobs end. Both groups share one app, loaded once beforehand.
 */
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { liveThroughEnds, SEEDS_OF_ENDED_DAYS } from './testing/day/endedDay';
import { endWithEntries, SEEDS_OF_ENDED_JOBS } from './testing/day/endedJob';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

testSeeds(
  'what was typed is there when the app was ended, at its own record and nowhere else',
  seedsUpTo(SEEDS_OF_ENDED_DAYS),
  (seed) => liveThroughEnds(seed, app),
);

testSeeds(
  'no job ends before what was typed for it is saved or given up',
  seedsUpTo(SEEDS_OF_ENDED_JOBS),
  (seed) => endWithEntries(seed, app),
);
