import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { loadApp } from './testing/day/loadApp';
import { liveSignedIn, SEEDS_OF_ALL_SIGN_INS } from './testing/day/signIns';

const app = await loadApp();

testSeeds('a day ends the same however its technician signs in', seedsUpTo(SEEDS_OF_ALL_SIGN_INS), (seed) =>
  liveSignedIn(seed, app),
);
