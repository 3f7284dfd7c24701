// What is typed is what is kept: no more, no less, and nothing that was not typed.
import {
  account,
  assignment,
  code,
  element,
  elementValue,
  line,
  meter,
  other,
} from 'tavrin-server/data/keys';
import { statusList } from 'tavrin-server/data/statusFlow';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { typedFieldsIn } from './testing/day/fields';
import { fileReport } from './testing/day/fileReport';
import { beginEdit, ENTRIES, FORMS, fillIn, inMenu, inTab, newOpportunity } from './testing/day/forms';
import {
  answerAll,
  cardOf,
  choose,
  goHome,
  goTo,
  openTab,
  refresh,
  save,
  saveButton,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

/**
 * Shared by the tests below. Features, settings and data that a single test needs go to Day.begin,
 * not here.
 */
const app = await loadApp();
const { WorkCompleted, WorkStarted } = statusList;

/**
 * Gives a day in which the named form is open and already being edited, so a caller types at once
 * and need not press Edit. The name is looked up among forms and entries alike, and an unknown one
 * throws instead of letting a test run on nothing.
 */
async function inForm(name: string) {
  const form = [...FORMS, ...ENTRIES].find((one) => one.name === name);
  if (!form) throw new Error(`The demo has no ${name}`);
  const { features } = form;
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    features,
    prepare(server) {
      fillIn(server, form);
      // The meter was replaced once.
      server.store.table('EquipmentMeter').save({ PrimaryKey: meter(1), MeterValueSinceNew: 5200 });
    },
  });
  const { page, server } = day;
  await form.open(page);
  await beginEdit(page, form);
  // Looks the input up anew at each call and waits until it is there. A test that leaves the form
  // and opens it again therefore gets the current element, not one from the earlier edit.
  const field = (label: string) =>
    page.until(label, () => page.named('input, textarea', label) as HTMLInputElement);
  return { day, page, form, field, store: server.store };
}

test('a reading that was there and is emptied is asked for before the save', async () => {
  const { page, field, store } = await inForm('reading on a job');
  await page.type(await field('Reading'), '');
  await page.press('Save');
  await page.see('Fill in the fields with a star: Reading');
  // The refused save has left the last reading at the office as it was.
  expect(store.table('EquipmentMeter').get(meter(1))?.LastMeterReadingValue).toBe(5210);
});

// The last column is what must hold at the office. The empty report is left by Cancel, the begun
// one by Save, and both show the proposed date in between.
test.each([
  ['empty', {}, 'Cancel', false],
  ['begun', { ServiceErrorSymptomCODE: code(401), ServiceActionCODE: code(421) }, 'Save', true],
])(
  'the time of the work is proposed, and counts as an entry only in a report that was begun: %s',
  async (_, begun, leave, isKept) => {
    const day = await Day.begin(1, app, {
      prepare(server) {
        if (isKept) fileReport(server, 4);
        server.store.table('ServiceAssignment').save({ PrimaryKey: assignment(4), ...begun });
      },
    });
    const { page, server } = day;
    await openTab(page, 4, 'Service report');
    await page.press('Edit');
    // Label and value follow each other without a blank in the text of the page, here and in the
    // other checks of a date.
    await page.see('Work done onJanuary 5, 2026');
    await page.press(leave);
    // No question may come up on Cancel either: the proposed date alone does not count as
    // something that would be lost.
    expect(await answerAll(page)).toEqual([]);
    await page.until('end of the edit', () => !saveButton(page));
    await day.pass(2);
    const atOffice = server.store.table('ServiceAssignment').get(assignment(4));
    expect(Boolean(atOffice?.EquipmentReadyDATE)).toBe(isKept);
  },
);

