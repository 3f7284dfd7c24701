/*
 * Takes job 2 through the shared day while the server fails in three ways: it leaves certain
 * writes unanswered, refuses the change to status 145, and is silent between the hooks `reported`
 * and `signed`. The first two are set up before the day begins, and the hooks check or change the
 * state on the way. At the end, the requests that were seen to break off are held against the list
 * of those that should have.
 */
import { expect, test } from 'vitest';
import { officeView } from './testing/atTheOffice';
import { DAY_MS, dayOfJob2 } from './testing/dayOfJob2';
import { more } from './testing/hands';
import { silenceServers } from './testing/silence';
import { firstSignIn } from './testing/story';

/** One write of each kind does its work without an answer, so that the device has to send it again. */
const ANSWERS_LOST = [
  'POST /REST/ServiceAssignment/UpdateMultiple/Status',
  'POST /REST/ServiceAssignmentReportedTime',
  'POST /REST/ServiceLine',
  'POST /REST/EquipmentMeter',
  'POST /REST/ServiceRepairNotebook',
  'POST /REST/ServiceAssignmentDocument',
  'POST /kabro/api/items?',
];

test(
  'the same day in the modern look, with a server that loses answers, refuses once and falls silent',
  async () => {
    const story = await firstSignIn({ screen: 'desktop', look: 'modern', isWatched: true });
    const { page, servers } = story;
    const statusesOf = async (job: number) => (await officeView(servers, job)).statuses;
    const unanswered: string[] = [];
    page.on('requestfailed', (request) => {
      const { pathname } = new URL(request.url());
      // The question mark closes the path, so that an entry which ends in one matches that path
      // alone: `POST /kabro/api/items?` is not found in `POST /kabro/api/items/7?`.
      if (request.failure()?.errorText.includes('INVALID_HTTP'))
        unanswered.push(`${request.method()} ${pathname}?`);
    });
    await expect.poll(() => statusesOf(1)).toEqual([140]); // the agenda's own receipt is to meet no failure
    await servers.fail({
      record: '"Status":145',
      failure: { kind: 'transactionFailed', text: 'Locked by the office' },
    });
    for (const on of ANSWERS_LOST) await servers.fail({ on, failure: { kind: 'answerLost' } });

    let endSilence = async (): Promise<void> => undefined;
    await dayOfJob2(story, {
      async working() {
        await page.locator('.error-notification-circle').first().waitFor();
        expect(await statusesOf(2)).toEqual([141, 144]);
        await more(page, 'Send failed changes again');
        await expect.poll(() => statusesOf(2)).toEqual([141, 144, 145]);
        // The refusal is the one error that belongs in the log.
        expect(story.device.faults.splice(0)).toEqual([expect.stringContaining('Locked by the office')]);
      },
      async reported() {
        endSilence = await silenceServers(page);
      },
      // The arrow function looks `endSilence` up when the hook runs. Passed directly, it would
      // still be the empty function from before `reported`.
      signed: () => endSilence(),
    });
    // What remains are kinds of write that never broke off. One left here means that the day has
    // not put that failure to the test.
    expect(ANSWERS_LOST.filter((on) => !unanswered.some((line) => line.includes(on)))).toEqual([]);
  },
  DAY_MS,
);
