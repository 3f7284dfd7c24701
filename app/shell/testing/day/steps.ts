import { assignment, element } from 'tavrin-server/data/keys';
import { mara } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import texts from 'tavrin-server/data/texts.json';
import type { StoredRecord } from 'tavrin-server/store/Table';
import type { Day } from './Day';
import {
  answerAll,
  beginPurchase,
  cardOf,
  choose,
  chooseWork,
  describeRepair,
  goHome,
  goTo,
  hurryBack,
  jobsOf,
  openJobs,
  openTab,
  readyButton,
  save,
  shownJobs,
  statusButton,
  tapTab,
  typeHours,
} from './hands';
import { strangeOn } from './laws';
import { confirmedUses } from './materialUse';
import { notesOf } from './OfficeBook';
import { deleteSignature, printJob, signJob } from './signing';

const MINUTE_MS = 60_000;
/** The status to which each entry of a status button's menu leads. Accepted work is called "Assigned" there. */
const STATUSES = new Map(
  Object.entries({ ...statusList, Assigned: statusList.Accepted }).map(([name, number]) => [
    (texts as Record<string, string>)[`ServiceAssignStatusAction_${name}`],
    number,
  ]),
);
/** The jobs whose orders take no costs. */
const WITHOUT_COSTS = [8, 9];
const MENU = '.assignment-status-menu-options button';

export async function changeStatus(day: Day): Promise<void> {
  const { page, dice, device, server } = day;
  const buttonOf = (job: number) => page.all('button.status', cardOf(page, assignment(job)))[0];
  const job = day.pickJob(shownJobs(page).filter(buttonOf));
  await page.tap(`status of job ${job}`, () => buttonOf(job));
  await page.until('menu', () => page.all(MENU).length);
  const entry = dice.pick(page.all(MENU).map((button) => page.text(button)));
  const status = STATUSES.get(entry);
  const before = page.text(buttonOf(job));
  const date = device.now - (device.now % MINUTE_MS);
  const dates: readonly unknown[] = [date, date + MINUTE_MS]; // the next one may begin before the app asks for the time
  const deed = day.begins({
    what: `"${entry}" (${status}) of job ${job}`,
    clears: entry === 'Back to "Assigned"' ? `time ${job}` : undefined, // going back to the beginning takes back what was reported
    timesAtOffice: () =>
      server.store
        .table('ServiceAssignmentTime')
        .where({ ServiceAssignmentElementID: element(job), Status: status })
        .filter(({ UpdateDATE }) => dates.includes(UpdateDATE)).length,
  });
  await page.press(entry);
  const asked = await answerAll(page);
  if (asked.some((question) => question.includes('not handed in for approval'))) day.jobsHandedIn.add(job);
  const uses = confirmedUses(day, job, asked).map((use) => day.begins(use));
  await device.advance(2_000); // a card shows its new status a moment later
  const button = buttonOf(job);
  if (!button || page.text(button) !== before) for (const each of [deed, ...uses]) each.keep();
  else
    day.note(`"${entry}" of job ${job}: refused\n  ${asked.map((text) => text.slice(0, 100)).join('\n  ')}`);
}

/** Less than an hour as lists show it. The space before tells 5 minutes from 15. */
export const hoursOf = (minutes: number): string => ` ${minutes} min`;

async function reportTime(day: Day): Promise<void> {
  const { page, server } = day;
  const job = day.pickJob(shownJobs(page));
  const minutes = day.nextNumber();
  await openTab(page, job, 'Time');
  await typeHours(page, `0.${String(minutes).padStart(2, '0')}`);
  const deed = day.begins({
    what: `${minutes} min on job ${job}`,
    place: `time ${job}`,
    job,
    words: hoursOf(minutes),
    tab: 'Time',
    value: minutes / 60,
    timesAtOffice: () =>
      server.store
        .table('ServiceAssignmentReportedTime')
        .where({ ServiceAssignmentID: assignment(job) })
        .filter(({ LaborRunTimeHrs }) => Math.round(Number(LaborRunTimeHrs) * 60) === minutes).length,
  });
  await save(page);
  deed.keep();
}

/** Deletes hours that the office has already, if there are any on the jobs of the agenda. */
async function deleteTime(day: Day): Promise<void> {
  const { page, dice, device } = day;
  const shown = shownJobs(page);
  const arrived = day.deeds.filter(
    ({ tab, job = 0, isKept, timesAtOffice }) =>
      tab === 'Time' && shown.includes(job) && isKept && timesAtOffice(),
  );
  if (!arrived.length) return reportTime(day);
  const reported = dice.pick(arrived);
  const { what, job = 0, words = '', timesAtOffice } = reported;
  await (dice.chance(0.5) ? goTo(page, 'Time Log') : openTab(page, job, 'Time'));
  const row = () => page.all('[data-row] button').find((each) => page.text(each).includes(words));
  await page.tap(what, row);
  await page.until('record', () => readyButton(page, ['Delete', 'Edit']));
  if (!page.named('button', 'Delete')) await page.press('Edit'); // in the Time Log
  await page.press('Delete');
  reported.isKept = false;
  const deed = day.begins({ what: `deletion of ${what}`, timesAtOffice: () => Number(!timesAtOffice()) });
  await answerAll(page);
  await device.advance(2_000); // the list comes back
  if (!row()) deed.keep();
}