test.each([
  ['this device', 'none'],
  ['another device', 'wifi'],
] as const)(
  'a report that is written in the evening proposes when the work was finished, on %s (network: %s)',
  async (device, connection) => {
    const begun = { ServiceErrorSymptomCODE: code(401), ServiceActionCODE: code(421) };
    const day = await Day.begin(1, app, {
      settings: { hidedatepickeronstatuschange: 'true' },
      prepare(server) {
        const { store } = server;
        fileReport(server, 5);
        store.table('ServiceAssignment').save({ PrimaryKey: assignment(5), ...begun });
        store.table('ServiceAssignmentElement').save({ PrimaryKey: element(5), Status: WorkStarted });
        const value = { PrimaryKey: elementValue(305), ReportedValue: '5' };
        store.table('ServiceAssignmentElementValue').save(value);
      },
    });
    const { page, server } = day;
    const { store } = server;
    day.device.setConnection(connection);
    if (device === 'this device') await choose(page, 5, 'Finish work');
    else {
      // On the other device the status is changed at the office only, so this device learns the
      // time from StatusChangeDATE with the refresh.
      const finished = { Status: WorkCompleted, StatusChangeDATE: day.device.now };
      store.table('ServiceAssignmentElement').save({ PrimaryKey: element(5), ...finished });
      await refresh(day);
    }
    // Eight hours lie between the end of the work and the report. Work ended at 8:00 UTC, so a
    // proposal that took the time of writing would give about 16:00 and fail the check below.
    await day.pass(8 * 60);
    await openTab(page, 5, 'Service report');
    await page.press('Edit');
    await save(page);
    // In the case without a network the report can leave only from here on; the other case has had
    // its connection all along.
    day.device.setConnection('wifi');
    await day.pass(5);
    const atOffice = store.table('ServiceAssignment').get(assignment(5));
    expect(atOffice?.EquipmentReadyDATE).toBe(Date.UTC(2026, 0, 5, 8));
  },
);

test('the day on which work was done stays as it was entered, though the app is ended', async () => {
  const day = await Day.begin(1, app, {});
  const report = inTab(4, 'Service report');
  await report.open(day.page);
  await day.page.press('Edit');
  await day.page.tap('its date', () => day.page.named('[role=combobox]', 'Work done on'));
  await day.page.press('Sunday, January 4, 2026');
  await day.page.press('OK');
  // Nothing was saved before this, so the chosen date has to survive as part of an unfinished
  // edit. The page is read from the day again afterwards, not kept in a variable.
  await day.reopen();
  await report.open(day.page);
  await day.page.see('Work done onJanuary 4, 2026');
});

test('the first reading of a meter is dated as it is entered, and any takes another date', async () => {
  const { page } = await Day.begin(1, app, {
    prepare({ store }) {
      // With both fields null the meter counts as never read, so the date shown below can come
      // only from the entry itself.
      const never = { LastMeterReadingValue: null, LastMeterReadingDATE: null };
      store.table('EquipmentMeter').save({ PrimaryKey: meter(1), ...never });
    },
  });
  await openTab(page, 3, 'Meters');
  await page.press('Operating hours');
  await page.enter('Reading', '5300');
  await page.see('Read onJanuary 5, 2026');
  await save(page);
  await page.see('Reading 5300 January 5, 2026');
  await page.press('Operating hours');
  await page.tap('its date', () => page.named('[role=combobox]', 'Read on'));
  await page.press('Sunday, January 4, 2026');
  await page.press('OK');
  // Typed after the date was chosen: entering a reading must not set the date back to January 5.
  await page.enter('Reading', '5310');
  await save(page);
  await page.see('Reading 5310 January 4, 2026');
});

test('a reading that repeats the last one is a new one', async () => {
  const { page, field } = await inForm('reading on a job');
  // 5210 is the reading the meter already has. The field's value ends up unchanged, yet the date
  // of today shows that typing it counted as an entry.
  await page.type(await field('Reading'), '5210');
  await page.see('Read onJanuary 5, 2026');
  await save(page);
  await page.see('Reading 5210 January 5, 2026');
});

