// Random days on which goods come in many deliveries.
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { receivingDays } from './testing/day/receiving';

const app = await loadApp();

const FAULTS = ['there is no network', 'answers are lost', 'answers are late'] as const;
/**
 * Pairs each fault with each kind of receiving day, so two kinds would give six days. The kind is
 * spread last, so faults of its own would replace the one listed here.
 */
const DAYS = FAULTS.flatMap((fault) =>
  receivingDays.map((kind): KindOfDay => ({ faults: [fault], ...kind })),
);

testSeeds('each piece that was received is booked once', seedsUpTo(6), (seed) =>
  liveThrough(seed, app, DAYS),
);
