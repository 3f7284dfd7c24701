// A part of which more is used all day, or given back, and an office that refuses that at times and books it whenever it likes.
import { line } from 'tavrin-server/data/keys';
import type { DemoServer } from 'tavrin-server/server';
import type { Fields } from 'tavrin-server/store/Table';
import { requestStatus } from 'tavrin-server/writes/BackOffice';
import type { Day } from './Day';
import { answerAll, goHome, openTab, save, sendJob } from './hands';
import { PLENTY } from './officeWork';

const [JOB, OIL] = [3, line(304)];
const REASON = 'Once more';

/** What the office has taken over and not booked yet. The next quantity that it takes over is in place of that. */
const taken = new WeakMap<DemoServer, number>();

const begin = (values: Fields) => (server: DemoServer) => {
  const [lines, log] = [server.store.table('ServiceLine'), server.store.table('ORREXRequestTable')];
  lines.save({ PrimaryKey: OIL, Qty: PLENTY, ...values });
  const [saveLine, saveRequest] = [lines.save.bind(lines), log.save.bind(log)];
  /** What was reported last, and the office has not taken over yet, or has refused. */
  let told: number | undefined;
  // What is used of a finished line, above 0, the office says itself.
  const isTold = (quantity: unknown) => values.LineStatus !== 90 || Number(quantity) <= 0;
  lines.save = (changes) => {
    const { PrimaryKey, UsedQty } = changes;
    if (PrimaryKey.toUpperCase() === OIL && 'UsedQty' in changes && isTold(UsedQty)) told = Number(UsedQty);
    return saveLine(changes);
  };
  log.save = (changes) => {
    const request = saveRequest(changes);
    const isTaken = request.Key === OIL && changes.RequestStatus === requestStatus.completed;
    if (isTaken && told !== undefined) {
      taken.set(server, told);
      told = undefined;
    }
    return request;
  };
};
/** The part is still needed, or its line is finished, and what is entered goes back to the stock. */
export const beginUse = begin({ LineStatus: 20, UsedQty: 0, ReportedQty: 0 });
export const beginReturns = begin({ LineStatus: 90, UsedQty: PLENTY, ReportedQty: PLENTY });

const reportedIn = ({ store }: DemoServer): number =>
  Number(store.table('ServiceLine').get(OIL)?.ReportedQty);

function book({ server, note }: Day): void {
  const quantity = taken.get(server) ?? 0;
  taken.delete(server);
  if (!quantity) return;
  const ReportedQty = reportedIn(server) + quantity;
  server.store.table('ServiceLine').save({ PrimaryKey: OIL, ReportedQty });
  note(`the office books ${quantity}: ${ReportedQty}`);
}
export function officeBooks(day: Day, lost = OIL): void {
  if (lost.includes(OIL) && day.dice.chance(0.3)) book(day);
}

const enteredIn = ({ deeds }: Day): number => deeds.reduce((sum, { value }) => sum + Number(value), 0);

/** Uses some more, or gives more back, and enters what the app asks for: all that is not booked yet. */
async function enterMore(day: Day): Promise<void> {
  const { page, dice } = day;
  const row = () => page.all(`[data-row="${OIL}" i]`)[0];
  const isInList = dice.chance(0.5);
  await openTab(page, JOB, 'Material');
  if (isInList) await page.press('Edit');
  else await page.tap('oil', () => page.all('button', row())[0]);
  const names = isInList ? ['OIL-1'] : ['Used', 'Give back'];
  const find = () =>
    names.map((name) => page.named('input', name)).find(Boolean) as HTMLInputElement | undefined;
  const field = await page.until('field', find);
  await page.idle();
  const said = page.text(isInList ? row() : undefined);
  const [, entered] = /([\d.]+) (?:is entered|goes back) already/.exec(said) ?? [];
  const [, booked] = /([\d.]+) is booked already/.exec(said) ?? [];
  const isRefused = said.includes(REASON) || said.includes('no quantity of 13');
  // Where a remark alone was refused, the list may propose what is open, which is more than was ever entered. Any other number
  // is what the technician reads as refused, also where the office has taken it over since: his next one takes its place.
  const refused = isRefused && Number(field.value) <= enteredIn(day) ? field.value : 0;
  const before = Math.abs(Number(entered ?? (booked ? enteredIn(day) - Number(booked) : refused)));
  const more = 1 + dice.below(3);
  day.meanwhile();
  await page.type(field, String(before + more));
  day.meanwhile();
  await page.press('Save');
  const what = `${more} more than ${before} in the ${isInList ? 'list' : 'form'}`;
  day.begins({ what, value: more, timesAtOffice: () => 1 }).keep();
  await answerAll(page);
}

/** Writes on the part without a word about its quantity, which leaves with that all the same once it is corrected. */
async function writeRemark({ page, dice }: Day): Promise<void> {
  await openTab(page, JOB, 'Material');
  await page.tap('oil', () => page.all(`[data-row="${OIL}" i] button`)[0]);
  await page.enter('Remark', `Words ${dice.below(1_000)}`);
  await save(page);
}

async function upload({ page }: Day): Promise<void> {
  await openTab(page, JOB, 'Details');
  await sendJob(page);
  await answerAll(page);
}
async function uploadInVain(day: Day): Promise<void> {
  const failure = { kind: 'backOfficeFailed', text: REASON } as const;
  day.server.failures.order({ record: OIL, failure });
  await upload(day);
}

export const USING_STEPS = [
  [4, enterMore],
  [2, writeRemark],
  [1, upload],
  [2, uploadInVain],
] as const;

/** All that was entered is booked in the end, each part once. What was refused is mended before. */
export async function wronglyBooked(day: Day): Promise<string | undefined> {
  const { page, server } = day;
  const log = server.store.table('ORREXRequestTable');
  server.failures.clear();
  for (let tries = 0; tries < 9; tries++) {
    await upload(day);
    await day.pass(5);
    await goHome(page);
    if (!log.where({ Key: OIL, RequestStatus: requestStatus.failed }).length) break;
    await enterMore(day);
    await goHome(page);
  }
  book(day);
  const reported = reportedIn(server);
  const isReturned = server.store.table('ServiceLine').get(OIL)?.LineStatus === 90;
  const [entered, booked] = [enteredIn(day), isReturned ? PLENTY - reported : reported];
  return entered === booked ? undefined : `${entered} parts were entered, and ${booked} are booked`;
}
