// What is typed stays, and stays with its own record.
import type { Script } from 'node:vm';
import { assignment, checkTask, element, elementValue, line } from 'tavrin-server/data/keys';
import { beforeAll, expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fieldsIn, keyOf, TYPED } from './testing/day/fields';
import { type DemoForm, ENTRIES, FORMS, fillIn } from './testing/day/forms';
import { answerAll, cardOf, goHome, goTo, openTab, tapJob } from './testing/day/hands';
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
const startWork = async (page: Page): Promise<void> => {
  await page.tap('status of job 2', () => page.all('button.status', cardOf(page, assignment(2)))[0]);
  await page.press('Start work');
};

async function selectJobs(page: Page, ...numbers: readonly number[]): Promise<void> {
  for (const number of numbers)
    await page.tap(`choice of job ${number}`, () =>
      page.all('button', cardOf(page, assignment(number))).find((one) => page.isCalled(one, /^Select /)),
    );
}

const textFields = (page: Page, { within }: DemoForm) =>
  fieldsIn(page, within).filter((field) => field.matches(TYPED));
const texts = (page: Page, form: DemoForm) =>
  Object.fromEntries(textFields(page, form).map((field) => [keyOf(field), field.value]));

/** Types into the first field of a form of the demo. */
async function typeInto(name: string, text: string) {
  const form = [...FORMS, ...ENTRIES].find((one) => one.name === name);
  if (!form) throw new Error(`The demo has no ${name}`);
  const day = await Day.begin(1, app, { screen: 'tablet', prepare: (server) => fillIn(server, form) });
  await form.open(day.page);
  await day.page.type(textFields(day.page, form)[0] as HTMLInputElement, text);
  return { day, form };
}

test.each([
  ['service report', '7', job(4)],
  ['material', '7', job(3, 'Material', 'SEAL-12')],
  ['rows of Material', '7', job(3)],
  ['rows of Costs', '7', job(3)],
  ['rows of Meters', '7', job(3)],
  ['rows of Inspection', '7', job(3)],
  ['safety check', '7', startWork],
  ['time log', '7.00', list('Time Log', '15 -')],
  ['distribution order line', '7', list('Receiving', 'FILTER-3')],
])('%s: what was typed is there again, ready to be saved', async (name, text, openAgain) => {
  const { day, form } = await typeInto(name, text);
  const shown = texts(day.page, form);
  await day.reopen();
  await openAgain(day.page);
  await day.page.until('fields', () => textFields(day.page, form).length);
  expect(texts(day.page, form)).toEqual(shown);
});

test.each([
  ['material', job(3, 'Material', 'SEAL-12'), { LineStatus: 60 }, 'Quantity: 7'],
  ['rows of Material', job(3), { LineStatus: 94 }, 'Not saved: 7'],
])('%s: what the office no longer lets change is named once', async (name, openAgain, fields, words) => {
  const { day } = await typeInto(name, '7');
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

test('a cart stays with its own job until it is given up', async () => {
  const { day } = await typeInto('search for material', '2');
  await day.page.press('Add: SEAL-12');
  await answerAll(day.page);
  await day.page.see('My Cart 1');
  await day.reopen();
  const counts: string[] = [];
  for (const number of [3, 2, 2]) {
    await job(number, 'Material')(day.page);
    await day.page.press('Add');
    const cart = await day.page.until('cart', () => day.page.named('button', 'My Cart'));
    counts.push(day.page.text(cart));
    await goHome(day.page);
  }
  expect(counts).toEqual(['My Cart 0', 'My Cart 1', 'My Cart 0']);
});

test("a part's details stay with that part and its job, without a network too", async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(2); // the items come behind the first screen
  /** Orders a part as a purchase, which asks for its details. */
  async function order(number: number, part: string) {
    await job(number, 'Material')(day.page);
    await day.page.press('Add');
    await day.page.enter('Search', part);
    await day.page.press('Go');
    await day.page.tap('line type', () =>
      day.page.all('[role=combobox]').find((each) => day.page.text(each) === 'From stock'),
    );
    await day.page.press('Purchase');
    await day.page.press(`Add: ${part}`);
    return day.page.until('details', () => day.page.named('input', 'Quantity') as HTMLInputElement);
  }
  for (const number of [2, 3]) await job(number, 'Material')(day.page).then(() => goHome(day.page));
  day.device.setConnection('none');
  await day.page.type(await order(2, 'OIL-1'), '5');
  await day.reopen();
  expect((await order(3, 'SEAL-12')).value).toBe('1');
  await goHome(day.page);
  expect((await order(2, 'OIL-1')).value).toBe('5');
});

test.each([
  ['the same technician', 'mlind', true],
  ['another one', 'jberg', false],
])('after a sign-out and the work of %s, the entries are there: %s %s', async (_, user, areThere) => {
  const { day } = await typeInto('service report', '7');
  await day.reopen();
  for (const next of [user, 'mlind']) {
    await day.signOut();
    await day.signIn(next);
  }
  await job(4)(day.page);
  expect(Boolean(day.page.named('button', 'Save'))).toBe(areThere);
});

test('the part typed for an installation is there again, and nothing typed is nothing to ask about', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  async function install(): Promise<HTMLInputElement> {
    await job(9, 'Details')(day.page);
    await day.page.press('View as-built structure');
    await day.page.press('More: 020 | Trolley');
    await day.page.press('Install');
    await day.page.idle();
    if (day.page.named('input', 'Operating hours')) {
      await day.page.enter('Operating hours', String(1300 + day.nextNumber()));
      await day.page.press('Save');
    }
    return day.page.until(
      'serial number',
      () => day.page.named('input', 'Serial number') as HTMLInputElement,
    );
  }
  await install();
  await page.press('Cancel');
  expect(page.named('input', 'Serial number')).toBeUndefined();
  await page.escape(); // the structure, which opens again
  await goHome(page);
  await page.type(await install(), 'TR-7');
  await day.reopen();
  expect((await install()).value).toBe('TR-7');
});

