// Two technicians on the same jobs: what the colleague reports, and what then has to stand at the office of both.
import { assignment, element } from 'tavrin-server/data/keys';
import { jonas, mainFacility, mara } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import type { DemoServer } from 'tavrin-server/server';
import type { StoredRecord } from 'tavrin-server/store/Table';
import type { Day } from './Day';
import { goHome, openTab, save, shownJobs } from './hands';
import { someJob } from './officeWork';

const MINUTE_MS = 60_000;
const [LABOR_HOURS, LABOR_SPAN] = [31, 32];
const { TravelStarted, WorkStarted, ArrivedOnSite, Reset } = statusList;

const reportsOf = ({ store }: DemoServer, TechnicianCRMUserID: string): readonly StoredRecord[] =>
  store.table('ServiceAssignmentReportedTime').where({ TechnicianCRMUserID });
const isRunning = ({ ActualStartDATE, ActualFinishDATE }: StoredRecord): boolean =>
  Boolean(ActualStartDATE && !ActualFinishDATE);

/** The times of day that a text shows. */
const timesIn = (text: string): number[] =>
  (text.match(/[A-Z][a-z]+ \d+, \d{4} \d+:\d+ [AP]M/g) ?? []).map((time) => Date.parse(`${time} UTC`));

/** The colleague starts or stops, reports the last half hour or some hours, or corrects these. */
export function colleagueActs(day: Day): void {
  const { dice, device, server, office } = day;
  const job = someJob(day);
  const now = device.now - (device.now % MINUTE_MS);
  const own = reportsOf(server, jonas).filter(
    ({ ServiceAssignmentID }) => ServiceAssignmentID === assignment(job),
  );
  const running = own.find(isRunning);
  const ofHours = own.find(({ TimeReportLineType }) => TimeReportLineType === LABOR_HOURS);
  const begin = (fields: object) => ({
    PrimaryKey: server.newId(),
    ServiceAssignmentID: assignment(job),
    TechnicianCRMUserID: jonas,
    FacilityID: mainFacility,
    TimeReportLineType: LABOR_SPAN,
    Status: 10,
    ...fields,
  });
  const hours = { LaborRunTimeHrs: 5 + day.nextNumber() / 60 };
  const choices = [
    running ? { PrimaryKey: running.PrimaryKey, ActualFinishDATE: now } : begin({ ActualStartDATE: now }),
    begin({ ActualStartDATE: now - 30 * MINUTE_MS, ActualFinishDATE: now }),
    ofHours
      ? { PrimaryKey: ofHours.PrimaryKey, ...hours }
      : begin({ TimeReportLineType: LABOR_HOURS, TransactionDATE: now, ...hours }),
  ];
  const report = { ...dice.pick(choices), UpdateDATE: now };
  office.write(
    `the colleague's report ${report.PrimaryKey} on job ${job}`,
    () => void server.store.table('ServiceAssignmentReportedTime').save(report),
  );
}

export type Span = readonly [from: number, to: number];

const DAWN = Date.UTC(2026, 0, 5, 8);

/** The times at which the technician travelled or worked on a job, as the statuses say that the office has. */
export function spansOf({ server }: Day, job: number): readonly Span[] {
  const changes = server.store
    .table('ServiceAssignmentTime')
    .where({ ServiceAssignmentElementID: element(job), CRMUserID: mara })
    .filter(({ Status, UpdateDATE }) => Status !== statusList.SafetyCheck && Number(UpdateDATE) >= DAWN);
  const isFirst = (change: StoredRecord) =>
    !changes.slice(changes.indexOf(change)).some(({ Status }) => Status === Reset);
  return changes.flatMap((change, index): Span[] => {
    const next = changes[index + 1];
    const isBack = change.Status === WorkStarted && next?.Status === ArrivedOnSite; // takes the report back
    const runs = change.Status === TravelStarted || change.Status === WorkStarted;
    return runs && next && !isBack && isFirst(change)
      ? [[Number(change.UpdateDATE), Number(next.UpdateDATE)]]
      : [];
  });
}

/** The times of the technician's own reports on a job, as its list shows them: drafts are not at the office yet. */
export async function reportedOn({ page, server }: Day, job: number): Promise<readonly Span[]> {
  const colleagues = reportsOf(server, jonas).map(({ PrimaryKey }) => PrimaryKey);
  await openTab(page, job, 'Time');
  const rows = page
    .all('[data-row]')
    .filter((row) => !colleagues.includes(row.getAttribute('data-row') ?? ''));
  const spans = rows.map((row) => timesIn(page.text(row)));
  await goHome(page);
  return spans.flatMap(([from, to]): Span[] => (from && to ? [[from, to]] : []));
}

/** Each technician's reports cover the time that he gave, once. */
export async function wrongHours(day: Day): Promise<string | undefined> {
  const clock = (time: number) => new Date(time).toISOString().slice(11, 16);
  for (const job of shownJobs(day.page).filter((shown) => day.jobs.has(shown))) {
    const reported = await reportedOn(day, job);
    for (const [from, to] of spansOf(day, job)) {
      const parts = reported.map(([start, end]) => Math.max(0, Math.min(end, to) - Math.max(start, from)));
      const minutes = parts.reduce((sum, part) => sum + part, 0) / MINUTE_MS;
      if (minutes !== (to - from) / MINUTE_MS)
        return `${minutes} min are reported from ${clock(from)} to ${clock(to)} on job ${job}: ${reported.map((span) => span.map(clock).join('-'))}`;
    }
  }
  return undefined;
}

const SPAN = 'labour from';
/** The minutes stay those of the clock, and the demo's own report begins at 7:35. */
const FIRST_HOUR = 5;

/** Reports labour by start and stop: the times that the form proposes, or else an hour of the night that is still free. */
export async function reportSpan(day: Day): Promise<void> {
  const { page, server } = day;
  const job = day.pickJob(shownJobs(page));
  const shown = () => timesIn(page.text());
  const free = FIRST_HOUR - 2 * day.deeds.filter(({ what }) => what.startsWith(SPAN)).length;
  if (free < 0) return;
  await openTab(page, job, 'Time');
  await page.press('Add');
  await page.pick('Type', 'Labor, start and finish');
  await page.idle();
  for (const [field, hour] of shown().length ? [] : Object.entries({ Start: free, Finish: free + 1 })) {
    await page.tap(field, () => page.named('[role=combobox]', field));
    await page.pick('Hour', `0${hour}`);
    if (!page.isReady(page.named('button', 'OK') as Element)) return; // before the work was planned
    await page.press('OK');
  }
  const [from, to] = shown();
  const deed = day.begins({
    what: `${SPAN} ${from} to ${to} on job ${job}`,
    place: `time ${job}`,
    value: from,
    timesAtOffice: () =>
      reportsOf(server, mara).filter(
        ({ ServiceAssignmentID, ActualStartDATE, ActualFinishDATE }) =>
          ServiceAssignmentID === assignment(job) && ActualStartDATE === from && ActualFinishDATE === to,
      ).length,
  });
  await save(page);
  deed.keep();
}
