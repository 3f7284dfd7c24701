// The demo's forms, each with a record that a colleague has filled in.
import {
  assignment,
  checkTask,
  code,
  element,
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
import { fieldsIn } from './fields';
import {
  answer,
  answerAll,
  beginPurchase,
  cardOf,
  chooseWork,
  goTo,
  openTab,
  saveButton,
  sendJob,
  showCard,
  tapForm,
  tapJob,
  untilFree,
} from './hands';
import type { Page } from './Page';

type Held = readonly [table: DemoTable, key: string, fields: Fields];

export interface DemoForm {
  readonly name: string;
  readonly features?: Switches['features'];
  /** The form is there in the classic look alone. */
  readonly isClassic?: boolean;
  /** A phone has none of it. */
  readonly needsTablet?: boolean;
  /** The job on whose screen it stands. */
  readonly job?: number;
  /** While it is edited, the job's other tabs are locked. */
  readonly locksJob?: boolean;
  /** Brings it to the screen, with what was typed there before. */
  open(page: Page): Promise<void>;
  /** Opens its fields, and fills in what a new record can't do without. Usually the button Edit is enough. */
  begin?(page: Page): Promise<void>;
  readonly held: readonly Held[];
  /** Once it was saved, there is no second time. */
  readonly isFinal?: boolean;
  /** The columns in which the office counts what is entered into others. */
  readonly countedIn?: Readonly<Record<string, string>>;
  /** The column that changes with each of the others. */
  readonly follows?: string;
  /** Where its fields stand; usually in the form of a record. */
  readonly within?: string;
  /** Saves what was entered; without it the button Save does. False: it was refused. */
  save?(day: Day): Promise<boolean>;
}

const HOUR_MS = 3_600_000;
const NOON = Date.UTC(2026, 0, 4, 12);

/** The row of a list, in the open record if there is one. It is named by its words, or by its key if these may change. */
const rowOf = (page: Page, row: string): Element | undefined =>
  ['.record-form [data-row] button', '[data-row] button']
    .flatMap((rows) => page.all(rows))
    .find((button) => page.text(button).includes(row) || button.closest(`[data-row="${row}" i]`));
const tapRow = (page: Page, row: string): Promise<void> => page.tap(`row "${row}"`, () => rowOf(page, row));

const isForm = (page: Page) => saveButton(page) ?? page.named('button', 'Edit');
/** Opens the fields of a form that is shown. */
export async function beginEdit(page: Page, { begin, within }: DemoForm): Promise<void> {
  if (begin) return begin(page);
  await page.until('fields', () => isForm(page) ?? fieldsIn(page, within).length);
  if (isForm(page) && !saveButton(page)) await page.press('Edit');
}

export const inTab = (job: number, tab: string, row?: string) => ({
  job,
  locksJob: !row,
  async open(page: Page): Promise<void> {
    await tapForm(page, job);
    await page.idle();
    const button = await page.until(`tab "${tab}"`, () => page.named('[role=tab]', tab));
    if (page.isReady(button)) await page.press(tab); // an edited form keeps its own
    await page.idle();
    await untilFree(page, row ?? 'form', () => (row ? rowOf(page, row) : isForm(page)));
    if (row) await tapRow(page, row);
    await page.idle();
  },
});
export const inMenu = (entry: string, row: string, tab?: string, child = '') => ({
  async open(page: Page): Promise<void> {
    await goTo(page, entry);
    await tapRow(page, row);
    await page.idle();
    if (!tab) return;
    await page.press(tab);
    await page.idle();
    await tapRow(page, child);
    await page.idle();
  },
});

/** Rejected hours are handed in again with each correction. */
const HANDED_IN_AGAIN = 'ServiceAssignmentReportedTime.ForApproval';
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

/** The modern agenda shows one day. */
const craneToday: Held = [
  'ServiceAssignment',
  assignment(9),
  { AssignmentPlannedStartDATE: NOON + 30 * HOUR_MS },
];

export const FORMS: readonly DemoForm[] = [
  {
    name: 'service report',
    ...inTab(4, 'Service report'),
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
          ItemCausingFailureProductNo: 'SEAL-12',
          EquipmentBreakdownDATE: NOON - 10 * HOUR_MS,
          EquipmentReadyDATE: NOON,
          EquipmentOperationalDATE: NOON + HOUR_MS,
        },
      ],
    ],
  },
  { name: 'hours of travel', ...inTab(3, 'Time', timeReport(1)), held: timeOf(timeReport(1)) },
  {
    name: 'hours of labour',
    ...inTab(3, 'Time', timeReport(3)),
    held: timeOf(timeReport(3), { LaborRunTimeHrs: 1.75 }),
    follows: HANDED_IN_AGAIN,
  },
  {
    name: 'start and stop',
    ...inTab(3, 'Time', timeReport(2)),
    held: timeOf(timeReport(2), {
      TransactionDATE: NOON,
      ActualStartDATE: NOON,
      ActualFinishDATE: NOON + HOUR_MS,
    }),
  },
  {
    name: 'material',
    ...inTab(3, 'Material', 'SEAL-12'),
    held: [...lineOf(line(301), { UsedQty: 1 }), ['ServiceLineAddress', other(7301), typedAddress]],
  },
  { name: 'cost', ...inTab(3, 'Costs', line(305)), held: lineOf(line(305), { UsedQty: 2 }) },
  {
    name: 'cost of its own',
    features: { UseTkw402MiForMiscCost: true },
    ...inTab(3, 'Costs', line(351)),
    held: [
      ['ServiceMiscCostLine', line(351), { TechnicianCRMUserID: jonas, Remark: 'Two days', SalesPrice: 7.5 }],
    ],
  },
  {
    name: 'reading on a job',
    ...inTab(3, 'Meters', 'Operating hours'),
    held: [['EquipmentMeter', meter(1), {}]],
  },
  { name: 'reading of a machine', ...inMenu('Equipment', '| P-7', 'Meters', 'Operating hours'), held: [] },
  {
    name: 'reading of a part',
    ...inTab(9, 'Readings of parts', 'Operating hours'),
    held: [craneToday],
  },
  {
    name: 'inspection task',
    ...inTab(3, 'Inspection', 'Noises'),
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
  {
    name: 'time log',
    ...inMenu('Time Log', timeReport(3)),
    held: timeOf(timeReport(3), {}, mara),
    follows: HANDED_IN_AGAIN,
  },
  {
    name: 'distribution order line',
    ...inMenu('Receiving', 'FILTER-3'),
    held: received('DistributionOrderLine', other(931)),
    countedIn: { 'DistributionOrderLine.ReportQuantity': 'DistributionOrderLine.ReceivedQty' },
    follows: 'DistributionOrderLine.TransactionDATE', // a receipt at a whole minute gets its seconds as it is saved
  },
];

