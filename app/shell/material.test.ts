// Material that is searched for, put into the cart and ordered, by the buttons of the tablet's screen.
import { assignment, line, other, product, warehouse } from 'tavrin-server/data/keys';
import { referenceWarehouse, van1 } from 'tavrin-server/data/people';
import { easySettings } from 'tavrin-server/data/settings';
import { expect, test } from 'vitest';
import { Day, type Send } from './testing/day/Day';
import {
  answerAll,
  beginPurchase,
  goHome,
  goTo,
  hurryBack,
  openTab,
  save,
  saveButton,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

/**
 * Every test begins a day of its own on this one app, so what differs between them has to come
 * from the day: its screen, settings, features and the rows that prepare puts into the server's
 * store.
 */
const app = await loadApp();

/**
 * Leaves the tablet in the search that Add opens on job 3. The options are spread behind the
 * screen, so a test can override it. The closures read the page and the server's store anew at
 * each call, so tabs() and ordered() can be called again after each step.
 */
async function begin(options: Partial<Parameters<typeof Day.begin>[2]> = {}) {
  const day = await Day.begin(1, app, { screen: 'tablet', ...options });
  const { page, server } = day;
  await day.pass(2); // the items come behind the first screen
  await openTab(page, 3, 'Material');
  // The keys are noted before Add, since job 3 has lines already: ordered() leaves these out, and
  // what remains is what the test itself has ordered. Noted later, the set could swallow a new
  // line.
  const before = new Set(
    server.store
      .table('ServiceLine')
      .all()
      .map(({ PrimaryKey }) => PrimaryKey),
  );
  await page.press('Add');
  const search = async (words: string) => {
    await page.enter('Search', words);
    await page.press('Go');
  };
  const tabs = () => page.all('[role=tab]').map((tab) => page.text(tab));
  const ordered = () =>
    server.store
      .table('ServiceLine')
      .where({ ServiceAssignmentID: assignment(3) })
      .filter(({ PrimaryKey }) => !before.has(PrimaryKey));
  return { day, page, search, tabs, ordered };
}

const isServerSearch = ({ url }: Request) => url.includes('/Material/Search');

test('each warehouse shows what it has as soon as it answers, and a late answer to older words is left out', async () => {
  const { day, search, page, tabs } = await begin();
  // SEAL is held back for 60 seconds and OIL for 20, so the answer to the older words comes last.
  // At the first check the van has its count while the pick-up warehouse still says Loading, which
  // shows that the tabs fill independently.
  day.network = async (request: Request, send: Send) => {
    if (isServerSearch(request)) await day.device.wait(request.url.includes('SEAL') ? 60_000 : 20_000);
    return send(request);
  };
  await search('SEAL');
  await page.see('Shaft seal');
  expect(tabs()).toEqual(['Van warehouse (1)', 'Pick-up warehouse (Loading)']);
  await search('OIL');
  await page.see('Gear oil');
  // Two minutes outlast both delays. By then the late SEAL answer is in as well, and the tab has
  // to keep the 0 that belongs to OIL.
  await day.pass(2);
  expect(tabs()).toEqual(['Van warehouse (1)', 'Pick-up warehouse (0)']);
});

test('a warehouse that is ticked after the search says that nobody has looked there, and can be searched', async () => {
  const { page, search, tabs } = await begin();
  await search('SEAL');
  await page.see('Shaft seal');
  await page.press('Warehouses');
  await page.press('All items');
  await page.escape();
  // A tab gets its number in brackets with the answer to a search. This one was ticked after the
  // search, so its bare name stands last in the row until Search is pressed inside it.
  expect(tabs().at(-1)).toBe('All items');
  await page.press('All items');
  await page.see('Not searched yet');
  await page.press('Search');
  await page.see('All items (1)');
});

test('where no colleague is chosen whose warehouse is meant, the results ask for one', async () => {
  const { page, search, tabs } = await begin();
  await page.press('Warehouses');
  await page.press("Other technicians' warehouses");
  await page.escape();
  await search('SEAL');
  await page.press("Other technicians' warehouses");
  await page.see('Choose a technician');
  await page.pick('Technician', 'Jonas Berg');
  // No second Go is pressed: picking the technician is enough to search that warehouse, and the 0
  // in the tab proves that an answer came.
  await page.until('answer', () => tabs().includes("Other technicians' warehouses (0)"));
});

test('a warehouse without a match says which other one has some, and leads there', async () => {
  const { page, search, tabs } = await begin();
  await page.press('Warehouses');
  await page.press('Main warehouse');
  await page.escape();
  await search('FILTER');
  await page.see('Found elsewhere: Main warehouse (1)');
  expect(tabs()[0]).toBe('Van warehouse (0)');
  await page.press('Show me');
  await page.see('Oil filter');
});

test('the organisation says which warehouses are offered, and the technician only sorts them', async () => {
  const { page, search, tabs } = await begin({
    features: { AuthorizedWarehouseAccessControl: true, DefineWarehouseListOrder: true },
    settings: { shownWarehouseList: '0,4' },
  });
  await page.press('Warehouses');
  expect(page.all('input[type=checkbox]').map((box) => page.text(box.closest('label') ?? box))).toEqual([
    'Van warehouse',
    'Items without stock',
  ]);
  await page.press('Sort');
  expect(page.all('.warehouse-label').map((label) => page.text(label))).toEqual([
    'Van warehouse',
    'Items without stock',
  ]);
  await page.press('Items without stock');
  for (const name of ['Move up', 'Apply']) await page.press(name);
  // Apply may leave the choice of warehouses open or close it, so it is opened again only where
  // the checkbox is not to be found. Pressing Warehouses regardless could close it.
  if (!page.named('input', 'Items without stock')) await page.press('Warehouses');
  await page.press('Items without stock');
  await page.escape();
  await search('SEAL');
  await page.idle();
  expect(tabs()[0]).toContain('Items without stock');
  expect(page.text(page.all('[role=tab][aria-selected=true]')[0])).toBe(tabs()[0]);
});

// The stock of 9 is compared at two places. In the form 500 brings up the question, No leads back,
// and 3 is accepted. In the cart 0 is refused outright and 600 is asked about again, so a number
// typed past the form meets the same check.
test('more than the stock is ordered only after a question, wherever the quantity was typed', async () => {
  const { day, page, search, ordered } = await begin({ settings: { materiallinewithlinetype1: 'true' } });
  const asked = () => page.text().includes('at the last refresh');
  await search('SEAL');
  await page.tap('line type', () =>
    page.all('[role=combobox]').find((each) => page.text(each) === 'From stock'),
  );
  await page.press('Purchase to warehouse');
  await page.press('Add: SEAL-12');
  await page.pick('Warehouse', 'REF-01');
  await page.enter('Needed', '500');
  await page.press('Save');
  await page.until('question', asked);
  await page.press('No');
  await page.enter('Needed', '3');
  await page.press('Save');
  await page.see('You have added 3 Shaft seal');
  await page.press('My cart');
  await page.press('View cart');
  await page.see('Shaft seal | REF-01');
  for (const [typed, complaint] of [
    ['0', 'SEAL-12: Fill in'],
    ['600', 'SEAL-12: That makes 600, but the stock had only 9'],
  ] as const) {
    const [inCart] = page.all('.my-cart-container input');
    await page.type(inCart as HTMLInputElement, typed);
    await page.press('Add to the job');
    await page.see(complaint);
    // A zero cannot be agreed to, so its notice is left with OK; the 600 is a question, and No
    // leaves the number in the field for the next press.
    await page.press(typed === '0' ? 'OK' : 'No');
  }
  await page.press('Add to the job');
  await page.press('Yes');
  await day.pass(5);
  expect(ordered()).toMatchObject([{ ProductNo: 'SEAL-12', Qty: 600 }]);
});

/** Puts the cart into the job's list, which opens with all of it as used, and sends that. */
async function reportCart({ page }: Day): Promise<void> {
  await page.press('Add to the job');
  await save(page);
  await page.press('Send');
  await answerAll(page);
}

test('each piece with a number of its own goes into the cart by itself', async () => {
  const { day, page, search, ordered } = await begin({
    prepare({ store }) {
      // Two pieces of one product lie in the van, each as a row of its own with one in stock. The
      // serial number is what tells them apart, so add() finds the row by it and presses the
      // button inside that row.
      for (const piece of [1, 2])
        store.table('ProductWarehouse').save({
          ...{ PrimaryKey: other(4900 + piece), ProductID: product(75), WarehouseID: van1 },
          ...{ SerialNumber: `HO-000${piece}`, StockQuantity: 1, IssueMethod: 0 },
        });
    },
  });
  const refusal = 'HOIST-5: Each piece of this part has its own serial number';
  const add = (piece: string) =>
    page.tap(piece, () => {
      const row = page.all('tr').find((one) => page.text(one).includes(`Hoist unit | ${piece}`));
      return page.all('.add-to-cart', row)[0];
    });
  await search('HOIST');
  await page.enter('Qty: HOIST-5', '2');
  await add('HO-0001');
  // A quantity of 2 under one serial number is refused in the results, and below once more in the
  // cart, where it could be typed past the first check.
  await page.see(refusal);
  await page.press('OK');
  await page.enter('Qty: HOIST-5', '1');
  await day.device.advance(1_000); // no double tap
  for (const piece of ['HO-0001', 'HO-0002']) await add(piece);
  await page.press('My cart');
  await page.press('View cart');
  await page.see('Hoist unit | HO-0002 | VAN-01');
  const [quantity] = page.all('.my-cart-container input');
  await page.type(quantity as HTMLInputElement, '2');
  await page.press('Add to the job');
  await page.see(refusal);
  await page.press('OK');
  await page.type(quantity as HTMLInputElement, '1');
  await reportCart(day);
  await page.until('lines', () => ordered().length === 2);
  expect(ordered().map(({ SerialNumber, UsedQty }) => [SerialNumber, UsedQty])).toEqual([
    ['HO-0001', 1],
    ['HO-0002', 1],
  ]);
});

test('several pieces are ordered at once, whose numbers nobody knows yet, and a part from the van beside them is filled in as used', async () => {
  const { day, page, search, ordered } = await begin({ settings: easySettings });
  await search('SEAL');
  await page.press('Add: SEAL-12');
  await search('BEARING');
  await beginPurchase(page, 'BEARING-9');
  await page.enter('Needed', '3');
  for (const button of ['Save', 'Yes', 'My cart', 'Add to the job']) await page.press(button);
  await day.pass(2);
  // The seal goes straight into the cart, while the purchase of three bearings goes through a form
  // and a question. Adding the cart to the job orders both, before anything is reported as used.
  expect(ordered()).toMatchObject([{ ProductNo: 'SEAL-12' }, { ProductNo: 'BEARING-9', Qty: 3 }]);
  await save(page);
  await day.pass(2);
  // Saving the list reports the seal with 1. The bearings stay null and not 0: their serial
  // numbers are not known yet, so nothing is filled in for them.
  expect(ordered()).toMatchObject([{ UsedQty: 1 }, { UsedQty: null }]);
});

test('a stocked item that was found in no warehouse is taken from the van, unless the form says otherwise', async () => {
  const { day, page, search, ordered } = await begin();
  await page.press('Warehouses');
  await page.press('All items');
  await page.escape();
  // CLEANER goes into the cart without a form, the other three are saved in one. For FILTER-3 and
  // HOIST-5 the stock is 0, so No and Cancel drop them. That leaves two of four: CLEANER without a
  // warehouse and BELT-40 from the van.
  for (const item of ['CLEANER', 'FILTER-3', 'HOIST-5', 'BELT-40']) {
    await search(item);
    await page.press('All items (1)');
    await page.press(`Add: ${item}`);
    if (item !== 'CLEANER') await page.press('Save');
    if (item === 'FILTER-3' || item === 'HOIST-5') {
      await page.see(`${item}: That makes 1, but the stock had only 0`);
      for (const button of ['No', 'Cancel']) await page.press(button);
    } else await page.see('You have added 1');
  }
  await page.press('My cart');
  await reportCart(day);
  await page.until('lines', () => ordered().length === 2);
  expect(ordered().map(({ ProductNo, WarehouseID }) => [ProductNo, WarehouseID ?? null])).toEqual([
    ['CLEANER', null],
    ['BELT-40', van1],
  ]);
});

test.each(['Save', 'Cancel'])(
  'only a part that was just added is filled in as used, and all open ones with the next "Edit": after %s',
  async (end) => {
    const { page, search } = await begin();
    // Reads the numbers that stand in the inputs. Number gives 0 for an empty text and NaN for
    // words, and both become an empty list that flatMap drops: '', '0' and '1' give [1].
    const filledIn = () =>
      page.all('input').flatMap((input) => Number((input as HTMLInputElement).value) || []);
    await search('BELT');
    for (const button of ['Add: BELT-40', 'My cart', 'Add to the job']) await page.press(button);
    await page.until('list', () => saveButton(page) && filledIn().length);
    // At first the new belt alone is filled in. With the next Edit the open lines join it: 2 of
    // SEAL-12, 1 of FILTER-3 and the belt, whichever way the first edit was left.
    expect(filledIn()).toEqual([1]);
    for (const button of [end, 'Edit']) await page.press(button); // nothing is asked between them
    expect(filledIn()).toEqual([2, 1, 1]);
  },
);

test('a part that another warehouse sends is ordered with both warehouses, and reported as used', async () => {
  const { day, page, search, ordered } = await begin({ settings: { materiallinewithlinetype3: 'true' } });
  await search('SEAL');
  await page.tap('line type', () =>
    page.all('[role=combobox]').find((each) => page.text(each) === 'From stock'),
  );
  await page.press('From other warehouse');
  await page.press('Add: SEAL-12');
  await page.press('Save');
  await page.see('Fill in the fields with a star: Other warehouse');
  await page.press('OK');
  await page.pick('Other warehouse', 'REF-01');
  for (const button of ['Save', 'My cart', 'Add to the job']) await page.press(button);
  await day.pass(2);
  // The two warehouses end up in two tables: the line itself names the van that receives the part,
  // and a ServiceLineAddress record that points to the line names the sender, REF-01.
  const [part] = ordered();
  const addresses = day.server.store.table('ServiceLineAddress');
  expect(part).toMatchObject({ LineType: 13, WarehouseID: van1 });
  expect(addresses.where({ ServiceLineID: part?.PrimaryKey })).toMatchObject([
    { FromWarehouseID: referenceWarehouse },
  ]);
  await page.tap('its row', () =>
    page.all('[data-row] button').find((row) => page.text(row).includes('SEAL-12 Shaft seal Needed 1')),
  );
  await page.enter('Used', '1');
  await save(page);
  await day.pass(2);
  expect(ordered()).toMatchObject([{ UsedQty: 1 }]);
});

test('a line is compared with the stock of the warehouse that was picked last, and leaves the shelf of the first', async () => {
  const ofLine = { PrimaryKey: line(301), WarehouseLocationID: warehouse(101) };
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare: ({ store }) => void store.table('ServiceLine').save(ofLine),
  });
  const { page } = day;
  await day.pass(2); // the items come behind the first screen
  const open = () =>
    page.tap('seal', () => page.all('[data-row] button').find((row) => page.text(row).includes('SEAL-12')));
  await openTab(page, 3, 'Material');
  await open();
  // An empty name keeps the warehouse of the row before. REF-01 has 9, so 6 and 7 pass; MAIN-01
  // lacks even 1; VAN-01 has 4, so 5 is asked about and 3 passes. The order matters, since each
  // row starts from what the last one left.
  for (const [warehouse, quantity, isInStock] of [
    ['REF-01', '6', true],
    ['', '7', true],
    ['MAIN-01', '1', false],
    ['VAN-01', '5', false],
    ['', '3', true],
  ] as const) {
    if (warehouse) await page.pick('Warehouse', warehouse);
    await page.enter('Needed', quantity);
    await page.press('Save');
    await page.idle();
    expect([quantity, !page.text().includes('at the last refresh')]).toEqual([quantity, isInStock]);
    // A saved form closes and has to be opened again. After No it is still open with its entries,
    // and the next quantity is typed right there.
    await (isInStock ? open() : page.press('No'));
  }
  expect(day.server.store.table('ServiceLine').get(line(301))?.WarehouseLocationID).toBeNull();
});

