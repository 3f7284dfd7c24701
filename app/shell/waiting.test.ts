// Work that waits for the servers, seen by the app's own buttons.
import { StatusType, TableIDs, TransactionStatus } from 'tavrin-common/common/constants';
import { packedLine } from 'tavrin-server/data/goods';
import { asBuiltMeter, assignment, element, line, meter, other, timeReport } from 'tavrin-server/data/keys';
import { machines } from 'tavrin-server/data/machines';
import { easySettings } from 'tavrin-server/data/settings';
import { statusFlow } from 'tavrin-server/data/statusFlow';
import type { DemoTable } from 'tavrin-server/data/tables';
import type { DemoServer } from 'tavrin-server/server';
import type { Table } from 'tavrin-server/store/Table';
import { expect, test } from 'vitest';
import { Day, type Send } from './testing/day/Day';
import { inMenu, inTab, newOpportunity } from './testing/day/forms';
import {
  answerAll,
  cardOf,
  choose,
  describeRepair,
  goHome,
  goTo,
  makeWork,
  openTab,
  printWorkOrder,
  refresh,
  reportHours,
  save,
  saveButton,
  showCard,
  signOff,
  tapForm,
  tapStatus,
  typeHours,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import { notesFrom, notesOf } from './testing/day/OfficeBook';
import type { Page } from './testing/day/Page';
import { beginRefusable } from './testing/day/refusing';

/**
 * Loaded once, while the module is read, and handed to each Day that a test begins, directly or
 * through beginOnTablet and beginRefusable. The tests share nothing else that changes. Their usual
 * course is to set the connection or replace day.network, press what a technician would press, let
 * time pass, and then compare the page with the tables of the server. Time has two units here:
 * day.pass takes minutes, while device.advance and device.wait take milliseconds.
 */
const app = await loadApp();

// The last column maps what is typed to the words that must then stand on the page. The page's
// text joins a label and its value without a blank, hence "Received now3". Times are typed as
// hours and minutes, so 1.45 is shown as 1:45.
test.each([
  ['Receiving', 'Purchase 7001 | 10', 'Received now', { 2: 'last receipt of 2 is', 3: 'Received now3' }],
  ['Time Log', 'Travel, hours', 'Travel time', { '1.45': 'Travel time1:45', '2.15': 'Travel time2:15' }],
])(
  'what was saved in %s stands beside the list before the server has answered, also to the save before',
  async (list, row, field, saves) => {
    const day = await beginOnTablet();
    const { device, page } = day;
    await inMenu(list, row).open(page);
    for (const [value, words] of Object.entries(saves)) {
      await page.press('Edit');
      await page.enter(field, value);
      // Holds each request for 4,000 ms before the server sees it, while the wait for the words
      // below ends at 1,000. The words can therefore come from the device alone. It is set after
      // the form was opened and filled, so that the delay falls on the save, and the second round
      // then begins while the first save may still be under way.
      day.network = (request, send) => device.wait(4_000).then(() => send(request));
      await page.press('Save');
      await page.until(words, () => page.text().includes(words), 1_000);
    }
  },
);

// Without a network the form holds the whole quantity that has not left yet, so a second piece is
// entered as 2 and not as 1 more. The receipt of 1 leaves while the form is open, and the 2 that
// is then saved must bring the order line to 2. Added to what had left, it would make 3.
test('a receipt can be corrected until it has left, and counts once when it leaves during that', async () => {
  const day = await beginOnTablet();
  const { device, page, server } = day;
  // A function, since the form is left and opened again between the checks, and an input that was
  // looked up once might no longer be the one on the page.
  const quantity = () => (page.named('input', 'Received now') as HTMLInputElement).value;
  // Ends with the form open again, so that the next look at the quantity tells with what the
  // following receipt would begin.
  const report = async (pieces: string) => {
    await page.enter('Received now', pieces);
    await save(page);
    await page.press('Edit');
  };
  await inMenu('Receiving', 'Purchase 7001 | 10').open(page);
  device.setConnection('none');
  await page.press('Edit');
  await report('1');
  expect(quantity()).toBe('1');
  await page.see('1 is entered already. Received 1 more? Enter 2.');
  await page.enter('Received now', '1'); // another one has come
  await page.press('Save');
  await page.press('OK');
  // The form is left without saving and opened again before the network returns. In this way the
  // receipt of 1 leaves during an edit that has begun while it was still waiting.
  await page.press('Cancel');
  await page.press('Edit');
  device.setConnection('wifi');
  await device.advance(20_000);
  await report('2');
  // With nothing left to correct, the form begins the next receipt with 0, and saving that 0
  // untouched is turned down below. The office thus gets no empty receipt.
  expect(quantity()).toBe('0');
  await page.press('Save');
  await page.see('Received now: Enter more than zero.');
  await day.pass(4);
  expect(server.store.table('PurchaseOrderLine').get(other(921))?.ReceivedQty).toBe(2);
});

// Both cases look alike to the app and differ at the server. In the first, no request gets
// through. In the second, changes arrive and just the reading fails, so the office has the receipt
// while the device still shows the old count. The form has to warn in both, or the technician
// would enter the same 2 pieces again.
test.each([
  ['may have left', () => true],
  ['has arrived behind the last answer', ({ method }: Request) => method === 'GET'],
])('a receipt that %s says so in its form, which begins with the next one', async (_, isLost) => {
  const day = await beginOnTablet();
  const { page } = day;
  await inMenu('Receiving', 'Purchase 7001 | 10').open(page);
  day.network = async (request: Request, send: Send) => {
    // Thrown before send is called, so a lost request here has not reached the server. A TypeError
    // is what fetch itself rejects with when there is no connection.
    if (isLost(request)) throw new TypeError('Failed to fetch');
    return send(request);
  };
  await page.press('Edit');
  await page.enter('Received now', '2');
  await save(page);
  await day.pass(1);
  await page.see('Your last receipt of 2 is entered, and not counted here yet');
  await page.press('Edit');
  await page.see('Enter only what has come since');
  await page.press('Cancel');
  // From here on requests are answered again. Once the new count is read, the warning has to give
  // way to the statement that the 2 are counted, which is why the old words are looked for once
  // more at the end.
  day.walkOn();
  await day.pass(2);
  await page.press('More');
  await page.press('Refresh');
  await page.see('Received so far2');
  await page.see('Your last receipt of 2 is counted already.');
  expect(page.text()).not.toContain('Enter only what has come since');
});

// Both entries are made without a network, so the 0 meets a receipt that is still on the device
// and cancels it. The count at the office is read before and after, because the end result of a
// receipt that was taken back is no change at all.
test('a receipt that was entered by mistake is taken back with a 0 before it leaves', async () => {
  const day = await beginOnTablet();
  const { device, page, server } = day;
  const received = () => server.store.table('PurchaseOrderLine').get(other(921))?.ReceivedQty;
  const before = received();
  await inMenu('Receiving', 'Purchase 7001 | 10').open(page);
  device.setConnection('none');
  for (const pieces of ['2', '0']) {
    await page.press('Edit');
    await page.enter('Received now', pieces);
    await save(page);
  }
  device.setConnection('wifi');
  await day.pass(3);
  expect(received()).toBe(before);
});

// The first 2 are saved and waiting, the 4 is typed over them and not saved when the app ends.
// After the restart the 2 have left, and the form has to bring back the 4 as the whole quantity.
// The office must end at 4, whereas adding would give 2 + 4 = 6.
test('a quantity that is typed over a receipt stays the whole one when the app is ended and the receipt leaves', async () => {
  const day = await beginOnTablet();
  const { device, page, server } = day;
  const form = inMenu('Receiving', 'Transfer 8001 | 10');
  await form.open(page);
  device.setConnection('none');
  await page.press('Edit');
  await page.enter('Received now', '2');
  await save(page);
  await page.press('Edit');
  await page.enter('Received now', '4');
  // Gives the app time to keep what was typed before it is ended. No save has been pressed for the
  // 4.
  await page.idle();
  device.setConnection('wifi');
  await day.reopen();
  await day.pass(3);
  // Uses day.page and not the page from above, since reopen starts the app anew and the old
  // variable still holds the page of the first start.
  await form.open(day.page);
  await day.page.see('2 is entered already. Received 1 more? Enter 3.');
  await save(day.page);
  await day.pass(3);
  expect(server.store.table('DistributionOrderLine').get(other(931))?.ReceivedQty).toBe(4);
});

// The records start with the time 1, one millisecond after the beginning of 1970 on a clock that
// counts like that of the device. Shown as a date it would betray itself by its year, and sent
// back with the new receipt it would be far below the time at which this test begins.
test('a receipt has a time of its own, and not that of one that the office had before', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      store.table('PurchaseOrderLine').save({ PrimaryKey: other(921), ReceivedQty: 1, TransactionDATE: 1 });
      store.table('DistributionOrderLine').save({ PrimaryKey: packedLine, TransactionDATE: 1 });
    },
  });
  const { page, server, device } = day;
  // The order of the two rows matters: the purchase is opened last and stays open, and the edit
  // after the loop is made in it.
  for (const row of ['Package 9001', 'Purchase 7001 | 10']) {
    await inMenu('Receiving', row).open(page);
    expect(page.text()).not.toContain('1970');
  }
  const before = device.now;
  await page.press('Edit');
  await page.enter('Received now', '2');
  await save(page);
  await day.pass(3);
  const line = server.store.table('PurchaseOrderLine').get(other(921));
  // The line had 1 and gets 2 more, which makes 3. Should the time be missing altogether, Number
  // gives NaN, the comparison is false, and the test fails as it should.
  expect([line?.ReceivedQty, Number(line?.TransactionDATE) >= before]).toEqual([3, true]);
});

// Three questions belong to a package: whether its date can be right, whether the whole of it has
// come, and, on a repeated save, whether that is known already. The count at the end shows that
// the repeated saves have not made a second request.
test('a package is asked about while it is expected, and once its date can be right', async () => {
  const day = await beginOnTablet();
  const { page, device, server } = day;
  const receive = async () => {
    await page.press('Edit');
    await page.press('Save');
  };
  await inMenu('Receiving', 'Package 9001').open(page);
  await page.press('Edit');
  // Picks a day after the one on which the demo takes place, so the form has to object to the
  // date. The edit is then discarded, and the following ones start from an untouched form.
  for (const name of ['Received on', 'Next', '15', 'OK', 'Save']) await page.press(name);
  await page.see('lies in the future');
  for (const name of ['OK', 'Cancel', 'Discard']) await page.press(name);
  device.setConnection('none');
  await receive();
  expect(await answerAll(page)).toEqual([expect.stringContaining('the whole package as received: 20')]);
  // The same question is expected before the receipt has left and after it, so what the form knows
  // must not depend on whether the change is still on the device.
  for (const connection of ['none', 'wifi'] as const) {
    device.setConnection(connection);
    await day.pass(1);
    await receive();
    expect(await answerAll(page)).toEqual([
      expect.stringContaining('20 is entered already, which is the whole package'),
    ]);
    await page.press('Cancel');
  }
  await day.pass(3);
  expect(server.store.table('ORREXRequestTable').where({ Key: other(941) })).toHaveLength(1);
});

