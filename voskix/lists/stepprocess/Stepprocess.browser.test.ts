/*
 * Tries step processes in a real browser, by buttons, by the hook and by keys. start() builds the
 * steps a, b and f, where b is a folder with c, the disabled d, and e. It hands back helpers that
 * press a button and read the current step, which the tests compare. The ids carry a prefix, so
 * that two processes can stand on one page.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import { Stepprocess, type StepprocessSettings } from './Stepprocess';

/**
 * Keeps the constructor's removal warning out of the output and lets the first test count it.
 */
const warn = vi.spyOn(console, 'warn').mockReturnValue();

function start(given: Given<StepprocessSettings> = {}, id = 'one') {
  const step = (name: string, classes = '', inner = '') =>
    `<li class="js-step"><a class="js-step-link ${classes}" href="#${id}-${name}">${name}</a>${inner}</li>`;
  const folder = `<ul class="js-step-folder no-transition">${step('c')}${step('d', 'is-disabled')}${step('e')}</ul>`;
  // The folder b and the disabled d have no panel, as neither is meant to be shown as a step.
  const element = $(`<div class="process"><ul id="${id}">${step('a')}${step('b', '', folder)}${step('f')}</ul>
    ${[...'acef'].map((name) => `<p id="${id}-${name}">${name}</p>`).join('')}
    <button class="js-step-link-prev"></button><button class="js-step-link-next"></button></div>`).appendTo(
    'body',
  );
  element.find('li').first().addClass('is-selected');
  const process = new Stepprocess(element, { stepList: `#${id}`, ...given });
  // Joins the text of the current link and of the active panel: "aa" means that both belong to
  // step a, and an empty string that nothing is selected.
  const current = () => element.find('[aria-current="step"], .step-panel-active').text();
  const press = (way: string) => {
    element.find(`.js-step-link-${way}`).trigger('click');
    return current();
  };
  return { process, current, press };
}
afterEach(() => void $('.process').remove());

test('the buttons walk into folders and over disabled steps, and leave another process alone', () => {
  const { process, current, press } = start({ linearProgression: true });
  const other = start({}, 'two');
  expect(warn).toHaveBeenCalledTimes(2);
  // With linearProgression a click on a step is ignored, so the process is still at a.
  process.links.last().trigger('click');
  expect(current()).toBe('aa');
  // The way leads from a into the folder to c, over the disabled d to e, then to f, where a
  // further press changes nothing.
  expect(['next', 'next', 'next', 'next'].map(press)).toEqual(['cc', 'ee', 'ff', 'ff']);
  expect(['prev', 'prev', 'prev', 'prev'].map(press)).toEqual(['ee', 'cc', 'aa', 'aa']);
  expect([other.press('next'), current()]).toEqual(['cc', 'aa']);
});

test('a process without a first step shows its steps, and is begun by "next"', () => {
  const { process, current, press } = start();
  // "updated" runs initSteps() again, this time without a marked step.
  process.items.removeClass('is-selected');
  process.stepList.trigger('updated');
  const isPut = () => process.element.is('.phone-hide-steps');
  expect([current(), isPut(), press('next'), isPut()]).toEqual(['', false, 'aa', true]);
});

test('the hook refuses, redirects later, and ends the process', () => {
  const hook = vi.fn<() => unknown>(() => true);
  const { process, current, press } = start({ beforeSelectStep: hook });
  hook.mockReturnValueOnce(false);
  expect(press('next')).toBe('aa');
  // Two selections wait at the same time. The later one is answered first and sent on to the last
  // link; the late answer to the earlier one must not change the step any more.
  const [outdated, latest] = [$.Deferred(), $.Deferred()];
  hook.mockReturnValueOnce(outdated).mockReturnValueOnce(latest);
  expect(press('next')).toBe('aa');
  process.selectStep(process.links.eq(3));
  // The user has gone on to a field in the meantime, and a selection that ends later must leave
  // the focus there.
  const field = $('<input>').appendTo(process.element).trigger('focus');
  latest.resolve(true, process.links.last());
  expect(document.activeElement).toBe(field[0]);
  outdated.resolve(true);
  expect(current()).toBe('ff');
  // At the last step the hook is asked once more, and its consent ends the process: no step is
  // current.
  expect(press('next')).toBe('');
  expect(hook).toHaveBeenLastCalledWith({ isStepping: 'next' });
});

test('is worked by keyboard alone', async () => {
  const { process, current } = start();
  const heard: string[] = [];
  process.element.on('selected', (_event, link: JQuery) => void heard.push(link.text()));
  // Row by row: two steps down pass the closed folder b; back up, right opens b, right again
  // enters it at c, and down skips d. Space then selects c, and up returns to b. Left closes b, so
  // down leads to f. Home goes to a, and typing "f" finds the step of that name.
  for (const [keys, focused] of [
    ['{ArrowDown}{ArrowDown}', 'f'],
    ['{ArrowUp}{ArrowRight}{ArrowRight}{ArrowDown}', 'e'],
    ['{ArrowUp} {ArrowUp}', 'b'],
    ['{ArrowLeft}{ArrowDown}', 'f'],
    ['{Home}f', 'f'],
  ] as const) {
    await userEvent.keyboard(keys);
    expect(document.activeElement?.textContent, keys).toBe(focused);
  }
  expect(current()).toBe('cc');
  // The event comes after a delay, which is why the selection of a, made before the listener was
  // added, is heard too.
  await expect.poll(() => heard).toEqual(['a', 'c']);
});
