import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { liveThroughEnds, SEEDS_OF_ENDED_DAYS } from './testing/day/endedDay';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

testSeeds(
  'what was typed is there when the app was ended, at its own record and nowhere else',
  seedsUpTo(SEEDS_OF_ENDED_DAYS),
  (seed) => liveThroughEnds(seed, app),
);
