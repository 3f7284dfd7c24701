import type { Script } from 'node:vm';
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { beforeAll, expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { FAULTS } from './testing/day/faults';
import { openTab } from './testing/day/hands';
import { liveThrough, SEEDS_OF_ALL_FAULTS } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { lookAtAll, reopenWithNotice } from './testing/day/look';

let app: Script;

beforeAll(async () => {
  app = await loadApp();
}, 120_000);

testSeeds('the office ends with what the technician has done', seedsUpTo(SEEDS_OF_ALL_FAULTS), (seed) =>
  liveThrough(seed, app),
);

test('all that was read opens on networks that answer in place of the server, without one, and without codes', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(1);
  const before = await lookAtAll(day, 2);
  for (const [name, { network }] of Object.entries(FAULTS)) {
    if (!/^(there is no network|the network answers|a proxy)/.test(name)) continue;
    day.network = (request, send) => network?.(day, request, send) ?? send(request);
    await reopenWithNotice(day);
    expect(await lookAtAll(day, 2)).toEqual(before);
  }
  await day.device.damage('core', ['NewBasedata_Code'], ([first]) => first);
  await reopenWithNotice(day);
  await openTab(day.page, 2, 'Time');
  await day.page.press('Add');
  await day.page.press('Save as draft');
}, 300_000);