const inRows = (tab: string, ...held: readonly Held[]): DemoForm => ({
  name: `rows of ${tab}`,
  ...inTab(3, tab),
  held,
});

const STEPS_TO_WORK = ['Start travel', 'Arrive on site', 'Start work'];
async function openSafetyCheck(page: Page): Promise<void> {
  await showCard(page, 2);
  while (!page.all('.safety-check').length) {
    await page.tap('status of job 2', () => page.all('button.status', cardOf(page, assignment(2)))[0]);
    const step = await page.until('next step', () => STEPS_TO_WORK.find((one) => page.named('button', one)));
    await page.press(step);
    if (step !== 'Start work') await answerAll(page);
    await page.idle();
  }
}
const CONFIRM = '[name=safety-check-primary-button]';
async function confirmSafetyCheck({ page }: Day): Promise<boolean> {
  await page.press('Confirm');
  await page.idle();
  while (page.front !== page.body && !page.all(CONFIRM).length) await page.press('OK');
  return page.front === page.body;
}

async function searchItem(page: Page, job = 2, item = 'SEAL-12'): Promise<void> {
  await openTab(page, job, 'Material');
  await page.press('Add');
  await page.enter('Search', item);
  await page.press(page.named('button', 'Go') ? 'Go' : 'Search'); // each look has its word
  await page.until('result', () => page.named('button', `Add: ${item}`));
}
/** What the job gets can be reported as used at once. Whoever has only ordered it leaves that. */
async function addToJob(page: Page): Promise<void> {
  await page.press('My cart');
  await page.press('Add to the job');
  await answerAll(page);
  await page.idle();
  if (saveButton(page)) await page.press('Cancel');
}
async function order({ page }: Day): Promise<boolean> {
  await page.press('Add: SEAL-12');
  await answerAll(page);
  if (page.named('button', 'My cart 0')) return false;
  await addToJob(page);
  return true;
}

async function orderWithDetails({ page }: Day): Promise<boolean> {
  await page.press('Save');
  await page.idle();
  while (page.front !== page.body && !page.named('input, textarea', 'Remark')) await answer(page);
  if (page.front !== page.body) return false;
  await addToJob(page);
  return true;
}

export const detailsOf = (item: string, job: number): DemoForm => ({
  name: `details of a ${item}`,
  needsTablet: true,
  job,
  async open(page) {
    await searchItem(page, job, item);
    await beginPurchase(page, item);
  },
  held: [],
  save: orderWithDetails,
});

export async function pressSave({ page, device }: Day): Promise<boolean> {
  const button = saveButton(page);
  if (!button || !page.isReady(button)) return false; // a wrong row locks it
  await page.press('Save');
  await answerAll(page);
  await device.advance(2_000); // a saved form closes, or says what it lacks
  await answerAll(page);
  return !saveButton(page);
}

