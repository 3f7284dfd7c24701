// What a technician does with the cards of the agenda, in either look. Jobs go by their numbers in the demo.
import type { Page } from 'playwright';
import { assignment } from 'tavrin-server/data/keys';
import { expectAccessible, see } from './accessible';
import { more, press } from './hands';
import { expectHome } from './signIn';

export const card = (page: Page, job: number) => page.locator(`[data-key="${assignment(job)}"]`);

/** The classic look shows all cards. The modern one shows a single card, picked here from the selected day's jobs. */
export async function showJob(page: Page, job: number): Promise<void> {
  const inDay = page.locator(`.day-event[data-id="${assignment(job)}"]`);
  await card(page, job).or(inDay).first().waitFor();
  // A card that stands stays until another is picked.
  if (!(await card(page, job).count())) await inDay.click();
  await card(page, job).waitFor();
}

export const expectStatus = (page: Page, job: number, name: string) =>
  card(page, job).getByRole('button', { name, exact: true }).waitFor();

/** Chooses the next step from the menu of the card's status button. */
export async function takeStep(page: Page, job: number, step: string): Promise<void> {
  // A card shows its new status before that is queued, and until then no status button answers.
  await page.locator('.is-status-changing').waitFor({ state: 'detached' });
  await showJob(page, job);
  await card(page, job).locator('button.status:not([aria-busy])').click();
  await press(page, step);
}

/** A phone shows a job's cards first, and its form in their place. Wider screens show both. */
const isPhone = (page: Page): boolean => (page.viewportSize()?.width ?? 0) < 600;

export async function openJob(page: Page, job: number): Promise<void> {
  await showJob(page, job);
  await card(page, job).getByRole('heading').getByRole('button').first().click();
  await openForm(page);
}

/** Opens the form of the open job. */
export async function openForm(page: Page): Promise<void> {
  const order = page.locator('.entity-card > button').first();
  await order.waitFor();
  await expectAccessible(page);
  if (isPhone(page)) await order.click();
  await page.getByRole('tab', { name: 'Details' }).waitFor();
}

export async function leaveJob(page: Page): Promise<void> {
  if (isPhone(page)) {
    await press(page, 'Back');
    await page.locator('.entity-card').first().waitFor();
  }
  await press(page, 'Back');
  await expectHome(page);
}

/** Ticks the cards of these jobs for a batch report or signature. The modern look has no such ticks. */
export async function selectJobs(page: Page, ...jobs: readonly number[]): Promise<void> {
  for (const job of jobs) await card(page, job).getByRole('button', { name: 'Select' }).click();
}

/** Downloads the listed jobs for offline use, and returns to the agenda. The modern look has no download. */
export async function downloadTheDay(page: Page): Promise<void> {
  await card(page, 2).waitFor(); // what is downloaded are the cards that stand
  await more(page, 'Download jobs');
  await press(page, 'Download');
  const done = page.getByRole('dialog', { name: 'Download jobs' }).getByRole('button', { name: 'OK' });
  await done.click({ timeout: 180_000 }); // hundreds of requests
  await press(page, 'Back');
  await see(page, 'Available offline');
}
