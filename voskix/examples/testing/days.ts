// Random days: somebody who does not know the library works with a small page, by real keys and clicks.
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { page, type UserEventClickOptions, userEvent } from 'vitest/browser';
import '../../components';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import '../../page/redrawnRows';
import { modalManager } from '../../page/modalManager';
import { type Chance, chanceOf, seedsUpTo } from '../../testing/seeded';

const STEP_COUNT = 30;
/** Without a limit, a click that cannot be made would hang the run. */
const LIMIT = { timeout: 10_000 };

/** What the user has done, in plain words. */
let diary: string[];
export const note = (deed: string): void => void diary.push(`He ${deed}`);
export const press = (keys: string): Promise<void> => userEvent.keyboard(keys);
/** Clicks what is there by then. */
export async function click(find: () => JQuery, options?: UserEventClickOptions): Promise<void> {
  await expect.poll(() => find().length, LIMIT).toBeGreaterThan(0);
  await userEvent.click(find()[0] as HTMLElement, { ...LIMIT, ...options });
}

export type Fact = readonly [what: string, seen: unknown, believed: unknown];
export interface Day {
  /** What the user may do next. A step that is not to be done now does nothing. */
  readonly steps: readonly (() => unknown)[];
  /** What the page stores and shows, each beside what the user believes. */
  readonly facts: () => readonly Fact[];
}

/** Lives through days with a page, each from a seed. */
export function testDays(name: string, count: number, begin: (chance: Chance) => Day | Promise<Day>): void {
  test.each(seedsUpTo(count))(`${name}, SEEDS=%i`, async (seed) => {
    onTestFinished(() => {
      modalManager.destroyAll();
      $('body').destroy().empty();
    });
    await page.viewport(1280, 900);
    const chance = chanceOf(seed);
    diary = [];
    const { steps, facts } = await begin(chance);
    const wrong = (): string[] =>
      facts()
        .filter(([, seen, believed]) => seen !== believed)
        .map(([what, seen, believed]) => `${what} is "${seen}" instead of "${believed}"`);
    try {
      for (let count = 0; count < STEP_COUNT; count++) {
        await chance.oneOf(steps)();
        await expect.poll(wrong, LIMIT).toEqual([]);
      }
    } catch (error) {
      throw new Error([error, ...wrong().slice(0, 8), '', ...diary.slice(-8)].join('\n'));
    }
  });
}
