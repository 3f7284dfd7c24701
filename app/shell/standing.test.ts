// What may be done with a record in each of its states, wherever it is opened.
import {
  asBuiltMeter,
  assignment,
  elementValue,
  line,
  meter,
  other,
  timeReport,
} from 'tavrin-server/data/keys';
import type { DemoTable } from 'tavrin-server/data/tables';
import type { Switches } from 'tavrin-server/switches/Switchboard';
import { expect, test } from 'vitest';
import { beginEdit, ENTRIES, FORMS, fillIn, inMenu, inTab, newOpportunity } from './testing/day/forms';
import { answerAll, cardOf, goHome, goTo, openTab, refresh, save } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';
import { beginRefusable } from './testing/day/refusing';

const app = await loadApp();

interface Kind {
  readonly tab: string;
  readonly row: string;
  readonly field: string;
  /** Where the office has what is typed into the field. */
  readonly held: readonly [table: DemoTable, key: string, column: string];
  readonly on: string;
  /** How the transaction manager calls its requests. */
  readonly request: string;
  readonly features?: Switches['features'];
}
const KINDS: Readonly<Record<string, Kind>> = {
  material: {
    ...{ tab: 'Material', row: 'FILTER-3', field: 'Remark', on: 'ServiceLine', request: 'material' },
    held: ['ServiceLine', line(302), 'Remark'],
  },
  cost: {
    ...{ tab: 'Costs', row: 'PARKING', field: 'Remark', on: 'ServiceLine', request: 'cost' },
    held: ['ServiceLine', line(305), 'Remark'],
  },
  'cost of its own': {
    ...{ tab: 'Costs', row: 'PARKING', field: 'Remark', on: 'ServiceMiscCostLine', request: 'cost' },
    held: ['ServiceMiscCostLine', line(351), 'Remark'],
    features: { UseTkw402MiForMiscCost: true },
  },
  'time report': {
    ...{
      tab: 'Time',
      row: 'Travel, hours',
      field: 'Travel time',
      on: 'ReportedTime',
      request: 'time report',
    },
    held: ['ServiceAssignmentReportedTime', timeReport(1), 'TravelTimeHrs'],
  },
  reading: {
    ...{ tab: 'Meters', row: 'Operating hours', field: 'Reading', on: 'Meter', request: 'meter' },
    held: ['EquipmentMeter', meter(1), 'LastMeterReadingValue'],
  },
  'inspection result': {
    ...{ tab: 'Inspection', row: 'Noises', field: 'Remark', on: 'ElementValue', request: 'Inspection' },
    held: ['ServiceAssignmentElementValue', elementValue(302), 'Remark'],
  },
};

const REFUSED = { kind: 'transactionFailed', text: 'Not like that' } as const;

/** A day on which job 3 is worked on, with the ways to one of its records. */
async function onJob3({ tab, on, request, features }: Omit<Kind, 'row' | 'field' | 'held'>) {
  const story = await beginRefusable(app, { features });
  const { day, page, server, refuseNext, openRequest } = story;
  /** The rows of the open list, each with the key of its record. */
  const rows = () =>
    page.all('[role=tabpanel] [data-row]').map((row) => ({
      key: row.getAttribute('data-row') ?? '',
      text: page.text(row),
      button: page.all('button', row)[0],
    }));
  const openJob = async (): Promise<void> => {
    await goHome(page);
    await openTab(page, 3, tab);
    await answerAll(page);
  };
  return {
    ...story,
    rows,
    openJob,
    /** Lets the next change be refused, by the back office or on its way there. */
    refuseBy(whom: 'office' | 'server'): void {
      if (whom === 'office') refuseNext(on);
      else server.failures.order({ on: 'POST', times: 'always', failure: REFUSED });
    },
    async openInList(isWanted: (row: ReturnType<typeof rows>[number]) => boolean): Promise<void> {
      await openJob();
      await page.tap('row', () => rows().find(isWanted)?.button);
      await page.idle();
    },
    async openInManager(refusedBy: 'office' | 'server'): Promise<void> {
      if (refusedBy === 'office') return openRequest(request);
      await goHome(page);
      const count = () => page.all('.cached-transactions', cardOf(page, assignment(3)))[0];
      await page.tap('number of unsent changes', count);
      await page.see('0004000103-10');
      await page.tap('its row', () => page.all('tbody .row-link')[0]);
      await page.idle();
    },
    async enter(field: string, value: string): Promise<void> {
      await page.enter(field, value);
      await page.press('Save');
      await page.idle();
      if (page.named('button', 'Hours')) await page.press('Hours'); // labour asks what counts
      await answerAll(page);
    },
    /** Sends what waits, and shows what became of it. */
    async send(): Promise<void> {
      await openJob();
      await page.press('Send');
      await answerAll(page);
      await day.pass(3);
      server.failures.clear();
      await goHome(page);
      await refresh(day);
    },
  };
}