test.each([
  ['takes along nothing that was said of the first', [], [null, null]],
  ['keeps the number that is typed for it', ['SN-2'], ['SN-2', null]],
])('another item on a line %s', async (_, typed, expected) => {
  const ofLine = { PrimaryKey: line(302), SerialNumber: 'SN-1', ProductDescription: 'Fine mesh' };
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      store.table('ServiceLine').save(ofLine);
      store.table('Product').save({ PrimaryKey: product(2), LotControl: 2 });
    },
  });
  const { page, server } = day;
  await day.pass(2); // the items come behind the first screen
  await openTab(page, 3, 'Material');
  await page.press('FILTER-3');
  // The serial number is typed before the item is changed. SN-2 has to survive the change because
  // someone entered it for the new item, whereas SN-1 and the description came with the old one
  // and become null.
  for (const number of typed) await page.enter('Serial number', number);
  await page.pick('Item number', 'OIL');
  await save(page);
  await day.pass(2);
  const stored = server.store.table('ServiceLine').get(line(302));
  expect([stored?.SerialNumber, stored?.ProductDescription]).toEqual(expected);
});

test('a line that takes another part is asked about its warranty anew', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      const PrimaryKey = String(store.table('ServiceAssignment').get(assignment(3))?.ServiceOrderHeadID);
      store.table('ServiceOrderHead').save({ PrimaryKey, WarrantyCheck: 0 });
      const [oil] = store.table('Product').where({ ProductNo: 'OIL-1' });
      store.table('Product').save({ PrimaryKey: String(oil?.PrimaryKey), LotControl: 2 });
    },
  });
  const { page } = day;
  const flag = () => page.text(page.all('.item-warranty', page.all(`[data-row="${line(302)}"]`)[0])[0]);
  await day.pass(2); // the items come behind the first screen
  await openTab(page, 3, 'Material');
  await page.press('Check warranty');
  await page.until('first answer', () => flag().includes('Not under warranty'));
  await page.press('FILTER-3');
  await page.pick('Item number', 'OIL');
  await save(page);
  await page.press('Check warranty');
  // The capital letter tells the answers apart: 'Not under warranty' does not contain 'Under
  // warranty', so this wait cannot be met by the answer about the first part.
  await page.until('answer about the other part', () => flag().includes('Under warranty'));
});

