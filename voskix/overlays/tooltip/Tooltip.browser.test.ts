/*
 * Checks tooltips and popovers in a real browser, where focus, pointer, scrolling and stacking are
 * genuine. The tests put their triggers into a `main` of their own, act on them with real input,
 * and then compare visibility and the focused element. Where a delay or another control is
 * involved they poll, because the change comes some time after the input.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { Autocomplete } from '../../fields/autocomplete/Autocomplete';
import '../message/Message';
import { Popover, Tooltip } from './Tooltip';

// The controls end before their triggers are taken out of the page.
afterEach(() => void $('body').destroy().find('main').remove());
/**
 * Returns the buttons in the markup, not the `main` around them.
 */
const page = (markup: string) => $('<main>').html(markup).appendTo('body').find('button');
const boxOf = (element: JQuery) => (element[0] as HTMLElement).getBoundingClientRect();

test('by keyboard: the focus shows a tooltip that describes its trigger, Escape and leaving hide it', async () => {
  const buttons = page(
    '<button>First</button><button title="Sends the reports">Send</button><button>Last</button>',
  );
  const tip = new Tooltip(buttons.eq(1), { delay: 20 });
  buttons[0]?.focus();
  await userEvent.tab();
  await expect.poll(() => tip.visible).toBe(true);
  await expect.element(buttons[1] as HTMLElement).toHaveAccessibleDescription('Sends the reports');
  expect(boxOf(tip.tooltip).top).toBeGreaterThan(boxOf(tip.element).bottom); // no room above
  await userEvent.keyboard('{Escape}');
  // Escape hides the tooltip but leaves the focus on its trigger.
  expect([tip.visible, document.activeElement]).toEqual([false, buttons[1]]);

  // The focus is still on the trigger, so it has to leave and come back before it can show the
  // tooltip again.
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}');
  await expect.poll(() => tip.visible).toBe(true);
  await userEvent.tab();
  // The description goes with the tooltip, or the trigger would refer to something that is no
  // longer shown.
  expect([tip.visible, tip.element.attr('aria-describedby')]).toEqual([false, undefined]);
});

test('by keyboard: a popover takes the focus, and gives it back', async () => {
  const trigger = page('<button>Site</button>');
  const popover = new Popover(trigger, { trigger: 'click', content: '<a href="#gate">Gate 2</a>' });
  trigger[0]?.focus();
  // Enter on a focused button is also a click for the browser, so this opens the popover and must
  // not close it again at once.
  await userEvent.keyboard('{Enter}');
  expect([document.activeElement?.textContent, popover.isFocused]).toEqual(['Gate 2', true]);
  await userEvent.keyboard('{Escape}');
  expect([popover.visible, document.activeElement]).toEqual([false, trigger[0]]);
});

// The focus goes to the first field that can take it, so the hidden input is passed over. Content
// without a field leaves the close button.
test.each([
  ['<input type="hidden"><input id="hours">', 'hours'],
  ['Text', 'close'],
])('a popover with a title and %s starts on "%s"', async (content, id) => {
  const trigger = page('<button>Hours</button>');
  const popover = new Popover(trigger, { trigger: 'click', title: 'Hours', closebutton: true, content });
  await userEvent.click(trigger[0] as HTMLElement);
  // The close button gets its id only after opening, so that both cases can be told by the id of
  // the focused element.
  popover.tooltip.find('.btn-close').attr('id', 'close');
  expect(document.activeElement?.id).toBe(id);
});

test('a tooltip goes with its trigger', async () => {
  const buttons = page('<button title="Deletes the row">Delete</button><button>Next</button>');
  const tip = new Tooltip(buttons.eq(0), { delay: 20 });
  await userEvent.hover(buttons[0] as HTMLElement);
  await expect.poll(() => tip.visible).toBe(true);
  // The trigger vanishes under the pointer. The pointer then moves to a button that has no tooltip
  // of its own, so nothing else takes the popup over.
  buttons[0]?.remove();
  await userEvent.hover(document.body);
  await userEvent.hover(buttons[1] as HTMLElement);
  expect(tip.visible).toBe(false);
});

