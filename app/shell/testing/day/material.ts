// What the technician orders, and what is asked about material when the work is finished.
import { assignment } from 'tavrin-server/data/keys';
import type { DemoServer } from 'tavrin-server/server';
import type { Day } from './Day';
import { answer, answerAll, cardOf, openTab, shownJobs } from './hands';
import { orderPlenty } from './officeWork';

const ITEMS = ['SEAL-12', 'BELT-40', 'OIL-1', 'CLEANER'];

/** Lets the search look into every kind of warehouse that is within reach. */
async function tickAllWarehouses({ page }: Day): Promise<void> {
  const unticked = () =>
    page.all('input[type=checkbox]').find((box) => !(box as HTMLInputElement).checked && page.isReady(box));
  await page.press('Warehouses');
  while (unticked()) await page.tap('warehouse', unticked);
  if (page.all('[role=combobox]').length) await page.pick('Technician', 'Jonas Berg');
  await page.escape();
}

/** Orders from one of the places that have the item, without its details. */
async function orderFromWarehouse(day: Day): Promise<void> {
  const { page, dice, server } = day;
  const job = day.pickJob(shownJobs(page));
  const item = dice.pick(ITEMS);
  const quantity = 1 + day.nextNumber(); // a part that is ordered with its details is one
  await openTab(page, job, 'Material');
  await page.press('Add');
  await tickAllWarehouses(day);
  await page.enter('Search', item);
  await page.press('Go');
  const found = () => page.all('[role=tab]').filter((tab) => /\([1-9]/.test(page.text(tab)));
  await page.until('result', () => found().length);
  await page.press(page.text(dice.pick(found())));
  await page.enter(`Qty: ${item}`, String(quantity));
  await page.press(`Add: ${item}`);
  await page.idle();
  if (page.named('button', 'Save')) await page.press('Save'); // the form of an item that was found in no warehouse
  await answerAll(page);
  await page.press('My cart');
  const deed = day.begins({
    what: `${quantity} of ${item} for job ${job}`,
    timesAtOffice: () =>
      server.store
        .table('ServiceLine')
        .where({ ServiceAssignmentID: assignment(job), ProductNo: item })
        .filter(({ Qty }) => Number(Qty) === quantity).length,
  });
  await page.press('Add to the job');
  await page.until('end of the search', () => page.named('[role=tab]', 'Material'));
  deed.keep();
}

/** Finishes the work on a job, and lets the app report the material that was picked, or not. */
async function finishWork(day: Day): Promise<void> {
  const { page, dice } = day;
  const buttonOf = (job: number) => page.all('button.status', cardOf(page, assignment(job)))[0];
  const job = day.pickJob(shownJobs(page).filter((each) => [2, 4].includes(each)));
  for (const entry of ['Start work', 'Finish work']) {
    await page.tap(`status of job ${job}`, () => buttonOf(job));
    await page.idle();
    const isOffered = page
      .all('.assignment-status-menu-options button')
      .some((each) => page.isCalled(each, entry));
    if (isOffered) await page.press(entry);
    else await page.escape();
    await page.idle();
    for (let questions = 0; questions < 20 && page.front !== page.body; questions++) {
      const isAboutMaterial = page.text().includes('Report them as used?');
      if (isAboutMaterial) day.note(page.text());
      if (isAboutMaterial && dice.chance(0.5)) await page.press('No');
      else await answer(page);
      await page.idle();
    }
    await day.device.advance(2_000);
  }
}

/** No line is completed without the quantity that was used. */
export async function emptyLines({ server }: Day): Promise<string | undefined> {
  const empty = server.store
    .table('ServiceLine')
    .where({ IsComplete: 1 })
    .find(({ UsedQty }) => !Number(UsedQty));
  return empty && `A line was completed without a quantity: ${empty.PrimaryKey}`;
}

/** Every warehouse has plenty of all. */
export function fillWarehouses(server: DemoServer): void {
  orderPlenty(server);
  const stock = server.store.table('ProductWarehouse');
  for (const { PrimaryKey } of stock.all()) stock.save({ PrimaryKey, StockQuantity: 5_000 });
}

export const MATERIAL_STEPS = [
  [3, orderFromWarehouse],
  [4, finishWork],
] as const;