test('a slow server takes no warehouse out of the search, and counts nothing where the search has failed', async () => {
  const { day, search, page, tabs } = await begin();
  await page.press('Warehouses');
  await page.press('Main warehouse');
  await page.escape();
  let isSlow = true;
  day.network = async (request: Request, send: Send) => {
    // isSlow is read when a request starts. What was sent in the slow phase waits out its 60 or 6
    // seconds even after the flag is cleared, while later requests pass at once.
    if (isSlow) await day.device.wait(isServerSearch(request) ? 60_000 : 6_000);
    return send(request);
  };
  await search('SEAL');
  await day.device.advance(20_000);
  isSlow = false;
  await day.pass(2);
  expect(tabs().map((tab) => tab.replace(/ \(.*/, ''))).toContain('Main warehouse');
  day.server.failures.order({
    on: '/Material/Search',
    times: 'always',
    failure: { kind: 'error', status: 500, text: 'No' },
  });
  await search('SEAL');
  await day.pass(1);
  // Here the bare name is the point: after a failed search the tab must not carry a number, not
  // even 0, which would say that the warehouse has none.
  expect(tabs()).toContain('Main warehouse');
});

/** Job 3 with these values in one of its lines, and hands that type into a row of its lists. */
async function withLine(number: number, values: object) {
  // The values are laid over the given line before the day begins, so the app's first load has
  // them already. An empty object leaves the line as the test data has it. stored() reads the
  // server and not the device, so it changes with what has been sent.
  const day = await Day.begin(1, app, {
    prepare: ({ store }) => void store.table('ServiceLine').save({ PrimaryKey: line(number), ...values }),
  });
  const { page, server } = day;
  await day.pass(2);
  return {
    day,
    stored: () => server.store.table('ServiceLine').get(line(number)),
    async typeInto(tab: string, input: string, text: string): Promise<void> {
      await openTab(page, 3, tab);
      await page.press('Edit');
      await page.enter(input, text);
      await page.press('Save');
      await answerAll(page);
      // Edit comes back once the list has left its editing state. Going back earlier could run
      // into the question whether to discard the input.
      await page.until('end of the edit', () => page.named('button', 'Edit'));
      await hurryBack(page);
    },
    // Sends the job from its Details tab and gives the exchange four minutes of the day's clock.
    // Like typeInto it starts with openTab and ends with hurryBack, so calls of the two can be
    // strung together.
    async upload(): Promise<void> {
      await openTab(page, 3, 'Details');
      await page.press('Send');
      await answerAll(page);
      await day.pass(4);
      await hurryBack(page);
    },
  };
}

test.each([
  [90, '60', 60],
  [20, '', null],
])(
  'a price in the list of costs is saved as in its form: status %d, "%s"',
  async (LineStatus, typed, price) => {
    const { typeInto, upload, stored } = await withLine(305, { LineStatus });
    await typeInto('Costs', 'Price per unit in EUR, PARKING', typed);
    await upload();
    // An emptied price is stored as null, that is no price, and not as 0, which Number would make
    // of an empty text.
    expect(stored()?.SalesPrice).toBe(price);
  },
);

test.each([
  ['Material', 'OIL-1', 'Needed'],
  ['Costs', 'PARKING', 'Quantity'],
])('a new line in the tab %s asks for its quantity', async (tab, item, quantity) => {
  const { page, server } = await Day.begin(1, app, { screen: 'phone' });
  const ofJob = () => server.store.table('ServiceLine').where({ ServiceAssignmentID: assignment(2) });
  await openTab(page, 2, tab);
  await page.press('Add');
  await page.pick('Item number', item);
  await page.press('Save');
  await page.see('Fill in the fields with a star');
  await page.press('OK');
  await page.enter(quantity, '2');
  await save(page);
  await page.see(`${quantity} 2`);
  await page.press('Send');
  await answerAll(page);
  await page.until('line', () => ofJob().length === 1);
});

test('as much of a new part is needed as was used, unless another number stands there', async () => {
  const { page } = await Day.begin(1, app, { screen: 'phone' });
  await openTab(page, 2, 'Material');
  for (const needed of [undefined, '3']) {
    await page.press('Add');
    await page.pick('Item number', 'OIL-1');
    await page.see('Last known stock7.5');
    if (needed) await page.enter('Needed', needed);
    // Used is typed twice to show that Needed follows the last value: 1 and then 2 give 2. In the
    // second round 3 was typed into Needed itself, and there it stays.
    for (const used of ['1', '2']) await page.enter('Used', used);
    await save(page);
    await page.see(`Needed ${needed ?? 2} | Used 2`);
  }
});

test('the question before a list is saved writes its numbers as the list does', async () => {
  // In German the decimal sign is a comma. The test types a number for SEAL-12 alone, so OIL-1
  // keeps its proposed amount, and the question has to write 5.125 as 5,125.
  const ofLine = { PrimaryKey: line(304), Qty: 5.125, LineStatus: 20, ReportedQty: 0, UsedQty: 0 };
  const { page } = await Day.begin(1, app, {
    language: 'de',
    prepare: ({ store }) => void store.table('ServiceLine').save(ofLine),
  });
  await openTab(page, 3, 'Material');
  await page.press('Edit');
  await page.enter('Used, SEAL-12', '1');
  await page.press('Save');
  await page.see('OIL-1: 5,125');
});

test('a new part that is given back before its use was sent has been used by nobody', async () => {
  const { page, server } = await Day.begin(1, app, { screen: 'phone' });
  const ofJob = () => server.store.table('ServiceLine').where({ ServiceAssignmentID: assignment(2) });
  await openTab(page, 2, 'Material');
  await page.press('Add');
  await page.pick('Item number', 'OIL-1');
  await page.enter('Needed', '1');
  // Both entries are saved before Send is pressed, so they cancel out: 1 - 1 gives 0. The server
  // must get one line with 0 and hear nothing of a return.
  for (const used of ['1', '-1']) {
    await page.enter('Used', used);
    await page.press('Save');
    await answerAll(page);
    await page.until('list', () => page.named('button', 'Send'));
    if (used === '1') await page.press('OIL-1');
  }
  await page.press('Send');
  await answerAll(page);
  await page.until('line', () => ofJob().length === 1);
  expect(ofJob()).toMatchObject([{ UsedQty: 0 }]);
});

test('material offers no parking fee, and what is bought on the way is compared with no stock', async () => {
  const { page, search, tabs } = await begin();
  await page.press('Warehouses');
  for (const place of ['Items without stock', 'All items']) await page.press(place);
  await page.escape();
  await search('PARKING');
  await page.idle();
  expect(tabs()).toEqual(expect.arrayContaining(['Items without stock (0)', 'All items (0)']));

  const day = await Day.begin(1, app, { screen: 'phone' });
  await day.pass(2);
  await openTab(day.page, 3, 'Material');
  await day.page.press('Add');
  await day.page.press('Item number');
  await day.page.see('CLEANER');
  expect(day.page.text()).not.toMatch(/PARKING|TRAVEL|WORK/);
  await day.page.press('CLEANER - Cleaning agent, bought on the way');
  await day.page.enter('Needed', '2');
  await day.page.press('Save');
  // answerAll gives back the questions that it met. An empty list means that the line was saved
  // without one, so no stock was compared.
  expect(await answerAll(day.page)).toEqual([]);
});

test.each([
  ['-1', 'Less than 0 is not possible'],
  ['0', 'Enter more than zero'],
])('a cost of %s is refused by the name that its field has on the screen', async (quantity, refusal) => {
  const { page } = await Day.begin(1, app, { screen: 'phone' });
  await openTab(page, 2, 'Costs');
  await page.press('Add');
  await page.pick('Item number', 'PARKING');
  await page.enter('Quantity', quantity);
  await page.press('Save');
  await page.see(`Quantity: ${refusal}`);
});

test('a part that is needed less than none says that it goes back to the stock, and so does its card', async () => {
  const { page } = await Day.begin(1, app, { screen: 'phone' });
  await openTab(page, 2, 'Material');
  await page.press('Add');
  await page.pick('Item number', 'OIL-1');
  await page.enter('Needed', '-1');
  await page.see('This quantity goes back to the stock');
  await page.press('Save');
  await page.see('Send 1 back to the stock?');
  await page.press('Confirm');
  await page.see('Goes back to the stock: 1 | Given back: 0 L');
});

test.each([
  ['list', 'Edit', 'Give back, OIL-1', 'OIL-1: 1 goes back to the stock.'],
  ['form', 'OIL-1', 'Give back', 'Send 1 back to the stock?'],
])(
  'what is entered of a part that is needed less than none goes back to the stock: in its %s',
  async (_, opening, field, question) => {
    const ordered = { Qty: -2, LineStatus: 20, ReportedQty: 0, UsedQty: 0 };
    const { day, upload, stored } = await withLine(304, ordered);
    const { page } = day;
    await openTab(page, 3, 'Material');
    await page.press(opening);
    await page.enter(field, '1');
    await page.press('Save');
    expect((await answerAll(page)).join()).toContain(question);
    await hurryBack(page);
    await upload();
    expect(stored()?.UsedQty).toBe(-1);
  },
);

test('a part that nobody has typed is reported as used only after a question', async () => {
  const { day, upload } = await withLine(304, {});
  const { page, server } = day;
  const used = () => [301, 302].map((n) => server.store.table('ServiceLine').get(line(n))?.UsedQty ?? null);
  await openTab(page, 3, 'Material');
  await page.press('Edit');
  await page.press('Save');
  // The word behind the last quantity marks the end of the enumeration, so a further part in the
  // question would break the match.
  await page.see('reported as used: SEAL-12: 2 FILTER-3: 1 Save');
  await page.press('No');
  await page.enter('Used, FILTER-3', '0');
  await page.press('Save');
  await page.see('reported as used: SEAL-12: 2 Save');
  await page.press('Yes');
  await page.until('end of the edit', () => page.named('button', 'Edit'));
  await hurryBack(page);
  await upload();
  expect(used()).toEqual([2, 0]);
});

test.each([
  ['Material', 'Used', 'SEAL-12'],
  ['Costs', 'Quantity', 'PARKING'],
  ['Meters', 'Reading now', 'Operating hours'],
])(
  'whoever leaves the list "%s" is asked about a row by the name that its input has',
  async (tab, input, row) => {
    const { page } = await Day.begin(1, app, { screen: 'phone' });
    await openTab(page, 3, tab);
    await page.press('Edit');
    await page.enter(`${input}, ${row}`, '5300');
    await page.press('Back');
    await page.see(`Discard it?${row}Keep editing`);
  },
);

test.each([0, 2])(
  'a quantity that is not booked yet stands in its row, and another one takes its place: %d booked before',
  async (booked) => {
    const before = { Qty: 5, LineStatus: 20, ReportedQty: booked, UsedQty: booked };
    const { day, typeInto, upload, stored } = await withLine(304, before);
    const { page, device } = day;
    device.setConnection('none');
    // With 0 booked the field proposes all 5, with 2 booked the remaining 3. Without a connection
    // the saved 1 cannot be booked, so the next round finds 1 in the field, and 2 takes its place:
    // the server gets 2 and not 3.
    for (const [shown, quantity] of [
      [5 - booked, '1'],
      [1, '2'],
    ] as const) {
      await openTab(page, 3, 'Material');
      await page.press('Edit');
      const field = page.named('input', 'Used, OIL-1') as HTMLInputElement;
      expect(field.value).toBe(String(shown));
      await page.press('Cancel');
      await hurryBack(page);
      await typeInto('Material', 'Used, OIL-1', quantity);
    }
    device.setConnection('wifi');
    await day.pass(1);
    await upload();
    expect(stored()?.UsedQty).toBe(2);
  },
);

test('whoever has said that none of a part was used yet is not asked again, also once the office knows it', async () => {
  const { day, typeInto, upload, stored } = await withLine(304, {
    Qty: 5,
    LineStatus: 20,
    ReportedQty: 0,
    UsedQty: null,
  });
  const { page } = day;
  const proposed = async () => {
    await openTab(page, 3, 'Material');
    await page.press('Edit');
    const { value } = page.named('input', 'Used, OIL-1') as HTMLInputElement;
    await page.press('Cancel');
    await hurryBack(page);
    return value;
  };
  // null means that nobody has said anything, so all 5 are proposed. Once 0 is typed it is an
  // answer: the field shows 0 before the upload and after it, and no longer falls back to 5.
  expect(await proposed()).toBe('5');
  await typeInto('Material', 'Used, OIL-1', '0');
  expect(await proposed()).toBe('0');
  await upload();
  expect(stored()?.UsedQty).toBe(0);
  expect(await proposed()).toBe('0');
});

test.each([
  ['is no report before the office has booked it', 0, 1],
  ['is one more once it is booked, though the list tells of that later', 1, 2],
])('a used quantity that is typed over the same one %s', async (_, ReportedQty, reports) => {
  const { day, stored } = await withLine(304, { Qty: 5, LineStatus: 20, ReportedQty: 0, UsedQty: 0 });
  const { page, server } = day;
  const sent: string[] = [];
  day.network = async (request: Request, send: Send) => {
    // The body is read from a clone, since a request's body can be read just once and send() still
    // needs it.
    if (request.url.includes('ServiceLine')) sent.push(await request.clone().text());
    return send(request);
  };
  await openTab(page, 3, 'Material');
  for (const isRepeated of [false, true]) {
    await page.tap('oil', () =>
      page.all('[data-row] button').find((row) => page.text(row).includes('OIL-1')),
    );
    await page.enter('Used', '1');
    await page.press('Save');
    // Nothing booked: the second 1 is the same 1, so a hint comes and Cancel leaves one report.
    // With 1 booked, the second 1 is a further use and is sent without a question, though the list
    // has not heard of the booking, and that makes two reports.
    const hint = isRepeated && !ReportedQty ? [expect.stringContaining('Used 1 more? Enter 2.')] : [];
    expect(await answerAll(page)).toEqual(hint);
    if (hint.length) await page.press('Cancel');
    await page.press('Send');
    await answerAll(page);
    await day.pass(4);
    server.store.table('ServiceLine').save({ PrimaryKey: line(304), ReportedQty });
  }
  expect(stored()?.UsedQty).toBe(1);
  expect(sent.filter((body) => body.includes('"UsedQty":1'))).toHaveLength(reports);
});

const UNUSED = { Qty: 20, LineStatus: 20, ReportedQty: 0, UsedQty: 0 };
const FINISHED = { Qty: 20, LineStatus: 90, ReportedQty: 20, UsedQty: 20 };
test.each([
  ['is used', 'list', 'Used, OIL-1', UNUSED, 1],
  ['is used', 'form', 'Used', UNUSED, 1],
  ['goes back of a finished line', 'list', 'Give back, OIL-1', FINISHED, -1],
  ['goes back of a finished line', 'form', 'Give back', FINISHED, -1],
  ['is needed less than none', 'list', 'Give back, OIL-1', { ...UNUSED, Qty: -20 }, -1],
  ['is needed less than none', 'form', 'Give back', { ...UNUSED, Qty: -20 }, -1],
])(
  'what the office books of a part that %s is not booked twice by another quantity in its place: in the %s',
  async (_, place, field, oil, sign) => {
    const { day, upload, stored } = await withLine(304, oil);
    const { page, device, server } = day;
    // The office books while the form is open: ReportedQty changes on the server after the
    // quantity is typed and before it is saved. For a return the booked part is taken off, so 20
    // with 3 given back becomes 17.
    const use = async (quantity: number, booked: number): Promise<void> => {
      await openTab(page, 3, 'Material');
      const row = () => page.all('[data-row] button').find((each) => page.text(each).includes('OIL-1'));
      await (place === 'list' ? page.press('Edit') : page.tap('oil', row));
      await page.enter(field, String(quantity));
      const ReportedQty = oil.ReportedQty + sign * booked;
      server.store.table('ServiceLine').save({ PrimaryKey: line(304), ReportedQty });
      await page.press('Save');
      await answerAll(page);
      await hurryBack(page);
    };
    await use(1, 0);
    await upload();
    // 3 is meant as the whole amount in place of the 1 before. That 1 has just been booked, so 2
    // remain to be sent; sending 3 would book 4 in all.
    await use(3, 1);
    await upload();
    expect(stored()?.UsedQty).toBe(sign * 2);

    device.setConnection('none');
    // Without a connection the device cannot learn what was booked. 6 takes the place of 5, and
    // when the connection is back 3 turn out to be booked, so 6 - 3 leaves 3.
    await use(5, 1);
    await use(6, 3);
    device.setConnection('wifi');
    await day.pass(1);
    await upload();
    expect(stored()?.UsedQty).toBe(sign * 3);

    // The 3 that 1 should replace have been booked meanwhile, which makes 6 in all. 1 is less than
    // those 3 and cannot undo them, so the page explains this and the server keeps 3.
    await use(1, 6);
    await upload();
    await openTab(page, 3, 'Material');
    await page.see(`The office has booked 3 as ${sign < 0 ? 'given back' : 'used'} meanwhile`);
    expect(stored()?.UsedQty).toBe(sign * 3);
    await hurryBack(page);

    // 5 in place of the same 3 is more than was booked, so the difference of 2 is sent.
    await use(5, 6);
    await upload();
    expect(stored()?.UsedQty).toBe(sign * 2);
  },
);

test.each([
  ['is used', 'Used', { ...UNUSED, ReportedQty: 10, UsedQty: 10 }, 1],
  ['goes back of a finished line', 'Give back', FINISHED, -1],
])(
  'the rest of a quantity is still to be booked where the list tells later that a part of it was: of a part that %s',
  async (_, field, oil, sign) => {
    const { day, stored } = await withLine(304, oil);
    const { page, server } = day;
    await openTab(page, 3, 'Material');
    // Each number is again the whole amount in place of the one before. The server shows the
    // booking of 4 just after the 5 was sent, so at the end 6 - 4 leaves 2; what was booked
    // before, the 10 or 20, does not enter into it.
    for (const [quantity, booked] of [
      ['4', 0],
      ['5', 4],
      ['6', 4],
    ] as const) {
      const row = () => page.all('[data-row] button').find((each) => page.text(each).includes('OIL-1'));
      await page.tap('oil', row);
      await page.enter(field, quantity);
      await save(page);
      await page.press('Send');
      await answerAll(page);
      await day.pass(4);
      const ReportedQty = oil.ReportedQty + sign * booked;
      server.store.table('ServiceLine').save({ PrimaryKey: line(304), ReportedQty });
    }
    expect(stored()?.UsedQty).toBe(sign * 2);
  },
);

test('what the office has booked of a part goes back by the quantity that the refusal names', async () => {
  const { day, upload, stored } = await withLine(304, UNUSED);
  const { page, server } = day;
  const use = async (quantity: number, ReportedQty: number): Promise<void> => {
    await openTab(page, 3, 'Material');
    await page.press('OIL-1');
    await page.enter('Used', String(quantity));
    server.store.table('ServiceLine').save({ PrimaryKey: line(304), ReportedQty });
    await page.press('Save');
    await answerAll(page);
    await hurryBack(page);
    await upload();
  };
  // 4 are sent, then booked while 1 is typed in their place. That would be 3 fewer than the office
  // has, so the page names the way back: a return of -3, which the last call enters.
  await use(4, 0);
  await use(1, 4);
  await openTab(page, 3, 'Material');
  await page.see('To send 3 back, open the part and enter -3.');
  await hurryBack(page);
  await use(-3, 4);
  expect(stored()?.UsedQty).toBe(-3);
});

test.each([
  ['list', 'Give back, OIL-1', 'OIL-1: {0} goes back to the stock.'],
  ['form', 'Give back', 'Send {0} back to the stock?'],
])(
  'whoever gives back more of a finished line reads in the %s what goes back already',
  async (place, field, question) => {
    const { day, upload, stored } = await withLine(304, {});
    const { page } = day;
    for (const [hint, quantity] of [
      ['what you enter goes back to the stock', '0.5'],
      ['0.5 goes back already. If more does, enter all of it.', '1'],
      ['1 goes back already. If more does, enter all of it.', '2'],
    ] as const) {
      await openTab(page, 3, 'Material');
      await page.press(place === 'list' ? 'Edit' : 'OIL-1');
      await page.see(hint);
      // The expected number is taken from the hint itself. The first hint begins with none, so the
      // default '' applies; Number makes 0 of it, as it does of the empty field.
      const [, goesBack = ''] = /^([\d.]+) goes back/.exec(hint) ?? [];
      expect(Number((page.named('input', field) as HTMLInputElement).value)).toBe(Number(goesBack));
      await page.enter(field, quantity);
      await page.press('Save');
      const asked = (await answerAll(page)).join();
      expect(asked).toContain(question.replace('{0}', quantity));
      expect(asked.includes('Only 1.5 was used of it.')).toBe(quantity === '2');
      await hurryBack(page);
      await upload();
      expect(stored()?.UsedQty).toBe(-Number(quantity));
    }
  },
);

test('whoever gives back the same of a finished line once more hears that it goes back already', async () => {
  const { day, upload } = await withLine(304, {});
  const { page } = day;
  // The empty text of the first round is contained in whatever was asked, so that round just sets
  // the scene. In the second the 1 is already entered and saving it again brings the hint, after
  // which the loop ends.
  for (const answer of ['', '1 goes back already. If more does, enter all of it.']) {
    await openTab(page, 3, 'Material');
    await page.press('OIL-1');
    await page.enter('Give back', '1');
    await page.press('Save');
    expect((await answerAll(page)).join()).toContain(answer);
    if (answer) break;
    await hurryBack(page);
    await upload();
  }
});

test('a list that stays open hears that the office has booked what was used', async () => {
  const { day, typeInto, upload } = await withLine(304, {
    Qty: 5,
    LineStatus: 20,
    ReportedQty: 0,
    UsedQty: 0,
  });
  const { page, server } = day;
  await typeInto('Material', 'Used, OIL-1', '1');
  await upload();
  await openTab(page, 3, 'Material');
  // Until the office books the 1, the field holds it as still open. Once it is booked, the field
  // proposes the rest, 5 - 1 = 4. The tab is not left in between: the ten minutes have to bring
  // the news into the open list.
  for (const [ReportedQty, proposed] of [
    [0, '1'],
    [1, '4'],
  ] as const) {
    server.store.table('ServiceLine').save({ PrimaryKey: line(304), ReportedQty });
    await day.pass(10);
    await page.press('Edit');
    expect((page.named('input', 'Used, OIL-1') as HTMLInputElement).value).toBe(proposed);
    await page.press('Cancel');
  }
});

test.each([
  ['is used', 'Used', { Qty: 5, LineStatus: 20, ReportedQty: 2, UsedQty: 2 }, 3, 'Used 3 L'],
  [
    'goes back',
    'Give back',
    { Qty: 5, LineStatus: 90, ReportedQty: 5, UsedQty: 5 },
    4,
    'Used 5, of which given back: 1 L',
  ],
  [
    'was needed less than none',
    'Give back',
    { Qty: -5, LineStatus: 20, ReportedQty: -2, UsedQty: -2 },
    -3,
    'Goes back to the stock: 5 | Given back: 3 L',
  ],
])(
  'the card of a part that %s says how much in all, whether the office has booked that or not',
  async (_, field, before, ReportedQty, words) => {
    const { day, typeInto, upload } = await withLine(304, before);
    await typeInto('Material', `${field}, OIL-1`, '1');
    await upload();
    // The first round saves nothing but the key, so the quantity still waits for its booking; the
    // second books it. The words must be the same both times, such as 2 + 1 = 3, since counting a
    // quantity both as booked and as open would give 4.
    for (const booked of [{}, { ReportedQty }]) {
      day.server.store.table('ServiceLine').save({ PrimaryKey: line(304), ...booked });
      await openTab(day.page, 3, 'Material');
      await day.pass(1);
      await day.page.see(words);
      await hurryBack(day.page);
    }
  },
);

test.each([
  ['form', 'was sent', '4', 7],
  ['form', 'still waits', '4', 7],
  ['list', 'was sent', '1', 4],
  ['list', 'still waits', '1', 4],
])(
  'a part that is used after some of it went back counts beside that, before and after it is sent: in the %s, the return %s',
  async (place, state, quantity, inAll) => {
    const { day, upload, stored } = await withLine(304, UNUSED);
    const { page } = day;
    const enter = async (door: string, text: string, hint = ''): Promise<void> => {
      await openTab(page, 3, 'Material');
      await page.press(door === 'list' ? 'Edit' : 'OIL-1');
      await page.see(hint);
      await page.enter(door === 'list' ? 'Used, OIL-1' : 'Used', text);
      await page.press('Save');
      await answerAll(page);
      await hurryBack(page);
    };
    const seeUsed = async (used: number): Promise<void> => {
      await openTab(page, 3, 'Material');
      await page.see(`Used ${used} L`);
      await hurryBack(page);
    };
    // The 5 is sent, the -2 is either sent or still waiting, and then more is used: 5 - 2 + 4 = 7
    // in the form, 5 - 2 + 1 = 4 in the list. The last number counts beside the return and does
    // not take its place.
    await enter('form', '5');
    await upload();
    await enter('form', '-2');
    if (state === 'was sent') await upload();
    await enter(place, quantity, 'Used 1 more? Enter 1.');
    await seeUsed(inAll);
    await upload();
    await seeUsed(inAll);

    // One more takes the place of what was entered last.
    await enter('form', String(Number(stored()?.UsedQty) + 1));
    await seeUsed(inAll + 1);
    await upload();
    expect(Number(stored()?.UsedQty) + Number(stored()?.ReportedQty)).toBe(inAll + 1);
  },
);

test.each([
  ['the sign that it lacked', 'form', 'backOfficeFailed', [], '-2', '2', 2],
  ['the sign that it lacked', 'list', 'backOfficeFailed', [], '-2', '2', 2],
  ['more that goes back of what was used', 'form', 'backOfficeFailed', ['5'], '-2', '-3', -3],
  ['what is used beside the 5 before', 'form', 'transactionFailed', ['5'], '-2', '2', 7],
  ['what is used beside the 5 before', 'form', 'backOfficeFailed', ['5'], '-2', '2', 7],
  ['what is used beside the 5 before', 'list', 'backOfficeFailed', ['5'], '-2', '2', 7],
] as const)('a refused quantity is corrected to %s: in the %s', async (...given) => {
  const [, place, kind, before, refused, corrected, expected] = given;
  const { day, upload, stored } = await withLine(304, UNUSED);
  const { page, server } = day;
  // A refused return leaves the 5 before it standing. A correction to 2 counts beside that, 5 + 2
  // = 7, whereas -3 is a return again and is stored as -3. Without an earlier use, 2 is simply 2.
  for (const quantity of [...before, refused, corrected]) {
    const isInList = place === 'list' && quantity === corrected;
    await openTab(page, 3, 'Material');
    await page.press(isInList ? 'Edit' : 'OIL-1');
    await page.enter(isInList ? 'Used, OIL-1' : 'Used', quantity);
    if (quantity === corrected && expected === 7)
      await page.see('5 was used before. Enter only what was used since.');
    await page.press('Save');
    await answerAll(page);
    await hurryBack(page);
    // Ordered after the 5 has gone through and before the refused quantity is sent, so that the
    // failure meets that one.
    if (quantity === refused)
      server.failures.order({ record: line(304), failure: { kind, text: 'Once more' } });
    await upload();
  }
  expect(stored()?.UsedQty).toBe(expected);
});

test.each(['form', 'list'])(
  'who has given back by mistake what was never used corrects that in the %s',
  async (place) => {
    const { day, upload, stored } = await withLine(304, UNUSED);
    const { page } = day;
    // Nothing is sent between the two entries, and nothing had been used: 1 takes the place of -1
    // and is not added to it, so the result is 1 and not 0.
    for (const quantity of ['-1', '1']) {
      const isInList = place === 'list' && quantity === '1';
      await openTab(page, 3, 'Material');
      await page.press(isInList ? 'Edit' : 'OIL-1');
      if (quantity === '1') await page.see('-1 is entered already. Another number takes its place.');
      await page.enter(isInList ? 'Used, OIL-1' : 'Used', quantity);
      await page.press('Save');
      await answerAll(page);
      await hurryBack(page);
    }
    await openTab(page, 3, 'Material');
    await page.see('Used 1 L');
    await hurryBack(page);
    await upload();
    expect(stored()?.UsedQty).toBe(1);
  },
);

test('a corrected quantity is asked about for what it takes more, and a return for what was used', async () => {
  const { day, upload } = await withLine(304, { ...UNUSED, Qty: 200 });
  const { page } = day;
  // An increase is asked about by its difference: 100 after 12 takes 88, 150 after 99 takes 51.
  // Going down to 99 takes nothing, so nothing is asked. The return is measured against the 150 in
  // use at that time.
  for (const [quantity, question] of [
    ['13', 'This takes 13 from the stock'], // refused
    ['12', 'This takes 12 from the stock'],
    ['100', 'This takes 88 from the stock'],
    ['99', ''],
    ['150', 'This takes 51 from the stock'],
    ['-500', 'Only 150 was used of it. Send 500 back to the stock?'],
  ] as const) {
    await openTab(page, 3, 'Material');
    await page.press('OIL-1');
    await page.enter('Used', quantity);
    await page.press('Save');
    // For an empty text && yields '' itself, and the comparison then demands that no question
    // came; otherwise a part of the text is enough.
    expect((await answerAll(page)).join()).toEqual(question && expect.stringContaining(question));
    await hurryBack(page);
    await upload();
  }
});

test('the form of a part holds what the office is still to book, and not what it has booked', async () => {
  const { day } = await withLine(304, { Qty: 5, LineStatus: 20, ReportedQty: 2, UsedQty: 2 });
  const { page } = day;
  await openTab(page, 3, 'Material');
  // Each pass finds what the one before has saved. At first the field is empty although 2 are
  // booked; then it holds the 1 that was entered, and not the sum of 3.
  for (const [held, hint] of [
    ['', '2 is booked already. Enter only what was used since.'],
    ['1', '2 is booked. On top of that, 1 is entered already. Used 1 more? Enter 2.'],
  ] as const) {
    await page.press('OIL-1');
    await page.see(hint);
    expect((page.named('input', 'Used') as HTMLInputElement).value).toBe(held);
    await page.enter('Used', '1');
    await page.press('Save');
    await answerAll(page);
  }
});

test('a part whose return is given up is shown as used again', async () => {
  const { day, typeInto, upload } = await withLine(304, { Qty: 5, UsedQty: 5, ReportedQty: 5 });
  const shown = async () => {
    await openTab(day.page, 3, 'Material');
    const card = day.page.text(
      day.page.all('[data-row]').find((row) => day.page.text(row).includes('OIL-1')),
    );
    await hurryBack(day.page);
    return card;
  };
  await typeInto('Material', 'Give back, OIL-1', '1');
  await upload();
  expect(await shown()).toContain('Used 5, of which given back: 1');
  await typeInto('Material', 'Give back, OIL-1', '0');
  await upload();
  expect(await shown()).toContain('Used 5');
});

test('a list that stays open hears that the office has booked what goes back', async () => {
  const { day, typeInto, upload } = await withLine(304, { Qty: 5, UsedQty: 5, ReportedQty: 5 });
  const { page, server } = day;
  const lines = server.store.table('ServiceLine');
  // With one row left, a hint that is found somewhere on the page must belong to OIL-1.
  for (const other of [301, 302, 303]) lines.remove(line(other));
  await typeInto('Material', 'Give back, OIL-1', '1');
  await upload();
  await openTab(page, 3, 'Material');
  // 5 booked means that the return of 1 is still open; 4 means that it has been booked, so the
  // hint about it has to disappear although the tab stays open.
  for (const [ReportedQty, hint] of [
    [5, '1 goes back already'],
    [4, 'what you enter goes back'],
  ] as const) {
    lines.save({ PrimaryKey: line(304), ReportedQty });
    await day.pass(10);
    await page.press('Edit');
    expect(page.text()).toContain(hint);
    await page.press('Cancel');
  }
});

test.each([0, 2])(
  'a refused quantity is reported once more with another row, and not all that is open: %d booked before',
  async (booked) => {
    const oil = { Qty: 5, LineStatus: 20, ReportedQty: booked, UsedQty: booked };
    const { day, typeInto, upload, stored } = await withLine(304, oil);
    day.server.failures.order({
      record: line(304),
      failure: { kind: 'backOfficeFailed', text: 'Once more' },
    });
    // Saving FILTER-3 saves the whole list, and the refused oil goes along with its 1. The
    // untouched row must not fall back to all that is open, which would be 5, or 3 with 2 booked.
    for (const [input, quantity] of [
      ['Used, OIL-1', '1'],
      ['Used, FILTER-3', '0'],
    ] as const) {
      await typeInto('Material', input, quantity);
      await upload();
    }
    expect(stored()?.UsedQty).toBe(1);
  },
);

test('a part whose remark was refused proposes nothing to be used once more', async () => {
  const oil = { Qty: 5, LineStatus: 20, ReportedQty: 2, UsedQty: 2 };
  const { day, upload } = await withLine(304, oil);
  const { page, server } = day;
  server.failures.order({ record: line(304), failure: { kind: 'backOfficeFailed', text: 'Once more' } });
  await openTab(page, 3, 'Material');
  await page.press('OIL-1');
  await page.enter('Remark', 'Words');
  await save(page);
  await hurryBack(page);
  await upload();
  await openTab(page, 3, 'Material');
  await page.see('Once more');
  await page.press('Edit');
  // 3 of the 5 are still open, yet they are not proposed here: what was refused is the remark, and
  // a saved list would otherwise report 3 as used beside it.
  expect((page.named('input', 'Used, OIL-1') as HTMLInputElement).value).toBe('0');
});

test.each([
  ['form', '100', 'This takes 95 from the stock', 'Used 100 L'],
  ['form', '-2', 'Send 2 back to the stock?', 'Used 5, of which given back: 2 L'],
  ['list', '6', 'reported as used: SEAL-12: 2 FILTER-3: 1 Save', 'Used 6 L'],
])(
  'what was used of a part still counts while its remark alone is refused: in the %s, over that %s',
  async (place, quantity, question, card) => {
    const { day, upload } = await withLine(304, { ...UNUSED, Qty: 200 });
    const { page, server } = day;
    // Each value is uploaded by itself, and the failure is ordered in the second round alone. So
    // the 5 has arrived when the remark is refused, and 100 after it takes 95, not 100.
    for (const [name, value] of [
      ['Used', '5'],
      ['Remark', 'Words'],
    ] as const) {
      await openTab(page, 3, 'Material');
      await page.press('OIL-1');
      await page.enter(name, value);
      await save(page);
      await hurryBack(page);
      if (name === 'Remark')
        server.failures.order({
          record: line(304),
          failure: { kind: 'backOfficeFailed', text: 'Once more' },
        });
      await upload();
    }
    await openTab(page, 3, 'Material');
    await page.see('Once more');
    await page.press(place === 'list' ? 'Edit' : 'OIL-1');
    await page.see('5 is entered already. Used 1 more? Enter 6.');
    await page.enter(place === 'list' ? 'Used, OIL-1' : 'Used', quantity);
    await page.press('Save');
    expect((await answerAll(page)).join()).toContain(question);
    await page.see(card);
  },
);

test.each([0, 3])(
  'what was used is not used again by a list that does not count it yet: %d booked before',
  async (booked) => {
    const oil = { Qty: 9, LineStatus: 20, ReportedQty: booked, UsedQty: booked };
    const { day, typeInto, upload, stored } = await withLine(304, oil);
    // Each round saves the list, but the 2 of oil was entered just once. The server must still
    // have 2 after the row of FILTER-3 was saved, neither the open rest nor 2 more.
    for (const [input, quantity] of [
      ['Used, OIL-1', '2'],
      ['Used, FILTER-3', '0'],
      ['Used, FILTER-3', '1'],
    ] as const) {
      await openTab(day.page, 3, 'Material');
      await hurryBack(day.page);
      day.device.setConnection('none');
      await typeInto('Material', input, quantity);
      day.device.setConnection('wifi');
      await day.pass(1);
      await upload();
      expect(stored()?.UsedQty).toBe(2);
    }
  },
);

test('a line of which all was used takes a remark, and is not used again by a list that is saved for another one', async () => {
  const done = { Qty: 2, LineStatus: 20, ReportedQty: 2, UsedQty: 2 };
  const { day, typeInto, upload, stored } = await withLine(304, done);
  const { page } = day;
  await openTab(page, 3, 'Material');
  await page.tap('oil', () => page.all('[data-row] button').find((row) => page.text(row).includes('OIL-1')));
  await page.enter('Remark', 'Old oil taken along');
  await page.press('Save');
  await answerAll(page);
  await hurryBack(page);
  const sent: string[] = [];
  day.network = async (request: Request, send: Send) => {
    if (request.method !== 'GET') sent.push(await request.clone().text());
    return send(request);
  };
  await typeInto('Material', 'Used, FILTER-3', '1');
  await upload();
  expect(stored()?.Remark).toBe('Old oil taken along');
  expect(sent.filter((body) => body.includes(line(304)) && body.includes('UsedQty'))).toEqual([]);
});

test.each([
  ['phone', {}, []],
  ['tablet', {}, []],
  ['phone', { FlagMiscCostsStatus10And20AsPending: true, MiscCostReporting: true }, ['Costs']],
] as const)(
  'completed work offers to add only what can still be changed there: on a %s with %j',
  async (screen, features, expected) => {
    const { page } = await Day.begin(1, app, { screen, features });
    const offered: string[] = [];
    for (const tab of ['Material', 'Costs']) {
      await openTab(page, 6, tab);
      const add = () => page.all('button').find((button) => page.text(button) === 'Add');
      // A missing button is an expected outcome, so it is looked for without a wait. Where it
      // exists it must also lead somewhere: to a form with at least one input that can be typed
      // into.
      if (add()) {
        offered.push(tab);
        await page.tap('Add', add);
        await page.until('input', () => page.all('input:not([readonly]):not([disabled])').length);
      }
      await goHome(page);
    }
    expect(offered).toEqual(expected);
  },
);

test('a list that cannot be saved shows its first wrong row', async () => {
  const { page } = await Day.begin(1, app, { screen: 'phone' });
  await openTab(page, 3, 'Material');
  await page.press('Edit');
  await page.enter('Used, SEAL-12', '-5');
  await page.press('Save');
  await page.see('Correct the marked fields first');
  expect(page.isCalled(page.body.ownerDocument.activeElement as Element, /SEAL-12/)).toBe(true);
});

test('a refresh of the van inventory also shows what is new about the item that is open', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(3);
  const { page, server } = day;
  await goTo(page, 'Van Inventory');
  const [stock, items] = [server.store.table('ProductWarehouse'), server.store.table('ProductDescription')];
  // Both tables change on the server after the app has loaded: one holds the quantity, the other
  // the name. The refresh has to fetch both, since the open item shows a value from each.
  for (const { PrimaryKey } of stock.all()) stock.save({ PrimaryKey, StockQuantity: 777 });
  for (const { PrimaryKey } of items.all()) items.save({ PrimaryKey, ProductName: 'Renamed' });
  await page.press('More');
  await page.press('Refresh');
  await page.see('Quantity 777');
  await page.see('NameRenamed');
});