test.each([
  ['reading on a job', 'Reading'],
  ['reading of a machine', 'Reading'],
])(
  'the form of a meter that only rises takes no lower reading, also after one that waits: %s',
  async (name, label) => {
    const { day, page, form, field } = await inForm(name);
    day.device.setConnection('none');
    // 5201 is above the 5200 that inForm sets in MeterValueSinceNew, but below the last reading
    // 5210, so it is refused. 5300 is taken and waits on the device. 5202 is refused again, and
    // the message still names 5210, not the waiting 5300.
    for (const reading of ['5201', '5300', '5202']) {
      // A refused save leaves the edit open, so 5300 goes into the same form. After 5300 the edit
      // has ended, and the form must be opened again for 5202.
      if (!saveButton(page)) {
        await goHome(page);
        await form.open(page);
        await beginEdit(page, form);
      }
      await page.type(await field(label), reading);
      await page.press('Save');
      if (reading === '5300') await page.until('end of the edit', () => !saveButton(page));
      else await page.see('this meter only rises, and stood at 5210 before.');
      await answerAll(page);
    }
  },
);

test('the list of meters warns of a lower reading, and takes it: the last one may have been a slip', async () => {
  const { day, page, field, store } = await inForm('rows of Meters');
  await page.type(await field('Reading now, Operating hours'), '5205');
  await page.see('Less than the last reading. Save it only if that one was wrong.');
  await page.press('Save');
  // answerAll gives the questions it has answered. Here there is exactly one, and 5205 goes to the
  // office although 5210 was the last reading.
  expect(await answerAll(page)).toEqual([
    expect.stringContaining('Operating hours: Less than the last reading'),
  ]);
  await page.press('Send');
  await day.pass(2);
  expect(store.table('EquipmentMeter').get(meter(1))?.LastMeterReadingValue).toBe(5205);
});

test('a slip that has not left is no least reading, and is corrected without a question', async () => {
  const { day, page, field } = await inForm('rows of Meters');
  day.device.setConnection('none');
  await page.type(await field('Reading now, Operating hours'), '53000');
  await save(page);
  await page.press('Edit');
  // 530 is measured against 5210, the reading the office has, although 53000 was saved on the
  // device. 5300 is then below 53000 but above 5210, so saving it raises no question.
  await page.type(await field('Reading now, Operating hours'), '530');
  await page.see('stood at 5210 before');
  await page.type(await field('Reading now, Operating hours'), '5300');
  await page.press('Save');
  expect(await answerAll(page)).toEqual([]);
});

test('a reading that the office has taken is the last one on each job of the machine, also without a network', async () => {
  const { day, page, field } = await inForm('rows of Meters');
  await page.type(await field('Reading now, Operating hours'), '5300');
  await save(page);
  await page.press('Send');
  await day.pass(2);
  await goHome(page);
  // Cut off before either job is opened, so the reading of 5300 has to come from what the device
  // holds.
  day.device.setConnection('none');
  for (const job of [1, 3]) {
    await openTab(page, job, 'Meters');
    await page.press('Edit');
    // 5250 lies between the old reading 5210 and the new one 5300. The warning appears only if the
    // job already knows of 5300.
    await page.type(await field('Reading now, Operating hours'), '5250');
    await page.see('Less than the last reading. Save it only if that one was wrong.');
    await page.type(await field('Reading now, Operating hours'), '530');
    await page.see('stood at 5300 before');
    await goHome(page);
  }
});

test('another kind of address takes the place with its street, and leaves the recipient that was typed', async () => {
  const { day, page, field, store } = await inForm('material');
  await page.pick('Kind of address', 'Nothing chosen');
  await page.tap('place', () => page.named('[role=combobox]', 'Which address'));
  await page.see('Choose "Kind of address" first.');
  await page.escape();
  // The kind comes first, because the second field offers nothing until a kind is chosen, as the
  // message above has shown.
  for (const [choice, option] of [
    ['Kind of address', 'Address of the customer'],
    ['Which address', 'Depot Road'],
  ] as const) {
    await page.pick(choice, option);
    await day.device.advance(1_000);
  }
  await page.see('Street2 Depot Road');
  await page.type(await field('Recipient'), 'Gate 7');
  await page.pick('Kind of address', 'Where the machine stands');
  await day.device.advance(1_000);
  await save(page);
  await day.pass(2);
  // The street came with the former place and is cleared with it, hence null. "Gate 7" was typed
  // and stays, though the kind of address changed after it.
  expect(store.table('ServiceLineAddress').get(other(7301))).toMatchObject({ Name: 'Gate 7', Address: null });
});

