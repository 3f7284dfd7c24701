// What was typed and not saved when the app was ended.
import type { Script } from 'node:vm';
import { line } from 'tavrin-server/data/keys';
import { beforeAll, expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fieldsIn, keyOf, TYPED } from './testing/day/fields';
import { ENTRIES, FORMS, fillIn } from './testing/day/forms';
import { goTo, openTab, tapJob } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';

let app: Script;
beforeAll(async () => {
  app = await loadApp();
}, 120_000);

const tapRow = (page: Page, words: string): Promise<void> =>
  page.tap(words, () => page.all('[data-row] button').find((row) => page.text(row).includes(words)));
const job = (number: number, tab?: string, row?: string) => async (page: Page) => {
  await (tab ? openTab(page, number, tab) : tapJob(page, number));
  await page.idle();
  if (row) await tapRow(page, row);
};
const list = (entry: string, row: string) => async (page: Page) => {
  await goTo(page, entry);
  await tapRow(page, row);
};

const textFields = (page: Page) => fieldsIn(page).filter((field) => field.matches(TYPED));
const texts = (page: Page) =>
  Object.fromEntries(textFields(page).map((field) => [keyOf(field), field.value]));

/** Types into the first field of a form of the demo, and ends the app. Gives what the fields showed. */
async function typeAndEnd(name: string, text: string) {
  const form = [...FORMS, ...ENTRIES].find((one) => one.name === name);
  if (!form) throw new Error(`The demo has no ${name}`);
  const day = await Day.begin(1, app, { screen: 'tablet', prepare: (server) => fillIn(server, form) });
  await form.open(day.page);
  await day.page.type(textFields(day.page)[0] as HTMLInputElement, text);
  return { day, shown: texts(day.page) };
}

test.each([
  ['service report', '7', job(4)],
  ['material', '7', job(3, 'Material', 'SEAL-12')],
  ['rows of Material', '7', job(3)],
  ['rows of Costs', '7', job(3)],
  ['rows of Meters', '7', job(3)],
  ['rows of Inspection', '7', job(3)],
  ['time log', '7.00', list('Time Log', '15 -')],
  ['distribution order line', '7', list('Receiving', 'FILTER-3')],
])('%s: what was typed is there again, ready to be saved', async (name, text, openAgain) => {
  const { day, shown } = await typeAndEnd(name, text);
  await day.reopen();
  await openAgain(day.page);
  await day.page.until('Save', () => day.page.named('button', 'Save'));
  expect(texts(day.page)).toEqual(shown);
});

test.each([
  ['material', job(3, 'Material', 'SEAL-12'), { LineStatus: 60 }, 'Quantity: 7'],
  ['rows of Material', job(3), { LineStatus: 94 }, 'Not saved: 7'],
])('%s: what the office no longer lets change is named once', async (name, openAgain, fields, words) => {
  const { day } = await typeAndEnd(name, '7');
  day.server.store.table('ServiceLine').save({ PrimaryKey: line(301), ...fields });
  await day.reopen();
  await openAgain(day.page);
  await day.page.see(words);
  if (day.page.front !== day.page.body) await day.page.press('OK');
  await day.reopen();
  await openAgain(day.page);
  await day.pass(1);
  expect(day.page.text()).not.toContain(words);
});