async function reportCost(day: Day): Promise<void> {
  const { page, server } = day;
  const job = day.pickJob(openJobs(page).filter((each) => !WITHOUT_COSTS.includes(each)));
  const remark = `cost ${day.nextNumber()}`;
  await openTab(page, job, 'Costs');
  await page.press('Add');
  await page.pick('Item number', 'PARKING');
  await page.enter('Quantity', '1');
  await page.enter('Remark', remark);
  const deed = day.begins({
    what: `${remark} on job ${job}`,
    timesAtOffice: () =>
      server.store.table('ServiceLine').where({ ServiceAssignmentID: assignment(job), Remark: remark })
        .length,
  });
  await save(page);
  deed.keep();
}

async function writeReport(day: Day): Promise<void> {
  const { page, server } = day;
  const job = day.pickJob(shownJobs(page));
  const number = day.nextNumber();
  const [words, noted] = [`symptom ${number}.`, `notes ${number}.`];
  await openTab(page, job, 'Service report');
  // What was typed when the app was killed is there again, and its edit goes on by itself.
  const begun = await page.until('report', () => readyButton(page, ['Edit', 'Save']));
  if (begun === 'Edit') await page.press(begun);
  await describeRepair(page, words, noted);
  const isOfJob = { ServiceAssignmentID: assignment(job) };
  const report = () => server.store.table('ServiceAssignment').get(assignment(job))?.ServiceErrorSymptomText;
  const notes = () => server.store.table('ServiceRepairNotebook').where(isOfJob);
  const deeds = [
    day.begins({
      what: `${words} in the report of job ${job}`,
      place: `report ${job}`,
      clears: `report ${job}`,
      job,
      words,
      tab: 'Service report',
      timesAtOffice: () => Number(report() === words),
    }),
    day.begins({
      what: `${noted} in the notes of job ${job}`,
      place: `notes ${job}`,
      clears: `notes ${job}`,
      job,
      words: noted,
      tab: 'Service report',
      // A job has one notebook, whatever was typed before it could be read. Others may have added to it meanwhile.
      timesAtOffice: () =>
        notes().length > 1
          ? notes().length
          : notes()
              .flatMap(({ TextData }) => notesOf(TextData).split('\n'))
              .filter((line) => line === noted).length,
    }),
  ];
  await save(page);
  for (const deed of deeds) deed.keep();
}

/** The jobs of the order that further work joins. */
const OF_ORDER = [1, 2];

async function makeWork(day: Day): Promise<void> {
  const { page, dice, server } = day;
  const hasOrder = jobsOf(server, mara).some((job) => OF_ORDER.includes(job));
  const kind = dice.pick([
    'New work order',
    'New work request',
    hasOrder ? 'More work on an order' : 'New work order',
  ]);
  const words = `${kind} ${day.nextNumber()}`;
  await page.press('More');
  await page.press(kind);
  await chooseWork(page, kind);
  await page.enter('Description', words);
  const timesAtOffice = () => {
    const jobs = server.store.table('ServiceAssignment').where({ Description: words });
    const isWhole = ({ EquipmentID, ServiceID, ServiceOrderHeadID }: StoredRecord) =>
      EquipmentID && ServiceID && server.store.table('ServiceOrderHead').get(ServiceOrderHeadID)?.AccountID;
    return jobs.filter(isWhole).length;
  };
  const deed = day.begins({ what: words, timesAtOffice });
  await save(page);
  deed.keep();
}

/** Gives the colleague a job that has not been begun. */
async function giveJob(day: Day): Promise<void> {
  const { page, dice, jobs } = day;
  const untouched = shownJobs(page).filter((job) => page.text(statusButton(page, job)) === 'Assigned');
  if (!untouched.length) return;
  const job = dice.pick(untouched);
  jobs.add(job);
  day.note(`job ${job} is given to the colleague`);
  await choose(page, job, 'Give to a colleague');
}

/** The office gives work out again that the technician has declined, or given to the colleague. */
async function giveAgain({ device, dice, server, jobs, note }: Day): Promise<void> {
  const elements = server.store.table('ServiceAssignmentElement');
  const handedBack = [...jobs].filter((job) => !jobsOf(server, mara).includes(job));
  if (!handedBack.length) return;
  const job = dice.pick(handedBack);
  const change = { CRMUserID: mara, Status: statusList.Dispatched };
  elements.save({ PrimaryKey: element(job), ...change });
  server.store.table('ServiceAssignmentTime').save({
    PrimaryKey: server.newId(),
    ServiceAssignmentID: assignment(job),
    ServiceAssignmentElementID: element(job),
    UpdateDATE: device.now,
    ...change,
  });
  note(`the office gives job ${job} out again`);
}