test('an item that is picked again leaves the price that was typed', async () => {
  const { day, page, field } = await inForm('material');
  for (const isAgain of [false, true]) {
    await page.pick('Item number', 'OIL-1');
    await day.device.advance(1_000);
    // The second round only picks the same item again and stops before typing, so the 99 of the
    // first round is what the check reads.
    if (isAgain) break;
    await page.type(await field('Price'), '99');
  }
  expect((await field('Price')).value).toBe('99');
});

test.each([
  ['material', 'FUSE-16', '1.20', 'OIL-1'],
  ['cost', 'HOTEL', '95', 'PARKING'],
  ['cost of its own', 'HOTEL', '95', 'PARKING'],
])(
  'a price that an item has brought goes with it, and one that was typed stays with the next: %s',
  async (name, first, price, second) => {
    const { day, page, field } = await inForm(name);
    const priceOf = async (item: string): Promise<string> => {
      await page.pick('Item number', item);
      await day.device.advance(1_000);
      return (await field('Price')).value;
    };
    // Picking the second item first gives the form a price that an item has brought. For material,
    // OIL-1 comes first, FUSE-16 must replace its price with 1.20, and a typed 99 then outlasts
    // the return to OIL-1.
    await priceOf(second);
    expect(await priceOf(first)).toBe(price);
    await page.type(await field('Price'), '99');
    expect(await priceOf(second)).toBe('99');
  },
);

test('a number goes with the contact whom it was typed for, and one that was typed before stays', async () => {
  const form = newOpportunity('Northgate Dairy');
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    // Noor is saved without a phone number, so choosing her must show an empty field and not the
    // number of the contact before.
    prepare: ({ store }) =>
      store.table('Contact').save({
        PrimaryKey: other(9901),
        AccountID: account(1),
        FirstName: 'Noor',
        Surname: 'Haas',
        EMail: 'noor.haas@example.com',
      }),
  });
  const { page } = day;
  await form.open(page);
  const phoneWith = async (contact: string): Promise<string | undefined> => {
    await page.pick('Contact', contact);
    await day.device.advance(1_000);
    return (page.named('input', 'Phone') as HTMLInputElement | undefined)?.value;
  };
  const phonesWith = async (...contacts: readonly string[]): Promise<unknown[]> => {
    const phones = [];
    // One after the other and not in parallel, since each choice changes the same form and starts
    // from the one before.
    for (const contact of contacts) phones.push(await phoneWith(contact));
    return phones;
  };
  const typed = '+1 555 0199';
  await page.enter('Phone', typed);
  // Typed while no contact was chosen, the number belongs to nobody and stays through each change.
  expect(await phonesWith('Ines', 'Noor', 'Nothing chosen')).toEqual([typed, typed, typed]);
  await page.enter('Phone', '');
  expect(await phonesWith('Ines', 'Noor')).toEqual(['+1 555 0111', '']);
  await page.enter('Phone', typed);
  // This time the number was typed while Noor was chosen, so it goes when Ines is picked, and hers
  // takes its place.
  expect(await phonesWith('Ines')).toEqual(['+1 555 0111']);
  await page.enter('Phone', typed);
  expect(await phonesWith('Noor')).toEqual(['']);
  await phoneWith('Ines');
  await page.enter('Phone', typed);
  // Typed for Ines, the number stays when the contact is merely taken away, since there is nothing
  // to replace it. Picking Ines again brings back her own.
  expect(await phonesWith('Nothing chosen', 'Ines')).toEqual([typed, '+1 555 0111']);
});

