// Random days on which more and more of a part is used, or given back, while the office books it whenever it likes.
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { beginReturns, beginUse, officeBooks, USING_STEPS, wronglyBooked } from './testing/day/usedParts';

const app = await loadApp();

const DAYS = [beginUse, beginReturns].flatMap((prepare) =>
  ([[], ['there is no network']] as const).map(
    (faults): KindOfDay => ({
      ...{ faults, prepare, steps: USING_STEPS, others: officeBooks, law: wronglyBooked },
      // What is read, sent and read again within one millisecond has no order, and the form would show what stood there before.
      hasDelays: true,
    }),
  ),
);

testSeeds('each part that was used or given back is booked once', seedsUpTo(12), (seed) =>
  liveThrough(seed, app, DAYS),
);
