// What the technician corrects in records that stand already, while others work on them too.
import { mara } from 'tavrin-server/data/people';
import type { Day, Deed } from './Day';
import { answerAll, goTo, openTab, save, saveButton, shownJobs } from './hands';
import { materialUse } from './materialUse';
import { PLENTY } from './officeWork';
import { hoursOf } from './steps';

const LABOR = 'Labor, hours';
/** The demo's jobs that have material to begin with. */
const WITH_MATERIAL = [2, 3, 4];
const rowsIn = ({ page }: Day, words: string): Element[] =>
  page.all('[data-row]').filter((row) => page.text(row).includes(words));
export const keyOf = (row: Element): string => (row.getAttribute('data-row') ?? '').toUpperCase();

/** Opens a row's record. False: it can't be changed, since it was submitted, or the office has deleted it. */
export async function openRow({ page, office }: Day, key: string): Promise<boolean> {
  await page.tap('row', () => page.all(`[data-row="${key}" i] button`)[0]);
  await page.idle();
  return !office.hasDeleted(key) && saveButton(page) !== undefined;
}

/** Changes the hours of a report, which then replace what was reported before. */
async function correctTime(day: Day): Promise<void> {
  const { page, dice, server } = day;
  const job = day.pickJob(shownJobs(page));
  await openTab(page, job, 'Time');
  const reports = server.store.table('ServiceAssignmentReportedTime');
  const isOwn = (row: Element) => (reports.get(keyOf(row))?.TechnicianCRMUserID ?? mara) === mara;
  const rows = rowsIn(day, LABOR).filter(isOwn);
  if (!rows.length) return;
  const row = dice.pick(rows);
  const key = keyOf(row);
  const before = day.deeds.filter(
    ({ job: other, words }) => other === job && words && page.text(row).includes(words),
  );
  const minutes = day.nextNumber();
  const value = minutes / 60;
  if (!(await openRow(day, key))) return;
  day.meanwhile();
  await page.enter('Labor time', `0.${String(minutes).padStart(2, '0')}`);
  for (const deed of before) deed.isKept = false;
  const deed = day.begins({
    what: `${minutes} min in place of others on job ${job}`,
    ...{ place: `time ${job}`, job, words: hoursOf(minutes), tab: 'Time', row: key, value },
    timesAtOffice: day.office.timesIn('ServiceAssignmentReportedTime', key, 'LaborRunTimeHrs', value),
  });
  await save(page);
  deed.keep();
}

const jobWithMaterial = (day: Day): number => {
  const jobs = shownJobs(day.page);
  const known = jobs.filter((job) => WITH_MATERIAL.includes(job));
  return day.pickJob(known.length ? known : jobs);
};
/** What is entered on a closed line goes back to the warehouse. */
const usedOn = (day: Day, job: number, row: Element, entered: number): Omit<Deed, 'isKept'> =>
  materialUse(day, job, keyOf(row), day.page.text(row).includes('Done') ? -entered : entered);

/** Writes a remark on a line of material, or how much of it was used. */
async function correctLine(day: Day): Promise<void> {
  const { page, dice } = day;
  const job = jobWithMaterial(day);
  await openTab(page, job, 'Material');
  const rows = rowsIn(day, 'Needed').filter(
    (row) => !/Picked by the warehouse|Being ordered/.test(page.text(row)),
  );
  if (!rows.length) return;
  const row = dice.pick(rows);
  const key = keyOf(row);
  const number = day.nextNumber();
  const used = usedOn(day, job, row, number);
  const remark = `remark ${number}.`;
  const isRemark = dice.chance(0.5);
  if (!(await openRow(day, key))) return;
  day.meanwhile();
  const before = (page.named('textarea', 'Remark') as HTMLTextAreaElement).value;
  for (const deed of isRemark && before ? day.deeds : []) if (deed.what.includes(before)) deed.isKept = false;
  const quantity = page.named('input', 'Give back') ? 'Give back' : 'Used';
  await page.enter(isRemark ? 'Remark' : quantity, isRemark ? remark : String(number));
  const remarked = {
    what: `${remark} on a line of job ${job}`,
    ...{ place: `Remark ${key}`, clears: `Remark ${key}`, job, row: key },
    timesAtOffice: day.office.timesIn('ServiceLine', key, 'Remark', remark),
  };
  const deed = day.begins(isRemark ? remarked : used);
  await save(page);
  deed.keep();
}

const rowOf = (input: Element): Element => input.closest('[data-row]') as Element;

/** Types into the list how much of a material was used. Its Save also reports what the other rows propose. */
async function useInList(day: Day): Promise<void> {
  const { page, dice } = day;
  const job = jobWithMaterial(day);
  await openTab(page, job, 'Material');
  if (!page.named('button', 'Edit')) return;
  await page.press('Edit');
  day.meanwhile();
  await page.idle();
  const inputs = rowsIn(day, 'Needed').flatMap((row) => page.all('input', row).filter(page.isReady));
  const plenty = inputs.filter((input) => page.text(rowOf(input)).includes(`Needed ${PLENTY} `));
  if (!plenty.length) return;
  await page.type(dice.pick(plenty) as HTMLInputElement, String(day.nextNumber()));
  const deeds = inputs
    .map((input) => usedOn(day, job, rowOf(input), Number((input as HTMLInputElement).value)))
    .filter(({ value }) => value) // a closed line proposes nothing
    .map((deed) => day.begins(deed));
  await page.press('Save');
  await answerAll(page);
  await page.until('end of the edit', () => page.named('button', 'Edit'));
  for (const deed of deeds) deed.keep();
}

async function refresh({ page }: Day): Promise<void> {
  await goTo(page, 'My Agenda');
  await page.press('More');
  await page.press('Refresh');
  await answerAll(page);
}

export const CORRECTING_STEPS = [
  [4, correctTime],
  [4, correctLine],
  [3, useInList],
  [1, refresh],
] as const;
