import type { Day } from './Day';
import { answerAll, goHome, goTo, openTab } from './hands';

const LISTS = ['Time Log', 'Customers', 'Equipment', 'Van Inventory', 'Receiving', 'My Agenda'];
const TABS = ['Service report', 'Time', 'Office notes'];
const SLOWEST_ANSWER_MS = 8_000;
/** What a screen shows only with a network, or only without one. A machine's picture is not kept. */
const BY_NETWORK =
  /(Offline|The office cannot be reached)\. Your changes are kept until they are sent\.|Downloading the picture failed\. Try again later\.|Send/g;

/** Gives what each list shows, and each tab of a job. */
export async function lookAtAll({ page, device }: Day, job: number): Promise<Record<string, string>> {
  const shown: Record<string, string> = {};
  const note = async (name: string): Promise<void> => {
    await page.idle();
    await device.advance(SLOWEST_ANSWER_MS);
    await page.idle();
    shown[name] = page.text().replace(BY_NETWORK, '');
  };
  for (const list of LISTS) {
    await goTo(page, list);
    await note(list);
  }
  for (const tab of TABS) {
    await openTab(page, job, tab);
    await note(tab);
    await goHome(page);
  }
  return shown;
}

/** Opens the app again, and closes its notice that the server's settings did not come. */
export async function reopenWithNotice(day: Day): Promise<void> {
  await day.attempt(() => day.reopen());
  await answerAll(day.page);
}
