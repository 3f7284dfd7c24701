// What the technician's hands do on the screens of `app`, as a phone shows them.
import { assignment, element } from 'tavrin-server/data/keys';
import { statusList } from 'tavrin-server/data/statusFlow';
import type { DemoServer } from 'tavrin-server/server';
import type { Day } from './Day';
import type { Page } from './Page';

/** The demo's jobs without those that are approved, and those that begin with a notice of the office. */
export const JOBS = [1, 2, 3, 4, 5, 8, 9, 10, 14, 15];
/** How a dialog is answered that the technician did not expect, best first. */
const ANSWERS = ['Discard', 'OK', 'Yes', 'Confirm', 'Close', 'No', 'Delete', 'Cancel'];
/** How an open question is answered by whoever gives up, best first. */
const GIVING_UP = ['Discard', 'Close', 'Yes', 'OK', 'No', 'Cancel', 'Confirm'];

/** Whether the page asks who is there. */
export const isAtSignIn = (page: Page): boolean => page.all('.checkbox-sso', page.body).length > 0;
export const cardOf = (page: Page, key: string): Element | undefined =>
  page.all(`[data-key="${key}"]`, page.body)[0];
/** The numbers of the demo's jobs whose cards stand in the agenda. */
export const shownJobs = (page: Page): number[] => JOBS.filter((job) => cardOf(page, assignment(job)));
/** The numbers of the agenda's jobs that still take new material and costs. Work that its customer has approved takes none. */
export const openJobs = (page: Page): number[] =>
  shownJobs(page).filter((job) => !page.text(cardOf(page, assignment(job))).includes('Completed'));

/** The demo's jobs that a technician has by the office's word, and has not declined. */
export const jobsOf = ({ store }: DemoServer, technician: string): number[] =>
  JOBS.filter((job) => {
    const own = store.table('ServiceAssignmentElement').get(element(job));
    return own?.CRMUserID === technician && own.Status !== statusList.Rejected;
  });

export const readyButton = (page: Page, names: readonly string[]): string | undefined =>
  names.find((name) =>
    page.all('button').some((button) => page.isCalled(button, name) && page.isReady(button)),
  );

/** Answers the question in front. */
export async function answer(page: Page): Promise<void> {
  if (page.named('input', 'Voltage at the isolator')) {
    await page.enter('Voltage at the isolator', '0');
    await page.pick('Area secured?', 'Yes');
  }
  if (page.named('[role=combobox]', 'Reason')) await page.pick('Reason', 'Part missing');
  if (page.text().includes('Give this job to a colleague?')) await page.pick('Technician', 'Jonas Berg');
  await page.idle();
  const button = readyButton(page, ANSWERS);
  if (button) await page.press(button);
}
/** Answers all that is asked until the screen beneath is free again. Gives what was asked. */
export async function answerAll(page: Page): Promise<string[]> {
  const asked: string[] = [];
  for (let questions = 0; questions < 20; questions++) {
    await page.inPlaceOfWaiting();
    await page.idle();
    if (page.front === page.body) return asked;
    asked.push(page.text());
    await answer(page);
  }
  throw new Error(`The questions never end: ${page.text()}`);
}

/** Waits for something on the screen, and closes the notices that come before it. */
export async function untilFree(page: Page, what: string, find: () => Element | undefined): Promise<void> {
  while ((await page.until(what, () => page.front !== page.body || find())) === true) await answerAll(page);
}

/** Finds the way back to the agenda from wherever a step has ended, or to the sign-in. */
export async function goHome(page: Page): Promise<void> {
  for (let steps = 0; steps < 20; steps++) {
    await page.idle();
    const isHome = page.named('h1', 'My Agenda') || isAtSignIn(page);
    if (page.front === page.body && isHome) return;
    const way = readyButton(page, page.front === page.body ? ['Cancel', 'Back'] : GIVING_UP);
    if (way) await page.press(way);
    else if (page.front !== page.body) await page.escape();
    else if (readyButton(page, ['Menu'])) await goTo(page, 'My Agenda');
    else await page.until('way home', () => page.all('button').length); // the app is still fetching
  }
  throw new Error(`There is no way home: ${page.text()}`);
}

/** Leaves a record or a list for the agenda, whatever is still on its way. */
export async function hurryBack(page: Page): Promise<void> {
  while (!page.named('h1', 'My Agenda')) {
    const way = await page.until('way back', () => readyButton(page, ['Back', 'Menu']));
    await page.press(way);
    if (way === 'Menu') await page.press('My Agenda');
  }
}

/** Chooses what new work is for: the dairy's pump and, for an operation, the order that it joins. */
export async function chooseWork(page: Page, kind: string): Promise<void> {
  if (kind === 'More work on an order') {
    await page.press('Choose an order that is open at the office');
    await page.press('0004000102');
  }
  await page.pick('Equipment', 'P-7');
  await page.pick('Service', 'REPAIR');
}
/** Makes a work order, or an operation of one, from the agenda's menu. */
export async function makeWork(page: Page, kind: string, description: string): Promise<void> {
  await page.press('More');
  await page.press(kind);
  await page.idle();
  await chooseWork(page, kind);
  await page.enter('Description', description);
  await save(page);
}
export async function goTo(page: Page, entry: string): Promise<void> {
  await page.press('Menu');
  await page.press(entry);
  await page.idle();
}

