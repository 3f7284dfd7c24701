// What a technician reports in an open job.
import type { Page } from 'playwright';
import { expectAccessible, see } from './accessible';
import { acceptTime, enter, openTab, pick, press } from './hands';

/** Saves the form, and waits until it has closed. */
export async function save(page: Page): Promise<void> {
  await expectAccessible(page);
  await press(page, 'Save');
  await page.getByRole('button', { name: 'Documents' }).waitFor();
}

export async function addTo(page: Page, list: string): Promise<void> {
  await openTab(page, list);
  // An empty list of the modern look has a second button of that name.
  await page
    .getByRole('tabpanel', { name: list })
    .getByRole('button', { name: 'Add', exact: true })
    .first()
    .click();
}

export async function reportLabor(page: Page, hoursAndMinutes: string): Promise<void> {
  await addTo(page, 'Time');
  await pick(page, 'Type', 'Labor, hours');
  await enter(page, 'Labor time', hoursAndMinutes);
  await save(page);
  await see(page, 'Labor, all except drafts');
}

/** Fills in the form of a new line, whose quantity stands in these fields, and saves it. */
async function enterLine(page: Page, item: string, quantity: string, ...fields: string[]): Promise<void> {
  await page.getByRole('combobox', { name: 'Item number' }).click();
  // The search takes a moment, and moves the entries when it ends. Only the whole list offers "None".
  const none = page.getByRole('option', { name: 'Nothing chosen', exact: true });
  await none.waitFor();
  await page.getByRole('searchbox').fill(item);
  await none.waitFor({ state: 'detached' });
  await page.getByRole('option', { name: item }).click();
  await page.getByRole('dialog', { name: 'Item number' }).waitFor({ state: 'detached' });
  for (const field of fields) await enter(page, field, quantity);
  await save(page);
}

async function takeByCart(page: Page, item: string): Promise<void> {
  await page.getByRole('searchbox').fill(item);
  await page.getByRole('searchbox').press('Enter');
  await page.getByRole('button', { name: `Add: ${item}` }).click();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'My cart' }).click();
  await see(page, 'in your cart');
  await press(page, 'Add to the job');
  // The list opens for editing, with the quantity filled in.
  await page.getByRole('textbox', { name: 'Used' }).waitFor();
  await save(page);
}

/** Takes one of that item from the van, and reports it as used. Without a network there is a form in place of the search. */
export async function fitPart(page: Page, item: string): Promise<void> {
  const isOnline = await page.evaluate(() => navigator.onLine);
  await addTo(page, 'Material');
  await (isOnline ? takeByCart(page, item) : enterLine(page, item, '1', 'Needed', 'Used'));
  await see(page, 'Used 1');
}

export async function addCost(page: Page, item: string, quantity: string): Promise<void> {
  await addTo(page, 'Costs');
  await enterLine(page, item, quantity, 'Quantity');
  await see(page, `Quantity ${quantity}`);
}

/** Reads the first meter of the list. */
export async function readMeter(page: Page, reading: string): Promise<void> {
  await openTab(page, 'Meters');
  await see(page, 'Operating hours');
  await press(page, 'Edit');
  await enter(page, 'Reading', reading);
  await save(page);
  await see(page, `Reading ${reading}`);
}

export async function beginReport(page: Page): Promise<void> {
  await openTab(page, 'Service report');
  await page.getByRole('heading', { name: 'What was found' }).waitFor();
  await press(page, 'Edit');
}

/** Fills in the service report of a leak that was mended just now. */
export async function describeRepair(page: Page, notes: string): Promise<void> {
  await pick(page, 'Symptom', 'Leak');
  await pick(page, 'Action', 'Part changed');
  await page.getByRole('combobox', { name: 'Work done on' }).click();
  await acceptTime(page, 'Work done on');
  await enter(page, 'Repair notes', notes);
}

/** Signs on the open pad. */
export async function sign(page: Page, name: string, pad = 'signature'): Promise<void> {
  const dialog = page.getByRole('dialog', { name: pad });
  await dialog.getByRole('textbox', { name: 'Signed by' }).fill(name);
  const surface = dialog.getByRole('img', { name: 'signature' });
  await surface.dragTo(surface, {
    sourcePosition: { x: 30, y: 90 },
    targetPosition: { x: 200, y: 40 },
    steps: 5,
  });
  await expectAccessible(page);
  await dialog.getByRole('button', { name: 'OK' }).click();
  await dialog.waitFor({ state: 'detached' });
}
