import $ from 'jquery';
import { page } from 'vitest/browser';
import '../../css/index.css';
import { Locale } from '../../locale/english';
import '../../page/findComponents';
import '../../page/listeners';
import { modalManager } from '../../page/modalManager';
import { loadCulture } from '../../testing/cultures';
import { type Example, SAMPLE_DATA } from '../Example';
import { createControl, drawStage, settingsOf } from '../stage';
import { Attack } from './Attack';
import { accessibilityFaults, missingIconsAndTexts, sidewaysOverflow, watchConsole } from './inspections';
import { NativeListeners } from './NativeListeners';
import { PageSnapshot } from './PageSnapshot';
import { Timers } from './Timers';

/** How long an example's `open` or `end` may take. Past it the example fails, and the page is put in order. */
const PATIENCE_MS = 20_000;

/**
 * Lets an example live twice and describes all that went wrong: first with its own data, on a desktop, under axe;
 * then with hostile data, on a phone, from right to left.
 */
export async function faultsOf(example: Example): Promise<string[]> {
  $.fx.off = true;
  await loadCulture('he-IL');
  await prepare(1280, 'en-US');
  const faults = await live(example);
  await prepare(390, 'he-IL');
  const underAttack = await live(example, new Attack());
  await Locale.set('en-US');
  const further = underAttack.filter((fault) => !faults.includes(fault));
  return [...faults, ...further.map((fault) => `hostile data, 390 px, right to left: ${fault}`)];
}

async function prepare(width: number, culture: string): Promise<void> {
  await page.viewport(width, 900);
  await Locale.set(culture);
  await new Promise((done) => requestAnimationFrame(done)); // "resize" comes with the next frame
}

/** Runs one life: created, opened, updated, opened again and destroyed at once. */
async function live(example: Example, attack?: Attack): Promise<string[]> {
  const faults = new Set<string>();
  const report = (found: readonly string[], heading = ''): void => {
    for (const fault of found) faults.add(heading + fault.replace(/\.c\d+/g, ''));
  };
  const isMeant = (said: string): boolean => !!example.warns && said.includes(example.warns);
  const cleanUps = [watchConsole((fault) => isMeant(fault) || faults.add(fault))];
  try {
    const data = attack?.data ?? SAMPLE_DATA;
    const emptyPage = new PageSnapshot();
    cleanUps.push(() => emptyPage.restore(), closeDialogs);
    const { stage, host } = drawStage(example, data);
    cleanUps.push(() => void stage.destroy().remove());
    for (const element of stage.appendTo('body')) attack?.poison(element);
    const settings = settingsOf(example, data);
    attack?.checkCoverage(settings);

    const before = new PageSnapshot();
    const [timers, listeners] = [new Timers(), new NativeListeners()];
    cleanUps.push(
      () => timers.stop(),
      () => listeners.stop(),
    );
    const step = async (work: unknown): Promise<void> => {
      await inTime(work);
      attack?.search();
      await timers.settle();
      attack?.search();
    };

    const control = createControl(example, host, settings);
    const open = () => control && example.open?.(control as never, host);
    await step(undefined);
    if (!attack) report(sidewaysOverflow());
    await step(open());
    if (!attack) report([...missingIconsAndTexts(), ...(await accessibilityFaults())]);
    if (control) {
      await step(control.updated());
      await inTime(open());
      attack?.search();
      if (example.end) await step(example.end(control as never, host));
      else control.destroy();
      report(timers.leaks(), 'left behind: ');
      await timers.settle();
      report([...before.leaks(example.stays), ...listeners.leaks()], 'left behind: ');
    }
  } catch (error) {
    faults.add(`thrown: ${error instanceof Error ? error.stack : error}`);
  }
  report((await attack?.results()) ?? []);
  for (const cleanUp of cleanUps.reverse())
    try {
      cleanUp();
    } catch (error) {
      faults.add(`thrown at the end: ${error}`);
    }
  return [...faults];
}

function closeDialogs(): void {
  modalManager.modals = [];
  modalManager.refresh();
}

function inTime(work: unknown): Promise<unknown> {
  // A deferred or a promise is awaited. Whatever else an operation returns is not looked at.
  if (typeof (work as Partial<Promise<unknown>> | undefined)?.then !== 'function') return Promise.resolve();
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('`open` or `end` never finished')), PATIENCE_MS);
    Promise.resolve(work)
      .then(resolve, reject)
      .finally(() => clearTimeout(timer));
  });
}
