// What the back office and a colleague do to the records of the technician's jobs meanwhile.
import { assignment, code, element, line } from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import type { DemoTable } from 'tavrin-server/data/tables';
import type { DemoServer } from 'tavrin-server/server';
import type { StoredRecord } from 'tavrin-server/store/Table';
import type { Day } from './Day';
import { shownJobs } from './hands';
import { notesFrom, notesOf } from './OfficeBook';

const words = (day: Day): string => `office ${day.nextNumber()}.`;
const priceOf = (day: Day): number => 100 + day.nextNumber();
const codeOf = (day: Day): string => code(day.dice.pick([431, 432]));

/** The columns that the office changes, each with what it writes there. */
const COLUMNS: readonly (readonly [table: DemoTable, column: string, written: (day: Day) => unknown])[] = [
  ['ServiceAssignment', 'Description', words],
  ['ServiceAssignment', 'ServiceErrorSymptomText', words],
  ['ServiceAssignment', 'ServiceErrorCauseText', words],
  ['ServiceOrderHead', 'CustomerOrderNumber', words],
  ['ServiceLine', 'Remark', words],
  ['ServiceLine', 'SerialNumber', words],
  ['ServiceLine', 'SalesPrice', priceOf],
  ['ServiceAssignmentReportedTime', 'LabourChargeCODE', codeOf],
];

/** A job on which the technician works, or may. */
export const someJob = ({ dice, page, jobs }: Day): number => {
  const shown = shownJobs(page);
  return dice.pick(shown.some((job) => jobs.has(job)) ? shown.filter((job) => jobs.has(job)) : [2, 3, 4]);
};
function recordsOf({ server: { store } }: Day, table: DemoTable, job: number): readonly StoredRecord[] {
  const own = store.table('ServiceAssignment').get(assignment(job));
  if (table === 'ServiceOrderHead') return store.table(table).where({ PrimaryKey: own?.ServiceOrderHeadID });
  return store
    .table(table)
    .where(
      table === 'ServiceAssignment'
        ? { PrimaryKey: own?.PrimaryKey }
        : { ServiceAssignmentID: own?.PrimaryKey },
    );
}

type Act = (day: Day) => void;

const changeColumn: Act = (day) => {
  const [table, column, written] = day.dice.pick(COLUMNS);
  const records = recordsOf(day, table, someJob(day));
  if (!records.length) return;
  const { PrimaryKey } = day.dice.pick(records);
  const value = written(day);
  day.office.write(
    `${table}.${column} of ${PrimaryKey} is ${value}`,
    () => void day.server.store.table(table).save({ PrimaryKey, [column]: value }),
  );
};

const deleteRecord: Act = (day) => {
  const table = day.dice.pick(['ServiceAssignmentReportedTime', 'ServiceLine'] as const);
  const records = recordsOf(day, table, someJob(day)).filter(
    ({ TechnicianCRMUserID }) => TechnicianCRMUserID === mara,
  );
  if (!records.length) return;
  const { PrimaryKey } = day.dice.pick(records);
  day.office.write(`${table} ${PrimaryKey} is deleted`, () =>
    day.server.store.table(table).remove(PrimaryKey),
  );
};

/** Gives a job to the colleague by mistake, and back at once. The history goes on naming that. */
const takeAndGiveBack: Act = (day) => {
  const { device, server } = day;
  const job = someJob(day);
  const elements = server.store.table('ServiceAssignmentElement');
  const own = elements.get(element(job));
  if (own?.CRMUserID !== mara) return;
  day.office.write(`job ${job} is taken away and given back`, () => {
    const ids = { ServiceAssignmentID: assignment(job), ServiceAssignmentElementID: element(job) };
    const number = { OrderNumber: `order of ${job}`, ServiceAssignmentNumber: '10' };
    const entry = { CRMUserID: mara, TransactionDATE: device.now, ...ids, ...number };
    server.store.table('DeallocatedWork').save({ PrimaryKey: server.newId(), ...entry });
    elements.save({ PrimaryKey: element(job), CRMUserID: jonas });
    elements.save({ PrimaryKey: element(job), CRMUserID: mara });
  });
};

/** The colleague adds a line to the repair notes of a job. */
const addNotes: Act = (day) => {
  const [notes] = recordsOf(day, 'ServiceRepairNotebook', someJob(day));
  if (!notes) return;
  const text = `${notesOf(notes.TextData)}\ncolleague ${day.nextNumber()}.`;
  day.office.write(`the notes ${notes.PrimaryKey} are ${text}`, () => {
    const fields = { PrimaryKey: notes.PrimaryKey, TextData: notesFrom(text) };
    day.server.store.table('ServiceRepairNotebook').save(fields);
  });
};

const ACTS: readonly (readonly [weight: number, act: Act])[] = [
  [6, changeColumn],
  [2, deleteRecord],
  [1, takeAndGiveBack],
  [2, addNotes],
];
const LOTS = ACTS.flatMap(([weight, act]) => Array.from({ length: weight }, () => act));

/** Somebody at the office does something. */
export const officeActs: Act = (day) => day.dice.pick(LOTS)(day);

/** So much of each line may be used. */
export const PLENTY = 500;

/** What the office issues itself once the work is finished. */
const ISSUED_LATER = { IssueMethod: 4, LineStatus: 20, ReportedPickQty: null };

/** Jobs 2 to 4 have lines of which plenty may be used. */
export function orderPlenty({ store, newId }: DemoServer): void {
  const lines = store.table('ServiceLine');
  for (const { PrimaryKey, IssueMethod } of lines.all())
    lines.save({ PrimaryKey, Qty: PLENTY, ...(IssueMethod === 1 && { ReportedPickQty: PLENTY }) });
  const picked = { ...lines.get(line(302)), PickingStatus: 60 };
  for (const job of [2, 4])
    for (const copied of [lines.get(line(301)), lines.get(line(304)), picked, { ...picked, ...ISSUED_LATER }])
      lines.save({ ...copied, PrimaryKey: newId(), ServiceAssignmentID: assignment(job) });
}
