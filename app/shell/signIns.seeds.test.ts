import type { Script } from 'node:vm';
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { beforeAll } from 'vitest';
import { loadApp } from './testing/day/loadApp';
import { liveSignedIn, SEEDS_OF_ALL_SIGN_INS } from './testing/day/signIns';

let app: Script;

beforeAll(async () => {
  app = await loadApp();
}, 120_000);

testSeeds('a day ends the same however its technician signs in', seedsUpTo(SEEDS_OF_ALL_SIGN_INS), (seed) =>
  liveSignedIn(seed, app),
);