/** Ticks two jobs in the agenda, and begins one form for both. */
const forSeveral = (jobs: readonly number[], form: string) => async (page: Page) => {
  for (const job of jobs)
    await page.tap(`tick of job ${job}`, () =>
      page.all('button', cardOf(page, assignment(job))).find((button) => page.isCalled(button, /^Select/)),
    );
  await page.press(form);
  await page.idle();
};
/** Neither has been inspected, and both have the same two tasks. */
const sameTasks = [4, 5].flatMap((job): readonly Held[] => [
  ['ServiceAssignmentElement', element(job), { InspectionIdentity: 'A' }],
  [
    'ServiceAssignmentElement',
    element(900 + job),
    { ServiceAssignmentID: assignment(job), ElementType: 5, Status: 145 },
  ],
  ...['BAR', 'TEXT'].map(
    (ResultIdentity, task): Held => [
      'ServiceAssignmentElementValue',
      elementValue(job * 10 + task),
      {
        ServiceAssignmentElementID: element(900 + job),
        ServiceCheckListTaskID: checkTask(3 + task),
        SequenceNumber: task,
        ReportedValue: '',
        ResultIdentity,
      },
    ],
  ),
]);

/** The results wait for the next status of each job, or until its screen sends them. */
async function saveInspections(day: Day): Promise<boolean> {
  if (!(await pressSave(day))) return false;
  await openTab(day.page, 4, 'Details');
  await sendJob(day.page);
  return true;
}

async function openInstallation(page: Page): Promise<void> {
  await tapJob(page, 9);
  for (const name of ['View installed parts', 'More: 020 | Trolley', 'Install']) await page.press(name);
  const reading = await page.until('meter', () => page.named('input', 'Operating hours') as HTMLInputElement);
  await page.type(reading, String((Number(reading.value) || 1299) + 1)); // only a new one can be saved
  await page.press('Save');
  await page.until('form', () => page.named('button', 'Select the part to install'));
}
async function pickPart(page: Page): Promise<void> {
  await page.press('Select the part to install');
  await page.tap('trolley', () => page.all('button').find((button) => page.isCalled(button, /TR-0102/)));
  await page.pick('Date', 'OK');
}

const newWork = (kind: string): DemoForm => ({
  name: kind.toLowerCase(),
  async open(page) {
    await page.press('More');
    await page.press(kind);
    await page.until('form', () => page.named('input, textarea', 'Description'));
  },
  begin: (page) => chooseWork(page, kind),
  held: [],
});
export const newOpportunity = (customer: string): DemoForm => ({
  name: 'new opportunity',
  async open(page) {
    await inMenu('Customers', customer).open(page);
    await page.press('Sales leads');
    await page.press('Add');
    await page.until('form', () => page.named('input, textarea', 'Description'));
  },
  begin: (page) => page.enter('Description', 'A pump'),
  held: [],
});

/**
 * What else is typed into: rows of lists, the safety check, the search for material, new records, one form for several
 * jobs, the exchange of a part.
 */
export const ENTRIES: readonly DemoForm[] = [
  inRows('Material', ['ServiceLine', line(304), { LineStatus: 20, ReportedQty: 0 }]),
  inRows('Costs'),
  inRows('Meters'),
  inRows('Inspection'),
  {
    name: 'safety check',
    open: openSafetyCheck,
    begin: (page) => page.pick('Area secured?', 'Yes'),
    held: [['ServiceCheckListTask', checkTask(1), { RangeValueTo: 1e15 }]],
    within: '.safety-check',
    save: confirmSafetyCheck,
  },
  {
    name: 'search for material',
    job: 2,
    open: searchItem,
    held: [],
    within: '.material-grid',
    countedIn: { 'ServiceLine.UsedQty': 'ServiceLine.Qty' },
    save: order,
  },
  newOpportunity('Northgate Dairy'),
  detailsOf('SEAL-12', 2),
  {
    name: 'report for several jobs',
    isClassic: true,
    open: forSeveral([1, 2], 'Service report'),
    held: [],
  },
  {
    name: 'inspection of several jobs',
    isClassic: true,
    open: forSeveral([4, 5], 'Inspection'),
    held: sameTasks,
    save: saveInspections,
  },
  {
    name: 'installation',
    needsTablet: true,
    job: 9,
    isFinal: true,
    open: openInstallation,
    begin: pickPart,
    held: [craneToday],
    countedIn: {
      'AsBuiltStructure.ComponentProductNo': 'AsBuiltRemoveInstall.InstallComponentProductNo',
      'AsBuiltStructure.ComponentSerialNumber': 'AsBuiltRemoveInstall.InstallComponentSerialNumber',
    },
  },
  newWork('New work order'),
  newWork('New work request'),
  newWork('More work on an order'),
];

/** Lets the colleague fill in the form's record. */
export function fillIn({ store }: DemoServer, { held }: DemoForm): void {
  for (const [table, PrimaryKey, fields] of held) store.table(table).save({ PrimaryKey, ...fields });
}
