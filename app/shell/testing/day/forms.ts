// The demo's forms, each with a record that a colleague has filled in.
import {
  assignment,
  checkTask,
  code,
  elementValue,
  line,
  meter,
  other,
  timeReport,
  warehouse,
} from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import type { DemoTable } from 'tavrin-server/data/tables';
import type { DemoServer } from 'tavrin-server/server';
import type { Fields } from 'tavrin-server/store/Table';
import type { Switches } from 'tavrin-server/switches/Switchboard';
import type { Day } from './Day';
import { answerAll, cardOf, goTo, openTab, showCard } from './hands';
import type { Page } from './Page';

type Held = readonly [table: DemoTable, key: string, fields: Fields];

export interface DemoForm {
  readonly name: string;
  readonly features?: Switches['features'];
  open(page: Page): Promise<void>;
  readonly held: readonly Held[];
  /** The columns in which the office counts what is entered into others. */
  readonly countedIn?: Readonly<Record<string, string>>;
  /** Where its fields stand; usually in the form of a record. */
  readonly within?: string;
  /** Saves what was entered; without it the button Save does. False: it was refused. */
  save?(day: Day): Promise<boolean>;
}

const HOUR_MS = 3_600_000;
const NOON = Date.UTC(2026, 0, 4, 12);

/** Taps the row of a list, in the open record if there is one. */
const tapRow = (page: Page, text: string): Promise<void> =>
  page.tap(`row "${text}"`, () =>
    ['.record-form [data-row] button', '[data-row] button']
      .flatMap((rows) => page.all(rows))
      .find((button) => page.text(button).includes(text)),
  );

const inTab = (job: number, tab: string, row?: string) => async (page: Page) => {
  await openTab(page, job, tab);
  await answerAll(page);
  await (row ? tapRow(page, row) : page.press('Edit'));
};
const inMenu =
  (entry: string, row: string, tab?: string, child = '') =>
  async (page: Page) => {
    await goTo(page, entry);
    await tapRow(page, row);
    await page.idle();
    if (tab) {
      await page.press(tab);
      await page.idle();
      await tapRow(page, child);
      await page.idle();
    }
    if (page.named('button', 'Edit')) await page.press('Edit');
  };

const lineOf = (key: string, fields: Fields): readonly Held[] => [
  [
    'ServiceLine',
    key,
    { TechnicianCRMUserID: jonas, Remark: 'Fits', SerialNumber: 'S-1', SalesPrice: 7.5, ...fields },
  ],
];
const timeOf = (key: string, fields: Fields = {}, TechnicianCRMUserID = jonas): readonly Held[] => [
  [
    'ServiceAssignmentReportedTime',
    key,
    { TechnicianCRMUserID, LabourChargeCODE: code(431), InjuryFreeFlag: 2, ...fields },
  ],
];
const typedAddress = {
  AddressSource: 6,
  Name: 'Gate 2',
  Address: '1 Side Street',
  ZipCode: '4799',
  City: 'Elsewhere',
};
const received = (table: DemoTable, key: string): readonly Held[] => [
  [
    table,
    key,
    { ReportQuantity: 1, WarehouseLocationID: warehouse(102), LotNumber: 'LOT-1', TransactionDATE: NOON },
  ],
];

