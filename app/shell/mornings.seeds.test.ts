import type { Script } from 'node:vm';
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { beforeAll } from 'vitest';
import { loadApp } from './testing/day/loadApp';
import { type Company, SEEDS_OF_ALL_MORNINGS, wakeUp } from './testing/day/mornings';

let app: Script;

beforeAll(async () => {
  app = await loadApp();
}, 120_000);

const COMPANIES: readonly Company[] = [
  { settings: { autoreporttime: 'true', timereportstravellabor: '', AllowParallelOperation: '1' } },
  {
    settings: { reportingsafetyinspectionmandatory: 'false', AllowParallelOperation: '1' },
    features: { AllowRemarksAgainstSafetyCheckTasks: true },
    rights: { ServiceLine: ['read'] },
  },
];

testSeeds('work goes by the same rules when they come late', seedsUpTo(SEEDS_OF_ALL_MORNINGS), (seed) =>
  wakeUp(seed, app, COMPANIES),
);
