// Mornings on which what the day's work goes by comes late, and what that work is then like.
import type { Script } from 'node:vm';
import { assignment } from 'tavrin-server/data/keys';
import { Day, type Options, type Send } from './Day';
import { answerAll, cardOf, goHome, goTo, openTab, reportHours } from './hands';

/** What the work goes by, and the addresses that tell it. */
const FACTS = {
  settings: /\/Navigation\/GetFieldServiceSetting/,
  features: /\/Feature\/GetFeatureList/,
  rights: /\/CRMUser\/EntityPermissionsForUser/,
  texts: /\/StringTable\/GetList/,
  menu: /\/Navigation\/StartMenu/,
  documents: /\/Navigation\/GUVSettings/,
  reporting: /\/ReportingSettings\/Get/,
  'as-built types': /\/GetAsBuiltUpdTransType/,
  'opportunity numbers': /\/Opportunity\/GetNumberSettings/,
  'application type': /\/Application\/GetApplicationType/,
  polling: /\/Navigation\/BaseDataSettings/,
  'status flow': /\/ServiceAssignment\/(GetStatusList|StatusFlow|RevertStatusFlow)/,
  'base data': /\/OfflineRequest\//,
  lists: /\/Filter\/FilterLayout/,
} as const;
type Fact = keyof typeof FACTS;
const ALL = Object.keys(FACTS) as Fact[];
const MANNERS: readonly (readonly [string, () => Response])[] = [
  ['fail with 500', () => Response.json({ Title: 'Out of order' }, { status: 500 })],
  ['are answered with {}', () => Response.json({})],
  ['fail with 503', () => new Response('', { status: 503 })],
  [
    'are lost',
    () => {
      throw new TypeError('Failed to fetch');
    },
  ],
];

type Manner = (typeof MANNERS)[number];

type Beginning = 'the first sign-in' | 'a sign-in' | 'a start';
/** How each day begins, and what is late then. */
const MORNINGS: readonly (readonly [Beginning, readonly Fact[]])[] = [
  ...ALL.map((fact) => ['a sign-in', [fact]] as const),
  ...(['settings', 'features', 'rights', 'lists'] as const).map(
    (fact) => ['the first sign-in', [fact]] as const,
  ),
  ['a start', ['features']],
  ['a start', ['rights', 'base data']],
  ['a start', ALL],
  ['a sign-in', ['settings', 'features', 'rights']],
  ['a sign-in', ALL],
  ['the first sign-in', ALL],
];
export const SEEDS_OF_ALL_MORNINGS = MORNINGS.length;

const MINUTE_MS = 60_000;
/** The app has asked for each fact again by then. */
const LATER_MIN = 30;

/** Keeps facts from the app: each request a few times, or all of them for some minutes. Gives those that never came. */
function keepBack(day: Day, facts: readonly Fact[], [manner, fail]: Manner): () => string[] {
  const { dice, device } = day;
  const times = dice.chance(0.5) ? 1 + dice.below(3) : undefined;
  const until = device.now + (1 + dice.below(10)) * MINUTE_MS;
  day.note(`${facts} ${manner} ${times ? `${times} times` : `until ${new Date(until).toISOString()}`}`);
  const failures = new Map<string, number>();
  const missing = new Set<string>();
  day.network = day.usualNetwork = async (request: Request, send: Send): Promise<Response> => {
    const { url } = request;
    if (!facts.some((fact) => FACTS[fact].test(url))) return send(request);
    const failed = failures.get(url) ?? 0;
    if (times ? failed < times : device.now < until) {
      failures.set(url, failed + 1);
      missing.add(url);
      return fail();
    }
    missing.delete(url);
    return send(request);
  };
  return () => [...missing].filter((url) => !FACTS.texts.test(url)); // those in the base data take their place
}

/** How work is done at a company. */
export type Company = Pick<Options, 'features' | 'settings' | 'rights'>;
/** What the work on a job is like: what may be done, what is asked, what is sent when. */
type Work = Readonly<Record<string, string>>;