test('a report on a part does not give it the number of the machine, and keeps one that was typed', async () => {
  const { page } = await Day.begin(1, app, { screen: 'phone' });
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  const number = () => (page.named('input', 'Its number') as HTMLInputElement).value;
  expect(number()).toBe('P-7');
  await page.enter('Machine or part concerned', 'SEAL-1');
  // P-7 was the number of the machine and came with the form, so naming a part clears it. 4711
  // below was typed, and stays when the part changes.
  expect(number()).toBe('');
  await page.enter('Its number', '4711');
  await page.enter('Machine or part concerned', 'SEAL-12');
  expect(number()).toBe('4711');
});

test('a quantity that was refused goes with its edit', async () => {
  const { day, page, form, field, store } = await inForm('distribution order line');
  await page.type(await field('Received now'), '1.2.3');
  await page.press('Cancel');
  await answerAll(page);
  await beginEdit(page, form);
  // The refused text "1.2.3" is gone and the former quantity is back. The save that follows proves
  // that the refusal does not linger and block a valid value.
  expect((await field('Received now')).value).toBe('1');
  await page.press('Save');
  await answerAll(page);
  await day.pass(2);
  expect(store.table('DistributionOrderLine').get(other(931))?.ReceivedQty).toBe(1);
});

test('a reading that was typed into the wrong meter and deleted again keeps no other from being saved', async () => {
  const { day, page, store } = await inForm('rows of Meters');
  // Relies on the order of the fields: the first belongs to meter 1, the second to meter 2.
  const [right, wrong] = typedFieldsIn(page) as [HTMLInputElement, HTMLInputElement];
  for (const text of ['5300', '']) await page.type(wrong, text);
  await page.type(right, '5300');
  await save(page);
  await page.press('Send');
  await day.pass(2);
  const readings = [1, 2].map(
    (number) => store.table('EquipmentMeter').get(meter(number))?.LastMeterReadingValue,
  );
  // Meter 2 keeps its 2.4: a field that was filled and emptied again is neither sent nor reported
  // as lacking a reading.
  expect(readings).toEqual([5300, 2.4]);
});

test('a save waits for the delivery note that was chosen right before it', async () => {
  const { day, page, store } = await inForm('distribution order line');
  const note = new File(['Two boxes'], 'note.txt', { type: 'text/plain' });
  // Read before the method is replaced below, since the slow one has to hand out this content.
  const content = await note.arrayBuffer();
  // The file takes 3000 on the device's clock to be read, so Save is pressed while it is still
  // loading. A save that did not wait would send the line without its note.
  await page.attach(Object.assign(note, { arrayBuffer: () => day.device.wait(3_000).then(() => content) }));
  await page.press('Save');
  await answerAll(page);
  await day.pass(2);
  expect(store.table('DistributionOrderLine').get(other(931))?.DeliveryNote).toBe(btoa('Two boxes'));
});

test.each([false, true])(
  'a search narrows its list while one types, in the modern look: %s',
  async (isModern) => {
    const { page } = await Day.begin(1, app, { screen: 'tablet', isModern });
    await goTo(page, 'Equipment');
    await page.see('P-8');
    await page.press('Search');
    const field = await page.until('field', () => page.all('header input')[0] as HTMLInputElement);
    await page.typeKeys(field, 'filling line 2');
    await page.until('hits', () => page.text().includes('P-7') && !page.text().includes('P-8'));
    // The list is drawn anew while one types. If the search field were replaced along with it, the
    // focus would be lost and later keys would go nowhere.
    expect(field.ownerDocument.activeElement).toBe(field);
    expect(field.value).toBe('filling line 2');
  },
);

