/*
 * Hands each seed to `takeAlong`, all with the one app loaded beforehand.
 */
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { takeAlong } from './testing/day/downloads';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

testSeeds('what is marked as available offline is there', seedsUpTo(8), (seed) => takeAlong(seed, app));
