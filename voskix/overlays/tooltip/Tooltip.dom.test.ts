/*
 * Checks the rules of tooltips and popovers that need no layout: where the content comes from,
 * what happens to the trigger's attributes, who holds the shared popup, and where borrowed
 * elements go. Most tests open a tooltip through `shown` and read it back through `contentOf`.
 * Timeouts run on a fake clock, so waiting is done by advancing it.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import '../../locale/english';
import '../../page/findComponents';
import { Popover, Tooltip, type TooltipSettings } from './Tooltip';

const button = (markup = '<button>Send</button>') => $(markup).appendTo('body');
/**
 * Calls `show` directly, so no hover, focus or delay is needed. Each call without a trigger adds a
 * new button.
 */
const shown = (settings: Given<TooltipSettings>, trigger = button()) => {
  const tip = new Tooltip(trigger, settings);
  tip.show();
  return tip;
};
/**
 * A hidden tooltip gives `undefined`, which keeps it apart from one that is open but empty.
 */
const contentOf = (tip: Tooltip) =>
  tip.visible ? tip.tooltip.children('.tooltip-content').html() : undefined;

// Only the timeouts are faked; promises still run by themselves, which the test of the changed
// title relies on.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  $('body').destroy().empty();
  vi.useRealTimers();
});

// Plain content is wrapped in a paragraph. A heading cannot stand in one, so the parser closes the
// `<p>` before `<h1>` and makes an empty one from the last `</p>`; with the heading's tag removed,
// `<p></p>A<a>b</a><p></p>` remains. Content that comes to nothing opens no tooltip.
test.each<[string, TooltipSettings['content'], string | undefined]>([
  ['the key of a text', 'More', '<p>More</p>'],
  ['the id of an element', '#help', '<b>Help</b>'],
  ['an id that nothing has', '#gone', '<p>#gone</p>'],
  ['what is no selector', '#4711 <b onclick="run()">[late</b>', '<p>#4711 <b>[late</b></p>'],
  [
    'markup with other tags',
    '<h1>A</h1><a href="#b">b</a>',
    '<p></p>A<a href="#b" class="links-clickable">b</a><p></p>',
  ],
  [
    'a function of the trigger',
    function () {
      // The function is called with the trigger element as `this`.
      return this.textContent;
    },
    '<p>Send</p>',
  ],
  ['a function without a text', () => '', undefined],
  ['nothing', null, undefined],
])('content: %s', (_name, content, expected) => {
  $('body').append('<div id="help"><b>Help</b></div>');
  expect(contentOf(shown({ content }))).toBe(expected);
});

// While the tooltip has the title, the attribute is off the trigger, so the browser shows no
// second tooltip. A button without text would lose its name by that, hence the `aria-label`.
test('a title wins over the content, names a button without text, and comes back at the end', () => {
  const trigger = button('<button title="Send now"></button>');
  const tip = shown({ content: 'other' }, trigger);
  expect([contentOf(tip), trigger.attr('title'), trigger.attr('aria-label')]).toEqual([
    '<p>Send now</p>',
    undefined,
    'Send now',
  ]);
  tip.destroy();
  expect(trigger[0]?.outerHTML).toBe('<button title="Send now"></button>');
});

// A label that the tooltip made follows the new title, but one that the page wrote, `Player`,
// stays.
test.each([
  ['<button title="Pause"></button>', 'Play'],
  ['<button title="Pause" aria-label="Player"></button>', 'Player'],
])('another title is taken while the tooltip shows: %s is then named "%s"', async (markup, name) => {
  const tip = shown({}, button(markup));
  tip.element.attr('title', 'Play');
  // The changed attribute is noticed in a microtask, which this lets run.
  await Promise.resolve();
  const { element } = tip;
  expect([contentOf(tip), element.attr('title'), element.attr('aria-label')]).toEqual([
    '<p>Play</p>',
    undefined,
    name,
  ]);
  tip.destroy();
  // The latest title comes back, not the `Pause` that the trigger began with.
  expect(element.attr('title')).toBe('Play');
});

test('an info button that `initialize` has started opens the panel that the page gives it', () => {
  const trigger = button('<button title="Details">i</button>').tooltip();
  const content = $('<div class="hidden"><input></div>').appendTo('body');
  // The second call changes the control that is there already, from a tooltip into a popover that
  // opens on a click.
  trigger.tooltip({ popover: true, trigger: 'click', content })[0]?.click();
  expect($('.popover.is-open input')).toHaveLength(1);
});

