// A job that the technician ends while something of it stands typed: in the open form, or since the app was ended.
import type { Script } from 'node:vm';
import { assignment, element, elementValue } from 'tavrin-server/data/keys';
import { mara } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import type { DemoServer } from 'tavrin-server/server';
import { Day } from './Day';
import { fileReport } from './fileReport';
import { answerAll, cardOf, choose, describeRepair, goHome, openTab, save, tapJob, typeHours } from './hands';
import { allowAnyTime } from './hours';
import type { Page } from './Page';

const JOB = 2;
/**
 * Narrows a query of the office's records to this job; each entry adds what marks its own record.
 */
const OF_JOB = { ServiceAssignmentID: assignment(JOB) };

/** The steps that end a job for its technician, each with the status before it. */
const ENDS = [
  ['Finish work', statusList.WorkStarted],
  ['Sign off the job', statusList.WorkCompleted],
  ['Decline', statusList.Accepted],
  ['Give to a colleague', statusList.Accepted],
] as const;

/**
 * One way of typing something into the job. The calls build on each other: type leaves the form
 * open and unsaved, find leads back to it after the app was opened anew, save needs that form in
 * front, and saved is read once everything has been sent.
 */
interface Entry {
  /** Types it, and saves nothing. */
  type(page: Page, words: string): Promise<void>;
  /** Finds it again in its tab. The job's own form opens by itself. */
  find?(page: Page): Promise<void>;
  save(page: Page): Promise<void>;
  /** Gives the office's records of it. */
  saved(server: DemoServer, words: string): readonly unknown[];
}
/**
 * Serves as find for the entries whose form opens with Add: after "Show me" the tab is in front,
 * and the form still has to be opened.
 */
const add = (page: Page) => page.press('Add');

const ENTRIES: Readonly<Record<string, Entry>> = {
  hours: {
    async type(page) {
      await openTab(page, JOB, 'Time');
      await typeHours(page, '0.07');
    },
    find: add,
    save,
    // The words can't mark this record, so its length does. A record of 0.1167 hours gives 7.002
    // and counts as 7 minutes; 0.07 taken as a decimal fraction would give 4.2 and not be found.
    saved: ({ store }) =>
      store
        .table('ServiceAssignmentReportedTime')
        .where(OF_JOB)
        .filter(({ LaborRunTimeHrs }) => Math.round(Number(LaborRunTimeHrs) * 60) === 7),
  },
  cost: {
    async type(page, words) {
      await openTab(page, JOB, 'Costs');
      await page.press('Add');
      await page.pick('Item number', 'PARKING');
      await page.enter('Quantity', '1');
      await page.enter('Remark', words);
    },
    find: add,
    save,
    saved: ({ store }, Remark) => store.table('ServiceLine').where({ ...OF_JOB, Remark }),
  },
  cart: {
    // This only fills the cart. Nothing is put on the job until save presses "Add to the job".
    async type(page) {
      await openTab(page, JOB, 'Material');
      await page.press('Add');
      await page.enter('Search', 'SEAL-12');
      await page.press('Go');
      await page.press('Add: SEAL-12');
      await answerAll(page);
    },
    find: add,
    async save(page) {
      await page.press('My cart');
      await page.press('Add to the job');
      await save(page); // it is in the van, and reported as used at once
    },
    saved: ({ store }) => store.table('ServiceLine').where({ ...OF_JOB, ProductNo: 'SEAL-12' }),
  },
  'service report': {
    async type(page, words) {
      await openTab(page, JOB, 'Service report');
      await page.press('Edit');
      await describeRepair(page, words);
    },
    save,
    // The report is a text on the job's own record, so this finds one record or none, never two.
    saved: ({ store }, ServiceErrorSymptomText) =>
      store.table('ServiceAssignment').where({ PrimaryKey: assignment(JOB), ServiceErrorSymptomText }),
  },
};

/** Lets the job take its next step whatever is reported of it. */
function prepareFor(Status: number) {
  return (server: DemoServer): void => {
    allowAnyTime(server);
    fileReport(server, JOB);
    // The job has to start in the status from which the step is offered, and endWithEntries later
    // tells by this same status whether the step was taken.
    server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(JOB), Status });
    for (const [task, ReportedValue] of [
      [201, '0'],
      [202, 'Yes'],
    ] as const)
      server.store
        .table('ServiceAssignmentElementValue')
        .save({ PrimaryKey: elementValue(task), ReportedValue });
  };
}

