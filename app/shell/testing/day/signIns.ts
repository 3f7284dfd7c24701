// Days on which it matters how the technician has signed in.
import type { Script } from 'node:vm';
import type { Day } from './Day';
import { answerAll, openTab } from './hands';
import { type KindOfDay, liveThrough } from './liveThrough';
import { isFiledUnder } from './signing';
import { changeStatus, SIGNING_STEPS, STEPS, type Steps } from './steps';

/** The job whose machine has papers at the document server, and one of them. */
const [JOB, PAPER] = [3, 'How to change the seal'];
const TOLD_MS = 3_000;

async function readPapers(day: Day): Promise<void> {
  const { page, device } = day;
  const isGoodNetwork = day.network === day.usualNetwork;
  await openTab(page, JOB, 'Details');
  await page.press('Documents');
  await device.advance(TOLD_MS);
  const isGood = isGoodNetwork && device.isRunning; // a killed app says nothing more
  if (isGood && !page.text().includes(PAPER)) day.breaks(`The documents of job ${JOB}: ${page.text()}`);
  await answerAll(page);
}

async function attachPhoto(day: Day): Promise<void> {
  const { page, server } = day;
  const words = `photo ${day.nextNumber()}.`;
  await openTab(page, JOB, 'Details');
  await page.press('More');
  await page.press('Attach file');
  await page.attach(new File([words], `${words}txt`, { type: 'text/plain' }));
  await page.enter('Comment', words);
  const documents = server.store.table('Document');
  const isOfJob = isFiledUnder(day, JOB);
  const deed = day.begins({
    what: words,
    timesAtOffice: () =>
      documents
        .all()
        .filter(isOfJob)
        .filter((each) => JSON.stringify(each.attributes).includes(words)).length,
  });
  await page.press('Send');
  await answerAll(page);
  deed.keep();
}

const signInAgain = (day: Day): Promise<void> => day.signInAgain();

/** A while in which tokens expire. */
const haveLunch = (day: Day): Promise<void> => day.pass(60);

/** The jobs that are signed stay as they are. */
const SIGNED_IN_STEPS: Steps = [
  ...STEPS.filter(([, take]) => take !== changeStatus),
  ...SIGNING_STEPS,
  [4, readPapers],
  [3, attachPhoto],
  [3, signInAgain],
  [4, haveLunch],
];

/** The ways of signing in. Whoever comes by the gateway may have another name there, and other ways to the documents. */
const WAYS: readonly Pick<KindOfDay, 'isByGateway' | 'settings'>[] = [
  {},
  { isByGateway: true },
  { isByGateway: true, settings: { userdomain: 'example.com' } },
  { isByGateway: true, settings: { documentclient: '1' } },
  { isByGateway: true, settings: { documentsbeside: '1' } },
];
const TROUBLES: readonly KindOfDay['faults'][] = [
  [],
  ['the app is killed', 'there is no network'],
  ['answers are lost', 'answers are late'],
  ['the network refuses everybody'],
];
const DAYS: readonly KindOfDay[] = TROUBLES.flatMap((faults) =>
  WAYS.map((way) => ({ ...way, faults, steps: SIGNED_IN_STEPS })),
);
export const SEEDS_OF_ALL_SIGN_INS = DAYS.length;

export const liveSignedIn = (seed: number, app: Script): Promise<void> => liveThrough(seed, app, DAYS);
