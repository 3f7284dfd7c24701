// Status and time that are entered in any order, each for any time of the last hour.
import { assignment, element } from 'tavrin-server/data/keys';
import { mara } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import type { DemoServer } from 'tavrin-server/server';
import { reportedOn, type Span, spansOf } from './colleague';
import type { Day } from './Day';
import { answer, cardOf, goHome, openTab, saveButton } from './hands';
import type { Steps } from './steps';

const STEP_MS = 5 * 60_000;
const JOBS = [1, 2];
/** What a job's status menu offers on the way to the end of the work. */
const CHANGES = /^(Start|Stop|Finish|Arrive|Back to)(?!.* back)/;
const DAWN = Date.UTC(2026, 0, 5, 5);
const MENU = '.assignment-status-menu-options button';

/** Lets both jobs be begun at any time, and finished without a look at the machine. */
export function allowAnyTime({ store }: DemoServer): void {
  const meters = store.table('EquipmentMeter');
  for (const { PrimaryKey } of meters.all()) meters.remove(PrimaryKey);
  for (const job of JOBS)
    store.table('ServiceAssignment').save({
      PrimaryKey: assignment(job),
      AssignmentPlannedStartDATE: DAWN,
      ServiceReportStatus: 10,
    });
}

/** A time of the last hour, as a form's picker offers it. */
const someTime = ({ device, dice }: Day): number =>
  device.now - (device.now % STEP_MS) - STEP_MS * dice.below(12);

/** Picks a time of this day. False: the picker refuses it, and is closed. */
async function pickTime({ page }: Day, time: number): Promise<boolean> {
  const [hour = '', minute = ''] = new Date(time).toISOString().slice(11, 16).split(':');
  await page.pick('Hour', hour);
  await page.pick('Minute', minute);
  const button = await page.until('OK', () => page.named('button', 'OK'));
  const isOffered = page.isReady(button);
  await page.press(isOffered ? 'OK' : 'Cancel');
  return isOffered;
}

/** Answers what is asked. Where that is a time, it is often another one than now. */
async function answerWithTimes(day: Day): Promise<void> {
  const { page, dice } = day;
  for (let questions = 0; questions < 20; questions++) {
    await page.idle();
    if (page.front === page.body) return;
    if (page.named('[role=combobox]', 'Minute') && dice.chance(0.5)) await pickTime(day, someTime(day));
    else await answer(page);
  }
  throw new Error(`The questions never end: ${page.text()}`);
}

async function changeStatusAtAnyTime(day: Day): Promise<void> {
  const { page, dice, device, server } = day;
  await day.pass(dice.below(30));
  const job = day.pickJob(JOBS);
  await page.tap(`status of job ${job}`, () => page.all('button.status', cardOf(page, assignment(job)))[0]);
  await page.until('menu', () => page.all(MENU).length);
  const entries = page.all(MENU).map((button) => page.text(button));
  const entry = dice.pick(entries.filter((one) => CHANGES.test(one)));
  if (!entry) return; // the job is finished
  day.note(`"${entry}" of job ${job}`);
  const resets = () =>
    server.store
      .table('ServiceAssignmentTime')
      .where({ ServiceAssignmentElementID: element(job), Status: statusList.Reset }).length;
  const before = resets();
  if (entry === 'Back to "Assigned"')
    day.begins({
      what: `reset of job ${job}`,
      clears: `time ${job}`,
      timesAtOffice: () => Number(resets() > before),
    });
  await page.press(entry);
  await answerWithTimes(day);
  await device.advance(2_000); // a card shows its new status a moment later
}

async function reportAnySpan(day: Day): Promise<void> {
  const { page, dice, server } = day;
  await day.pass(dice.below(30));
  const job = day.pickJob(JOBS);
  const [from = 0, to = 0] = [someTime(day), someTime(day)].sort((one, other) => one - other);
  const kind = dice.pick(['Labor', 'Travel']);
  await openTab(page, job, 'Time');
  await page.press('Add');
  await page.pick('Type', `${kind}, start and finish`);
  for (const [field, time] of Object.entries({ Start: from, Finish: to })) {
    await page.tap(field, () => page.named('[role=combobox]', field));
    if (!(await pickTime(day, time))) return goHome(page);
  }
  const deed = day.begins({
    what: `${kind} from ${new Date(from).toISOString()} to ${new Date(to).toISOString()} on job ${job}`,
    place: `time ${job}`,
    value: from,
    timesAtOffice: () =>
      server.store.table('ServiceAssignmentReportedTime').where({
        ServiceAssignmentID: assignment(job),
        TechnicianCRMUserID: mara,
        ActualStartDATE: from,
        ActualFinishDATE: to,
      }).length,
  });
  await page.press('Save');
  await answerWithTimes(day);
  await page.idle();
  if (!saveButton(page)) deed.keep();
}

export const HOURS_STEPS: Steps = [
  [3, changeStatusAtAnyTime],
  [2, reportAnySpan],
];

const overlap = ([from, to]: Span, [start, end]: Span): boolean => from < end && start < to;

/**
 * No time is reported twice. With automatic reports, all time of travel and work is reported, but where the technician has
 * typed something else.
 */
export const wrongSpans =
  (isAutomatic: boolean) =>
  async (day: Day): Promise<string | undefined> => {
    const told = (spans: readonly Span[]) =>
      spans
        .map((span) => span.map((time) => new Date(time).toISOString().slice(11, 16)).join('-'))
        .join(', ');
    for (const job of JOBS) {
      const reported = await reportedOn(day, job);
      const doubled = reported.filter((span) => reported.some((one) => one !== span && overlap(one, span)));
      if (doubled.length) return `Reported twice on job ${job}: ${told(doubled)}`;
      const typed = reported.filter(([from]) => day.deeds.some(({ value }) => value === from));
      const missing = spansOf(day, job).filter(
        (span) =>
          !reported.some(([from, to]) => from <= span[0] && span[1] <= to) &&
          !typed.some((one) => overlap(one, span)),
      );
      if (isAutomatic && missing.length) return `Not reported on job ${job}: ${told(missing)}`;
    }
    return undefined;
  };
