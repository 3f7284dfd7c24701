// Random days on which more and more of a part is used, or given back, while the office books it whenever it likes.
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { beginReturns, beginUse, officeBooks, USING_STEPS, wronglyBooked } from './testing/day/usedParts';

const app = await loadApp();

const daysOf = (...kinds: readonly Pick<KindOfDay, 'faults' | 'isBadAllDay'>[]): KindOfDay[] =>
  [beginUse, beginReturns].flatMap((prepare) =>
    kinds.map((kind) => ({
      ...{ ...kind, prepare, steps: USING_STEPS, others: officeBooks, law: wronglyBooked },
      // What is read, sent and read again within one millisecond has no order, and the form would show what stood there before.
      hasDelays: true,
    })),
  );
const DAYS = daysOf({ faults: [] }, { faults: ['there is no network'] });
const DAYS_OF_LOSSES = daysOf({ faults: ['answers to changes are lost'], isBadAllDay: true });

testSeeds('each part that was used or given back is booked once', seedsUpTo(12), (seed) =>
  liveThrough(seed, app, DAYS),
);
testSeeds('a part is booked once, though the app has to report it again', seedsUpTo(12), (seed) =>
  liveThrough(seed, app, DAYS_OF_LOSSES),
);