test("a job's own report and that of several jobs have entries of their own", async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const words = () =>
    day.page.until('words', () => day.page.named('input, textarea', 'Symptom in words') as HTMLInputElement);
  async function fileForBoth() {
    await selectJobs(day.page, 1, 2);
    await day.page.press('FILE SVC REPORT');
    return words();
  }
  await job(1, 'Service report')(day.page);
  await day.page.press('Edit');
  await day.page.type(await words(), 'Own');
  await day.reopen();
  const ofBoth = await fileForBoth();
  expect(ofBoth.value).toBe('');
  await day.page.type(ofBoth, 'Both');
  await day.reopen();
  expect((await fileForBoth()).value).toBe('Both');
  await goHome(day.page);
  await job(1)(day.page);
  expect((await words()).value).toBe('Own');
});

test.each([
  ['in another order', [4, 3], ['Quiet', '2.5'], ''],
  ['without one of them', [3], [''], 'other inspection tasks'],
])('inspection results for several jobs answer their own questions: %s', async (_, tasks, answers, words) => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      for (const [number, asked] of [
        [4, [3, 4]],
        [5, tasks],
      ] as const) {
        const inspection = { ServiceAssignmentID: assignment(number), InspectionIdentity: 'YEARLY-1' };
        const elements = store.table('ServiceAssignmentElement');
        elements.save({ PrimaryKey: element(number), ...inspection });
        elements.save({ PrimaryKey: element(900 + number), ...inspection, ElementType: 5, Status: 145 });
        for (const [place, task] of asked.entries())
          store.table('ServiceAssignmentElementValue').save({
            PrimaryKey: elementValue(1000 * number + place),
            ServiceAssignmentElementID: element(900 + number),
            ServiceCheckListTaskID: checkTask(task),
            ResultIdentity: task === 3 ? 'BAR' : 'TEXT',
            SequenceNumber: place,
            ReportedValue: '',
          });
      }
    },
  });
  const { page, server } = day;
  await selectJobs(page, 4, 5);
  await page.press('REPORT INSP');
  await page.enter('Pressure at the outlet', '2.5');
  await page.enter('Noises and vibration', 'Quiet');
  await page.press('Save');
  await page.see(words || 'My Agenda');
  if (words) await page.press('OK');
  await job(5)(page);
  await page.press('Upload');
  await day.pass(2);
  const values = server.store.table('ServiceAssignmentElementValue');
  expect(tasks.map((_task, place) => values.get(elementValue(5000 + place))?.ReportedValue)).toEqual(answers);
});

test('once another order is picked for a new operation, all that came with the proposed one goes', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await day.pass(2); // the machines come behind the first screen
  await job(4)(page);
  await goHome(page);
  await page.press('More');
  await page.press('New operation');
  await page.enter('Description', 'Leaks again');
  const shown = () => {
    const customer = page.text(page.named('[role=combobox]', 'Customer'));
    const machine = page.text(page.named('[role=combobox]', 'Equipment'));
    return [customer, machine, page.text().includes('Leaks again')];
  };
  await page.see('Steam boiler');
  expect(shown()).toEqual(['Harbour Logistics - C-1002', expect.stringContaining('B-2'), true]);
  await page.press('Open work orders');
  await page.press('0004000102');
  await page.until('customer', () => !shown().includes('Harbour Logistics - C-1002'));
  expect(shown()).toEqual(['Northgate Dairy - C-1001', '', true]);
});