test.each(Object.entries(KINDS))(
  'a refused change of a %s is corrected in its own list and in the transaction manager',
  async (_, { row, field, held, ...kind }) => {
    const job = await onJob3(kind);
    const atOffice = () => Number(job.table(held[0]).get(held[1])?.[held[2]]);
    const openInList = () => job.openInList(({ text }) => text.includes(row));
    let value = field === 'Travel time' ? 0 : 5300;
    for (const refuser of ['office', 'server'] as const)
      for (const open of [openInList, () => job.openInManager(refuser)]) {
        job.refuseBy(refuser);
        await openInList();
        await job.enter(field, String(++value));
        await job.send();
        expect(job.refused()).toHaveLength(refuser === 'office' ? 1 : 0);
        await open();
        await job.enter(field, String(++value));
        await job.send();
        expect([job.refused(), atOffice()]).toEqual([[], value]);
      }
  },
);

test.each(Object.entries(KINDS))(
  'a %s is again as the office has booked it once its refused change is given up',
  async (_, { row, field, held, ...kind }) => {
    const job = await onJob3(kind);
    const openInList = () => job.openInList(({ text }) => text.includes(row));
    const known = async () => {
      await job.openJob();
      return [
        job.rows().find(({ text }) => text.includes(row))?.text,
        job.table(held[0]).get(held[1])?.[held[2]],
      ];
    };
    const booked = await known();
    // Only lines can be given up from their own list.
    for (const open of [
      () => job.openInManager('office'),
      ...(kind.on === 'ServiceLine' ? [openInList] : []),
    ]) {
      job.refuseBy('office');
      await openInList();
      await job.enter(field, field === 'Travel time' ? '1' : '5301');
      await job.send();
      expect(await known()).not.toEqual(booked);
      await open();
      await job.page.press('Give up change');
      await answerAll(job.page);
      await job.day.pass(1);
      expect(await known()).toEqual(booked);
    }
  },
);

/** Begins such a day at one of the demo's forms of the crane, whose job stands on that day. */
async function beginAtCrane(name: string) {
  const form = [...FORMS, ...ENTRIES].find((each) => each.name === name);
  if (!form) throw new Error(`There is no form "${name}"`);
  const story = await beginRefusable(app, { prepare: (server) => fillIn(server, form) });
  return { ...story, form };
}

test('the transaction manager names each unsent change of a part or an inspection, and its job', async () => {
  const { day, page, refuse, form } = await beginAtCrane('installation');
  await inTab(3, 'Inspection', 'Noises').open(page);
  await page.enter('Remark', 'Loud');
  await save(page);
  refuse('POST');
  await goHome(page);
  await form.open(page);
  await form.begin?.(page);
  await save(page);
  await day.pass(1);
  await goHome(page);
  await goTo(page, 'Sent to the office');
  await page.press('More');
  await page.press('Not sent yet');
  await page.idle();
  const rows = page.all('tbody tr').map((row) => page.text(row));
  expect(rows).toEqual([
    expect.stringContaining('0004000108-10Install part'),
    expect.stringContaining('0004000108-10Read meter of a part'),
    expect.stringContaining('0004000103-10Inspection or safety answer'),
  ]);
});

