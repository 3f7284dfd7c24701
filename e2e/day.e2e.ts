/*
 * Runs the shared day of job 2 online and by keyboard, and steps in while that job is being worked
 * on. There it tries to start job 1, expects a dialog that refuses, and closes it so that the day
 * can go on.
 */
import { test } from 'vitest';
import { expectAccessible, see } from './testing/accessible';
import { DAY_MS, dayOfJob2 } from './testing/dayOfJob2';
import { answer } from './testing/hands';
import { takeStep } from './testing/onAgenda';
import { firstSignIn } from './testing/story';

test(
  'a job goes from travel to approved by keyboard alone, on a tablet that is online, and no other starts meanwhile',
  async () => {
    const story = await firstSignIn({ screen: 'tablet', isWatched: true, isByKeyboard: true });
    const { page } = story;
    await see(page, 'Pump P-7 leaks at the shaft');
    await dayOfJob2(story, {
      async working() {
        await takeStep(page, 1, 'Start work');
        await expectAccessible(page);
        await answer(page, 'is still under way', 'Close');
      },
    });
  },
  DAY_MS,
);
