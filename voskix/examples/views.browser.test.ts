// A page stays open all day. Its views are hidden, taken away, and given new data.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../components';
import { controlOf } from '../core/Control';
import '../css/index.css';
import '../locale/english';
import '../page/findComponents';
import '../page/listeners';
import { modalManager } from '../page/modalManager';
import { catalogue } from './catalogue';
import { SAMPLE_DATA } from './Example';
import { createControl, drawStage, settingsOf } from './stage';

/** Dialogs and the page's own popovers may hold what was entered, and a message may speak of the view that was left. */
const STAYS = '.modal, .overlay, .toast-container, .popover:not(.monthview-popup, .timepicker-popup)';

/**
 * Loaded before the tests are declared, because `test.each` needs the finished list.
 */
const examples = await Promise.all([...catalogue].map(async ([name, load]) => [name, await load()] as const));
/** Two frames: in the first one, whatever observes a size learns it. */
const settled = () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));
afterEach(() => {
  modalManager.destroyAll();
  $('body').destroy().empty();
});

/** What the user sees beside the view. */
const inSight = (): string[] =>
  [...document.querySelectorAll('body > :not(.stage), body > :not(.stage) *')]
    .filter((each) => {
      // An element moved out past the left edge is not in sight, nor is one that measures a single
      // pixel, as texts for screen readers often do.
      const { width, height, right } = each.getBoundingClientRect();
      const isShown = each.checkVisibility({ visibilityProperty: true, opacityProperty: true });
      return isShown && right > 0 && Math.min(width, height) > 1 && !each.closest(STAYS);
    })
    .map((each) => `${each.getAttribute('class')} ${each.textContent}`);

// Opens what an example can open, then hides its view; shows and opens it once more, then removes
// the view. Nothing beside the stage may stay in sight either time, apart from what `STAYS` names.
test.each(examples.filter(([, { open }]) => open))(
  '%s: what it has opened goes with its view',
  async (_name, example) => {
    $.fx.off = true;
    await page.viewport(1280, 900);
    const { stage, host } = drawStage(example, SAMPLE_DATA);
    stage.appendTo('body');
    const control = createControl(example, host, settingsOf(example, SAMPLE_DATA));
    await settled();
    // Hiding must come first, as one control serves both turns and a removed stage could not be
    // shown again. In the second turn `show` takes back the hiding.
    for (const leave of [() => stage.hide(), () => stage.remove()]) {
      stage.show();
      await example.open?.(control as never, host);
      await settled();
      leave();
      // Asked repeatedly, since closing may take more than the frames waited for.
      await expect.poll(inSight).toEqual([]);
    }
  },
);

test('a menu stays open while only its button is hidden, as in a row that the pointer has left', async () => {
  const view = $('<p><button>Actions</button></p>').appendTo('body');
  // The children are read before the list in the argument is appended to the view, so the button
  // alone becomes the menu's button.
  const button = view
    .children()
    .popupmenu({ menu: $('<ul><li><a href="#">Copy</a></li></ul>').appendTo(view) });
  const menu = controlOf(button, 'popupmenu');
  menu?.open();
  await settled();
  button.hide();
  // Gives the menu time to close by mistake. Without this wait the check below could pass too
  // early.
  await settled();
  expect(menu?.isOpen).toBe(true);
  view.hide();
  await expect.poll(() => menu?.isOpen).toBe(false);
});

/**
 * One card for each entry of the dataset, with its name as the text.
 */
const CARDS = '{{#dataset}}<div class="card">{{name}}</div>{{/dataset}}';
test.each<[name: string, markup: string, stop: string, give: (host: JQuery, name: string) => unknown]>([
  ['a tree', '<ul>', 'a', (host, text) => host.tree({ dataset: [{ text }] })],
  [
    'cards',
    '<div>',
    '.card',
    (host, name) => host.cards({ selectable: 'single', template: CARDS, dataset: [{ name }] }),
  ],
  [
    'a chart',
    '<div>',
    '.bar',
    (host, name) => host.chart({ type: 'column', dataset: [{ data: [{ name, value: 1 }] }] }),
  ],
  ['an open calendar', '<input>', 'td[tabindex]', (host, dateFormat) => host.datepicker({ dateFormat })],
])('who is at work in %s stays there while it gets new data', async (_name, markup, stop, give) => {
  // "d", "dd" and "ddd" serve all four cases: as a text or name in the tree, cards and chart, and
  // as a date format in the calendar. So each call gives the control something that differs from
  // before.
  const host = $(markup).appendTo('body');
  give(host, 'd');
  // Concerns the calendar alone; in the other cases there is no date picker to open.
  controlOf(host, 'datepicker')?.openCalendar();
  $<HTMLElement>(stop)[0]?.focus();
  expect(document.activeElement?.matches(stop)).toBe(true);
  for (const name of ['dd', 'ddd']) {
    // New data may replace the very element that has the focus, and the browser would then drop
    // the focus to the body. It is expected on the host instead, or on the first bar of a chart.
    give(host, name);
    await settled();
    // A chart has the next bar for it.
    expect(document.activeElement).toBe(host.find('.bar')[0] ?? host[0]);
  }
});

// The settings arrive while the editor has the focus. The button behind it gives Tab somewhere to
// go, and Shift+Tab must then lead back into the editor, which fails if the new settings took it
// out of the order.
test('a text that gets new settings while somebody writes stays in the order of Tab', async () => {
  const host = $('<div class="editor"><p>Seal</p></div>').appendTo('body').editor();
  host[0]?.focus();
  host.editor({ placeholder: 'Work done' });
  $('<button>').appendTo('body');
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}');
  expect(document.activeElement).toBe(host[0]);
});

// The new settings come while a button inside has the focus, which must then pass to the host. A
// div can take it only with a `tabindex`, and `destroy` must remove that again.
test('a control that has caught the focus leaves no trace, also one that its first settings have made anew', () => {
  const host = $('<div>').appendTo('body').weekview();
  host.find('button')[0]?.focus();
  host.weekview({});
  expect(document.activeElement).toBe(host[0]);
  host.destroy();
  expect(host.attr('tabindex')).toBeUndefined();
});
