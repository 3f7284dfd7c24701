import files from 'virtual:cultures';
import { onTestFinished } from 'vitest';
import { Locale } from '../locale/english';

export { cultureNames } from '../locale/names';

/** Runs the real file of a culture, and that of its language. The current culture stays. */
export async function loadCulture(name: string): Promise<void> {
  for (const each of [Locale.parentLocale(name).default ?? name, name]) {
    const run = files[each];
    if (!run) throw new Error(`There is no culture "${each}"`);
    if (!Locale.cultures[each]) await run();
  }
}

/** Makes a real culture the current one, with its direction, until the running test ends. */
export async function inCulture(name: string): Promise<void> {
  await loadCulture(name);
  await Locale.set(name);
  onTestFinished(() => void Locale.set('en-US'));
}