// The field shows 0 in two situations that mean different things. A 0 that was typed is a report
// of its own, a 0 that merely stands there is none. The typed 0 and the 1 make two requests, and
// the untouched save at the end must leave it at 2.
test('of a transfer a typed 0 reports that nothing has come, and the 0 with which the next receipt begins does not', async () => {
  const day = await beginOnTablet();
  const { page, server } = day;
  const reports = () => server.store.table('ORREXRequestTable').where({ Key: other(931) }).length;
  await inMenu('Receiving', 'Transfer 8001 | 10').open(page);
  for (const pieces of ['0', '1']) {
    await page.press('Edit');
    await page.enter('Received now', pieces);
    await save(page);
    await day.pass(3);
  }
  await page.press('Edit');
  await page.press('Save');
  await page.see('Enter more than zero.');
  await day.pass(3);
  expect(reports()).toBe(2);
});

// The technician signs twice without a network, once in the job and once from its card, while a
// colleague writes a note at the office. When all of it goes out, the sign-off has to be written
// below that note, and it must not be written again although the app may miss the answer to its
// first attempt.
test.each(['arrives', 'is lost', 'is lost with the app'])(
  'sign-offs follow the signature, once and below all notes, when the answer %s',
  async (answer) => {
    const { day, page, table, server } = await beginRefusable(app, {
      features: { AllowAppendSignOffEventsInRepairNotes: true, HandlingMultipleSignatures: true },
      settings: { techtosignoffmultipletimes: 'true', customersignaturemandatory: 'false' },
      prepare: ({ store }) => {
        for (const { PrimaryKey } of store.table('EquipmentMeter').all())
          store.table('EquipmentMeter').remove(PrimaryKey);
      },
    });
    const [job] = table('ServiceAssignment').where({ Description: 'Boiler B-2 loses pressure' });
    // Looked up anew at each call, since the colleague's note and the sign-off change the record
    // during the test.
    const notes = () => table('ServiceRepairNotebook').where({ ServiceAssignmentID: job?.PrimaryKey })[0];
    const card = () => cardOf(page, String(job?.PrimaryKey));
    // The button is recognised by its name, two numbers with a bar between them, because a card
    // has other buttons too, such as the one for the status.
    const open = async () => {
      await page.tap('card', () =>
        page.all('button', card()).find((each) => page.isCalled(each, /^\d+ \| \d+$/)),
      );
      await page.idle();
    };
    // The job is opened once with a network and left again, so that the opening without one is not
    // the first.
    await open();
    await goHome(page);
    day.device.setConnection('none');
    await open();
    await signOff(page);
    await answerAll(page);
    await goHome(page);
    await page.tap('status', () => page.all('button.status', card())[0]);
    await page.press('Sign off the job');
    await answerAll(page);
    const TextData = notesFrom('Colleague');
    // Written straight into the server's table while the device is offline. The app cannot know of
    // this text when it sends, so notes that were put together on the device would lose it.
    table('ServiceRepairNotebook').save({ PrimaryKey: String(notes()?.PrimaryKey), TextData });
    // Makes trouble for the upload that carries the signature, so the sign-off has a reason to
    // overtake it. The title demands that it follows.
    server.failures.order({ on: 'POST /kabro/api/items?', failure: { kind: 'unreachable' } });
    let posts = 0;
    day.network = async (request, send) => {
      // The request goes to the server first and its answer is withheld afterwards. The office has
      // therefore written the sign-off in all three cases, and what differs is whether the app
      // learns of it.
      const response = await send(request);
      // The order of the conditions matters. The counter is raised before the answer is looked at,
      // so it also counts in the case "arrives". The other way round it would stay 0 there, and
      // the wait for the post below would not end. It lets the first such request through to the
      // loss, and later ones pass unharmed.
      if (!request.url.includes('AppendSignOff=true') || posts++ || answer === 'arrives') return response;
      // Keeps the request open for a minute, during which the app is ended further down. The app
      // then has neither an answer nor an error to remember.
      if (answer === 'is lost with the app') await day.device.wait(60_000);
      throw new TypeError('Failed to fetch');
    };
    day.device.setConnection('wifi');
    await page.until('post of the sign-offs', () => posts, 300_000);
    if (answer === 'is lost with the app') await day.reopen();
    await day.pass(5);
    // Neither the m nor the s flag is set, so the dot stops at a line break and the dollar sign
    // stands for the end of the text. The notes must consist of two lines: the colleague's and one
    // sign-off. A second sign-off on a line of its own would fail.
    expect(notesOf(notes()?.TextData)).toMatch(/^Colleague\nTechnician Signature.*$/);
  },
);

// Two changes are made to one line without a network, and the first of them is refused later. The
// line then cannot be completed by waiting, so a print that held out for it would stay on the
// device. After 65 minutes the office must have one print.
test('a print does not wait for a line whose first change was refused', async () => {
  const { day, page, table, refuse } = await beginRefusable(app);
  refuse('POST /REST/ServiceLine');
  await openTab(page, 3, 'Material');
  await page.press('FILTER-3');
  await page.idle();
  await goHome(page);
  day.device.setConnection('none');
  // Each field is saved in a visit of its own, with a return to the agenda in between, so that the
  // line has a first and a later change instead of a single one with both fields.
  for (const [field, text] of Object.entries({ Used: '1', Remark: 'Second' })) {
    await openTab(page, 3, 'Material');
    await page.press('FILTER-3');
    await page.idle();
    await page.enter(field, text);
    await save(page);
    await goHome(page);
  }
  await openTab(page, 3, 'Details');
  await printWorkOrder(page, 'customer@example.com');
  day.device.setConnection('wifi');
  await day.pass(65);
  expect(table('PrintJob').all()).toHaveLength(1);
});

// The number is the hours offline between the entry and the network: 0 sends at once, 49 makes
// day.pass run 2,940 minutes. A long wait must not make the print give up on the material and go
// first.
test.each([0, 49])(
  'a print waits for the material that was entered before it, after %i h offline',
  async (hours) => {
    const { day, page, table, server } = await beginRefusable(app);
    await openTab(page, 3, 'Material');
    await goHome(page);
    day.device.setConnection('none');
    await openTab(page, 3, 'Material');
    await page.press('FILTER-3');
    await page.enter('Used', '1');
    await save(page);
    await printWorkOrder(page, 'customer@example.com');
    await day.pass(60 * hours);
    // The first attempt to send the material fails, which gives the print an opportunity to
    // overtake it.
    server.failures.order({ on: 'POST /REST/ServiceLine', failure: { kind: 'unreachable' } });
    const printed: unknown[] = [];
    day.network = (request, send) => {
      // Reads the quantity at the office at the moment at which a print is asked for, and not at
      // the end. The expected [1] says two things at once: there was a single print, and the
      // material had been booked by then.
      if (request.url.includes('/Print/')) printed.push(table('ServiceLine').get(line(302))?.UsedQty);
      return send(request);
    };
    day.device.setConnection('wifi');
    await day.pass(5);
    expect(printed).toEqual([1]);
  },
);

// The server is made to say for an hour that it is still at work on the hours. The print must hold
// out for all of that time, and must then follow within a second of the answer that ends the wait,
// not at some later round of asking.
test('a print leaves as soon as the hours before it have arrived, however long these take', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: { timereportstravellabor: 'false' } });
  const { page, device } = day;
  await openTab(page, 3, 'Time');
  let isAtWork = true;
  let arrivedAt = 0;
  let printedAfterMs: number | undefined;
  day.network = async (request, send) => {
    const isPoll = request.url.includes('/Transaction?');
    // Answered here and not passed on, so the app hears of no end while isAtWork is true, whatever
    // the server has done by then.
    if (isPoll && isAtWork) return Response.json({ Status: 7 });
    // Keeps the first print alone, as a later one finds the value set. It must be computed here,
    // because arrivedAt moves on with each further poll that the server answers.
    if (request.url.includes('/Print/')) printedAfterMs ??= device.now - arrivedAt;
    const answer = await send(request);
    if (isPoll) arrivedAt = device.now;
    return answer;
  };
  await reportHours(page, '5');
  await page.press('Send');
  await printWorkOrder(page, 'customer@example.com');
  await day.pass(60);
  expect(printedAfterMs).toBeUndefined();
  isAtWork = false;
  await day.pass(10);
  // Fails as well when there was no print at all, since undefined is not less than a number.
  expect(printedAfterMs).toBeLessThan(1_000);
});

/**
 * Fills in the form for a file and stops before "Send". The callers differ in what they do to the
 * network first, and press it themselves.
 */
async function pickFile(page: Page): Promise<void> {
  await page.press('More');
  await page.press('Attach file');
  await page.attach(new File(['Valve 3'], 'plan.txt', { type: 'text/plain' }));
  await page.enter('Comment', 'Of the pump');
}

// The app is ended while the device is still offline, so nothing but what it has stored can bring
// the file to the office. Finding the name would not be enough: the server's records are searched
// for the content, in base64.
test('a file that waits for a network arrives after the app was ended', async () => {
  const day = await beginOnTablet();
  const { device, page, server } = day;
  await openTab(page, 3, 'Details');
  await pickFile(page);
  device.setConnection('none');
  await page.press('Send');
  await answerAll(page);
  await day.reopen();
  device.setConnection('wifi');
  await day.pass(5);
  expect(JSON.stringify(server.store.table('Document').all())).toContain(btoa('Valve 3'));
});

/**
 * The question mark belongs to the pattern. It keeps the address of a search, which goes on after
 * "items" with a slash, from being taken for an upload.
 */
const isUpload = ({ method, url }: Request): boolean => method === 'POST' && url.includes('/api/items?');
const isSearch = ({ url }: Request): boolean => url.includes('/api/items/search');

// In the first two cases the answer to the upload itself is withheld. In the third the upload is
// answered, and the search that comes after it is lost. The app must find out that the document is
// filed instead of filing another one, so each upload may add 1 to the count.
test.each(['is lost', 'is lost with the app', 'may be that of a network'])(
  'a file and a signature are filed once when the answer to them %s',
  async (answer) => {
    const day = await beginOnTablet();
    const documents = day.server.store.table('Document');
    const before = documents.all().length;
    const isUnheard = answer === 'may be that of a network' ? isSearch : isUpload;
    // Takes the upload as a function, since it may start only when the network below is in place.
    // The flag isFiled lives within one call, so the signature gets a loss of its own after that
    // of the file.
    async function loseAnswer(upload: () => Promise<void>): Promise<void> {
      let isFiled = false;
      day.network = async (request, send) => {
        const response = await send(request);
        // Set after the server has handled the request. Searches before the upload are thus
        // answered as usual, and one that follows it can be lost.
        isFiled ||= isUpload(request);
        if (!isFiled || !isUnheard(request)) return response;
        // The usual network returns before the loss is reported. The loss happens once, and what
        // the app tries next, or does after its restart, reaches the server.
        day.walkOn();
        if (answer === 'is lost with the app') await day.device.wait(60_000);
        throw new TypeError('Failed to fetch');
      };
      await upload();
      // Gives the request time to leave before the app is ended. Ended earlier, it would test an
      // upload that the server has not seen.
      await day.device.advance(2_000);
      if (answer === 'is lost with the app') await day.reopen();
      await day.pass(5);
    }
    await openTab(day.page, 4, 'Details');
    await pickFile(day.page);
    // Asks for day.page within the function, because the app may have been restarted by the
    // previous loss and the page with it.
    await loseAnswer(() => day.page.press('Send'));
    expect(documents.all()).toHaveLength(before + 1);
    await goHome(day.page);
    await openTab(day.page, 4, 'Details');
    await loseAnswer(() => signOff(day.page));
    expect(documents.all()).toHaveLength(before + 2);
  },
);

