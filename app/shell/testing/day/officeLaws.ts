import { assignment } from 'tavrin-server/data/keys';
import type { Day, Deed } from './Day';
import { goHome, openTab, shownJobs } from './hands';

/** Whether the device has to show it: nothing that came later may have taken its place. */
const isDue = ({ deeds, office }: Day, deed: Deed): boolean =>
  deed.isKept &&
  !(deed.row && office.hasDeleted(deed.row)) &&
  !(deed.place && deeds.slice(deeds.indexOf(deed) + 1).some(({ clears }) => clears === deed.place));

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
  'Service report': ['ServiceErrorSymptomText', 'ServiceErrorCauseText', 'ServiceActionText'],
};
const LISTS = ['Time', 'Material'];

/** A job that is opened with a network shows the words that the office has, and nothing that was deleted there. */
async function lookForOffice({ page, server, office, breaks }: Day, job: number): Promise<void> {
  for (const [tab, columns] of Object.entries(WORDS)) {
    await openTab(page, job, tab);
    const record = server.store.table('ServiceAssignment').get(assignment(job));
    for (const column of columns)
      if (!page.text().includes(String(record?.[column] ?? '')))
        breaks(`Job ${job} does not show ${column} "${record?.[column]}"`);
    await goHome(page);
  }
  for (const list of LISTS) {
    await openTab(page, job, list);
    const keys = page.all('[data-row]').map((row) => row.getAttribute('data-row')?.toUpperCase() ?? '');
    const deleted = keys.find(office.hasDeleted);
    if (deleted) breaks(`${list} of job ${job} shows ${deleted}, which the office has deleted`);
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