test('the next tooltip takes the shared popup, and the others leave it alone', () => {
  const onHidden = vi.fn();
  const first = shown({ content: 'first', onHidden });
  const second = shown({ content: 'second' });
  // Showing the second tooltip has hidden the first, once. Nothing that is done to the first or to
  // a third from here on may touch the popup.
  expect(onHidden).toHaveBeenCalledOnce();
  first.hide();
  first.updated({ content: 'changed' });
  new Tooltip(button(), { content: 'third', attachToBody: false }).destroy();
  first.destroy();
  expect(contentOf(second)).toBe('<p>second</p>');
  // The two are the one open popup and the one trigger marked as having it.
  expect($('body > .tooltip.is-open, .has-open-tooltip')).toHaveLength(2);
});

test('refusals, and an answer that comes after the pointer has left, show nothing', () => {
  expect(
    shown(
      { content: 'a' },
      button().on('beforeshow', () => false),
    ).visible,
  ).toBe(false);
  expect(shown({ content: 'a' }, button('<button class="hidden">')).visible).toBe(false);
  // `beforeShow` is handed a function to answer with, which is kept here so that the test decides
  // when the answer comes.
  let respond: (answer: string) => void = () => {};
  const tip = shown({
    beforeShow: (given) => {
      respond = given;
    },
  });
  // Leaving withdraws the request, so its answer is dropped. The second `show` asks anew, and that
  // answer is shown without its image.
  tip.element.trigger('mouseleave');
  respond('late');
  expect(tip.visible).toBe(false);
  tip.show();
  respond('<i>in time</i><img src="x">');
  expect(contentOf(tip)).toBe('<i>in time</i>');
});

// The last two columns are the element that is pressed and whether the tooltip outlives the press.
test.each<[string, Given<TooltipSettings>, string, boolean]>([
  ['a tooltip, outside', {}, 'body', false],
  ['a popover, inside', { popover: true }, '.popover p', true],
  ['a popover that is kept open', { popover: true, keepOpen: true }, 'body', true],
  ['a popover, on the trigger whose click toggles it', { popover: true, trigger: 'click' }, 'button', true],
  ['an error, outside', { isError: true }, 'body', true],
])('after a press: %s', (_name, settings, target, stays) => {
  const tip = shown({ content: 'text', ...settings }, button().css('display', 'block'));
  // Nothing is laid out here, so the trigger is given a width to count as visible.
  vi.spyOn(tip.element[0] as HTMLElement, 'offsetWidth', 'get').mockReturnValue(10);
  $(target).trigger('mouseup');
  expect(tip.visible).toBe(true); // not yet
  // A press just after opening is ignored. 500 ms later the same press counts.
  vi.advanceTimersByTime(500);
  $(target).trigger('mouseup');
  expect(tip.visible).toBe(stays);
});

test('a popover borrows its elements and gives them back with their handlers', () => {
  const clicked = vi.fn();
  // The handler and the section serve to show later that this very element, and no copy, was lent
  // and came home.
  const content = $('<p id="notes">Notes</p>').on('click', clicked).appendTo(button('<section>'));
  const trigger = button().popover({ content, title: 'Site', closebutton: true, keepOpen: true });
  const popover = controlOf(trigger, 'popover');
  expect(content.hasClass('hidden')).toBe(true);
  popover?.show();
  expect($('#popover[role="dialog"][aria-label="Site"] #notes:not(.hidden)')).toHaveLength(1);
  $('#popover .btn-close').trigger('click');
  expect([popover?.visible, trigger.attr('aria-expanded')]).toEqual([false, 'false']);

  // The second popover uses the same `#popover`, so the notes must have left it and be back in
  // their section.
  new Popover(button(), { content: 'other' }).show();
  expect($('#popover').text()).toBe('other');
  $('section > #notes').trigger('click');
  expect(clicked).toHaveBeenCalledOnce();
});

// The second popover takes the element out of the first, not out of its home. Both orders of
// ending are tried, since neither may lose the element or leave a `hidden` class on it.
test('an element that one popover takes from another goes home from the last, whichever ends first', () => {
  for (const endsFirst of [0, 1]) {
    const home = $('<section><p>Steps</p></section>').appendTo('body');
    const content = home.children();
    const tips = ['#one', '#other'].map((tooltipElement) => shown({ content, tooltipElement }));
    tips[endsFirst]?.destroy();
    tips[1 - endsFirst]?.destroy();
    expect(home.html()).toBe('<p>Steps</p>');
  }
});

test('a popover that its owner has removed is made anew, and that of a range picker stays hidden', () => {
  const settings = { popover: true, content: 'days', tooltipElement: '#days' };
  const first = shown(settings);
  // The popup is taken away behind the control's back; ending the control must cope with that, and
  // the next one needs a new element.
  first.tooltip.addClass('is-hidden').remove();
  first.destroy();
  const second = shown({ ...settings, isRangeDatepicker: true });
  expect($('#days.is-open.is-hidden').text()).toBe('days');
  second.tooltip.removeClass('is-hidden');
  expect(second.visible).toBe(true);
});