// The signature exists on the device alone when it is deleted, so both it and its upload have to
// go. The table of the office is checked after the network is back, when a forgotten upload would
// have had five minutes to leave.
test('a signature that is deleted while it waits never reaches the office', async () => {
  const day = await beginOnTablet({ techtosignoffmultipletimes: 'true' });
  const { device, page, server } = day;
  const documents = server.store.table('ServiceAssignmentDocument');
  const ofJob = () => documents.where({ ServiceAssignmentID: assignment(4) });
  await openTab(page, 4, 'Details');
  device.setConnection('none');
  await signOff(page);
  await answerAll(page);
  await page.press('Documents');
  await page.press('Delete');
  await page.press('Delete'); // that of its question
  await page.see('The documents are not on the device');
  device.setConnection('wifi');
  await day.pass(5);
  // These words come with the list from the server, which was not on the device before. Seeing
  // them proves that the server has been reached, without which an empty table would say little.
  await page.see('Taken with the camera');
  expect(ofJob()).toEqual([]);
});

// Being online is not enough for the remark to go. In the first round the device has a network
// while the document server is silent, and the remark has to stay. In the second the server
// answers, and it goes. The documents themselves are shown in both.
test('documents are said to be those of the last visit online until their server tells them anew', async () => {
  const { device, page, server } = await beginOnTablet();
  const old = 'newer documents may be missing';
  await openTab(page, 3, 'Details');
  await page.press('Documents');
  await page.see('Taken with the camera');
  expect(page.text()).not.toContain(old);
  await page.press('Close');
  device.setConnection('none');
  await page.press('Documents');
  await page.see(old);
  for (const isSilent of [true, false]) {
    if (isSilent) server.failures.order({ on: '/kabro/', times: 'always', failure: { kind: 'unreachable' } });
    else server.failures.clear();
    device.setConnection('wifi');
    await device.advance(10_000);
    expect(page.text().includes(old)).toBe(isSilent);
    await page.see('Section of the pump');
    // Goes offline at the end of each round, so that the next one starts with a real return of the
    // network.
    device.setConnection('none');
  }
});

// A signature leaves two kinds of record at the office, its entry at the job and the stored
// picture, and deleting it must remove both. The lost answer makes the app repeat the deletion of
// something that is gone already, which must not be taken for a failure that stops the rest.
test('a signature leaves its job with its picture, also when the answer to that was lost', async () => {
  const day = await beginOnTablet({ techtosignoffmultipletimes: 'true' });
  const { page, server } = day;
  // Puts both kinds into one list, so that 2 means that the signature has been filed and an empty
  // list that nothing of it is left.
  const left = () => [
    ...server.store.table('ServiceAssignmentDocument').where({ ServiceAssignmentID: assignment(4) }),
    ...server.store
      .table('Document')
      .all()
      .filter((each) => JSON.stringify(each).includes('UE5H')),
  ];
  await openTab(page, 4, 'Details');
  await signOff(page);
  await day.pass(1);
  expect(left()).toHaveLength(2);
  await page.press('Documents');
  await page.press('Delete');
  day.network = async (request, send) => {
    // The deletion takes place before its answer is lost. This goes on for each DELETE until
    // walkOn.
    const answer = await send(request);
    if (request.method === 'DELETE') throw new TypeError('Failed to fetch');
    return answer;
  };
  await page.press('Delete'); // that of its question
  await day.pass(1);
  day.walkOn();
  await day.pass(5);
  expect(left()).toEqual([]);
});

// The order of events is the point. The form for the signature is open and signed when the server
// begins to refuse, and the customer must still be able to press OK. The signature is then kept
// through the end of the sign-in and sent after the next one.
test('a customer who signs while the sign-in ends can finish, and his signature arrives after the next one', async () => {
  const day = await beginOnTablet();
  const { page, server } = day;
  await openTab(page, 4, 'Details');
  // Leaves the print unfinished, so the app goes on asking about it. That makes it meet the
  // refusal while the form is open, and without the technician doing anything.
  server.failures.order({ on: '/Print/', failure: { kind: 'transactionPending' } });
  await printWorkOrder(page);
  await page.press('More');
  await page.press('Customer signature');
  await page.enter('Signed by', 'Ann Dale');
  await page.sign();
  server.failures.order({ on: '/REST/', times: 'always', failure: { kind: 'refused' } });
  await day.pass(30); // the print is asked about meanwhile
  await page.press('OK');
  await page.see('Your sign-in has expired');
  server.failures.clear();
  await page.press('Close');
  await day.signIn('mlind');
  await day.pass(2);
  const signed = server.store
    .table('ServiceAssignmentDocument')
    .where({ ServiceAssignmentID: assignment(4) });
  expect(signed).toMatchObject([{ SignedBy: 'Ann Dale' }]);
});

// The words are looked for after two sign-outs. At the first the hours could not leave, as there
// was no network. At the second they have been sent, and a promise to keep them would be wrong.
test('the sign-in page says that unsent changes are kept for the technician who has signed out', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page } = day;
  const told = 'kept until mlind signs in again';
  await openTab(page, 3, 'Time');
  day.device.setConnection('none');
  await typeHours(page, '0.10');
  await save(page);
  await goHome(page);
  await day.signOut();
  await page.see(told);
  day.device.setConnection('wifi');
  await day.signIn('mlind');
  await day.pass(2);
  await day.signOut();
  // Waits before the page is searched for words that must be missing, since they could otherwise
  // just not be there yet.
  await day.pass(1);
  expect(page.text()).not.toContain(told);
});

// Renewing the sign-in fails with a page instead of an answer that the app could read. Work has to
// go on, the technician is told, and he chooses when to sign in again. The 10 minutes that he
// saved and the 20 that he had merely typed must both be there afterwards.
test('whoever is not let in since his gateway answers with a page is told so, goes on, and signs in when he likes', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', isByGateway: true });
  const { page } = day;
  const told = 'Your sign-in was not renewed';
  await openTab(page, 4, 'Time');
  // Spoils the renewal alone: other requests, and a sign-in that does not send a refresh token, go
  // to the server. The body is read from a clone because it can be read once, and send still needs
  // the original.
  day.network = async (request, send) =>
    request.url.includes('/token') && (await request.clone().text()).includes('refresh_token=')
      ? new Response('<!doctype html><title>Bad request</title>', { status: 400 })
      : send(request);
  // Long enough for a renewal to fall due within it.
  await day.pass(90);
  await typeHours(page, '0.10');
  await save(page);
  await page.see(told);
  await typeHours(page, '0.20');
  await page.press('Sign In');
  await page.press('Sign out');
  await day.signIn('mlind');
  expect(page.text()).not.toContain(told);
  await openTab(page, 4, 'Time');
  await page.see('10 min');
  await page.press('Add');
  await save(page); // what was typed is there again
  await page.see('20 min');
});

// A 401 from some network on the way says nothing about the sign-in, and the app has to tell it
// from one of the office. Under the first it goes on and keeps both reports, under the second the
// sign-in has really expired. The texts "was not renewed" and "has expired" mark the difference.
test.each([
  ['by password', false],
  ['at the gateway', true],
])('a network that refuses everybody ends neither work nor a sign-in %s', async (_, isByGateway) => {
  const day = await Day.begin(1, app, { screen: 'tablet', isByGateway });
  const { page, server } = day;
  const reports = server.store.table('ServiceAssignmentReportedTime');
  const before = reports.all().length;
  await openTab(page, 4, 'Time');
  await typeHours(page, '0.10');
  await save(page);
  // Typed while the network is still in order and saved after 90 minutes of refusals, so an entry
  // that is open when the trouble begins is covered as well.
  await typeHours(page, '0.20');
  day.network = async () => new Response('<!doctype html><title>Who are you?</title>', { status: 401 });
  await day.pass(90);
  await save(page);
  await page.press('Send');
  await day.pass(30);
  for (const hours of ['10 min', '20 min']) await page.see(hours);
  await page.see('Your sign-in was not renewed');
  day.walkOn();
  await day.pass(10);
  // One report for the 10 minutes and one for the 20. The many refused attempts must not have lost
  // either of them or sent one twice.
  expect(reports.all()).toHaveLength(before + 2);
  await goHome(page);
  expect(page.text()).not.toContain('Your sign-in was not renewed');
  // Now the refusal comes from the server of the office itself and its tokens are withdrawn, which
  // is the case that does end a sign-in.
  server.failures.order({ on: '/REST/', times: 'always', failure: { kind: 'refused' } });
  server.tokens.revokeAll();
  await page.press('More');
  await page.press('Refresh');
  await page.see('Your sign-in has expired');
});

// This refusal is JSON with a status of 403, and so cannot be told from an answer of the office by
// being a web page. Two refreshes, after 90 minutes and 20 more, still have to end in "not
// renewed" and not in an expired sign-in.
test('a network that refuses everybody in its own words does not end a sign-in at the gateway either', async () => {
  const day = await Day.begin(1, app, { isByGateway: true });
  day.network = async () => Response.json({ error: 'blocked' }, { status: 403 });
  for (const minutes of [90, 20]) {
    await day.pass(minutes);
    await day.page.press('More');
    await day.page.press('Refresh');
  }
  await day.page.see('Your sign-in was not renewed');
});

// The message has to outlive a restart, and then another one, because nobody has closed it. Once
// it has been closed it stays away, although the server goes on refusing.
test('an expired sign-in says so until somebody has read it, though the page is loaded anew', async () => {
  const day = await beginOnTablet();
  // Looks at day.page at each call, as the app is started three times more, and waits for two
  // seconds first, so that a message that comes late is not missed.
  const isTold = async () => {
    await day.device.advance(2_000);
    return day.page.text().includes('All your changes are kept.');
  };
  day.server.failures.order({ on: '/REST/', times: 'always', failure: { kind: 'refused' } });
  await day.pass(1);
  await day.reopen();
  expect(await isTold()).toBe(true);
  await day.reopen();
  expect(await isTold()).toBe(true);
  await day.page.press('Close');
  await day.reopen();
  expect(await isTold()).toBe(false);
});