/** Brings a job's card to the screen. The modern agenda shows that of one job, which is picked from those of the day. */
export async function showCard(page: Page, job: number): Promise<void> {
  const inDay = () => page.all(`.day-event[data-id="${assignment(job)}"]`)[0];
  await page.until(`job ${job}`, () => cardOf(page, assignment(job)) ?? inDay());
  if (!cardOf(page, assignment(job))) await page.tap(`job ${job} in its day`, inDay);
  await page.until(`card of job ${job}`, () => cardOf(page, assignment(job)));
}
export async function tapJob(page: Page, job: number): Promise<void> {
  const card = () => cardOf(page, assignment(job));
  await showCard(page, job);
  await page.tap(`card of job ${job}`, () =>
    page.all('button', card()).find((button) => card() && page.isCalled(button, /^\d+ \| \d+$/)),
  );
}
export function statusButton(page: Page, job: number): Element | undefined {
  const card = cardOf(page, assignment(job));
  return card && page.all('button.status', card)[0];
}
/** Opens the menu of the steps that a job's card offers, and takes one. */
export async function tapStatus(page: Page, job: number, step?: string): Promise<void> {
  await showCard(page, job);
  await page.tap(`status of job ${job}`, () => statusButton(page, job));
  if (step) await page.press(step);
}
/** Takes such a step, and answers all that is asked for it. Gives what was asked. */
export async function choose(page: Page, job: number, step: string): Promise<string[]> {
  await tapStatus(page, job, step);
  return answerAll(page);
}
/** Has the agenda ask the server again, and waits for what follows. */
export async function refresh(day: Day, minutes = 1): Promise<void> {
  await day.page.press('More');
  await day.page.press('Refresh');
  await day.pass(minutes);
}

/** Opens a job's form. A phone shows the job's cards first, and the form in their place. */
export async function tapForm(page: Page, job: number): Promise<void> {
  await tapJob(page, job);
  if (page.screen === 'phone') await page.tap('its order', () => page.all('.entity-card > button')[0]);
}
/** Shows another tab of the open form. */
export async function pressTab(page: Page, tab: string): Promise<void> {
  // What was typed when the app was killed is there again, and locks the tabs until it is given up. A form that could not
  // be read says so, and is asked for again.
  for (let tries = 0; tries < 10; tries++) {
    const shown = await page.until(`tab "${tab}"`, () => readyButton(page, [tab, 'Cancel', 'Reload']));
    if (shown === tab) break;
    await page.press(shown);
    await answerAll(page);
  }
  await page.press(tab);
}
/** Opens a job's form at one of its tabs, and waits for no answer. */
export async function tapTab(page: Page, job: number, tab: string): Promise<void> {
  await tapForm(page, job);
  await pressTab(page, tab);
}
export async function openTab(page: Page, job: number, tab: string): Promise<void> {
  await tapTab(page, job, tab);
  await page.idle();
}

/**
 * Sends what waits of the open job. The buttons in its head come a moment after its tabs, with the server's word on it. An edit
 * that the end of the app has cut off goes on then, and is given up.
 */
export async function sendJob(page: Page): Promise<void> {
  const button = () => readyButton(page, ['More', 'Cancel']);
  while ((await page.until("job's buttons", button)) === 'Cancel') {
    await page.press('Cancel');
    await answerAll(page);
  }
  if (page.named('button', 'Send')) await page.press('Send');
}

/** The form's own Save. The word also stands in what the office says of a refused line, which is a button too. */
export const saveButton = (page: Page): Element | undefined =>
  page.all('button').find((each) => page.isCalled(each, 'Save'));

/** Saves the open form, whatever is asked on the way. It has closed when its Save is gone. */
export async function save(page: Page): Promise<void> {
  await page.press('Save');
  await answerAll(page);
  await page.until('end of the form', () => !saveButton(page));
}

/** Types hours of labour into a new time report, from a job's open tab "Time". */
export async function typeHours(page: Page, hours: string): Promise<void> {
  await page.press('Add');
  await page.pick('Type', 'Labor, hours');
  await page.enter('Labor time', hours);
}
export async function reportHours(page: Page, hours: string): Promise<void> {
  await typeHours(page, hours);
  await save(page);
}

/** Orders a part that the search has found. Its form asks for the delivery, which one from the van doesn't need. */
export async function beginPurchase(page: Page, item: string): Promise<void> {
  await page.tap('line type', () =>
    page.all('[role=combobox]').find((each) => page.text(each) === 'From stock'),
  );
  await page.press('Purchase to warehouse');
  await page.press(`Add: ${item}`);
  await page.until('form', () => page.named('input, textarea', 'Remark'));
}

/** Fills in the open service report with these words. */
export async function describeRepair(page: Page, words: string, notes = words): Promise<void> {
  await page.pick('Symptom', 'Leak');
  await page.pick('Action', 'Part changed');
  await page.enter('Symptom in words', words);
  await page.enter('Repair notes', notes);
  await page.press('Work done on');
  await page.press('OK');
}

/** Signs the open job as its technician. */
export async function signOff(page: Page): Promise<void> {
  await page.press('More');
  await page.press('Technician signature');
  await page.sign();
  await page.press('OK');
}

/** Prints the open job's work order, and answers what is asked for that. Gives what that was. */
export async function printWorkOrder(page: Page, email = ''): Promise<string[]> {
  await page.press('More');
  for (const name of ['Send paperwork', 'Work order', 'Go on']) await page.press(name);
  if (email) await page.enter('E-mail', email);
  await page.press('Send');
  return answerAll(page);
}
