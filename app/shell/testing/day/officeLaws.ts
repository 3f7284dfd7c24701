import { assignment } from 'tavrin-server/data/keys';
import { keyOf } from './correcting';
import type { Day, Deed } from './Day';
import { goHome, openTab, shownJobs } from './hands';

/** Whether it was kept, and nothing that came later has taken its place. */
const stands = ({ deeds }: Day, deed: Deed): boolean =>
  deed.isKept &&
  !(deed.place && deeds.slice(deeds.indexOf(deed) + 1).some(({ clears }) => clears === deed.place));
/** Whether the device has to show it without a network. */
const isDue = (day: Day, deed: Deed): boolean =>
  stands(day, deed) && !(deed.row && day.office.hasDeleted(deed.row));

/** Looks without a network at what was reported on a job. */
async function lookFor(day: Day, job: number): Promise<void> {
  const { page, deeds } = day;
  const due = deeds.filter((deed) => deed.job === job && deed.words && deed.tab && isDue(day, deed));
  for (const tab of new Set(due.map((deed) => deed.tab ?? ''))) {
    await openTab(page, job, tab);
    for (const { what, words = '', row } of due.filter((deed) => deed.tab === tab)) {
      const place = row ? page.all(`[data-row="${row}" i]`)[0] : page.body;
      const shown = place ? page.text(place) : 'nothing';
      const typed = page.all('input, textarea').map((field) => (field as HTMLInputElement).value);
      if (!shown.includes(words) && !typed.some((text) => text.includes(words)))
        day.breaks(`Without a network the device does not show ${what}, but ${shown.slice(-600)}`);
    }
    await goHome(page);
  }
}

/** Without a network the device shows all that the technician has reported. */
export async function lookWithoutNetwork(day: Day): Promise<void> {
  const { device, page, jobs, network } = day;
  device.setConnection('none');
  day.network = () => Promise.reject(new TypeError('Failed to fetch'));
  for (const job of shownJobs(page).filter((shown) => jobs.has(shown))) await lookFor(day, job);
  day.network = network;
  device.setConnection('wifi');
}

const WORDS: Readonly<Record<string, readonly string[]>> = {
  Details: ['Description'],
  'Service report': ['ServiceErrorSymptomText', 'ServiceErrorCauseText'],
};
/** What the device has kept stands there first, and then what the office answers. */
const ANSWERED_MS = 1_000;
const LISTS = ['Time', 'Material'];

/**
 * Whether the device brings back a record that the office has deleted. One in which something was entered that had not
 * arrived by then stays, and says why that was refused, until the technician gives it up. To hand hours in enters something.
 */
function isBroughtBack(day: Day, row: Element, isHandedIn: boolean): boolean {
  const { office, page, deeds } = day;
  const key = keyOf(row);
  const isRefused = () =>
    page.text(row).includes('The office has deleted this entry') &&
    (isHandedIn ||
      deeds.some((deed) => deed.row === key && stands(day, deed) && !office.wasDeletedToo(deed)));
  return office.hasDeleted(key) && !isRefused();
}

/** A job that is opened with a network shows the words that the office has, and nothing that was deleted there. */
async function lookForOffice(day: Day, job: number): Promise<void> {
  const { page, device, server, breaks } = day;
  for (const [tab, columns] of Object.entries(WORDS)) {
    await openTab(page, job, tab);
    await device.advance(ANSWERED_MS);
    const record = server.store.table('ServiceAssignment').get(assignment(job));
    for (const column of columns)
      if (!page.text().includes(String(record?.[column] ?? '')))
        breaks(`Job ${job} does not show ${column} "${record?.[column]}"`);
    await goHome(page);
  }
  for (const list of LISTS) {
    await openTab(page, job, list);
    await device.advance(ANSWERED_MS);
    const isHandedIn = list === 'Time' && day.jobsHandedIn.has(job);
    const deleted = page.all('[data-row]').find((row) => isBroughtBack(day, row, isHandedIn));
    if (deleted) breaks(`${list} of job ${job} shows ${keyOf(deleted)}, which the office has deleted`);
    await goHome(page);
  }
}

/** What the device shows in the end, first without a network and then with one. */
export async function wronglyShown(day: Day): Promise<string | undefined> {
  const { page, jobs } = day;
  await goHome(page);
  await lookWithoutNetwork(day);
  for (const job of shownJobs(page).filter((shown) => jobs.has(shown)))
    if (!day.broken) await lookForOffice(day, job);
  return day.broken;
}