/** What is another one each time, and may be. */
const MOMENT = /\w+ \d+, \d{4}( \d+:\d\d [AP]M)?|Hour\d+:Minute\d+|\d+ minute\(s\)/g;
/** What the app says where it doesn't know. */
const NOT_KNOWN =
  /(could not|cannot|can't) be (read|loaded|fetched)|not known|without it\?|not on the device/i;
const MENU = '.assignment-status-menu-options';
const CUSTOMER = 'Northgate Dairy';

async function workOn(day: Day, job: number): Promise<Work> {
  const { page, server, device } = day;
  const work: Record<string, string> = {};
  const note = (matter: string, words: string): void => {
    work[matter] = words.replace(MOMENT, '…');
  };
  const noteButtons = (matter: string): void => {
    const ready = page.all('button').filter(page.isReady);
    const names = ready.map((button) => page.text(button)).filter(Boolean);
    note(`what may be done with ${matter}`, NOT_KNOWN.exec(page.text())?.[0] ?? names.join());
  };
  const reports = server.store.table('ServiceAssignmentReportedTime');
  const noteReports = (when: string): void =>
    note(
      `time reports at the office ${when}`,
      `${reports.where({ ServiceAssignmentID: assignment(job) }).length}`,
    );

  await goTo(page, 'Customers');
  await page.press(CUSTOMER);
  await page.press('Sales leads');
  await page.idle();
  noteButtons('opportunities');
  await goHome(page);

  await openTab(page, job, 'Time');
  noteButtons('time');
  await reportHours(page, '0.10');
  await goHome(page);
  await day.pass(1);
  noteReports('after the first one');

  const status = () => page.all('button.status', cardOf(page, assignment(job)))[0];
  await page.tap(`status of job ${job}`, status);
  note('what may follow', page.text(await page.until('menu', () => page.all(MENU)[0])));
  await page.press('Start work');
  const asked = await answerAll(page);
  // A question for the time goes on with all hours and minutes.
  note('what is asked at the start', asked.map((question) => question.slice(0, 100)).join('; '));
  await device.advance(2_000);
  note('its status then', page.text(status()));
  await day.pass(1);
  noteReports('after the start');
  await openTab(page, job, 'Time');
  // Only the list knows what the office makes of hours that it has been sent.
  const isBooked = () => !page.text().includes('Being sent');
  await page.until('word of the office', isBooked, LATER_MIN * MINUTE_MS);
  note('what has been reported', page.text(page.all('[role=tabpanel]')[0]));
  await goHome(page);
  return work;
}

/** Job 2 has a safety check, the other one has none. */
const JOBS = [2, 14] as const;
const goodMornings = new Map<Company, Promise<readonly Work[]>>();
/** What the work on each job is like when all comes in time. */
function goodMorning(app: Script, company: Company): Promise<readonly Work[]> {
  const live = async (): Promise<readonly Work[]> => {
    const day = await Day.begin(1, app, company);
    await day.pass(1);
    const works: Work[] = [];
    for (const job of JOBS) works.push(await workOn(day, job));
    return works;
  };
  const known = goodMornings.get(company) ?? live();
  goodMornings.set(company, known);
  return known;
}

/** Says what is decided in another way than on a good morning. Where the app says that it doesn't know, it decides nothing. */
const differenceOf = (work: Work, good: Work): string | undefined =>
  Object.entries(work)
    .filter(([matter, words]) => words !== good[matter] && !NOT_KNOWN.test(words))
    .map(([matter, words]) => `${matter}:\n  ${words}\nand on a good morning\n  ${good[matter]}`)
    .join('\n') || undefined;

/** A day that begins without some of its facts. Its work is like that of a good morning, or says what is not known. */
export async function wakeUp(seed: number, app: Script, companies: readonly Company[]): Promise<void> {
  const place = (seed - 1) % MORNINGS.length;
  const turn = place + Math.floor((seed - 1) / MORNINGS.length); // each round gives a morning another company and manner
  const company = companies[turn % companies.length] as Company;
  const manner = MANNERS[turn % MANNERS.length] as Manner;
  const [beginning, facts] = MORNINGS[place] ?? ['a start', ALL];
  const good = await goodMorning(app, company);
  let day: Day | undefined;
  let missing = (): string[] => [];
  try {
    await Day.begin(seed, app, {
      ...company,
      wakeUp(begun) {
        day = begun;
        begun.note(`${beginning} at company ${companies.indexOf(company)}`);
        if (beginning === 'the first sign-in') missing = keepBack(begun, facts, manner);
      },
    });
    if (!day) return;
    if (beginning !== 'the first sign-in') {
      await day.pass(2);
      if (beginning === 'a sign-in') await day.signOut();
      missing = keepBack(day, facts, manner);
      await (beginning === 'a sign-in' ? day.signIn('mlind') : day.reopen());
    }
    const order = day.dice.chance(0.5) ? [0, 1] : [1, 0];
    for (const [index, place] of order.entries()) {
      if (index) await day.pass(LATER_MIN);
      await goHome(day.page);
      while (day.page.named('button', 'Reload')) {
        await day.pass(1);
        // The list may have been read by itself meanwhile.
        if (day.page.named('button', 'Reload')) await day.page.press('Reload');
        await day.page.idle();
      }
      const job = JOBS[place] as number;
      day.note(`work on job ${job}`);
      const wrong = differenceOf(await workOn(day, job), good[place] as Work);
      if (wrong) throw new Error(wrong);
    }
    const givenUp = missing();
    if (givenUp.length) throw new Error(`Never asked for again: ${givenUp.join('\n')}`);
  } catch (error) {
    throw day ? day.blame(String((error as Error).stack)) : error;
  }
}