test('a popover stays open while one chooses from a list that a field in it has opened', async () => {
  const trigger = page('<button>Filter</button>');
  const input = $('<input>');
  const popover = new Popover(trigger, { trigger: 'click', content: $('<div>').append(input) });
  new Autocomplete(input, { source: ['Pump'], delay: 1 });
  await userEvent.click(trigger[0] as HTMLElement);
  await userEvent.fill(input[0] as HTMLElement, 'pu');
  await expect.poll(() => $('#autocomplete-list a').length).toBe(1);
  // The list is looked up in the whole page by its id. Choosing from it must fill the field
  // without counting as a press outside the popover.
  await userEvent.click($('#autocomplete-list a')[0] as HTMLElement);
  expect([input.val(), popover.visible]).toEqual(['Pump', true]);
});

test.each(['Escape', 'a press'])('a popover waits beneath a question until %s answers it', async (answer) => {
  const popover = new Popover(page('<button>Filter</button>'), {
    trigger: 'click',
    content: '<input id="name">',
    delay: 1,
  });
  await userEvent.click(popover.element[0] as HTMLElement);
  $('body').message({ buttons: [{ text: 'Yes', id: 'yes', isDefault: true }] });
  await expect.poll(() => document.activeElement?.id).toBe('yes');
  const level = (part: JQuery) => Number(part.css('z-index'));
  // While the question is open its overlay covers the popover; once it is answered the order is
  // reversed, as the check further down shows.
  expect(level(popover.tooltip)).toBeLessThan(level($('.overlay')));
  if (answer === 'Escape') await userEvent.keyboard('{Escape}');
  else await userEvent.click($('#yes')[0] as HTMLElement);
  // One Escape answers the question and no more: the popover is still open and its field has the
  // focus again. The next Escape closes it.
  await expect.poll(() => [popover.visible, document.activeElement?.id]).toEqual([true, 'name']);
  expect(level(popover.tooltip)).toBeGreaterThan(level($('.overlay')));
  await userEvent.keyboard('{Escape}');
  expect(popover.visible).toBe(false);
});

// The dialog has an input too, but without an id, so the id `name` proves that the focus went back
// to the popover and not just to the dialog.
test('a question from a popover in a dialog gives the focus back into the popover', async () => {
  const trigger = page(
    '<div class="modal"><div class="modal-content"><input><button>Filter</button></div></div>',
  );
  trigger.closest('.modal').modal().modal('open');
  new Popover(trigger, { trigger: 'click', content: '<input id="name">', delay: 1 });
  await userEvent.click(trigger[0] as HTMLElement);
  $('body').message({ buttons: [{ text: 'Yes', id: 'yes', isDefault: true }] });
  await expect.poll(() => document.activeElement?.id).toBe('yes');
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => document.activeElement?.id).toBe('name');
});

// The number picks the box to scroll. The trigger is in the second of two equal boxes, so 1 is its
// own box and 0 the other one.
test.each([
  ['closes when the box around its trigger scrolls', '', 1, false],
  ['stays when another one does', '', 0, true],
  ['stays when the trigger keeps its place in the box', 'position: sticky; top: 0', 1, true],
])('a popover %s', async (_name, style, scrolled, stays) => {
  // 900 pixels of content in a height of 90 give the box something to scroll.
  const box = `<div style="height: 90px; overflow: auto"><button style="${style}">Filter</button><p style="height: 900px"></div>`;
  const trigger = page(box + box).last();
  const popover = new Popover(trigger, { trigger: 'click', content: 'Text', delay: 1 });
  await userEvent.click(trigger[0] as HTMLElement);
  // The box is at 0 already, so the first step moves nothing. The second carries an ordinary
  // trigger up by 20 pixels, while a sticky one stays. The pause lets the scroll event arrive.
  for (const scrollTop of [0, 20]) {
    $('main > div').eq(scrolled).scrollTop(scrollTop);
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  expect(popover.visible).toBe(stays);
});