// Both documents are ticked, and the question for the address is cancelled the first time and
// answered the second. What went into the queue before "Cancel" must not go in again with "Send".
// The office has to end with one job of each kind, and a third one would show the repetition.
test('a document that was queued before the address dialog was closed is not printed again by the next Print', async () => {
  const day = await beginOnTablet();
  const { page, server } = day;
  await openTab(page, 2, 'Details');
  await page.press('More');
  await page.press('Send paperwork');
  await page.press('Order confirmation');
  await page.press('Work order');
  for (const answer of ['Cancel', 'Send']) {
    await page.press('Go on');
    await page.until('question for the recipient', () => page.named('input', 'E-mail'));
    await page.press(answer);
  }
  await page.see('The office prints this once it has your request');
  await day.pass(5);
  const printed = server.store.table('PrintJob').where({ ServiceAssignmentID: assignment(2) });
  expect(printed.map(({ Document }) => Document).sort()).toEqual(['OrderConfirmation', 'WorkOrder']);
});

// In three of the cases the server has made the print and the app cannot know it. Such a print
// must not be repeated by the app itself, for paper or mail cannot be taken back, and it is left
// to the technician to ask again. In the last case a foreign page has answered and the server has
// seen nothing, so the app may send it by itself.
test.each(['lost', 'lost with the app', 'a page that tells of an error', 'that of a network'])(
  'a print whose answer is %s is made once, and again only when the technician wants it',
  async (answer) => {
    const day = await beginOnTablet();
    const { server } = day;
    const printed = () => server.store.table('PrintJob').where({ ServiceAssignmentID: assignment(2) });
    await openTab(day.page, 2, 'Details');
    let posts = 0;
    day.network = async (request, send) => {
      // Lets requests other than prints pass without counting them, and spoils the first print
      // alone. A repetition therefore reaches the server and would be seen in the count.
      if (!request.url.includes('/Print/') || posts++) return send(request);
      // Comes before send, unlike the other cases, so the print that is counted in the end must be
      // a second attempt of the app.
      if (answer === 'that of a network') return new Response('<!doctype html><title>Hello</title>');
      await send(request);
      if (answer.startsWith('a page'))
        return new Response('<!doctype html><title>Error</title>', { status: 500 });
      if (answer === 'lost with the app') await day.device.wait(60_000);
      throw new TypeError('Failed to fetch');
    };
    await printWorkOrder(day.page);
    await day.device.advance(2_000);
    if (answer === 'lost with the app') await day.reopen();
    // Taken from the day after the possible restart, since the page of the first start is of no
    // use then.
    const { page } = day;
    await goHome(page);
    await day.pass(10);
    expect(printed()).toHaveLength(1);
    if (answer === 'that of a network') return;
    await goTo(page, 'Sent to the office');
    await page.press('More');
    await page.press('Not sent yet');
    await page.press('Show the error');
    await page.see('nobody knows whether the office has this');
    await goHome(page);
    await openTab(page, 2, 'Details');
    await printWorkOrder(page);
    await day.pass(1);
    // The technician prints again on purpose, which makes 2. That also settles the old one: the
    // list of what is not sent must be empty afterwards.
    expect(printed()).toHaveLength(2);
    await goHome(page);
    await goTo(page, 'Sent to the office');
    await page.press('More');
    await page.press('Not sent yet');
    await page.see('No changes are waiting');
  },
);

test('a print that waits for a silent server when the app is ended is made after the next start', async () => {
  const day = await beginOnTablet();
  await openTab(day.page, 2, 'Details');
  // A promise that is never settled, and send is not called. The server has not seen the print, so
  // making it after the restart cannot double it.
  day.network = () => new Promise(() => undefined);
  await printWorkOrder(day.page);
  await day.device.advance(2_000);
  day.walkOn();
  await day.reopen();
  await day.pass(5);
  expect(day.server.store.table('PrintJob').where({ ServiceAssignmentID: assignment(2) })).toHaveLength(1);
});

// The first item goes through the form for details, the second straight into the cart, and both
// must carry the order and the operation of their job. The list of changes shows it, with two rows
// that match the same pattern.
test('material names its order and operation, also what is added after the form for details', async () => {
  const { device, page } = await beginOnTablet();
  async function add(lineType: string): Promise<void> {
    // The box is found by the value that it shows, which is one of two and changes between the
    // calls.
    await page.tap('line type', () =>
      page
        .all('[role=combobox]')
        .find((each) => /^(From stock|Purchase to warehouse)$/.test(page.text(each))),
    );
    await page.press(lineType);
    await page.press('Add: SEAL-12');
  }
  await openTab(page, 2, 'Material');
  await page.press('Add');
  await page.enter('Search', 'SEAL-12');
  await page.press('Go');
  await add('Purchase to warehouse');
  await page.until('form', () => page.named('input, textarea', 'Remark'));
  await page.press('Save');
  await device.advance(1_000); // a quicker tap on the same item counts as a double one
  await add('From stock');
  // From here on nothing can leave, so both additions are still waiting when the rows are counted.
  device.setConnection('none');
  await page.press('My cart');
  await page.press('Add to the job');
  await answerAll(page);
  await goHome(page);
  await goTo(page, 'Sent to the office');
  const row = expect.stringMatching(/0004000102-10.*Add material/);
  expect(page.all('tbody tr').map((each) => page.text(each))).toEqual([row, row]);
});

// The server gets the hours 20 seconds after the save, and in the meantime another report is
// opened. The 2 hours have to arrive at the report in which they were typed, and the one that is
// open by then must stay as it was.
test('hours saved in the time log stay in their row, and with their report, however slow the server is', async () => {
  const day = await beginOnTablet();
  const { device, page, server } = day;
  const reports = server.store.table('ServiceAssignmentReportedTime');
  // Within this test the name stands for the record of the second report before the save, and
  // hides the imported function that is used for keys elsewhere.
  const other = reports.get(timeReport(2));
  const rowOf = (words: string) => page.all('button').find((each) => page.text(each).includes(words));
  await goTo(page, 'Time Log');
  await page.tap('rejected report', () => rowOf('Rejected'));
  await page.press('Edit');
  await page.enter('Labor time', '2');
  day.network = async (request, send) => {
    await device.wait(20_000);
    return send(request);
  };
  await page.press('Save');
  await page.tap('another report', () => rowOf('Labor, start and finish'));
  await day.pass(2);
  expect(reports.get(timeReport(3))).toMatchObject({ LaborRunTimeHrs: 2 });
  expect(reports.get(timeReport(2))).toEqual(other);
  expect(page.text(rowOf('Rejected'))).toContain('2 h');
});

/**
 * Goes home first, so it can be called from any form, and leaves the menu open. The line about the
 * sync can then be read again with menuSays, or be watched as it changes.
 */
async function openMenu({ page }: Day): Promise<string> {
  await goHome(page);
  await page.press('Menu');
  return menuSays(page);
}
const menuSays = (page: Page): string => page.text(page.all('.sync-status')[0]);

async function reportRepair(page: Page, job: number): Promise<void> {
  await openTab(page, job, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Words');
  await save(page);
}

// The server has the first correction at once, its answer is under way for 20 seconds, and the
// second correction comes after one. It must neither be blocked nor be overwritten by the late
// answer. Typed as 1.45, it is 1.75 hours at the office, and exactly one report may have them.
test('hours that are on their way from the time log can be corrected again', async () => {
  const day = await beginOnTablet();
  const { page } = day;
  day.network = async (request, send) => {
    const answer = await send(request);
    if (request.method !== 'GET' && request.url.includes('ReportedTime')) await day.device.wait(20_000);
    return answer;
  };
  await inMenu('Time Log', 'Travel').open(page);
  for (const hours of ['1.30', '1.45']) {
    await page.press('Edit');
    await page.enter('Travel time', hours);
    await page.press('Save');
    await day.device.advance(1_000);
  }
  await day.pass(2);
  const reports = day.server.store.table('ServiceAssignmentReportedTime').all();
  expect(reports.filter(({ TravelTimeHrs }) => TravelTimeHrs === 1.75)).toHaveLength(1);
});

// A filter belongs to one visit. The number of rows is taken first, must shrink under the filter,
// and must be the same again when the list is chosen in the menu.
test('the transaction manager lists all again when it is chosen in the menu, though it was open with a filter', async () => {
  const { device, page } = await beginOnTablet();
  await goTo(page, 'Sent to the office');
  const all = page.all('tbody tr').length;
  await page.press('Filter');
  await page.pick('Status', 'Refused');
  await page.press('Apply');
  await page.idle();
  expect(page.all('tbody tr').length).toBeLessThan(all);
  // The fields are cleared and the form is cancelled instead of applied. The old filter is still
  // in force, though its form would look empty now, and the way through the menu has to drop it
  // nonetheless.
  for (const button of ['Filter', 'Clear', 'Cancel']) await page.press(button);
  await page.see('Filter 1'); // its fields are empty by now
  await goTo(page, 'Sent to the office');
  await device.advance(3_000);
  expect(page.all('tbody tr')).toHaveLength(all);
});

// The line in the menu has to change by itself while the menu is open, as soon as the delayed
// change has arrived. A refused change must keep it from saying that everything is sent. The last
// part signs in somebody else, who must not be told of a change that is not his.
test('the open menu calls data synced once all has arrived, and not when a change was refused', async () => {
  const day = await beginOnTablet();
  const { device, page, server } = day;
  expect(await openMenu(day)).toBe('Jobs updated, everything sent');
  await page.press('My Agenda');
  day.network = async (request, send) => {
    // Delays changes by 20 seconds and leaves reading alone, so there is time to open the menu and
    // see the change counted as unsent.
    if (request.method !== 'GET') await device.wait(20_000);
    return send(request);
  };
  await reportRepair(page, 2);
  expect(await openMenu(day)).toBe('1 not sent yet');
  await page.see('Jobs updated, everything sent');

  await page.press('My Agenda');
  server.failures.order({ on: 'Notebook', failure: { kind: 'error', status: 400, text: 'No' } });
  await reportRepair(page, 4);
  await openMenu(day);
  await day.pass(5);
  expect(menuSays(page)).toBe('1 not sent yet');
  await page.press('My Agenda');
  await day.signOut();
  await day.signIn('jberg');
  await openMenu(day);
  await page.see('Jobs updated, everything sent');
});

// The repair is held back for "Finish work" by design, not by the network. It must go on being
// counted as not sent, whether the device is online or not, and the job itself names the step that
// will take it along.
test('what waits for a sync point stays, though work has begun, and is not called synced, with a network or without', async () => {
  const day = await beginOnTablet({ seviceerrorreport: 'false' });
  const { device, page } = day;
  await reportRepair(page, 3);
  await goHome(page);
  await day.pass(1);
  await page.see('1 To be sent with "Finish work"');
  expect(await openMenu(day)).toBe('1 not sent yet');
  device.setConnection('none');
  await page.see('You are offline. 1 not sent yet');
  device.setConnection('wifi');
  await page.see('1 not sent yet');
});

// Time that is recorded by the status steps needs nobody to send it, so the menu does not count
// it. The app must nevertheless say what becomes of it. Travel starts at 8:00, two minutes pass,
// and the arrival ends it at 8:02.
test('time that reports itself is nothing unsent, and the list says with which step it is handed in', async () => {
  const day = await beginOnTablet(easySettings);
  const { page } = day;
  await choose(page, 2, 'Start travel');
  await day.pass(2);
  expect(await openMenu(day)).toBe('Jobs updated, everything sent');
  await page.press('My Agenda');
  await page.press('Time is running');
  await page.see('Add time reportTime is running | Handed in when the work ends');
  await goHome(page);
  await openTab(page, 2, 'Time');
  await page.see('Travel, start and finish January 5, 2026 8:00 AM Time is running');
  await page.press('Send');
  await page.see('There is nothing to send. Your hours are handed in when the work ends.');
  await goHome(page);
  await goTo(page, 'Time Log');
  await page.see('Time is running');
  await goHome(page);
  await choose(page, 2, 'Arrive on site');
  await openTab(page, 2, 'Time');
  await page.see('8:02 AM Handed in when the work ends');
  // Handing it in by hand within the form must not alter what the list says: the step that sends
  // it stays the same.
  await page.press('Travel, start and finish');
  await page.press('Hand in for approval');
  await save(page);
  await page.see('8:02 AM Handed in when the work ends');
});

// The status at the office is read after each step, one minute later. Going back to "Assigned" has
// to arrive just like going forward, and must not be swallowed as a return to what was there
// before.
test("the office sees each step with the demo's own settings, also one that is taken back", async () => {
  const day = await beginOnTablet(easySettings);
  for (const [step, status] of [
    ['Start travel', StatusType.TravelStarted],
    ['Back to "Assigned"', StatusType.Assigned],
  ] as const) {
    await choose(day.page, 2, step);
    await day.pass(1);
    expect(day.server.store.table('ServiceAssignmentElement').get(element(2))?.Status).toBe(status);
  }
});

// Four answers of the same button are compared: nothing waits, a travel waits for a step, the same
// without a network, and hours that wait for the network alone. The words must fit what would
// help. Advice to send at once is out of place while the device is offline.
test.each(['classic', 'modern'])(
  'what a travel waits for stands on its %s card, and is told to whoever wants to send it again',
  async (look) => {
    const { device, page } = await Day.begin(1, app, { screen: 'tablet', isModern: look === 'modern' });
    const resend = async (): Promise<void> => {
      await page.press('More');
      await page.press('Send failed changes again');
    };
    await resend();
    await page.see('No changes are waiting on this device.');
    await showCard(page, 2);
    await tapStatus(page, 2, 'Start travel');
    await page.press('OK');
    await page.see('1 To be sent with "Start work" at the latest');
    await resend();
    await page.see(
      'sent with the next of these steps of its job: Start work. To send it at once, open the "Details" of 0004000102 | 10 and',
    );
    device.setConnection('none');
    await page.see('1 To be sent once you are online, with "Start work" at the latest');
    await resend();
    // Compares the end of the text, because a look for the sentence itself would also succeed with
    // the advice to send at once behind it.
    await page.until('the same step, and no way to send at once', () =>
      page.text().endsWith('sent with the next of these steps of its job: Start work.'),
    );
    await openTab(page, 4, 'Time');
    await reportHours(page, '1');
    await goHome(page);
    await resend();
    await page.until('what the hours wait for', () => page.text().endsWith('To be sent once you are online'));
  },
);

// The travel would wait for "Start work". Pressing "Send" in the details of the job, which is
// where the message of the previous test points, has to bring it to the office without that step.
test('the cloud of a job sends its travel at once, as "Send failed changes again" says', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page } = day;
  await showCard(page, 2);
  await tapStatus(page, 2, 'Start travel');
  await page.press('OK');
  await page.see('1 To be sent with "Start work"');
  await openTab(page, 2, 'Details');
  await page.press('Send');
  await day.pass(1);
  expect(day.server.store.table('ServiceAssignmentElement').get(element(2))?.Status).toBe(
    StatusType.TravelStarted,
  );
});

