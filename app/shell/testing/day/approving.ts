// Hours and costs that are entered, corrected, refused and deleted, while the office approves them at any time.
import { assignment } from 'tavrin-server/data/keys';
import { mara } from 'tavrin-server/data/people';
import { requestStatus } from 'tavrin-server/writes/BackOffice';
import { keyOf, openRow } from './correcting';
import type { Day } from './Day';
import { answerAll, openTab, readyButton, save, sendJob } from './hands';
import type { Steps } from './steps';

const JOBS = [3, 4];
const KINDS = [
  {
    table: 'ServiceAssignmentReportedTime',
    column: 'LaborRunTimeHrs',
    approved: { Status: 90 },
    tab: 'Time',
    choice: ['Type', 'Labor, hours'],
    field: 'Labor time',
  },
  {
    table: 'ServiceLine',
    column: 'UsedQty',
    approved: { MiscCostStatus: 30 },
    tab: 'Costs',
    choice: ['Item number', 'PARKING'],
    field: 'Quantity',
  },
] as const;

/** Approves an entry, half of the time the newest one, and often another quantity than was entered. */
export function officeApproves(day: Day, lost?: string): void {
  const { dice, server, office } = day;
  const { table, column, approved } = dice.pick(KINDS);
  const open = JOBS.flatMap((job) =>
    server.store.table(table).where({ ServiceAssignmentID: assignment(job), TechnicianCRMUserID: mara }),
  ).filter(
    (record) =>
      Number(record[column]) &&
      !office.hasApproved(record.PrimaryKey) &&
      (lost ?? record.PrimaryKey).includes(record.PrimaryKey),
  );
  const record = dice.chance(0.5) ? open.at(-1) : open[dice.below(open.length)];
  if (!record) return;
  // A refused change stands in the record until it is given up. The office has none of it, and approves a quantity of its own.
  const isRefused = server.backOffice.lastOf(record)?.RequestStatus === requestStatus.failed;
  const changed = (dice.chance(0.5) || isRefused) && { [column]: 100 + day.nextNumber() };
  office.approve(table, { PrimaryKey: record.PrimaryKey, ...approved, ...changed });
}

/** Enters hours or costs, or corrects or deletes some that stand there, whatever has become of them. */
async function report(day: Day): Promise<void> {
  const { page, dice, office, deeds } = day;
  const { table, column, tab, choice, field } = dice.pick(KINDS);
  const job = day.pickJob(JOBS);
  await openTab(page, job, tab);
  const rows = page.all('[data-row]').filter((row) => page.text(row).includes(choice[1]));
  const key = rows.length && dice.chance(0.7) ? keyOf(dice.pick(rows)) : undefined;
  if (!key) {
    await page.press('Add');
    await page.pick(choice[0], choice[1]);
  } else if (!(await openRow(day, key))) return;
  else if (dice.chance(0.3) && readyButton(page, ['Delete'])) {
    day.note(`${key} is deleted`);
    await page.press('Delete');
    await answerAll(page);
    for (const deed of deeds) if (deed.row === key) deed.isKept = false;
    return;
  }
  const value = day.nextNumber();
  await page.enter(field, String(value));
  const place = `${column} of ${key}`;
  const deed = day.begins({
    ...{ what: `${value} in ${place} on job ${job}`, value },
    ...(key && { place, clears: place, row: key }),
    timesAtOffice: key ? office.timesIn(table, key, column, value) : () => 1,
  });
  await save(page);
  deed.keep();
}

async function send(day: Day): Promise<void> {
  await openTab(day.page, day.pickJob(JOBS), 'Details');
  await sendJob(day.page);
  await answerAll(day.page);
}
/** The office refuses what comes next. */
async function sendInVain(day: Day): Promise<void> {
  const failure = { kind: 'backOfficeFailed', text: 'Once more' } as const;
  day.server.failures.order({ on: day.dice.pick(['ReportedTime', 'ServiceLine']), failure });
  await send(day);
}

export const APPROVED_STEPS: Steps = [
  [5, report],
  [2, send],
  [1, sendInVain],
];