async function lookAround({ page, dice }: Day): Promise<void> {
  await goTo(page, dice.pick(['Sent to the office', 'Customers', 'Equipment', 'Time Log']));
  await goHome(page);
}

const TABS = ['Details', 'Service report', 'Time', 'Material', 'Office notes'];

/** Looks at one job and goes on to another at once. Only that one's records may stand there then. */
async function switchJobs(day: Day): Promise<void> {
  const { page, dice, device } = day;
  const tab = dice.pick(TABS);
  const left = dice.pick(shownJobs(page));
  const job = dice.pick(shownJobs(page).filter((other) => other !== left));
  await tapTab(page, left, tab);
  await device.advance(dice.below(3_000));
  await hurryBack(page);
  if (dice.chance(0.5)) day.walkOn();
  await tapTab(page, job, tab);
  for (let looks = 0; looks < 5; looks++) {
    await device.advance(3_000);
    const strange = strangeOn(day, job);
    if (strange) day.breaks(`The screen of job ${job} shows ${strange}`);
  }
}

/** Where the orders of some jobs are delivered. */
const STREETS: Readonly<Record<number, string>> = {
  2: '12 Creamery Lane',
  4: '3 Quay Road',
  8: '80 Mill Street',
};

/** Leaves the search for material of one job and orders a part for another, which must not go to the first one's address. */
async function orderPart(day: Day): Promise<void> {
  const { page, dice, device, server } = day;
  const jobs = openJobs(page).filter((job) => STREETS[job]);
  if (page.screen !== 'tablet' || jobs.length < 2) return;
  const left = dice.pick(jobs);
  const job = dice.pick(jobs.filter((other) => other !== left));
  const remark = `part ${day.nextNumber()}`;
  await tapTab(page, left, 'Material');
  await page.press('Add');
  await page.enter('Search', 'BELT-40');
  await device.advance(5_000 + dice.below(5_000));
  await page.press('Go');
  await hurryBack(page);
  day.walkOn();

  await openTab(page, job, 'Material');
  day.jobs.add(job);
  await page.press('Add');
  await page.enter('Search', 'SEAL-12');
  await page.press('Go');
  await page.until('end of the search', () => /SEAL-12|BELT-40|No matches/.test(page.text()));
  await device.advance(10_000);
  if (page.text().includes('BELT-40'))
    day.breaks(`The search for job ${job} shows what was searched for ${left}`);
  await beginPurchase(page, 'SEAL-12');
  const strange = STREETS[left] ?? '';
  if (page.text().includes(strange)) day.breaks(`A part for job ${job} goes to ${strange}`);
  await page.enter('Remark', remark);
  await page.press('Save');
  await page.press('My cart');
  const deed = day.begins({
    what: `${remark} for job ${job}`,
    timesAtOffice: () => server.store.table('ServiceLine').where({ Remark: remark }).length,
  });
  await page.press('Add to the job');
  await page.until('end of the search', () => page.named('[role=tab]', 'Material'));
  deed.keep();
}

const lendDevice = (day: Day): Promise<void> => day.lend();

export type Steps = readonly (readonly [weight: number, take: (day: Day) => Promise<void>])[];

/** What the technician does, each as often as its number says. */
export const STEPS: Steps = [
  [10, changeStatus],
  [3, reportTime],
  [2, reportCost],
  [3, writeReport],
  [3, makeWork],
  [2, giveAgain],
  [1, lookAround],
  [1, switchJobs],
  [2, orderPart],
  [1, lendDevice],
];
/** A day between many jobs, screens and users, on which answers come when their asker has long gone. */
export const HURRIED_STEPS: Steps = [
  [6, orderPart],
  [2, switchJobs],
  [2, lendDevice],
  [1, lookAround],
  [1, reportTime],
];
/** A day on which much of what the office has is taken back. */
export const DELETING_STEPS: Steps = [
  [3, reportTime],
  [4, deleteTime],
  [1, changeStatus],
];
/** A day on which much is signed. */
export const SIGNING_STEPS: Steps = [
  [5, signJob],
  [3, deleteSignature],
  [1, printJob],
  [1, writeReport],
];
/** A day on which most is written where something was before, be it read or not. */
export const WRITING_STEPS: Steps = [
  [8, writeReport],
  [1, reportTime],
  [1, switchJobs],
  [1, orderPart],
];
/** A day on which jobs go to the colleague, who looks for them. */
export const GIVING_STEPS: Steps = [
  [4, giveJob],
  [3, lendDevice],
  [2, giveAgain],
  [1, makeWork],
];
