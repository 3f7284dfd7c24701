// The day that the README tells, with the settings of `npm start`. A page counts by itself how often it is pressed.
import type { Page } from 'playwright';
import { easySettings } from 'tavrin-server/data/settings';
import { expect, test } from 'vitest';
import { see } from './testing/accessible';
import { answer, pick, press } from './testing/hands';
import { sign } from './testing/inJob';
import { takeStep } from './testing/onAgenda';
import { firstSignIn } from './testing/story';

const JOB = 2;
/**
 * The upper limit for the whole way from Start travel to the customer's signature.
 */
const MOST = 28;

/**
 * Puts a counter into the page and returns the function that reads it. The count lives in the
 * window object, so the page must not be loaded anew between the two, or it would be lost.
 */
async function countPresses(page: Page): Promise<() => Promise<number>> {
  await page.evaluate(() => {
    const counted = window as { presses?: number };
    counted.presses = 0;
    const count = ({ target }: Event): void => {
      const isStroke = target instanceof Element && target.closest('.signature-pad'); // a finger that draws presses nothing
      if (!isStroke) counted.presses = (counted.presses ?? 0) + 1;
    };
    // Listening in the capture phase counts a click before a handler further down can stop it.
    addEventListener('click', count, true);
  });
  return () => page.evaluate(() => (window as { presses?: number }).presses ?? 0);
}

/** Types into a field, which is pressed first unless it has the focus. */
async function write(page: Page, field: string, value: string): Promise<void> {
  const box = page.getByRole('textbox', { name: field }).first();
  await box.waitFor();
  const hasFocus = () => box.evaluate((element) => element === document.activeElement);
  // The form gets one second to put the focus into the field by itself. If it does not, the field
  // is clicked, and that click counts as a press like any other.
  await expect
    .poll(hasFocus, { timeout: 1_000 })
    .toBe(true)
    .catch(() => box.click());
  // The keys go to whatever has the focus, so the step above must have settled it. Text already in
  // the field is not cleared.
  await page.keyboard.type(value);
}

test('job 2 takes few presses from "Assigned" to "Completed"', async () => {
  const { page } = await firstSignIn({ settings: easySettings });
  // Counting starts after the sign-in, which is therefore not part of the total.
  const presses = await countPresses(page);
  await takeStep(page, JOB, 'Start travel');
  await takeStep(page, JOB, 'Arrive on site');
  await takeStep(page, JOB, 'Start work');
  await write(page, 'Voltage at the isolator', '0');
  await pick(page, 'Area secured?', 'Yes');
  await press(page, 'Confirm');

  await takeStep(page, JOB, 'Finish work');
  // Finishing without a report is stopped by this question, and its answer leads to the report
  // that is filled in next.
  await answer(page, 'The service report is still missing.', 'Show me');
  await pick(page, 'Action', 'Part changed');
  await write(page, 'Repair notes', 'Shaft seal replaced.');
  await press(page, 'Save');
  await write(page, 'Reading now', '5300');
  await press(page, 'Save');

  // The job's overview has the next steps.
  await press(page, 'Working');
  await press(page, 'Finish work');
  await answer(page, 'These hours are not handed in for approval yet.', 'Yes');
  await press(page, 'To be signed off');
  await press(page, 'Sign off the job');
  // Signing off asks for the technician's signature first. The strokes of both signatures are left
  // out of the count, but the buttons around them are not.
  await answer(page, 'Your signature is still needed', 'Sign now');
  await sign(page, 'Mara Lind', 'Technician signature');
  await write(page, 'Signed by', 'Ann Dale');
  await sign(page, 'Ann Dale', 'Customer signature');
  await see(page, 'Completed: Pump P-7 leaks at the shaft');
  expect(await presses()).toBeLessThanOrEqual(MOST);
});
