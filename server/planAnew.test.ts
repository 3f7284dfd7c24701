/*
 * Drives the delayed new plan by hand, with a fixed clock and a wait that ends when the test says
 * so.
 */
import { expect, test } from 'vitest';
import { assignment, element, filterGroup } from './data/keys';
import { planAnewMeanwhile } from './planAnew';
import { createServer } from './server';
import { ask } from './testing/ask';

test('the office plans a job anew once the first agenda has been read', async () => {
  let endWait = (): void => undefined;
  const wait = () => new Promise<void>((resolve) => (endWait = resolve));
  const server = planAnewMeanwhile(createServer({ clock: { now: () => Date.UTC(2030, 4, 6, 8), wait } }));
  const planned = () => [
    server.store.table('ServiceAssignment').get(assignment(12))?.AssignmentPlannedStartDATE,
    server.store.table('ServiceAssignmentElement').get(element(12))?.NewVersion,
  ];
  const [start] = planned();
  await ask(server, `GET /REST/Filter/GetFilterContent?FilterGroupID=${filterGroup(1)}`);
  // The answer is back but the wait still runs, so the later start holds.
  expect(planned()).toEqual([start, 0]);
  endWait();
  // The plan is saved in a then() on the wait, which needs this turn of the microtask queue to
  // run.
  await Promise.resolve();
  expect(planned()).toEqual([Number(start) - 3_600_000, 1]);
});