/**
 * With four entries and four steps, 16 seeds in a row meet each pair once.
 */
export const SEEDS_OF_ENDED_JOBS = Object.keys(ENTRIES).length * ENDS.length;

export async function endWithEntries(seed: number, app: Script): Promise<void> {
  const names = Object.keys(ENTRIES);
  const name = names[seed % names.length] ?? '';
  const { type, find, save: saveEntry, saved } = ENTRIES[name] as Entry;
  // The remainder chooses the entry and the quotient the step: seed 6 gives 6 % 4 = 2, the cart,
  // and 6 / 4 rounded down = 1, "Sign off the job".
  const [step, before] = ENDS[Math.floor(seed / names.length) % ENDS.length] ?? ENDS[0];
  // The cart is always tried on a tablet. The quotient is added because the number of entries is
  // even: by the seed's parity alone, an entry would have the same screen with every step. Hours,
  // at seeds 0, 4, 8 and 12, get the sums 0, 5, 10 and 15, and so change between tablet and phone.
  const isTablet = name === 'cart' || (seed + Math.floor(seed / names.length)) % 2 === 0;
  const day = await Day.begin(seed, app, {
    screen: isTablet ? 'tablet' : 'phone',
    settings: {
      hidedatepickeronstatuschange: 'true',
      techniciansignaturemandatory: 'false',
      customersignaturemandatory: 'false',
    },
    prepare: prepareFor(before),
  });
  const { dice, server } = day;
  const words = `typed ${seed}`;
  const isSaved = dice.chance(0.6);
  try {
    day.note(`${name}, "${step}", ${isSaved ? 'saved' : 'given up'}`);
    await type(day.page, words);
    await day.device.advance(1_000);
    // Where the open form shows a status button, the step may be tried over the unsaved entry. It
    // must be refused, and the form stays open for the save below.
    const button = day.page.all('button.status')[0];
    if (button && dice.chance(0.5)) {
      await day.page.tap('status', () => button);
      await day.page.press(step);
      await day.page.see('Save it first');
      await day.page.press('Close');
    } else {
      await day.reopen();
      if (find && dice.chance(0.5)) await tapJob(day.page, JOB);
      await day.page.idle();
      // Looks the card up at each call, so that the tap gets the one on the page at that moment.
      const card = () => cardOf(day.page, assignment(JOB));
      await day.page.tap('status', () => day.page.all('button.status', card())[0]);
      await day.page.press(step);
      await day.page.see('You have typed something for this job');
      if (isSaved) {
        await day.page.press('Show me');
        await find?.(day.page);
      } else await day.page.press('Discard');
    }
    // By now the entry's form is in front again on either way, unless it is to be given up.
    if (isSaved) await saveEntry(day.page);
    else day.note(String(await answerAll(day.page)));
    await goHome(day.page);
    // Giving the job away may show in its user instead of its status, so either change counts. A
    // record that is gone counts too, as its missing status differs from the one before.
    const isEnded = () => {
      const own = server.store.table('ServiceAssignmentElement').get(element(JOB));
      return own?.Status !== before || own.CRMUserID !== mara;
    };
    await day.pass(2);
    if (!isEnded()) {
      // The step was refused or put off, so it is taken again. The entry is settled by now, and a
      // further question about typed things is an error.
      const asked = await choose(day.page, JOB, step);
      day.note(String(asked));
      if (asked.some((question) => question.includes('have typed'))) throw new Error('Asked once more');
    }
    await day.pass(5);
    // A saved entry must be there exactly once and a discarded one not at all, so both a loss and
    // a double sending fail here.
    const count = saved(server, words).length;
    if (!isEnded() || count !== Number(isSaved))
      throw new Error(`${isEnded() ? 'Ended' : 'Not ended'}, and the office has the entry ${count} times`);
  } catch (error) {
    throw day.blame(String((error as Error).stack));
  }
}