test('a refused reading of a part is given up, sent again, or followed by a new one', async () => {
  const { day, page, server, table, refuse, refuseNext, refused, giveUp, openRequest, form } =
    await beginAtCrane('reading of a part');
  const atOffice = () => table('AsBuiltStructureMeters').get(asBuiltMeter(1))?.LastMeterReadingValue;
  const read = async (value: string) => {
    await form.open(page);
    await beginEdit(page, form);
    await page.enter('Reading', value);
    await save(page);
    await page.press('Send');
    await answerAll(page);
    await day.pass(3);
    server.failures.clear();
    await goHome(page);
  };
  const before = atOffice();
  refuse('POST');
  await read('5301');
  await giveUp('Read meter of a part', 9);
  await day.pass(1);
  expect(atOffice()).toBe(before);

  await goHome(page);
  refuse('POST');
  await read('5302');
  await page.press('More');
  await page.press('Send failed changes again');
  await answerAll(page);
  await day.pass(1);
  expect(atOffice()).toBe(5302);

  refuse('POST');
  await read('5303');
  await read('5304');
  expect(atOffice()).toBe(5304);

  refuseNext('AsBuiltStructureMeters');
  await read('5305');
  expect(refused()).toHaveLength(1);
  await openRequest('Read meter of a part');
  await page.press('Send again');
  await answerAll(page);
  await day.pass(1);
  expect([refused(), atOffice()]).toEqual([[], 5305]);
});

test.each(['with', 'without'])(
  'a refused reading of a machine is corrected %s a network',
  async (network) => {
    const { day, page, table, refuseNext, refused } = await beginRefusable(app);
    const openReading = async () => {
      await goHome(page);
      await inMenu('Equipment', '| P-7', 'Meters', 'Operating hours').open(page);
    };
    refuseNext('Meter');
    await openReading();
    await page.enter('Reading', '5301');
    await save(page);
    await day.pass(3);
    expect(refused()).toHaveLength(1);
    await openReading();
    if (network === 'without') day.device.setConnection('none');
    await page.enter('Reading', '5302');
    await save(page);
    day.device.setConnection('wifi');
    await day.pass(3);
    expect([refused(), table('EquipmentMeter').get(meter(1))?.LastMeterReadingValue]).toEqual([[], 5302]);
  },
);

test.each([
  ['Material', 'FILTER-3', 'Remark'],
  ['Inspection', 'Noises', 'Remark'],
  ['Details', undefined, 'Customer order number'],
])('a save in %s waits for no word of what the office has refused', async (tab, row, field) => {
  const { day, page, rows, openJob } = await onJob3({ tab, on: '', request: '' });
  day.network = async (request, send) => {
    if (request.url.includes('/Transaction/')) await day.device.wait(60_000);
    return send(request);
  };
  await openJob();
  if (row) await page.tap('row', () => rows().find(({ text }) => text.includes(row))?.button);
  else await page.press('Edit');
  await page.enter(field, '1');
  const pressedAt = day.device.now;
  await save(page);
  expect(day.device.now - pressedAt).toBeLessThan(2_000);
});