/** A tablet whose technician uses one of a part, and looks how many are left in the van. */
async function withVan() {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await day.pass(3);
  return {
    day,
    async use(): Promise<void> {
      await openTab(page, 3, 'Material');
      await page.press('SEAL-12');
      await page.enter('Used', '1');
      await page.press('Save');
      await answerAll(page);
      if (page.named('button', 'Send')) await page.press('Send');
      await day.pass(2);
      await goHome(page);
    },
    /** What the list says at once, and a minute later. */
    async left(): Promise<number[]> {
      const shown = async () =>
        Number((await page.until('stock', () => /Quantity (\d+)/.exec(page.text())))[1]);
      await goTo(page, 'Van Inventory');
      await page.tap('SEAL-12', () => page.all('button').find((each) => page.text(each).includes('SEAL-12')));
      await page.idle();
      const atOnce = await shown();
      await day.pass(1);
      const later = await shown();
      await goHome(page);
      return [atOnce, later];
    },
  };
}
const isTable = ({ url }: Request): boolean => url.includes('/TableData');

test('the van inventory knows what its technician has used since it was loaded, and nobody waits for that', async () => {
  const { day, use, left } = await withVan();
  const { page, server } = day;
  expect(await left()).toEqual([4, 4]);
  await use(); // in place of what the office has refused
  server.failures.order({ on: '/TableData', failure: { kind: 'error', status: 500, text: 'No' } });
  expect(await left()).toEqual([4, 4]); // without a word
  const said: string[] = [];
  day.network = async (request: Request, send: Send) => {
    if (isTable(request)) {
      await day.device.wait(30_000);
      said.push(page.text());
    }
    return send(request);
  };
  // The answer takes 30 seconds: the list shows the old 4 at once and 3 a minute later. Meanwhile
  // the page must not speak of fetching, and the single entry in said also proves that the table
  // was requested once.
  expect(await left()).toEqual([4, 3]);
  expect(said).toEqual([expect.not.stringContaining('Fetching your data')]);
});

