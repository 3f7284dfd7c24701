/*
 * Puts the app into networks that answer in place of its servers. Seeded days check that nothing
 * typed is lost or held back there. A last test reads everything once with the real servers and
 * compares it with what opens in each network.
 */
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { FOREIGN_ANSWERS, NETWORKS, WORDINGS } from './testing/day/foreignNetworks';
import { goHome } from './testing/day/hands';
import { type KindOfDay, liveThrough } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { lookAtAll, reopenWithNotice } from './testing/day/look';
import { DELETING_STEPS, SIGNING_STEPS } from './testing/day/steps';

const app = await loadApp();

/** One day in each of these networks, two in all of them, and three with servers that refuse without data. */
const DAYS: readonly KindOfDay[] = [
  ...NETWORKS.map((network) => ({ faults: [network], leavesByItself: true })),
  { faults: NETWORKS, leavesByItself: true },
  { faults: NETWORKS, steps: SIGNING_STEPS },
  { faults: ['the network answers with pages of status 404'], steps: DELETING_STEPS, leavesByItself: true },
  { faults: NETWORKS, steps: DELETING_STEPS, leavesByItself: true },
  { faults: ['answers are lost', 'changes are refused with a page'], prepare: WORDINGS.inPage },
  { faults: ['answers are lost', 'changes are refused in plain text'], prepare: WORDINGS.inText },
  { faults: ['answers are lost', 'changes are refused without a word'], prepare: WORDINGS.inSilence },
];

testSeeds(
  'what a network answers in place of the servers loses nothing and holds nothing back',
  seedsUpTo(DAYS.length),
  (seed) => liveThrough(seed, app, DAYS),
);

test('all that was read opens in each of these networks', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(1);
  const before = await lookAtAll(day, 2);
  for (const network of NETWORKS) {
    // No request is sent on, so whatever is shown now can only come from the device.
    day.network = async () => FOREIGN_ANSWERS[network]();
    await reopenWithNotice(day);
    // An error becomes a text that differs from the expected content. Together with the soft
    // expectation this lets the loop go on, and the report names each network that fails.
    const shown = lookAtAll(day, 2).catch((error: unknown) => String(error));
    expect.soft(await shown, network).toEqual(before);
    await goHome(day.page);
  }
}, 300_000);