test.each([
  ['PurchaseOrderLine', 'Purchase 7001 | 10', 921, 'purchase'],
  ['DistributionOrderLine', 'Transfer 8001 | 10', 931, 'transfer'],
  ['PackageLine', 'Package 9001', 941, 'package'],
] as const)(
  'a refused receipt of a %s is corrected in its own list and in the transaction manager',
  async (name, row, key, request) => {
    const { day, page, table, refuseNext, refused, openRequest } = await beginRefusable(app);
    const openInList = async () => {
      await inMenu('Receiving', row).open(page);
      await page.press('Edit');
    };
    const receive = async (quantity: string) => {
      if (name !== 'PackageLine') await page.enter('Received now', quantity);
      else if (quantity === '1') {
        await page.press('Save');
        await page.see('the whole package as received: 20');
        await page.press('No');
      }
      await save(page);
      await day.pass(3);
      await goHome(page);
    };
    for (const [open, received] of [[openInList, 2] as const, [() => openRequest(request), 4] as const]) {
      const whole = name === 'PackageLine' && { ReceivedQty: 0, RemainingQty: 20 };
      table(name).save({ PrimaryKey: other(key), IsArchived: 0, ...whole }); // what came whole is expected once more
      refuseNext(name);
      await openInList();
      await receive('1');
      expect(refused()).toHaveLength(1);
      await open();
      // The correction begins with what was refused, and no other number is told beside it.
      if (name !== 'PackageLine')
        expect((page.named('input', 'Received now') as HTMLInputElement).value).toBe('1');
      expect(page.text()).not.toContain('is entered');
      await receive('2');
      const line = table(name).get(other(key));
      expect([refused(), line?.ReceivedQty]).toEqual([[], name === 'PackageLine' ? line?.Qty : received]);
    }
  },
);

test('a refused opportunity is corrected or deleted at its customer, and given up in the transaction manager', async () => {
  const { day, page, server, table } = await beginRefusable(app);
  const form = newOpportunity('Northgate Dairy');
  const entered = () =>
    table('Opportunity')
      .all()
      .flatMap(({ Description }) => (String(Description).startsWith('A pump') ? [Description] : []));
  for (const [deed, button] of Object.entries({
    'give up': 'Give it up',
    delete: 'Delete',
    correct: 'Save',
  })) {
    server.failures.order({ on: 'POST', times: 'always', failure: REFUSED });
    await goHome(page);
    await form.open(page);
    await form.begin?.(page);
    await save(page);
    await day.pass(3);
    server.failures.clear();
    await goHome(page);
    if (deed === 'give up') {
      await goTo(page, 'Sent to the office');
      await page.press('More');
      await page.press('Not sent yet');
      await page.tap('its row', () => page.all('tbody .row-link')[0]);
    } else await inMenu('Customers', 'Northgate Dairy', 'Sales leads', 'A pump').open(page);
    if (deed === 'correct') await page.enter('Description', 'A pump of steel');
    await page.press(button);
    await answerAll(page);
    await day.pass(3);
    expect(entered(), deed).toEqual(deed === 'correct' ? ['A pump of steel'] : []);
  }
});

const chooseItem = async (page: Page): Promise<void> => {
  await page.pick('Item number', 'PARKING');
  await page.enter('Quantity', '7');
};
const orderSeal = async (page: Page): Promise<void> => {
  await page.enter('Search', 'SEAL-12');
  for (const button of ['Go', 'Add: SEAL-12', 'My cart', 'Add to the job', 'Cancel'])
    await page.press(button);
};
/** What is entered anew on a job, and how its form is filled in. */
const NEW: Readonly<
  Record<
    string,
    Omit<Kind, 'row' | 'held'> & {
      table: DemoTable;
      fill(page: Page): Promise<void>;
      /** A cart takes the place of its form. */
      isOrdered?: boolean;
    }
  >
> = {
  'time report': {
    ...{ tab: 'Time', on: 'ReportedTime', request: 'time report', table: 'ServiceAssignmentReportedTime' },
    field: 'Labor time',
    fill: (page) => page.pick('Type', 'Labor, hours'),
  },
  cost: {
    ...{ tab: 'Costs', on: 'ServiceLine', request: 'cost', table: 'ServiceLine', field: 'Quantity' },
    fill: chooseItem,
  },
  'cost of its own': {
    ...{ tab: 'Costs', on: 'ServiceMiscCostLine', request: 'cost', table: 'ServiceMiscCostLine' },
    ...{ field: 'Remark', features: { UseTkw402MiForMiscCost: true } },
    fill: chooseItem,
  },
  'labour line': {
    ...{ tab: 'Labor', on: 'ServiceLine', request: 'labor', table: 'ServiceLine', field: 'Quantity' },
    features: { EnhancedTimeReporting: false },
    fill: async () => undefined,
  },
  material: {
    ...{ tab: 'Material', on: 'ServiceLine', request: 'Add material', table: 'ServiceLine', field: 'Remark' },
    fill: orderSeal,
    isOrdered: true,
  },
};

