// An office that plans the technician's jobs anew, hands them on, gives them back and withdraws them while he has them.
import { assignment } from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import type { StoredRecord } from 'tavrin-server/store/Table';
import type { Day } from './Day';
import { answerAll, cardOf, goHome, shownJobs } from './hands';
import type { Steps } from './steps';

const { Accepted, CancelledNotification, Cancelled, WorkStarted } = statusList;
const UNTOUCHED: readonly unknown[] = [Accepted, CancelledNotification, Cancelled];
const MENU = '.assignment-status-menu-options button';
const JOBS = [1, 2, 3, 4, 8, 9];
const WITHDRAWN: readonly unknown[] = [98, 99];

const elementsOf = ({ server: { store } }: Day, job: number): readonly StoredRecord[] =>
  store
    .table('ServiceAssignmentElement')
    .where({ ServiceAssignmentID: assignment(job) })
    .filter(({ ElementType }) => Number(ElementType) !== 5);

type Plan = (day: Day, job: number, elements: readonly [StoredRecord, ...StoredRecord[]]) => void;

const elementTable = ({ server }: Day) => server.store.table('ServiceAssignmentElement');
const handOn: Plan = (day, _, [present]) =>
  void elementTable(day).save({ ...present, CRMUserID: jonas, Status: Accepted });
const giveBack: Plan = (day, _, [present]) =>
  void elementTable(day).save({ ...present, CRMUserID: mara, Status: Accepted });
const withdraw: Plan = (day, job, [present]) => {
  elementTable(day).save({ ...present, Status: Accepted });
  day.server.store.table('ServiceAssignment').save({ PrimaryKey: assignment(job), Status: 98 });
};
/** The technician keeps the job through a new element, which the agenda names since it is stored first. */
const planAnew: Plan = (day, _, elements) => {
  const [present, ...former] = elements;
  const table = elementTable(day);
  for (const { PrimaryKey } of elements) table.remove(PrimaryKey);
  const ElementNumber = elements.length + 1;
  table.save({ ...present, PrimaryKey: day.server.newId(), ElementNumber, Status: Accepted });
  for (const each of [{ ...present, CRMUserID: jonas, Status: Accepted }, ...former]) table.save(each);
};
const PLANS: readonly Plan[] = [handOn, planAnew, planAnew, withdraw];

/** Does something to one of the jobs, every second time. The technician's agenda hears of it when it is read next. */
export function officePlans(day: Day): void {
  const job = day.dice.pick(JOBS);
  const [present, ...former] = elementsOf(day, job);
  if (!present || day.dice.chance(0.5)) return;
  const plan = present.CRMUserID === jonas ? giveBack : day.dice.pick(PLANS);
  day.office.write(`${plan.name} of job ${job}`, () => plan(day, job, [present, ...former]));
}

/** Gives a job one of the statuses that its card offers, from an agenda that may be old. */
async function steer(day: Day): Promise<void> {
  const { page, dice, device } = day;
  await goHome(page);
  const buttonOf = (job: number) => page.all('button.status', cardOf(page, assignment(job)))[0];
  const jobs = shownJobs(page).filter((job) => JOBS.includes(job) && buttonOf(job));
  if (!jobs.length) return;
  const job = dice.pick(jobs);
  await page.tap(`status of job ${job}`, () => buttonOf(job));
  await page.until('answer', () => page.all(MENU).length || page.front !== page.body);
  const entries = page.all(MENU).map((button) => page.text(button));
  const entry = entries.length ? dice.pick(entries.filter((one) => !/Decline|Give to/.test(one))) : '';
  day.note(`"${entry}" of job ${job}`);
  if (entry) await page.press(entry);
  await answerAll(page);
  await device.advance(2_000);
}
export const PLANNED_STEPS: Steps = [[1, steer]];

/**
 * Nothing of the technician's has reached an element that is the colleague's, or a job that was withdrawn. Where his card says
 * that he works, the office says so too.
 */
export async function wronglySteered(day: Day): Promise<string | undefined> {
  const { page, server } = day;
  for (const job of JOBS) {
    const operation = server.store.table('ServiceAssignment').get(assignment(job));
    const elements = elementsOf(day, job);
    const isOthers = ({ CRMUserID }: StoredRecord) =>
      CRMUserID === jonas || WITHDRAWN.includes(operation?.Status);
    const wrong = elements.find((each) => isOthers(each) && !UNTOUCHED.includes(each.Status));
    if (wrong) return `The device has given ${wrong.PrimaryKey} of job ${job} the status ${wrong.Status}`;
    const card = cardOf(page, assignment(job));
    if (card && page.text(card).includes('Working') && elements[0]?.Status !== WorkStarted)
      return `The technician works on job ${job}, which has the status ${elements[0]?.Status}`;
  }
  return undefined;
}
