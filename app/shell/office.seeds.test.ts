// Random days on which the back office works on the technician's jobs too.
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { APPROVED_STEPS, officeApproves } from './testing/day/approving';
import { CORRECTING_STEPS } from './testing/day/correcting';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { lookWithoutNetwork, wronglyShown } from './testing/day/officeLaws';
import { officeActs, orderPlenty } from './testing/day/officeWork';
import { officePlans, PLANNED_STEPS, wronglySteered } from './testing/day/planning';
import { STEPS, type Steps } from './testing/day/steps';

/**
 * The app is loaded once, before the tests are declared, and is handed to `liveThrough` with the
 * seed and one of the lists of days below.
 */
const app = await loadApp();

/**
 * These are compared with the `name` of the step functions. A function that is renamed drops out
 * of the steps without an error, and the days go on with fewer kinds of work.
 */
const USUAL = ['changeStatus', 'reportTime', 'writeReport', 'lookAround'];
const steps: Steps = [
  ...STEPS.filter(([, take]) => USUAL.includes(take.name)),
  ...CORRECTING_STEPS,
  [2, lookWithoutNetwork],
];
/**
 * None of the shared parts is called `faults`, so spreading them after `faults` leaves the faults
 * of each day as they are written.
 */
const shared = { steps, prepare: orderPlenty, others: officeActs, law: wronglyShown };
/** Nothing here makes the app send a change twice: that would bring it to the office anew. */
const DAYS: readonly KindOfDay[] = [
  { faults: [], ...shared },
  { faults: ['there is no network'], ...shared },
  { faults: ['answers are late', 'some answers overtake others'], ...shared },
];

/**
 * Settings are strings, hence 'false' in quotes. Unlike the days above, these bring no `prepare`.
 */
const planned = {
  steps: PLANNED_STEPS,
  others: officePlans,
  law: wronglySteered,
  settings: { autoreporttime: 'false' },
};
const PLANNED_DAYS: readonly KindOfDay[] = [
  { faults: [], ...planned },
  { faults: ['there is no network'], ...planned },
];

/**
 * Neither a law nor a `prepare` is given here, so these days differ from the others in more than
 * their steps.
 */
const approved = { steps: APPROVED_STEPS, others: officeApproves };
const APPROVED_DAYS: readonly KindOfDay[] = [
  { faults: ['there is no network'], ...approved },
  { faults: ['answers to changes are lost'], isBadAllDay: true, ...approved },
];

testSeeds('what the office has approved stays as it is', seedsUpTo(12), (seed) =>
  liveThrough(seed, app, APPROVED_DAYS),
);
testSeeds('no status reaches work that the office has planned otherwise', seedsUpTo(12), (seed) =>
  liveThrough(seed, app, PLANNED_DAYS),
);
testSeeds('the newest word wins at the office', seedsUpTo(12), (seed) => liveThrough(seed, app, DAYS));