test.each(Object.entries(NEW))(
  'a new %s that was refused is corrected or deleted in its own list and in the transaction manager',
  async (_, { table, field, fill, isOrdered, ...kind }) => {
    const job = await onJob3(kind);
    const { page } = job;
    const keys = () =>
      job
        .table(table)
        .where({ ServiceAssignmentID: assignment(3) })
        .filter(({ Status }) => Status !== 94)
        .map(({ PrimaryKey }) => PrimaryKey);
    for (const refuser of ['office', 'server'] as const)
      for (const place of ['list', 'manager'])
        for (const deed of ['delete', 'correct']) {
          const what = `${deed} in the ${place} what the ${refuser} has refused`;
          await job.openJob();
          const [listed, known] = [job.rows().map(({ key }) => key), keys()];
          await page.press('Add');
          job.refuseBy(refuser);
          await fill(page);
          if (!isOrdered) await job.enter(field, '5');
          await job.send();
          if (place === 'manager') await job.openInManager(refuser);
          else await job.openInList(({ key }) => !listed.includes(key));
          if (deed === 'correct') await job.enter(field, '6');
          else {
            await page.press('Delete');
            await answerAll(page);
          }
          await job.send();
          expect([job.refused(), keys().length - known.length], what).toEqual([
            [],
            deed === 'correct' ? 1 : 0,
          ]);
        }
  },
);

test('whoever gives a refused part up reads before what becomes of it', async () => {
  const job = await onJob3({ tab: 'Material', on: 'ServiceLine', request: 'material' });
  const { page } = job;
  const inJob = async (part: string) => {
    await job.openJob();
    return job.rows().some(({ text }) => text.includes(part));
  };
  const giveUp = async (button: string): Promise<string> => {
    await page.press(button);
    return (await answerAll(page)).join();
  };
  job.table('ServiceLine').save({ PrimaryKey: line(301), ServiceLineNumber: 0 }); // never accepted
  await job.openRequest('Change material');
  expect(await giveUp('Delete')).toContain('It is gone then');
  expect(await inJob('SEAL-12')).toBe(false);

  for (const [refuser, button, question] of [
    ['office', 'Give up change', 'Only what the office has already booked counts'],
    ['server', 'Undo change', 'again as it was before'],
  ] as const) {
    job.refuseBy(refuser);
    await job.openInList(({ text }) => text.includes('FILTER-3'));
    await job.enter('Remark', refuser);
    await job.send();
    await job.openInManager(refuser);
    expect(page.named('button', 'Delete')).toBeUndefined();
    expect(await giveUp(button)).toContain(question);
    expect(await inJob('FILTER-3')).toBe(true);
  }
});

test('a refused order number is gone once it is given up, where the office has booked none', async () => {
  const { day, page, table, refuseNext, openRequest } = await beginRefusable(app);
  const atOffice = () =>
    table('ServiceOrderHead')
      .all()
      .map(({ CustomerOrderNumber }) => CustomerOrderNumber);
  const booked = atOffice();
  refuseNext('CustomerOrderNumber');
  await openTab(page, 2, 'Details');
  await page.press('Edit');
  await page.enter('Customer order number', 'PO-1');
  await save(page);
  await day.pass(1);
  expect(atOffice()).toContain('PO-1');
  await openRequest('Change customer order number');
  await page.press('Give up change');
  await page.see('Only what the office has already booked counts');
  await answerAll(page);
  await day.pass(1);
  expect(atOffice()).toEqual(booked);
  await goHome(page);
  await openTab(page, 2, 'Details');
  expect(page.text()).not.toContain('PO-1');
});