test('the van inventory asks again until the office has booked a use', async () => {
  const { day, use, left } = await withVan();
  const stocks = day.server.store.table('ProductWarehouse');
  const [own] = stocks.where({ ProductID: product(1), WarehouseID: van1 });
  await use();
  // The server's stock is set by hand: first still 4, as if the use were not booked, then 3. The
  // list has to follow both times, so it may not settle after the first answer.
  for (const StockQuantity of [4, 3]) {
    stocks.save({ PrimaryKey: String(own?.PrimaryKey), StockQuantity });
    expect((await left()).at(-1)).toBe(StockQuantity);
  }
  let asked = 0;
  day.network = (request: Request, send: Send) => {
    if (isTable(request)) asked++;
    return send(request);
  };
  await day.pass(15);
  for (const _ of [1, 2]) await left();
  // Counted from the moment that 3 has arrived. Over fifteen minutes and two more looks one
  // request is enough, as the use is no longer open.
  expect(asked).toBe(1);
});

test('a part that is to be delivered is ordered, and then picked for the job', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page } = day;
  await day.pass(2);
  await openTab(page, 2, 'Material');
  await page.press('Add');
  await page.pick('Item number', 'SEAL-12');
  await page.enter('Needed', '2');
  await page.pick('Kind of address', 'Address of the customer');
  await page.pick('Which address', 'Depot Road');
  await save(page);
  await page.press('Send');
  await page.see('Being ordered');
  await day.pass(2);
  // The state changes on the server while the screen stays as it is; Refresh brings the new one,
  // two minutes after the order.
  await page.press('Refresh');
  await page.see('Picked by the warehouse');
});