export const FORMS: readonly DemoForm[] = [
  {
    name: 'service report',
    open: inTab(4, 'Service report'),
    held: [
      [
        'ServiceAssignment',
        assignment(4),
        {
          ServiceErrorSymptomCODE: code(401),
          ServiceErrorSymptomText: 'Hisses',
          ServiceErrorCauseCODE: code(411),
          ServiceErrorCauseText: 'Old seal',
          ServiceActionCODE: code(421),
          ServiceActionText: 'Sealed',
          ItemCausingFailureProductNo: 'SEAL-12',
          EquipmentBreakdownDATE: NOON - 10 * HOUR_MS,
          EquipmentReadyDATE: NOON,
          EquipmentOperationalDATE: NOON + HOUR_MS,
        },
      ],
    ],
  },
  { name: 'hours of travel', open: inTab(3, 'Time', '41 -'), held: timeOf(timeReport(1)) },
  {
    name: 'hours of labour',
    open: inTab(3, 'Time', '15 -'),
    held: timeOf(timeReport(3), { LaborRunTimeHrs: 1.75 }),
  },
  {
    name: 'start and stop',
    open: inTab(3, 'Time', '32 -'),
    held: timeOf(timeReport(2), { ActualStartDATE: NOON, ActualFinishDATE: NOON + HOUR_MS }),
  },
  {
    name: 'material',
    open: inTab(3, 'Material', 'SEAL-12'),
    held: [...lineOf(line(301), { UsedQty: 1 }), ['ServiceLineAddress', other(7301), typedAddress]],
  },
  { name: 'cost', open: inTab(3, 'Costs', 'PARKING'), held: lineOf(line(305), { UsedQty: 2 }) },
  {
    name: 'cost of its own',
    features: { UseTkw402MiForMiscCost: true },
    open: inTab(3, 'Costs', 'PARKING'),
    held: [
      ['ServiceMiscCostLine', line(351), { TechnicianCRMUserID: jonas, Remark: 'Two days', SalesPrice: 7.5 }],
    ],
  },
  { name: 'reading on a job', open: inTab(3, 'Meters', 'Hours'), held: [['EquipmentMeter', meter(1), {}]] },
  { name: 'reading of a machine', open: inMenu('Equipment', '| P-7', 'Meters', 'Hours'), held: [] },
  {
    name: 'reading of a part',
    open: inTab(9, 'As-built meters', 'Hours'),
    held: [['ServiceAssignment', assignment(9), { AssignmentPlannedStartDATE: NOON + 30 * HOUR_MS }]], // the modern agenda shows one day
  },
  {
    name: 'inspection task',
    open: inTab(3, 'Inspection', 'Noises'),
    held: [
      [
        'ServiceAssignmentElementValue',
        elementValue(302),
        {
          ReportedValue: 'Quiet',
          Remark: 'At noon',
          ReportingReponsible: '1008',
          ReportingDATE: '2026-01-03',
        },
      ],
    ],
  },
  { name: 'time log', open: inMenu('Time Log', '15 -'), held: timeOf(timeReport(3), {}, mara) },
  {
    name: 'distribution order line',
    open: inMenu('Receiving', 'FILTER-3'),
    held: received('DistributionOrderLine', other(931)),
    countedIn: { 'DistributionOrderLine.ReportQuantity': 'DistributionOrderLine.ReceivedQty' },
  },
];

const inRows = (tab: string, ...held: readonly Held[]): DemoForm => ({
  name: `rows of ${tab}`,
  open: inTab(3, tab),
  held,
});

async function openSafetyCheck(page: Page): Promise<void> {
  await showCard(page, 2);
  for (const step of ['Start travel', 'Arrive on site', 'Start work']) {
    await page.tap('status of job 2', () => page.all('button.status', cardOf(page, assignment(2)))[0]);
    await page.press(step);
    if (step !== 'Start work') await answerAll(page);
  }
  await page.pick('Area secured?', 'Yes');
}
const CONFIRM = '[name=safety-check-primary-button]';
async function confirmSafetyCheck({ page }: Day): Promise<boolean> {
  await page.press('Confirm');
  await page.idle();
  while (page.front !== page.body && !page.all(CONFIRM).length) await page.press('OK');
  return page.front === page.body;
}

async function searchItem(page: Page): Promise<void> {
  await openTab(page, 2, 'Material');
  await page.press('Add');
  await page.enter('Search', 'SEAL-12');
  await page.press(page.named('button', 'Go') ? 'Go' : 'Search'); // each look has its word
  await page.until('result', () => page.named('button', 'Add: SEAL-12'));
}
async function order({ page }: Day): Promise<boolean> {
  await page.press('Add: SEAL-12');
  await answerAll(page);
  if (page.named('button', 'My Cart 0')) return false;
  await page.press('My Cart');
  await page.press('Add Materials');
  await answerAll(page);
  return true;
}

/** What else is typed into: rows of lists, the safety check, the search for material, a new record. */
export const ENTRIES: readonly DemoForm[] = [
  inRows('Material', ['ServiceLine', line(304), { LineStatus: 20, ReportedQty: 0 }]),
  inRows('Costs'),
  inRows('Meters'),
  inRows('Inspection'),
  {
    name: 'safety check',
    open: openSafetyCheck,
    held: [['ServiceCheckListTask', checkTask(1), { RangeValueTo: 1e15 }]],
    within: '.safety-check',
    save: confirmSafetyCheck,
  },
  {
    name: 'search for material',
    open: searchItem,
    held: [],
    within: '.material-grid',
    countedIn: { 'ServiceLine.UsedQty': 'ServiceLine.Qty' },
    save: order,
  },
  {
    name: 'new opportunity',
    open: async (page) => {
      await inMenu('Customers', 'Northgate Dairy')(page);
      await page.press('Opportunities');
      await page.press('Add');
      await page.enter('Description', 'A pump');
    },
    held: [],
  },
];

/** Lets the colleague fill in the form's record. */
export function fillIn({ store }: DemoServer, { held }: DemoForm): void {
  for (const [table, PrimaryKey, fields] of held) store.table(table).save({ PrimaryKey, ...fields });
}