// Running time has no end yet and cannot be sent by hand. The message therefore has to name
// "Finish work" and leave out the hint that is given for other changes.
test('time that runs by itself waits for the end of the work, by its card and by the menu', async () => {
  const settings = { autoreporttime: 'true', timereportstravellabor: 'true' };
  const day = await Day.begin(1, app, { screen: 'tablet', settings });
  await choose(day.page, 2, 'Start work');
  await day.pass(3);
  await day.page.see('Time is running');
  await day.page.press('More');
  await day.page.press('Send failed changes again');
  await day.page.see('sent with the next of these steps of its job: Finish work.');
  expect(day.page.text()).not.toContain('To send it at once'); // nobody can hand in time that still runs
});

// A draft waits for its author and not for the network, so the message of the resend button is the
// same offline and online. It leaves when its form is opened again and "Save as draft" is switched
// off.
test('a draft of an opportunity is called so where it waits, and is sent from its customer', async () => {
  const day = await beginOnTablet();
  const { device, page, server } = day;
  const form = newOpportunity('Northgate Dairy');
  await form.open(page);
  await form.begin?.(page);
  await page.press('Save as draft');
  await save(page);
  await page.see('Saved as draft');
  await goHome(page);
  await goTo(page, 'Sent to the office');
  await page.press('More');
  await page.press('Not sent yet');
  await page.see('Northgate Dairy: A pumpAdd sales leadDraft');
  await goHome(page);
  for (const connection of ['none', 'wifi'] as const) {
    device.setConnection(connection);
    await page.press('More');
    await page.press('Send failed changes again');
    await page.see('Only drafts wait on this device.');
    await page.press('Close');
  }
  await inMenu('Customers', 'Northgate Dairy', 'Sales leads', 'A pump').open(page);
  // The second press takes back the first one, so this save is a definite one.
  await page.press('Save as draft');
  await save(page);
  await day.pass(1);
  expect(server.store.table('Opportunity').where({ Description: 'A pump' })).toHaveLength(1);
});

// Here the draft is not opened again. "Send" in the list of what is not sent has to be enough, and
// the office must get the sales lead once.
test('a draft of an opportunity is sent as it is by its upload in the transaction manager', async () => {
  const { day, page, table } = await beginRefusable(app);
  const form = newOpportunity('Northgate Dairy');
  await form.open(page);
  await form.begin?.(page);
  await page.press('Save as draft');
  await save(page);
  await goHome(page);
  await goTo(page, 'Sent to the office');
  await page.press('More');
  await page.press('Not sent yet');
  await page.see('Northgate Dairy: A pumpAdd sales leadDraft');
  await page.press('Send');
  await day.pass(1);
  expect(table('Opportunity').where({ Description: 'A pump' })).toHaveLength(1);
});

// Offline mode was chosen by the technician, so three places have to tell him how to leave it
// instead of asking him to find a network. The sign on the card must do so without hiding that the
// office has refused something.
test('in offline mode the banner, the list of sent changes and the sign of a refusal say what to do', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet', isModern: true });
  const sign = () => page.all('.work-order-status-icon', cardOf(page, assignment(3)))[0];
  await showCard(page, 3);
  await page.until('sign', sign);
  await page.press('Menu');
  await page.press('Offline mode');
  await page.press('Sent to the office');
  await page.see('Nothing is sent until you switch it off in the main menu or start the app again.');
  await page.see('What has been sent can be seen here once you are online.');
  await goTo(page, 'My Agenda');
  await showCard(page, 3);
  await page.tap('sign', sign);
  await page.see('Switch it off in the main menu. The office has refused something of this job.');
});

// The sign has to change when the work begins on the device. The wait for it ends at 3,000, less
// than the 4,000 ms that an answer takes in the second case, and in the third no answer comes at
// all.
test.each([
  ['wifi', 0],
  ['wifi', 4_000],
  ['none', 0],
])(
  'a card asks for the safety check until that is done, with the network "%s" and answers after %i ms',
  async (connection, delayMs) => {
    const day = await Day.begin(1, app, { screen: 'phone', isModern: true });
    const { device, page } = day;
    const card = () => cardOf(page, assignment(2));
    const sign = () => page.all('[role=img]', card()).map((each) => each.getAttribute('aria-label'));
    await showCard(page, 2);
    await page.until('sign', () => sign().includes('Safety check still to do'));
    await day.pass(1);
    device.setConnection(connection);
    for (const step of ['Start travel', 'Arrive on site', 'Start work']) {
      await choose(page, 2, step);
      // Set behind each step, so the first one starts out with the usual network and the later
      // ones meet the delay.
      day.network = (request, send) => device.wait(delayMs).then(() => send(request));
    }
    await page.until('sign', () => sign().includes('Safety check done'), 3_000);
    expect(page.text(card())).not.toContain('Safety check');
  },
);

// The line vanishes from the job at once, while the office still has it. The message has to say
// so, and the list has to show the deletion as waiting.
test('a line that is deleted is not called done before the office has heard of it', async () => {
  const { device, page } = await beginOnTablet();
  await openTab(page, 3, 'Material');
  device.setConnection('none');
  await page.tap('line', () =>
    page.all('[data-row] button').find((row) => page.text(row).includes('SEAL-12')),
  );
  await page.press('Delete');
  await page.press('Yes');
  await page.see('Deleted here. The app still has to send that to the office.');
  await goHome(page);
  await goTo(page, 'Sent to the office');
  await page.see('To be sent once you are online');
});

// With the delays the refusal comes after the line has gone from view. The message of the office
// must then replace the one about waiting, which is why the toasts are compared as a whole list
// and not searched for a word.
test('a deletion is no longer said to wait once the office has refused it', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet', hasDelays: true });
  await openTab(page, 3, 'Material');
  await page.press('BEARING-9');
  await page.press('Delete');
  await page.press('Yes');
  await page.see('The warehouse was picking BEARING-9. Delete it once more.');
  expect(page.all('.toast', page.body).map((toast) => page.text(toast))).toEqual(['Sent']);
});

/** Keeps the records of a table from the device, also from its reading ahead. */
const withoutTable =
  (table: keyof typeof TableIDs) =>
  ({ failures }: DemoServer): void => {
    // An answer with status 500 is a failure and says nothing about permission, which the tests
    // with this helper rely on. It is given to whatever names the table's id, for the whole day.
    const failure = { kind: 'error', status: 500, text: 'Not now' } as const;
    failures.order({ on: TableIDs[table], times: 'always', failure });
  };

// The rules for costs come from the order. When that cannot be read, the form has to give this as
// the reason and must not turn missing knowledge into a ban.
test('no cost is called forbidden because its order could not be read', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet', prepare: withoutTable('ServiceOrderHead') });
  await openTab(page, 2, 'Costs');
  await page.press('Add');
  await page.see('The work order could not be read');
});