test('a refused request is deleted without the newer draft of its record', async () => {
  const features = { HandlingFutureTimeInterval: true };
  const job = await onJob3({ tab: 'Time', on: 'ReportedTime', request: 'Add time report', features });
  const { page } = job;
  job.table('ServiceAssignmentReportedTime').remove(timeReport(2)); // its time is needed
  const setTimes = async (times: Readonly<Record<string, string>>) => {
    for (const [field, hour] of Object.entries(times)) {
      await page.press(field);
      await page.pick('Hour', hour);
      await page.press('OK');
    }
    await page.press('Save');
    await answerAll(page);
  };
  await job.openJob();
  const listed = job.rows().map(({ key }) => key);
  const isNew = ({ key }: { key: string }) => !listed.includes(key);
  await page.press('Add');
  await page.pick('Type', 'Labor, start and finish');
  job.refuseBy('office');
  await setTimes({ Start: '05', Finish: '06' });
  await job.send();
  expect(job.refused()).toHaveLength(1);
  await job.openInList(isNew);
  await setTimes({ Finish: '11', Start: '10' });
  await job.openInManager('office');
  await page.press('Delete');
  await answerAll(page);
  await job.day.pass(3);
  await job.openJob();
  expect([job.refused(), job.rows().filter(isNew)]).toEqual([
    [],
    [expect.objectContaining({ text: expect.stringContaining('Saved as draft') })],
  ]);
});

test.each([
  ['draft', 'time report'],
  ['draft', 'cost of its own'],
  ['waiting', 'cost'],
] as const)(
  'a %s %s is changed and deleted in its own list and in the transaction manager, and stays here',
  async (state, name) => {
    const { table, field, fill, ...kind } = NEW[name] as (typeof NEW)[string];
    const job = await onJob3(kind);
    const { page } = job;
    const atOffice = () => job.table(table).where({ ServiceAssignmentID: assignment(3) }).length;
    const listed = () => job.rows().map(({ key }) => key);
    const known = atOffice();
    for (const place of ['list', 'manager'])
      for (const deed of ['change', 'delete']) {
        await job.openJob();
        const before = listed();
        await page.press('Add');
        await fill(page);
        if (state === 'draft') await page.press('Save as draft');
        await job.enter(field, '5');
        if (place === 'manager') await job.openInManager('server');
        else await job.openInList(({ key }) => !before.includes(key));
        if (deed === 'change') await job.enter(field, '6');
        else {
          await page.press('Delete');
          await answerAll(page);
        }
        await job.openJob();
        const what = `${deed} in the ${place}`;
        expect([listed().length - before.length, atOffice() - known], what).toEqual([
          deed === 'change' ? 1 : 0,
          0,
        ]);
      }
  },
);

test.each([
  ['a cost', 'ServiceLine', line(305), [10]],
  ['a cost of its own', 'ServiceMiscCostLine', line(351), [10, 15]],
] as const)(
  '%s takes entries in its list while it does so in its form, and both say alike why not',
  async (_, on, key, open) => {
    const features = { UseTkw402MiForMiscCost: on === 'ServiceMiscCostLine' };
    const { page, table, openJob, openInList } = await onJob3({
      tab: 'Costs',
      on,
      request: 'cost',
      features,
    });
    const isOpen = (place: Element): boolean => {
      const takesEntries = page.all('input', place).some((input) => page.isCalled(input, /^Quantity/));
      expect(page.text(place).includes('Handed in. If something is wrong')).toBe(!takesEntries);
      return takesEntries;
    };
    for (const MiscCostStatus of [10, 15, 20, 90]) {
      table(on).save({ PrimaryKey: key, MiscCostStatus });
      await openJob();
      await page.press('Edit');
      const inList = isOpen(await page.until('row', () => page.all(`[data-row="${key}"]`)[0]));
      await page.press('Cancel');
      await openInList((row) => row.key === key);
      const isWanted = open.some((status) => status === MiscCostStatus);
      expect([inList, isOpen(page.body)], `status ${MiscCostStatus}`).toEqual([isWanted, isWanted]);
    }
  },
);
