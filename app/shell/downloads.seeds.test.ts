import type { Script } from 'node:vm';
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { beforeAll } from 'vitest';
import { takeAlong } from './testing/day/downloads';
import { loadApp } from './testing/day/loadApp';

let app: Script;
beforeAll(async () => {
  app = await loadApp();
}, 120_000);

testSeeds('what is marked as available offline is there', seedsUpTo(8), (seed) => takeAlong(seed, app));