// The app has noted that the job was received and is ended just before it queues the message. The
// next start has to find that gap and send it, or the office would wait for a receipt that the
// device believes to be done.
test('what the app was about to queue when it was ended is sent after the next start', async () => {
  const { Assigned, TechAllocated } = StatusType;
  let elements: Table | undefined;
  const giveOut = (Status: number) => elements?.save({ PrimaryKey: element(1), Status });
  const day = await Day.begin(1, app, {
    prepare({ store }) {
      elements = store.table('ServiceAssignmentElement');
      giveOut(Assigned);
    },
  });
  const { device } = day;
  // The job is given out after the first start, so the app finds it at the next one and has to
  // confirm it then.
  giveOut(TechAllocated);
  // Used to watch the queries and not to make one fail, as it returns false each time. At the
  // query in question it ends the app.
  device.isUnreadable = (sql) => {
    // The receipt of the job is stored, and looks for a parent that it would have to wait for.
    if (sql.includes("server_has_it <> 'YES'")) device.killAfter(0);
    return false;
  };
  await day.attempt(() => day.reopen());
  await day.pass(1);
  // Checks that the app was really ended, and that the office had no receipt by then. Otherwise
  // the last part would prove nothing.
  expect([device.isRunning, elements?.get(element(1))?.Status]).toEqual([false, TechAllocated]);
  device.isUnreadable = () => false;
  await day.reopen();
  await day.pass(1);
  expect(elements?.get(element(1))?.Status).toBe(Assigned);
});

// Receiving a job is the app's own doing, so its short wait is not shown. The request is held for
// 60 seconds. Two seconds after it began the card must be silent, and after 14 it must say that
// one change is not sent.
test('that a job was received is no change that somebody has to know of, unless it stays behind', async () => {
  const { Assigned, TechAllocated } = StatusType;
  // Gets its real body in prepare, where the table is at hand. This one satisfies the compiler
  // until then.
  let giveOut = (_status: number): void => undefined;
  const day = await Day.begin(1, app, {
    prepare({ store }) {
      const elements = store.table('ServiceAssignmentElement');
      giveOut = (Status) => void elements.save({ PrimaryKey: element(1), Status });
      giveOut(Assigned);
    },
  });
  const { device, page } = day;
  const card = () => page.text(cardOf(page, assignment(1)));
  giveOut(TechAllocated);
  let isSent = false;
  day.network = async (request, send) => {
    isSent ||= request.url.includes('/ServiceAssignment/Update');
    if (request.method !== 'GET') await device.wait(60_000);
    return send(request);
  };
  await page.press('More');
  await page.press('Refresh');
  await page.until('the receipt', () => isSent);
  await device.advance(2_000);
  expect(card()).not.toContain('Not sent yet');
  await device.advance(12_000);
  expect(card()).toContain('1 Not sent yet');
});

// The number on the card and the rows behind it must agree: 2 after two seconds and still 2 after
// 22, so nothing that the app adds later on may raise it.
test('the card of a new order counts what the list behind it shows, and no more later', async () => {
  const { device, page } = await beginOnTablet();
  device.setConnection('none');
  await makeWork(page, 'New work order', 'Another leak');
  await goHome(page);
  const card = () => page.all('[data-key]').find((each) => page.text(each).includes('Another leak'));
  for (const seconds of [2, 20]) {
    await device.advance(seconds * 1_000);
    expect(page.text(card())).toContain('2 Not sent yet');
  }
  await page.press('2 Not sent yet');
  await page.see('New work order');
  expect(page.all('tbody tr')).toHaveLength(2);
});

// The pause is entered at 8:00 and the new start at 8:15, and the list shows the later one first.
// Both leave together in the end, and the pause must not take over the time of the step that takes
// it along.
test('what waits keeps the time at which it was entered, though a later step takes it along', async () => {
  const day = await beginOnTablet();
  const { device, page } = day;
  device.setConnection('none');
  await choose(page, 3, 'Pause work');
  await day.pass(15);
  await choose(page, 3, 'Start work');
  await day.pass(1);
  await goTo(page, 'Sent to the office');
  await page.see('Pause work');
  const times = page.all('td.when').map((time) => page.text(time));
  expect(times).toEqual(['01/05/2026 8:15 AM', '01/05/2026 8:00 AM']);
});

/** Lets the office complete a job, and the agenda hear of it. */
async function completeAtOffice({ page, server }: Day, job: number): Promise<void> {
  // Writes the status into the server's table, past the app, which hears of it by the refresh that
  // follows. A test can therefore decide whether its entry is made before or after the office has
  // completed the job.
  const change = { PrimaryKey: element(job), Status: StatusType.WorkApprovedByCustomer };
  server.store.table('ServiceAssignmentElement').save(change);
  await page.press('More');
  await page.press('Refresh');
  await page.idle();
}
/** Saves the open form, and ends the app as it looks up what is to be sent now. */
async function saveAndEnd(day: Day): Promise<void> {
  const { device, page } = day;
  // The hook ends the app when the query for unqueued revisions is made, and returns false, so the
  // query itself is not refused. The entry is stored at that point and not yet in the queue.
  device.isUnreadable = (sql) => {
    if (sql.includes('revision > queued_revision')) device.killAfter(0);
    return false;
  };
  await day.attempt(() => save(page));
  // Makes sure that the query was met. If its wording changed, the app would live on, and the
  // tests would pass without testing the restart.
  expect(device.isRunning).toBe(false);
  // Has to come before the restart, since the app would be ended again at the same query.
  device.isUnreadable = () => false;
  await day.reopen();
}

// Completed work has no later step that could take an entry along, so the entry must leave without
// one. The cases differ in where it is made and in whether the office completes the job before or
// after it. In the last column stands what the office must then have, 1.5 hours for a typed 1.30.
test.each<[what: string, job: number, enter: (day: Day) => Promise<void>, arrived: object]>([
  [
    'hours, though the app is ended after their save',
    6,
    async (day) => {
      await openTab(day.page, 6, 'Time');
      await typeHours(day.page, '5');
      await saveAndEnd(day);
    },
    { ServiceAssignmentReportedTime: { LaborRunTimeHrs: 5 } },
  ],
  [
    'hours of the time log, though the app is ended after their save',
    3,
    async (day) => {
      await completeAtOffice(day, 3);
      await inMenu('Time Log', 'Travel, hours').open(day.page);
      await day.page.press('Edit');
      await day.page.enter('Travel time', '1.30');
      await saveAndEnd(day);
    },
    { ServiceAssignmentReportedTime: { TravelTimeHrs: 1.5 } },
  ],
  [
    'a remark that waited when the office completed the work',
    3,
    async (day) => {
      await openTab(day.page, 3, 'Costs');
      await day.page.press('PARKING');
      await day.page.enter('Remark', 'At the gate');
      await save(day.page);
      await goHome(day.page);
      await completeAtOffice(day, 3);
    },
    { ServiceLine: { Remark: 'At the gate' } },
  ],
])('what is entered for completed work leaves by itself: %s', async (_, job, enter, arrived) => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { timereportstravellabor: 'false' },
    features: { SyncCompletedStatusFromK8: true },
  });
  await enter(day);
  await day.pass(3);
  // The fields are part of the search, so one hit means that the value has arrived and that it has
  // arrived once.
  for (const [table, fields] of Object.entries(arrived))
    expect(
      day.server.store.table(table as DemoTable).where({ ServiceAssignmentID: assignment(job), ...fields }),
    ).toHaveLength(1);
  expect(day.page.text()).not.toContain('Not sent');
});

// The card can be tapped though its job has not been read. The message has to name what is missing
// and how to get it, instead of offering a form for a job that the device does not know.
test('whoever goes offline before the jobs are loaded hears that they are missing', async () => {
  const { device, page } = await Day.begin(1, app, { prepare: withoutTable('ServiceAssignment') });
  device.setConnection('none');
  await tapStatus(page, 3, 'Finish work');
  await page.press('OK');
  await page.see('This job is not on the device yet. Go online until your jobs are loaded');
});

// The report is shown in full while it waits, with a way to delete it and none to change it. The
// remark about the network has to go when the hours have been sent, not merely when the device is
// online.
test('hours that cannot leave without a network say so until there is one', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: { timereportstravellabor: 'false' } });
  const { device, page } = day;
  await openTab(page, 6, 'Time');
  device.setConnection('none');
  await typeHours(page, '5');
  await save(page);
  await page.see('To be sent once you are online');
  await page.press('5 h');
  await page.see('To change it now, delete it and enter it again.');
  expect(page.text()).toMatch(/Work order0004000105Operation10/);
  expect(page.named('button', 'Delete')).toBeDefined();
  await page.press('Back');
  device.setConnection('wifi');
  await day.pass(1);
  await page.see('Sent');
  expect(page.text()).not.toContain('To be sent once you are online');
});

// A server that is away must not be asked without end, and yet must not be left waiting when it
// returns. One case allows a minute without any action, the other a second after a tap.
test.each([
  ['within a minute', 60_000],
  ['at the next tap', 1_000],
])(
  'a server that is away for long is seldom asked, and has what waits %s once it is back',
  async (_, limitMs) => {
    const day = await beginOnTablet();
    const { device, page, server } = day;
    const reports = () => server.store.table('ServiceAssignmentReportedTime').all().length;
    const before = reports();
    await openTab(page, 2, 'Time');
    let asked = 0;
    day.network = async () => {
      asked++;
      throw new TypeError('Failed to fetch');
    };
    await reportHours(page, '1');
    await day.pass(10);
    // Starts the count again after ten minutes, when the first quick attempts are over. In the
    // hour that follows fewer than 150 requests are allowed, that is less than 2.5 a minute.
    asked = 0;
    await day.pass(60);
    expect(asked).toBeLessThan(150);
    day.walkOn();
    // The tap belongs to the second case alone. The first has to manage without it.
    if (limitMs < 60_000) await page.press('Details');
    await device.advance(limitMs);
    expect(reports()).toBe(before + 1);
  },
);

// Counterpart to the entries that leave by themselves for completed work. A draft is not meant for
// the office yet, and a travel that is sent now would set the status back. So there must be no
// hours, and the status must still be the one that the office has given.
test('neither a draft nor a status that waits leaves because the office has completed the work', async () => {
  const features = { SyncCompletedStatusFromK8: true };
  const day = await Day.begin(1, app, { screen: 'tablet', features });
  const { page, server } = day;
  await openTab(page, 2, 'Time');
  await typeHours(page, '5');
  await page.press('Save as draft');
  await save(page);
  await page.see('Saved as draft');
  await page.press('Send');
  await page.see('To send a draft, open it');
  await goHome(page);
  await choose(page, 2, 'Start travel');
  await completeAtOffice(day, 2);
  await day.pass(3);
  const hours = { ServiceAssignmentID: assignment(2), LaborRunTimeHrs: 5 };
  expect(server.store.table('ServiceAssignmentReportedTime').where(hours)).toEqual([]);
  expect(server.store.table('ServiceAssignmentElement').get(element(2))?.Status).toBe(
    StatusType.WorkApprovedByCustomer,
  );
});

/**
 * Stands below its first uses, which is allowed because they are inside tests, and these run after
 * the module has been read. Settings that a caller passes are handed on, and the feature for
 * several signatures is on in each case.
 */
const beginOnTablet = (settings = {}): Promise<Day> =>
  Day.begin(1, app, { screen: 'tablet', features: { HandlingMultipleSignatures: true }, settings });