test('a search finds what stands on the card, in any place and with a blank behind it', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await page.press('Search');
  // The two words need not stand side by side on the card, and the blank at the end must not count
  // as part of the last one.
  await page.enter('Search', 'dairy yearly ');
  await page.until('hits', () => cardOf(page, assignment(3)) && !cardOf(page, assignment(4)));
  await page.press('Back');
  await inMenu('Equipment', '| P-7').open(page);
  for (const [tab, hit, other] of [
    ['Service history', 'Repair', 'Yearly service'],
    ['Warranties', 'Shaft seal', 'Pump and motor'],
  ] as const) {
    await page.press(tab);
    // The entry that is to vanish must be seen first; otherwise its absence below would also hold
    // for a list that has not loaded.
    await page.see(other);
    // The page can have another button called Search, so only those in the toolbar of this list
    // are considered.
    const [button] = page.all('.child-filter-toolbar button').filter((one) => page.isCalled(one, 'Search'));
    await page.tap('search', () => button);
    const field = await page.until('field', () => page.all('.child-filter-toolbar input')[0]);
    await page.type(field as HTMLInputElement, '2024 December ');
    await page.until('hits', () => page.text().includes(hit) && !page.text().includes(other));
  }
});

test.each([
  ['material', 'ServiceLine', line(301), 'another warehouse', 'wifi'],
  ['material', 'ServiceLine', line(301), 'a remark', 'none'],
  ['cost of its own', 'ServiceMiscCostLine', line(351), 'a remark', 'none'],
] as const)(
  '%s: a price that was taken off stays so, though %4$s is given later',
  async (name, table, key, later, network) => {
    const { day, page, form, store } = await inForm(name);
    // Saves and brings the edit to the office. It turns the network on itself, so "none" in the
    // table above applies only while the remark is being entered.
    const upload = async () => {
      await save(page);
      day.device.setConnection('wifi');
      await day.pass(1);
      await goHome(page);
      await openTab(page, 3, 'Details');
      if (page.named('button', 'Send')) await page.press('Send');
      await answerAll(page);
      await day.pass(4);
      await goHome(page);
    };
    await page.enter('Price', '');
    // With a remark, the emptied price reaches the office first and the remark is a second edit.
    // With another warehouse, both changes are made in one edit and leave together.
    if (later === 'a remark') {
      await upload();
      day.device.setConnection(network);
      await form.open(page);
      await page.idle();
      await page.enter('Remark', 'No charge');
    } else await page.pick('Warehouse', 'REF-01');
    await day.device.advance(2_000);
    await upload();
    // Null and not a price: neither the warehouse nor the remark may bring back the one that
    // belongs to the item.
    expect(store.table(table).get(key)?.SalesPrice).toBeNull();
  },
);

test('a sales lead keeps the number that was typed, and its reminder goes with a call that is put off', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await newOpportunity('Northgate Dairy').open(page);
  await page.enter('Description', 'Two spare pumps');
  await page.enter('Phone', '0171 1234567 ');
  await page.press('Wants to be called back');
  // The parameter hides the outer day within this function; here it is the label of a date in the
  // calendar.
  const callOn = async (day: string) => {
    await page.tap('its date', () => page.named('[role=combobox]', 'Call on'));
    await page.press(day);
    await page.press('OK');
  };
  await callOn('Wednesday, January 7, 2026');
  await page.pick('Reminder', '1 day');
  // The reminder of one day was picked for January 7, which means January 6. Putting the call off
  // to January 14 must move it along to January 13.
  await callOn('Wednesday, January 14, 2026');
  await save(page);
  await day.pass(2);
  // Takes the last row as the new lead, so it relies on the table giving rows in the order in
  // which they were added.
  const lead = server.store.table('Opportunity').all().at(-1);
  const dayOf = (time: unknown) => new Date(Number(time)).toISOString().slice(0, 10);
  expect([dayOf(lead?.StartDATE), dayOf(lead?.OutlookReminderDATE), lead?.Phone]).toEqual([
    '2026-01-14',
    '2026-01-13',
    '0171 1234567',
  ]);
});
