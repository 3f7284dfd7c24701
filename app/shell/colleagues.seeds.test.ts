// Random days on which a colleague works on the technician's jobs too, or in her place.
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { colleagueActs, reportSpan, wrongHours } from './testing/day/colleague';
import { CORRECTING_STEPS } from './testing/day/correcting';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { GIVING_STEPS, STEPS, type Steps } from './testing/day/steps';

const app = await loadApp();

const USUAL = ['changeStatus', 'reportTime', 'correctTime'];
const steps: Steps = [
  ...[...STEPS, ...CORRECTING_STEPS].filter(([, take]) => USUAL.includes(take.name)),
  [3, reportSpan],
];
const shared = { steps, others: colleagueActs, law: wrongHours };
const settings = { autoreporttime: 'true' };
/** Nothing here makes the app send a change twice: that would bring it to the office anew. */
const DAYS: readonly KindOfDay[] = [
  { faults: [], ...shared, settings },
  { faults: ['there is no network'], ...shared, settings },
  { faults: [], ...shared, settings: { ...settings, AllowParallelOperation: '2' }, screen: 'tablet' },
];

testSeeds("nobody's hours are doubled, deleted, refused or counted for another", seedsUpTo(12), (seed) =>
  liveThrough(seed, app, DAYS),
);

const GIVING_DAYS: readonly KindOfDay[] = [
  { faults: [], steps: GIVING_STEPS },
  { faults: ['there is no network'], steps: GIVING_STEPS },
];
testSeeds('a job that is given to the colleague stands in his agenda', seedsUpTo(4), (seed) =>
  liveThrough(seed, app, GIVING_DAYS),
);
