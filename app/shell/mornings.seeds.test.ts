/*
 * Hands the seeds up to SEEDS_OF_ALL_MORNINGS to wakeUp, each with the one app loaded here and the
 * same two company set-ups.
 */
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { loadApp } from './testing/day/loadApp';
import { type Company, SEEDS_OF_ALL_MORNINGS, wakeUp } from './testing/day/mornings';

const app = await loadApp();

/**
 * Setting values are strings, 'false' and '1' included, while features are real booleans.
 */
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
