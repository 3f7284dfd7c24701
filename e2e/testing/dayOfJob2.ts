// The leaking pump of the demo, from travel to approved, as the README tells it. Whatever befalls device and network on the
// way, the technician does the same, is asked the same, and the office ends with the same.
import type { Page } from 'playwright';
import { expect } from 'vitest';
import { expectAccessible, see } from './accessible';
import { officeView } from './atTheOffice';
import { acceptTime, answer, enter, goTo, more, pick, press } from './hands';
import { addCost, describeRepair, fitPart, reportLabor, sign } from './inJob';
import { card, expectStatus, leaveJob, openForm, takeStep } from './onAgenda';
import type { Story } from './story';

/** The time limit of a test that tells this day. It is many times what a quiet machine needs. */
export const DAY_MS = 900_000;

const JOB = 2;
const MINUTE_MS = 60_000;

async function travel(page: Page): Promise<void> {
  await takeStep(page, JOB, 'Start travel');
  await expectAccessible(page);
  await acceptTime(page, 'Start travel');
  await expectStatus(page, JOB, 'Travelling');
}

async function arrive(page: Page): Promise<void> {
  await takeStep(page, JOB, 'Arrive on site');
  // Two quick taps make one change.
  await page.getByRole('dialog', { name: 'Arrive on site' }).getByRole('button', { name: 'OK' }).dblclick();
  await expectStatus(page, JOB, 'On site');
}

async function startWork(page: Page): Promise<void> {
  await takeStep(page, JOB, 'Start work');
  await see(page, 'Voltage at the isolator');
  await press(page, 'Confirm');
  await answer(page, 'The safety check is not complete yet.', 'OK');
  await enter(page, 'Voltage at the isolator', '9');
  await pick(page, 'Area secured?', 'Yes');
  await press(page, 'Confirm');
  await answer(page, 'Not safe or not answered yet:', 'OK');
  // What was refused can be corrected at once.
  await page.getByRole('textbox', { name: 'Voltage at the isolator' }).and(page.locator(':focus')).waitFor();
  await see(page, 'Out of range: -5 to 5 V');
  await enter(page, 'Voltage at the isolator', '0');
  await press(page, 'Confirm');
  await acceptTime(page, 'Start work');
  await expectStatus(page, JOB, 'Working');
}

async function report(page: Page): Promise<void> {
  await takeStep(page, JOB, 'Finish work');
  await acceptTime(page, 'Finish work');
  await see(page, 'The service report is still missing.');
  await answer(page, 'Each job needs a reading of its own. Still missing here: Operating hours', 'Show me');
  await page.getByRole('tab', { name: 'Service report', selected: true }).waitFor();
  await describeRepair(page, 'Shaft seal replaced.');
  await press(page, 'Save');
  await page.getByRole('tab', { name: 'Meters', selected: true }).waitFor();
  await enter(page, 'Reading', '5300');
  await press(page, 'Save');

  await openForm(page);
  await reportLabor(page, '1.30');
  await fitPart(page, 'SEAL-12');
  await addCost(page, 'PARKING', '2');
  await leaveJob(page);
}

async function finishWork(page: Page): Promise<void> {
  await takeStep(page, JOB, 'Finish work');
  await acceptTime(page, 'Finish work');
  await see(page, 'These costs and hours are not handed in for approval yet.');
  await see(page, 'PARKING');
  await answer(page, '1 h 30 min', 'Yes');
  await expectStatus(page, JOB, 'To be signed off');
}

async function haveItSigned(page: Page): Promise<void> {
  await takeStep(page, JOB, 'Sign off the job');
  await answer(page, "Your signature is still needed, and so is the customer's.", 'Sign now');
  await sign(page, 'Mara Lind', 'Technician signature');
  await sign(page, 'Ann Dale', 'Customer signature');
  // Whoever leaves it at that isn't asked to sign again.
  await page
    .getByRole('dialog', { name: 'Sign off the job' })
    .getByRole('button', { name: 'Cancel' })
    .click();
}

async function approve(page: Page): Promise<void> {
  await takeStep(page, JOB, 'Sign off the job');
  await acceptTime(page, 'Sign off the job');
  // The card stays, without a next step, until the office has approved the time.
  await card(page, JOB).locator('button.status').waitFor({ state: 'detached' });
}

/** Each step begins and ends on the agenda. `status` is the one that it sets. */
const STEPS = [
  { end: 'travelling', take: travel, status: 141 },
  { end: 'onSite', take: arrive, status: 144 },
  { end: 'working', take: startWork, status: 145 },
  { end: 'reported', take: report },
  { end: 'finished', take: finishWork, status: 189 },
  { end: 'signed', take: haveItSigned },
  { end: 'approved', take: approve, status: 190 },
] as const;

/** What happens when a step has ended. By the end of the last, the servers have to be within reach. */
export type Interludes = { readonly [Moment in (typeof STEPS)[number]['end']]?: () => Promise<unknown> };

const AT_THE_OFFICE = {
  status: 190,
  statuses: [141, 144, 145, 189, 190],
  statusTimes: expect.any(Array),
  safetyChecks: 1,
  safetyAnswers: ['0', 'Yes'],
  report: { status: 5, symptom: 'Leak', action: 'Part changed', notes: ['Shaft seal replaced.'] },
  times: [{ hours: 1.5, isSubmitted: true }],
  lines: ['1 SEAL-12', '2 PARKING submitted'],
  readings: [5300],
  signatures: ['Customer Signature: Ann Dale', 'Technician Signature: Mara Lind'],
  openRequests: [],
};

/** Nothing waits on the device, and the back office has completed all that it has heard of the job. */
async function expectNothingUnexplained(page: Page): Promise<void> {
  await goTo(page, 'Sent to the office');
  const states = page.locator('tbody tr').filter({ hasText: '0004000102-10' }).locator('.sync');
  await expect.poll(async () => new Set(await states.allTextContents())).toEqual(new Set(['Booked']));
  await expectAccessible(page);
  await more(page, 'Not sent yet');
  await see(page, 'No changes are waiting on this device.');
  await page.getByRole('img', { name: 'Error' }).waitFor({ state: 'detached' });
}

export async function dayOfJob2(story: Story, after: Interludes = {}): Promise<void> {
  const spans: { from: number; to: number }[] = [];
  for (const step of STEPS) {
    const now = Date.now();
    await step.take(story.page);
    if ('status' in step) spans.push({ from: now - (now % MINUTE_MS), to: Date.now() });
    await after[step.end]?.();
  }

  // A queue that has failed pauses before it tries again, and longer each time.
  await expect
    .poll(() => officeView(story.servers, JOB), { timeout: 180_000, interval: 500 })
    .toEqual(AT_THE_OFFICE);
  await expectNothingUnexplained(story.page);
  const { statusTimes, ...atLast } = await officeView(story.servers, JOB);
  expect({ ...atLast, statusTimes }).toEqual(AT_THE_OFFICE);
  // A status has the minute at which it was chosen, whenever it has arrived.
  for (const [index, { from, to }] of spans.entries()) {
    expect(statusTimes[index]).toBeGreaterThanOrEqual(from);
    expect(statusTimes[index]).toBeLessThanOrEqual(to);
  }
  expect(story.device.faults).toEqual([]);
}