// The draft becomes definite outside its job, and the technician then opens a different one. The
// hours have to leave all the same, so sending must not depend on which job is on the page.
test('a draft that is made definite in the transaction manager is sent, whichever job is opened next', async () => {
  const { day, page, table } = await beginRefusable(app);
  await openTab(page, 3, 'Time');
  await typeHours(page, '5');
  await page.press('Save as draft');
  await save(page);
  await goHome(page);
  const count = () => page.all('.cached-transactions', cardOf(page, assignment(3)))[0];
  // Gives back nothing until the number of drafts is there, so the tap waits for the card to be up
  // to date.
  await page.tap('number of drafts', () =>
    page.text(count()).includes('Saved as draft') ? count() : undefined,
  );
  await page.tap('its row', () => page.all('tbody .row-link')[0]);
  await page.press('Save as draft');
  await save(page);
  await goHome(page);
  await openTab(page, 2, 'Time');
  await day.pass(2);
  const ofJob = { ServiceAssignmentID: assignment(3), LaborRunTimeHrs: 5 };
  expect(table('ServiceAssignmentReportedTime').where(ofJob)).toHaveLength(1);
});

// The card shows 1 change and 1 draft side by side, and the menu adds them up to 2. The message of
// the resend button must in turn give advice for both, as the cloud does not send a draft.
test('a card counts the same changes as the main menu, its drafts apart', async () => {
  const { page } = await beginOnTablet();
  await openTab(page, 3, 'Costs');
  await page.press('Add');
  await page.pick('Item number', 'TOLL');
  await page.enter('Quantity', '1');
  await save(page);
  await page.press('Time');
  await typeHours(page, '5');
  await page.press('Save as draft');
  await save(page);
  await goHome(page);
  const onCard = () => page.text(page.all('.cached-transactions', cardOf(page, assignment(3)))[0]);
  await page.until(
    'both',
    () => onCard() === '1 To be sent with "Finish work" at the latest1 Saved as draft',
  );
  await page.press('Menu');
  await page.see('2 not sent yet');
  await page.press('My Agenda');
  await page.press('More');
  await page.press('Send failed changes again');
  await page.see('tap the cloud at the top. To send a draft, open it,');
});

// The change of 1.30 is taken back before it has left, and that must not become a deletion of the
// report itself. At the office it keeps 0.5 hours, and the sum in the time log returns to 30
// minutes.
test('a change of an accepted time report that is given up in the time log leaves the report at the office', async () => {
  const { day, page, table } = await beginRefusable(app, { settings: { timereportstravellabor: 'false' } });
  await openTab(page, 3, 'Time');
  await page.press('Travel, hours');
  await page.enter('Travel time', '1.30');
  await save(page);
  await goHome(page);
  await goTo(page, 'Time Log');
  await page.press('Travel, hours');
  await page.press('Edit');
  await page.press('Undo change');
  await page.see('Undo this change?');
  await page.press('OK');
  await day.pass(3);
  expect(table('ServiceAssignmentReportedTime').get(timeReport(1))).toMatchObject({ TravelTimeHrs: 0.5 });
  await page.see('Travel, all except drafts: 30 min');
});

// The second reading must not replace the first because it is the same meter. Each job has to get
// a request of its own. The last column holds the two jobs, or one when the second reading is made
// at the machine, which belongs to no job.
test.each([
  ['in its form', inTab(2, 'Meters', 'Operating hours'), inTab(3, 'Meters', 'Operating hours'), [2, 3]],
  ['in the list', inTab(2, 'Meters'), inTab(3, 'Meters'), [2, 3]],
  [
    'of a part',
    inTab(9, 'Readings of parts', 'Operating hours'),
    inTab(3, 'Readings of parts', 'Operating hours'),
    [9, 3],
  ],
  [
    'at the machine',
    inTab(2, 'Meters', 'Operating hours'),
    inMenu('Equipment', '| P-7', 'Meters', 'Operating hours'),
    [2],
  ],
] as const)(
  'a meter that is read in two places before anything is sent is reported for both: %s',
  async (_, first, second, [job, otherJob]) => {
    const isOfPart = job === 9;
    const { day, page, table } = await beginRefusable(app, {
      prepare({ store }) {
        const crane = { EquipmentID: machines.crane, MainEquipmentID: machines.crane };
        // For the readings of a part, job 3 is moved to the same crane, so that both jobs come to
        // the same meter.
        if (isOfPart) store.table('ServiceAssignment').save({ PrimaryKey: assignment(3), ...crane });
      },
    });
    // Keys that are whole numbers are listed in ascending order, so 5301 is entered at the first
    // place and 5302 at the second.
    for (const [value, place] of Object.entries({ 5301: first, 5302: second })) {
      await place.open(page);
      // The list can be typed in directly, while a form has to be switched to editing first. The
      // button for saving tells which of them is open.
      if (!saveButton(page)) await page.press('Edit');
      await page.enter('Reading', value);
      await save(page);
      await goHome(page);
    }
    // "Send" is pressed in the second job, and the request of the first is expected as well. At
    // the machine there is nothing to press, and the entry that stands for its job must be
    // undefined.
    if (otherJob) {
      await openTab(page, otherJob, 'Details');
      await page.press('Send');
      await answerAll(page);
    }
    await day.pass(3);
    const requests = table('ORREXRequestTable').where({ Key: isOfPart ? asBuiltMeter(1) : meter(1) });
    expect(requests.map(({ ServiceAssignmentID }) => ServiceAssignmentID)).toEqual([
      assignment(job),
      otherJob && assignment(otherJob),
    ]);
  },
);

// The office defines which steps follow each other, and here the flow is changed so that nothing
// more is reported after the given status. Hours that wait for a later step would then wait for
// ever, so they have to leave at once: a typed 0.45 arrives as 0.75.
test.each<[string, number, string | undefined, Partial<typeof statusFlow>]>([
  ['finished work', StatusType.WorkCompleted, undefined, { WorkCompleted: ['WorkStarted'] }],
  ['the way back', StatusType.TravelBackStopped, 'Arrive at depot', { ArrivedOnDepot: [] }],
])(
  'where %s is the last that the office hears of a job, what follows leaves by itself',
  async (_, Status, step, flow) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      prepare: ({ store }) =>
        void store.table('ServiceAssignmentElement').save({ PrimaryKey: element(5), Status }),
      // Replaces the flow as soon as the day has started, in the current network and in the usual
      // one. Each status in the row above gets its whole list replaced, and the others keep
      // theirs.
      wakeUp(started) {
        started.network = started.usualNetwork = async (request, send) =>
          request.url.includes('/ServiceAssignment/StatusFlow')
            ? Response.json({ ...statusFlow, ...flow })
            : send(request);
      },
    });
    const { page, server } = day;
    if (step) {
      await choose(page, 5, step);
      await day.pass(1);
      expect(server.store.table('ServiceAssignmentElement').get(element(5))?.Status).toBe(153);
    }
    await openTab(page, 5, 'Time');
    await reportHours(page, '0.45');
    await day.pass(1);
    const hours = { ServiceAssignmentID: assignment(5), LaborRunTimeHrs: 0.75 };
    expect(server.store.table('ServiceAssignmentReportedTime').where(hours)).toHaveLength(1);
  },
);

// A technician looks for the word on the button that he has pressed, so the rows must be called by
// it while they wait and after they were sent. "Defer" also changes the planned time, which
// explains the additional row.
test('the transaction manager names a step by its button, before and after it is sent, and says when it reaches no office', async () => {
  const { day, page } = await beginRefusable(app);
  const steps = () => page.all('td.type').map((cell) => page.text(cell));
  const openManager = async (): Promise<void> => {
    await goHome(page);
    await goTo(page, 'Sent to the office');
  };
  await day.pass(10);
  day.device.setConnection('none');
  const chosen = ['Change planned time', 'Decline', 'Defer'];
  await tapStatus(page, 2, 'Defer');
  await deferTo(page, 'Friday, January 9, 2026');
  await choose(page, 8, 'Decline');
  await tapStatus(page, 12);
  await page.press('Confirm');
  await openManager();
  // Compares the whole list while nothing has been sent. Afterwards the list comes from the office
  // and may hold other steps too, so there it is enough that the chosen ones are among them.
  expect(steps().sort()).toEqual([...chosen, 'Confirm notice of the office'].sort());
  day.device.setConnection('wifi');
  await day.pass(2);
  await openManager();
  expect(steps()).toEqual(expect.arrayContaining(chosen));
  day.network = async () => {
    throw new TypeError('Failed to fetch');
  };
  await openManager();
  await page.see('The office cannot be reached. This list is of 01/05/2026');
});

/** Answers the question that "Defer" asks. */
async function deferTo(page: Page, date: string): Promise<void> {
  // The two presses of OK at the end belong to different things: the first accepts the day in the
  // calendar, the second answers the question itself.
  await page.pick('Reason', 'Part missing');
  await page.press('New start');
  await page.press(date);
  await page.press('OK');
  await page.press('OK');
}

// The network fails in both cases, and they differ in whether the device knows it. The new day can
// come from the device alone, and must be used in the agenda, in the heading of the day and in the
// form, with no trace of the old Tuesday.
test.each(['none', 'wifi'])(
  'a deferred job has its new day wherever it is shown before the office knows it: %s',
  async (connection) => {
    const day = await Day.begin(1, app, { screen: 'phone' });
    const { page, device } = day;
    await day.pass(1);
    device.setConnection(connection);
    day.network = async () => {
      throw new TypeError('Failed to fetch');
    };
    await tapStatus(page, 8, 'Defer');
    await deferTo(page, 'Friday, January 9, 2026');
    await day.pass(1);
    // The number of the job follows the heading directly, so the card must be the first one under
    // its new day and not merely somewhere on the page.
    expect(page.text()).toMatch(/Jobs: January 9, 20260004000107/);
    await tapForm(page, 8);
    await page.see('Friday, January 9, 2026 8:00 AM');
    await page.see('Planned startJanuary 9, 2026 8:00 AM');
    await page.idle();
    expect(page.text()).not.toMatch(/(Tuesday, |Planned startJanuary 6)/);
  },
);

// The order does not exist at the office yet, so creating it, deferring it and editing it are all
// waiting together. An edit that leaves the day alone must keep the 9th, and one that enters
// another day must win with the 10th.
test.each([
  ['its new day is kept', 9, (page: Page) => page.enter('Description', 'Hoist sticks')],
  [
    'the day that was entered last counts',
    10,
    async (page: Page) => {
      for (const button of ['Planned start', 'Saturday, January 10, 2026', 'OK']) await page.press(button);
    },
  ],
])('new work is deferred and edited before the office knows it: %s', async (_, date, edit) => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device } = day;
  await day.pass(1);
  device.setConnection('none');
  await makeWork(page, 'New work order', 'Hoist squeaks');
  await goHome(page);
  // Looks for the one word that both descriptions have in common, as the first case changes the
  // rest of it.
  const card = () => page.all('[data-key]', page.body).find((each) => page.text(each).includes('Hoist'));
  await page.tap('status', () => page.all('button.status', card())[0]);
  await page.press('Defer');
  await deferTo(page, 'Friday, January 9, 2026');
  await page.tap('card', () => page.all('button', card())[0]);
  await page.press('Edit');
  await edit(page);
  await save(page);
  await page.see(`Planned startJanuary ${date}, 2026`);
  await goHome(page);
  expect(page.text()).toContain(`Jobs: January ${date}, 2026No number yet`);
});

