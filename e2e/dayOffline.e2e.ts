/*
 * Runs the shared day of job 2 on a phone that is offline from the download until the job is
 * approved, with the app killed and reopened at two points. The office's view of the job is taken
 * before the network goes.
 */
import { expect, test } from 'vitest';
import { see } from './testing/accessible';
import { officeView } from './testing/atTheOffice';
import { DAY_MS, dayOfJob2 } from './testing/dayOfJob2';
import { press } from './testing/hands';
import { downloadTheDay } from './testing/onAgenda';
import { firstSignIn, killAndReopen } from './testing/story';

test(
  'the same day on a phone that has no network until the evening, and is killed twice',
  async () => {
    const story = await firstSignIn({ screen: 'phone', isWatched: true, hasDeallocation: true });
    const { device, servers } = story;

    // The morning: the office has taken one job away, and the others are downloaded.
    await see(story.page, 'Work order 0004000090 operation 10');
    await press(story.page, 'Confirm');
    await expect.poll(() => servers.records('DeallocatedWork')).toEqual([]);
    await downloadTheDay(story.page);
    const inTheMorning = await officeView(servers, 2);
    await device.setOffline(true);

    await dayOfJob2(story, {
      working: () => killAndReopen(story),
      signed: () => killAndReopen(story),
      async approved() {
        // Still the view of the morning, so nothing has reached the office early; the network
        // comes back only after this check.
        expect(await officeView(servers, 2)).toEqual(inTheMorning);
        await device.setOffline(false);
      },
    });
  },
  DAY_MS,
);
