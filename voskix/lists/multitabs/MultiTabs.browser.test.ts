/*
 * Drives MultiTabs in a real browser, through its methods and through simulated dragging. stageOf
 * draws one section for each array of tab names, and sets reads the tabs back as one string per
 * set, so a whole layout is compared in one line. Dragging works from measured positions, which is
 * why the stylesheet is loaded and a browser is needed. The steps within a test build on each
 * other, so their order counts.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import '../../css/index.css';
import { draw, tabsMarkup, textsOf } from '../tabs/testing/drawTabs';
import { MultiTabs } from './MultiTabs';

/**
 * A name such as 'b.dismissible' draws a tab b that carries the class dismissible.
 */
const stageOf = (...sets: string[][]): JQuery =>
  draw(
    sets.map((tabs) => `<div class="multitabs-section">${tabsMarkup(tabs, 'module-tabs')}</div>`).join(''),
  ).addClass('multitabs-container');
/**
 * Two sets with the tabs a, b and c read as ['ab', 'c']; a set without tabs reads as ''.
 */
const sets = (): string[] => [...$('.tab-list')].map((list) => textsOf($(list).children()).join(''));

/** Drags a tab to a place inside an element, given as a share of its width. */
function drag(id: string, target: string, share: number): void {
  const [anchor, goal] = [$(`a[href="#${id}"]`)[0], $(target)[0]] as [HTMLElement, HTMLElement];
  const send = (type: string, over: HTMLElement, at: number): void => {
    // A share of 0.9 over an element at left 100 with width 50 gives clientX 145, always at half
    // its height.
    const { left, top, width, height } = over.getBoundingClientRect();
    // Each event is sent from the dragged anchor, even over the goal; only the coordinates tell
    // where the pointer is.
    anchor.dispatchEvent(
      new PointerEvent(type, { bubbles: true, clientX: left + width * at, clientY: top + height / 2 }),
    );
  };
  send('pointerdown', anchor, 0.5);
  for (const type of ['pointermove', 'pointermove', 'pointerup']) send(type, goal, share);
}

test('moves a tab with its content alive, unless its closing is refused or the target unknown', () => {
  const multi = new MultiTabs(stageOf(['a', 'b.dismissible'], ['c']));
  const heard = vi.fn();
  // The typed value and the listener live on the element itself, so they survive only if the move
  // keeps the same nodes.
  $('[name=b]').val('typed').on('change', heard);
  // Bound with one(), so it refuses a single closing and does not stand in the way of the later
  // move.
  multi.getTabContainer('primary')?.one('beforeclose', () => false);
  multi.move('b', 'secondary');
  expect(() => multi.move('b', 'tertiary')).toThrow('No matching tabContainer could be found and hidden.');
  expect(() => multi.move('z', 'primary')).toThrow('for href "z"');
  expect(() => multi.move('b')).toThrow("can't move a tab");
  expect(sets()).toEqual(['ab', 'c']);

  multi.move('b', 'secondary', true);
  expect([sets(), textsOf($('.dismissible'))]).toEqual([['a', 'cb'], ['b']]);
  expect($('.is-visible > [name=b]').trigger('change').val()).toBe('typed');
  expect(heard).toHaveBeenCalledOnce();
});

test('a moved tab shows its own panel, also where the other set has one of the same name', () => {
  const multi = new MultiTabs(stageOf(['a'], ['b']));
  for (const [name, text] of [
    ['primary', 'first'],
    ['secondary', 'second'],
  ] as const)
    multi.add(name, 'new-tab-0', { name: text, content: `<p>${text}</p>` });
  // Primary shows its own panel before the move, so 'second' below can only come from the tab that
  // was moved in.
  multi.getTabContainer('primary')?.data('tabs').activate('#new-tab-0');
  multi.move('new-tab-0', 'primary', true);
  const shown = () => $('.tab-container').first().siblings('.tab-panel-container').find('.is-visible').text();
  expect(shown()).toBe('second');
  // The shared name still leads to the tab that was in primary first.
  multi.getTabContainer('primary')?.data('tabs').activate('#new-tab-0');
  expect(shown()).toBe('first');
});

test('has three slots, passes over nested sets, and uses a freed slot again', () => {
  const stage = stageOf(['a'], ['b'], ['c'], ['d']);
  $('#a').append(tabsMarkup(['inner']));
  // The fourth set finds no slot and the constructor throws, but the instance is already stored on
  // the stage with the first three sets.
  expect(() => new MultiTabs(stage)).toThrow('slots in MultiTabs component are taken');
  const multi: MultiTabs = stage.data('multitabs');
  multi.hideTabsInstance('secondary');
  expect([multi.isHidden('primary'), multi.isHidden('secondary')]).toEqual([false, true]);
  multi.destroyTabsInstance(multi.checkForValidTabContainer('secondary'));
  // The last container is that of d, which takes the slot that b has left; the expected order a,
  // d, c follows the slots, not the page.
  multi.setupTabsInstance($('.tab-container').last());
  expect([...multi.getFilterableTabContainers()].map((each) => $(each).find('.tab').text())).toEqual([
    'a',
    'd',
    'c',
  ]);
  multi.destroy();
  expect($('[data-multitabs], [role=tab]').length).toBe(0);
});

test('a dragged tab sorts, changes its set, hides the section that it empties and opens it again', async () => {
  await page.viewport(1000, 800);
  const multi = new MultiTabs(stageOf(['a', 'b'], ['c']), { sortable: true });
  // Dropping at 0.9 of b's width, past its middle, puts a behind it.
  drag('a', 'a[href="#b"]', 0.9);
  expect(sets()).toEqual(['ba', 'c']);
  drag('c', '[data-multitabs=primary]', 0.5);
  expect([sets(), $('.multitabs-section.is-hidden').length]).toEqual([['bac', ''], 1]);
  multi.adjustModuleTabContainers();
  // This answer comes as a promise, so the move ends later and the layout below has to be polled.
  multi.getTabContainer('primary')?.one('beforeclose', () => Promise.resolve(true));
  // With the second section hidden, a drop near the right edge of the panels opens it again and
  // puts b there.
  drag('b', '.tab-panel-container', 0.8);
  await expect.poll(() => [sets(), $('.is-hidden, .has-overlay').length]).toEqual([['ac', 'b'], 0]);
});