// A failed refresh leaves the old agenda in view. The message must give its date, or it would pass
// for the current one.
test('a refresh that does not reach the office says of when the agenda is', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(1);
  day.network = async () => {
    throw new TypeError('Failed to fetch');
  };
  await day.page.press('More');
  await day.page.press('Refresh');
  await day.page.see('The office cannot be reached. This is your agenda of January 5, 2026');
});

// The second cost is entered while the first is still trying to leave. When the upload ends,
// "Sent" alone would be wrong, since it does not cover the later entry. The message counts it and
// says what it waits for.
test('an upload that ends says what has been entered since, and when that is sent', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  const enterCost = async (item: string) => {
    await page.press('Add');
    await page.pick('Item number', item);
    await page.enter('Quantity', '1');
    await save(page);
  };
  await openTab(page, 3, 'Costs');
  day.network = async () => {
    throw new TypeError('Failed to fetch');
  };
  await enterCost('PARKING');
  await page.press('Send');
  await enterCost('TOLL');
  day.walkOn();
  await page.see('Sent. Entered since then: 1. To be sent with "Finish work" at the latest. Tap the cloud');
  await page.press('Send');
  // Compares the whole text of the toast, because the earlier message begins with "Sent" as well.
  await page.until('its end', () =>
    page.all('.toast', page.body).some((toast) => page.text(toast) === 'Sent'),
  );
});

// A device that reports a network can still be cut off, in four ways that look different to the
// app: an error, silence, a page with status 200, and a status of 503. The places that speak of
// the change must agree in all four, and must not suggest a button that cannot help.
test.each(['fails', 'hangs', 'is a page of its own', 'is refused by a proxy'])(
  'where the device has a network and all on it %s, card, row, cloud and lists say the same, until it is over',
  async (how) => {
    const day = await Day.begin(1, app, { screen: 'phone' });
    const { device } = day;
    await day.pass(3);
    day.network = async () => {
      // Longer than the test lasts, so a request gets neither an answer nor an error until the app
      // gives up on it.
      if (how === 'hangs') await device.wait(3_600_000);
      if (how === 'is a page of its own') return new Response('<html>Hotel Astoria</html>');
      if (how === 'is refused by a proxy') return new Response('', { status: 503 });
      throw new TypeError('Failed to fetch');
    };
    await day.reopen();
    const { page } = day;
    await page.see('The office cannot be reached. Your changes are kept until they are sent.');
    await openTab(page, 2, 'Material');
    await page.press('Add');
    await page.pick('Item number', 'OIL-1');
    await page.enter('Needed', '2');
    await save(page);
    await page.see('New, not sent yet');
    expect(page.text()).not.toContain('Tap the cloud');
    // Taps twice, because the second must not claim that there is nothing to send merely because
    // the first has taken the change in hand.
    for (let taps = 0; taps < 2; taps++) {
      await page.press('Send');
      await page.see('To be sent once the office can be reached');
    }
    expect(page.text()).not.toContain('There is nothing to send.');
    await goHome(page);
    expect(page.text(cardOf(page, assignment(2)))).toContain('1 Not sent yet');
    await goTo(page, 'Sent to the office');
    await page.press('More');
    await page.press('Not sent yet');
    await page.see('Add materialTo be sent once the office can be reached');
    // The list stays open while the network recovers, and has to empty itself without a tap or a
    // refresh.
    day.walkOn();
    await day.pass(3);
    expect(page.text()).toContain('No changes are waiting on this device.');
    expect(page.text()).not.toContain('cannot be reached');
  },
);

// The advice to tap the cloud belongs to a change that waits. It must appear with the save and be
// gone once the change is sent.
test('a cost that has changed says how it is sent at once', async () => {
  const { page } = await Day.begin(1, app, { screen: 'phone' });
  await openTab(page, 3, 'Costs');
  await page.press('PARKING');
  await page.enter('Price per unit in EUR', '4.5');
  await save(page);
  await page.see('Not sent yetTap the cloud above to send it now.');
  await page.press('Send');
  await page.until('end of the advice', () => !page.text().includes('Tap the cloud'));
});

// The app learns that the server is silent while the documents are open already. The advice on the
// page must not be joined or replaced by a second one with other words.
test('documents that cannot be fetched come with one advice, also when the server turns out to be silent', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await openTab(page, 3, 'Time');
  day.network = () => Promise.reject(new TypeError('Failed to fetch'));
  await page.press('Refresh');
  await page.press('Documents');
  await page.see('The server does not answer. Try again in a moment.');
  await day.pass(1);
  expect(page.text()).not.toContain('Try again later.');
});

// The same status of 503 means different things depending on who is behind it. If the office is
// down, the network notice has to appear, and if just the documents are cut off, their server is
// to be named. The technician must not be shown the status itself.
test.each([
  ['office is', '', 'The office cannot be reached.The documents are not on the device. Try again later.'],
  ['document server alone is', '/kabro/', 'The server does not answer. Try again in a moment.'],
  ['gateway in front of them is', '/gateway/', 'The server does not answer. Try again in a moment.'],
])(
  'documents that cannot be fetched since the %s down behind its proxy say that, not its status',
  async (_, place, words) => {
    // Sends the documents by way of the gateway in the case that blocks it. Without this setting
    // the blocked place would not be asked at all.
    const settings = { useorrexapi: place === '/gateway/' ? '1' : '0' };
    const day = await Day.begin(1, app, { screen: 'tablet', settings });
    const { page, device } = day;
    await openTab(page, 3, 'Time');
    // Moves the clock by 5 hours in one go, without the work that would go on meanwhile. The next
    // request has to begin with a renewal, and so meets the proxy at that point too.
    device.now += 5 * 3_600_000; // a token has expired
    day.network = async (request, send) =>
      request.url.includes(place) ? new Response('upstream connect error', { status: 503 }) : send(request);
    await page.press('Refresh');
    await day.pass(1);
    await page.press('Documents');
    await page.see(words);
  },
);

// The device is online already, so the advice to go online would lead nowhere. Three ways that
// each need the office are tried in turn, and each must give the office as the reason. The way to
// the search differs between the two screens.
test.each([
  ['phone', 'Stock of this warehouse'],
  ['tablet', 'Warehouses'],
] as const)(
  'on a %s with a network on which nothing answers, nobody is told to go online: a print, documents, "%s"',
  async (screen, search) => {
    const day = await Day.begin(1, app, { screen });
    const { device, page } = day;
    await day.pass(3);
    day.network = async () => {
      await device.wait(3_600_000);
      throw new TypeError('Failed to fetch');
    };
    await refresh(day);
    await openTab(page, 4, 'Details');
    for (const way of [
      ['More', 'Send paperwork', 'Work order', 'Go on', 'Send'],
      ['Documents'],
      ['Material', 'Add', search],
    ]) {
      // Closes what the way before has left open, so that the next one starts from the job.
      await answerAll(page);
      for (const name of way) await page.press(name);
      // Demands something in front of the page, as the banner on the page itself may hold the same
      // words and would let the wait end too early. The pattern takes both "can be reached" and
      // "cannot be reached".
      const isTold = () => page.front !== page.body && /office can(not)? be reached/.test(page.text());
      await page.until('reason', isTold);
      expect(page.text()).not.toContain('online');
    }
  },
);

// The signature is given from the card, without opening the job. Nothing else reloads that card,
// so three seconds after the question is closed it has to show the waiting change by itself.
test('a signature that is asked for in the agenda shows on its card at once that it waits', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { device, page } = day;
  await day.pass(3);
  await showCard(page, 4);
  device.setConnection('none');
  await tapStatus(page, 4, 'Sign off the job');
  await page.press('Sign now');
  await page.sign();
  await page.press('OK');
  await answerAll(page);
  await device.advance(3_000);
  expect(page.text(cardOf(page, assignment(4)))).toContain('Not sent yet');
});

// The office has never heard of this job, so its lists cannot have been fetched. They are empty
// and not missing, and each tab has to say so in its usual words instead of sending the technician
// online.
test('what is entered for a job that was made here without a network is missing nowhere', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await day.pass(3);
  day.device.setConnection('none');
  await makeWork(page, 'New work order', 'Another leak');
  await goHome(page);
  const card = () => page.all('[data-key]', page.body).find((one) => page.text(one).includes('Another leak'));
  await page.tap('new job', () => page.all('button', card())[0]);
  await page.idle();
  for (const [tab, said] of [
    ['Time', 'Add your travel and labor here'],
    ['Material', 'Nothing here'],
    ['Costs', 'Nothing here'],
    ['Office notes', 'Nothing here'],
  ] as const) {
    await page.press(tab);
    await page.see(said);
  }
});

// The state of the line has to move from "booking" to "Sent" without a tap. Afterwards a file is
// sent from the same job, and one second into that upload the line must still be called sent, as
// the file has nothing to do with it.
test('material says by itself when the office has booked it, and goes on saying so while a file is sent', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  await day.pass(3);
  const { page } = day;
  await openTab(page, 2, 'Material');
  await page.press('Add');
  await page.pick('Item number', 'OIL-1');
  await page.enter('Needed', '2');
  await save(page);
  await page.press('Send');
  await page.see('The office is booking it');
  await day.pass(1);
  // The dollar sign demands that the page ends with this word, so nothing may follow the state of
  // the line.
  expect(page.text()).toMatch(/Sent$/);
  await page.press('More');
  await page.press('Attach file');
  await page.attach(new File(['Valve 3'], 'plan.txt', { type: 'text/plain' }));
  await page.enter('Comment', 'Of this pump');
  await page.press('Send');
  await day.device.advance(1_000);
  expect(page.text()).toContain('Used 0 L Sent');
});

// While the office books, the list is read again and again. In ten minutes the app may ask for two
// addresses and no others, so that waiting costs little. A new kind of request during the wait
// makes this test fail.
test('a list of costs that waits for the office asks for nothing but its rows and their layout', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  await day.pass(3);
  const { page, server } = day;
  await openTab(page, 2, 'Costs');
  await page.press('Add');
  await page.pick('Item number', 'PARKING');
  await page.enter('Quantity', '2');
  await save(page);
  await page.press('Send');
  await page.see('The office is booking it');
  const requests = server.store.table('ORREXRequestTable');
  const sent = Number(TransactionStatus.sent.id); // and stays so
  // Sets the requests back to a state in which they are not finished, so the list goes on waiting
  // for as long as the test looks.
  for (const { PrimaryKey } of requests.all()) requests.save({ PrimaryKey, RequestStatus: sent });
  await day.pass(1);
  const asked = new Set<string>();
  day.network = async (request, send) => {
    // Keeps the path without its parameters, in a set. The number of repetitions does not count
    // here, but the kinds of request do. The minute before this has let pass what belongs to the
    // save.
    asked.add(new URL(request.url).pathname);
    return send(request);
  };
  await day.pass(10);
  expect([...asked].sort()).toEqual(['/REST/Filter/FilterLayout', '/REST/Filter/GetFilterContent']);
});
