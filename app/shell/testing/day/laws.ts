import { assignment, timeReport } from 'tavrin-server/data/keys';
import { agenda } from 'tavrin-server/data/lists/agenda';
import { jonas } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import type { StoredRecord } from 'tavrin-server/store/Table';
import { ask } from 'tavrin-server/testing/ask';
import type { Day, Deed } from './Day';
import { answerAll, cardOf, goHome, goTo, openTab, pressTab, refresh, sendJob, shownJobs } from './hands';

const { TravelStarted, WorkStarted, WorkApprovedByCustomer } = statusList;
const RUNNING: readonly unknown[] = [TravelStarted, WorkStarted];
const MOMENT = String.raw`(\w+ \d+, \d+ \d+:\d+ [AP]M)`;
const TIMED_REPORT = new RegExp(String.raw`start and finish [^|]*?${MOMENT} \|(?: ${MOMENT})?`, 'g');

/** Says what is wrong with the reports that the app has made of a job's status changes, as its list shows them. */
function brokenByTimes({ page, server, deeds }: Day, job: number): string | undefined {
  const changes = server.store.table('ServiceAssignmentTime').where({ ServiceAssignmentID: assignment(job) });
  const reports = server.store.table('ServiceAssignmentReportedTime');
  const isTyped = ({ PrimaryKey, TechnicianCRMUserID }: StoredRecord): boolean =>
    TechnicianCRMUserID === jonas || PrimaryKey === timeReport(2);
  const typed = new Set(reports.all().flatMap((report) => (isTyped(report) ? report.PrimaryKey : [])));
  const rows = page
    .all('[data-row]')
    .filter((row) => !typed.has(String(row.getAttribute('data-row')).toUpperCase()));
  for (const [row, from, to] of rows.flatMap((each) => [...page.text(each).matchAll(TIMED_REPORT)])) {
    const timeOf = (time = '') => Date.parse(`${time} UTC`);
    const at = (time = '') => changes.filter(({ UpdateDATE }) => UpdateDATE === timeOf(time));
    if (deeds.some(({ value }) => value === timeOf(from))) continue; // typed by hand
    if (!at(from).some(({ Status }) => RUNNING.includes(Status))) return `begins without its status: ${row}`;
    if (to ? !at(to).length : !RUNNING.includes(changes.at(-1)?.Status))
      return `${to ? 'ends' : 'runs on'} without its status: ${row}`;
  }
  return undefined;
}

/** Says what a job's screen shows of another one, if anything. */
export function strangeOn({ page, server, deeds }: Day, job: number): string | undefined {
  const own = server.store.table('ServiceAssignment').get(assignment(job));
  const order = server.store.table('ServiceOrderHead').get(String(own?.ServiceOrderHeadID));
  const [shown = ''] = page.text().split('Labor, all except drafts');
  const [, number] = /(\d{10} \| \d+) \|/.exec(shown) ?? []; // a phone shows no number
  if (number && number !== `${order?.OrderNumber} | ${own?.ServiceAssignmentNumber}`) return number;
  return deeds.find((deed) => deed.words && deed.job !== job && shown.includes(deed.words))?.what;
}

/** `told`: how many lost deeds the app tells of. */
function brokenByDeed(deeds: readonly Deed[], told: number): string | undefined {
  let lost = 0;
  for (const [index, { what, place, isKept, mayBeLost, timesAtOffice }] of deeds.entries()) {
    const times = timesAtOffice();
    if (times > 1) return `${what}: ${times} times at the office`;
    const isReplaced = () =>
      place && deeds.slice(index + 1).some((later) => later.clears === place && later.timesAtOffice());
    if (isKept && !times && !isReplaced() && !(mayBeLost && ++lost <= told)) return `${what}: never arrived`;
  }
  return undefined;
}

const LOST = /Send paperwork: work order/;
/** Gives what the transaction manager shows as left to the technician. */
async function rowsToResend({ page }: Day): Promise<string[]> {
  await goTo(page, 'Sent to the office');
  await page.press('More');
  await page.press('Not sent yet');
  await page.idle();
  const rows: string[] = [];
  for (;;) {
    rows.push(...page.all('tr').map((row) => page.text(row)));
    const button = page.named('button', 'Next page');
    if (!button || !page.isReady(button)) break;
    await page.press('Next page');
    await page.idle();
  }
  await goHome(page);
  return rows.filter((row) => row.includes('Needs your decision'));
}

/** Says what still waits for somebody to resend it, half an hour after the network has become good. */
export async function leftLying(day: Day): Promise<string | undefined> {
  await day.pass(30);
  const row = (await rowsToResend(day)).find((each) => !LOST.test(each));
  return row && `Half an hour later: ${row}`;
}

/** The jobs that the office lists for the technician, and that his agenda lacks. */
async function goneJobs(day: Day): Promise<string[]> {
  const { page, server } = day;
  await goTo(page, 'My Agenda');
  await refresh(day);
  const { body } = await ask(server, `GET /REST/Filter/GetFilterContent?FilterGroupID=${agenda.id}`);
  return (body as { FilterRow: { PrimaryKey: string }[] }).FilterRow.map(
    ({ PrimaryKey }) => PrimaryKey,
  ).filter((key) => {
    const elements = server.store.table('ServiceAssignmentElement').where({ ServiceAssignmentID: key });
    return !cardOf(page, key) && !elements.some(({ Status }) => Status === WorkApprovedByCustomer);
  });
}

/**
 * The evening: everything works, and the technician sends again what was refused, and by hand what still waits of each job.
 * Says which law the day has broken.
 */
export async function brokenLaw(day: Day): Promise<string | undefined> {
  const { page, jobs } = day;
  if (day.broken) return day.broken;
  await day.pass(20); // what failed for want of an answer pauses before it is sent again
  await goHome(page); // the office may have news by then
  await page.press('More');
  await page.press('Send failed changes again');
  await answerAll(page);
  await day.pass(20);
  for (const job of shownJobs(page).filter((shown) => jobs.has(shown))) {
    await openTab(page, job, 'Time');
    await sendJob(page);
    await pressTab(page, 'Time');
    await day.pass(1);
    const wrong = brokenByTimes(day, job);
    if (wrong) return `A time report of job ${job} ${wrong}`;
    await goHome(page);
  }
  const gone = await goneJobs(day);
  const told = day.deeds.some(({ mayBeLost }) => mayBeLost)
    ? (await rowsToResend(day)).filter((row) => LOST.test(row)).length
    : 0;
  return brokenByDeed(day.deeds, told) ?? (gone.length ? `The agenda lacks ${gone}` : undefined);
}
