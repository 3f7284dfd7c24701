// Days on which jobs are downloaded again and again: in bad networks, left on the way, with work that comes meanwhile.
import type { Script } from 'node:vm';
import { StatusType } from 'tavrin-common/common/constants';
import { assignment, element, other } from 'tavrin-server/data/keys';
import { mara } from 'tavrin-server/data/people';
import type { DemoServer } from 'tavrin-server/server';
import { Day } from './Day';
import { answerAll, cardOf, goHome, goTo, openTab, shownJobs } from './hands';

const MINUTE_MS = 60_000;
/** The jobs that the office may give to somebody else, and give back. */
const DISPATCHED = [3, 8, 9];
/** What a tab says of which the device lacks something. */
const LACKS = /could not be|Error Loading|not on the device/i;
const OF_NETWORK =
  /(Offline|The office cannot be reached)\. Your changes are kept until they are sent\.|Send ?/g;

type Deed = (day: Day) => Promise<void>;

async function download({ page }: Day): Promise<void> {
  await page.press('More');
  await page.press('Download jobs');
  await page.press('Download');
}

/** Answers what is asked, and leaves the choice of what to download. */
async function leaveChoice({ page }: Day): Promise<void> {
  await answerAll(page);
  if (page.named('button', 'Download')) await page.press('Back');
  await goHome(page);
}

const DEEDS: Readonly<Record<string, Deed>> = {
  async 'a download in a bad network'(day) {
    const { dice, device } = day;
    const until = device.now + dice.pick([2_000, 20_000, 2 * MINUTE_MS]);
    const answer = dice.pick([
      () => new Response('<html>Not found</html>', { status: 404 }),
      () => Response.json({ Title: 'Out of order' }, { status: 500 }),
      () => {
        throw new TypeError('Failed to fetch');
      },
    ]);
    const share = dice.pick([0.1, 1]);
    day.network = async (request, send) =>
      device.now < until && dice.chance(share) ? answer() : send(request);
    await download(day);
    await day.pass(3);
    day.walkOn();
  },
  async 'a download that is left'(day) {
    const { dice } = day;
    day.network = async (request, send) => {
      await day.device.wait(200);
      return send(request);
    };
    await download(day);
    await day.page.press('Back');
    await goTo(day.page, 'Customers');
    await day.pass(dice.below(3));
    day.walkOn();
  },
  async 'work that comes or goes'({ server, dice }) {
    const PrimaryKey = element(dice.pick(DISPATCHED));
    const elements = server.store.table('ServiceAssignmentElement');
    elements.save({ PrimaryKey, CRMUserID: elements.get(PrimaryKey)?.CRMUserID === mara ? other(1) : mara });
  },
  async 'a refresh of the agenda'({ page }) {
    await page.press('More');
    await page.press('Refresh');
  },
  'a while': (day) => day.pass(20), // a download that was cut off begins anew after it
  'a start': (day) => day.reopen(),
};

/** Gives what each tab of the job says. */
async function tabsOf(day: Day, job: number): Promise<Record<string, string>> {
  const { page, device } = day;
  await openTab(page, job, 'Details');
  const names = page.all('[role=tab]').map((tab) => page.text(tab));
  const said: Record<string, string> = {};
  for (const name of names) {
    await page.press(name);
    await device.advance(3_000);
    await answerAll(page);
    said[name] = page.text(page.all('[role=tabpanel]')[0]).replace(OF_NETWORK, '');
  }
  await goHome(page);
  return said;
}

/** The inspection that the office has withdrawn leaves its job once that is confirmed. */
const withoutNotice = ({ store }: DemoServer): void =>
  void store
    .table('ServiceAssignmentElement')
    .save({ PrimaryKey: element(104), Status: StatusType.Cancelled });

/** After such a day each job that is marked as available offline has all its tabs without a network. */
export async function takeAlong(seed: number, app: Script): Promise<void> {
  const day = await Day.begin(seed, app, {
    screen: 'tablet',
    // The agenda reads nothing ahead: all is left to the download.
    features: { EnableControlsForCalendarFiltersInRetrievingAdditionalData: true },
    settings: { stopfetchingdataafterfilterresult: 'TRUE' },
    prepare: withoutNotice,
  });
  const { dice, device } = day;
  try {
    await day.pass(1);
    for (let deeds = 0; deeds < 5; deeds++) {
      const name = dice.pick(Object.keys(DEEDS));
      day.note(name);
      await DEEDS[name]?.(day);
      await leaveChoice(day);
    }
    await day.pass(5);
    for (const list of ['Customers', 'My Agenda']) await goTo(day.page, list); // which reads the agenda anew
    await day.pass(1);
    await leaveChoice(day);
    const isGood = dice.chance(0.5);
    day.note(`at last a download in a ${isGood ? 'good' : 'bad'} network`);
    if (isGood) {
      await download(day);
      await day.page.see('Done');
    } else await DEEDS['a download in a bad network']?.(day);
    await leaveChoice(day);
    const marked = shownJobs(day.page).filter(
      (job) => day.page.all('.offline-mark', cardOf(day.page, assignment(job))).length,
    );
    day.note(`marked: ${marked}`);
    if (isGood && marked.length < shownJobs(day.page).length)
      throw new Error('Not every job was taken along');
    for (const job of marked.filter((one) => DISPATCHED.includes(one)).slice(0, 2)) {
      device.setConnection('none');
      const offline = await tabsOf(day, job);
      device.setConnection('wifi');
      const online = isGood ? await tabsOf(day, job) : offline;
      for (const [tab, words] of Object.entries(offline))
        if (LACKS.test(words) || words !== online[tab])
          throw new Error(`Job ${job}, ${tab}, says offline:\n  ${words}\nand online:\n  ${online[tab]}`);
    }
  } catch (error) {
    throw day.blame(String((error as Error).stack));
  }
}
