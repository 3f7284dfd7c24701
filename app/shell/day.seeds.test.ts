import type { Script } from 'node:vm';
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { beforeAll } from 'vitest';
import { liveThrough, SEEDS_OF_ALL_FAULTS } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';

let app: Script;

beforeAll(async () => {
  app = await loadApp();
}, 120_000);

testSeeds('the office ends with what the technician has done', seedsUpTo(SEEDS_OF_ALL_FAULTS), (seed) =>
  liveThrough(seed, app),
);
