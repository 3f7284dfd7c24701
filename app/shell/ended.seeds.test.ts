import type { Script } from 'node:vm';
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { beforeAll } from 'vitest';
import { liveThroughEnds, SEEDS_OF_ENDED_DAYS } from './testing/day/endedDay';
import { loadApp } from './testing/day/loadApp';

let app: Script;
beforeAll(async () => {
  app = await loadApp();
}, 120_000);

testSeeds(
  'what was typed is there when the app was ended, at its own record and nowhere else',
  seedsUpTo(SEEDS_OF_ENDED_DAYS),
  (seed) => liveThroughEnds(seed, app),
);
