/*
 * Works the pickers in a real browser, for what depends on true focus, layout and scrolling. Most
 * tests build a picker on a fresh field, send it one string of keys and compare text, popup and
 * focus in a single step; others measure the edges of its parts. The focus must be at the field
 * before the keys are sent, since the keyboard goes to whatever element has it. Where the page
 * needs time to move or to focus, the tests poll instead of reading once.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import { Modal } from '../../overlays/modal/Modal';
import '../../page/findComponents';
import { MonthView } from '../monthview/MonthView';
import { newField } from '../testing/fields';
import { TimePicker } from '../timepicker/TimePicker';
import { DatePicker, type DatePickerSettings } from './DatePicker';

function create(text: string, settings: Given<DatePickerSettings> = {}): DatePicker {
  const picker = new DatePicker(newField(text), settings);
  picker.focusField();
  return picker;
}
/**
 * Compares text, popup and focus together, so a picker that writes the right date but leaves the
 * focus elsewhere still fails.
 */
const stateOf = (picker: DatePicker | TimePicker) => [
  picker.text,
  picker.isOpen(),
  picker.element.is(':focus'),
];
/**
 * Shift is held down by the ">" and let go by the "/", so the keys that follow are typed without
 * it.
 */
const BACK = '{Shift>}{Tab}{/Shift}';

beforeEach(() => page.viewport(390, 800));
afterEach(() => void $('body').destroy().empty());

test('a date is typed, and picked by keys; Escape changes nothing', async () => {
  const picker = create('');
  await userEvent.keyboard('3/4/2024{ArrowDown}{ArrowRight}{Escape}');
  expect(stateOf(picker)).toEqual(['3/4/2024', false, true]);
  // The first ArrowDown opens the calendar at March 4, the second goes a week on to March 11, and
  // PageDown goes a month on to April 11.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{PageDown}{Enter}');
  expect(stateOf(picker)).toEqual(['4/11/2024', false, true]);
  await userEvent.keyboard('{Tab}{Enter}{ArrowLeft}{Tab}{Tab}{Enter}');
  expect(stateOf(picker)).toEqual(['4/10/2024', false, true]);
});

test('a field of a width of its own stands below its label, with its button in it, also when that changes', async () => {
  const field = $('<div class="field"><label>Day</label><input style="width: 160px"></div>').appendTo('body');
  const picker = new DatePicker(field.children('input'));
  for (const width of ['160px', '240px', '']) {
    picker.element.css({ width });
    // This wait lets pending microtasks run and no more, so a picker that followed the new width
    // on a later timer would be measured too early.
    await Promise.resolve();
    const edges = [field, picker.element, picker.trigger].map((part) => part[0]?.getBoundingClientRect());
    expect(edges[1]?.left).toBe(edges[0]?.left);
    expect(edges[2]?.right).toBe(edges[1]?.right);
  }
});

test('the two days of a period stand side by side where their field is laid out so, each with its button', () => {
  const day = '<input style="width: 100px">';
  const field = $(`<div class="field" style="display: flex; gap: 10px">${day}${day}</div>`).appendTo('body');
  const [from, to] = field
    .children()
    .get()
    .map((each) => new DatePicker($(each)));
  const edgeOf = (part?: JQuery): number => Number(part?.[0]?.getBoundingClientRect().right);
  // Two inputs of 100 px with a gap of 10 px have their right edges 110 px apart, which leaves 40
  // px for what the pickers add.
  expect(edgeOf(to?.element) - edgeOf(from?.element)).toBeLessThan(150);

  field.css('display', 'grid'); // as the page may have it in a narrow window
  // The jQuery handlers on the body run at once, without a real change of the window, so the edges
  // can be measured on the next line.
  $('body').triggerHandler('resize');
  expect(edgeOf(from?.trigger)).toBe(edgeOf(from?.element));
});

test('Tab stays in the popup, and the pane of months is worked by keys', async () => {
  const picker = create('3/4/2024');
  await userEvent.keyboard(`{ArrowDown}{Tab}{Tab}{Tab}`);
  expect(document.activeElement).toHaveClass('btn-monthyear-pane');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => document.activeElement?.textContent).toBe('March');
  // The first ArrowDown goes from March to April and the second from 2024 to 2025. The day stays
  // 4, hence 4/4/2025 below.
  await userEvent.keyboard('{ArrowDown}{Tab}{Tab}{Tab}{ArrowDown}{Tab}{Tab}{Tab}{Enter}');
  await expect.poll(() => $('.monthview-monthyear-pane').hasClass('is-expanded')).toBe(false);
  await userEvent.keyboard(`${BACK}${BACK}{Enter}`);
  expect(stateOf(picker)).toEqual(['4/4/2025', false, true]);
});

test('a calendar that closes because the box around its field scrolls leaves the focus at the field', async () => {
  const picker = create('3/4/2024');
  // `wrap` gives back the field, not the new box, which is why the next line goes up by `parent`.
  // Moving the field in the document also takes the focus from it, so it is focused again before
  // the keys.
  const field = picker.element.parent().wrap('<div style="height: 90px; overflow: auto">');
  const box = field.after('<p style="height: 900px">').parent();
  picker.focusField();
  await userEvent.keyboard('{ArrowDown}');
  await expect
    .poll(() => {
      // Each poll scrolls 5 px further, so new scroll events keep coming until the popup has
      // closed.
      box.scrollTop((box.scrollTop() ?? 0) + 5);
      return picker.isOpen();
    })
    .toBe(false);
  // The focus is expected on the button of the field, not on its input, so stateOf would not do
  // here.
  expect(document.activeElement).toBe(picker.trigger[0]);
});

test('the time is chosen by keys, and Escape in its list leaves the popup open', async () => {
  const picker = create('3/4/2024 8:35 AM', { showTime: true });
  // The Escape here may close just the list of hours. The next Enter opens that list again, and
  // ArrowDown goes from 8 to 9.
  await userEvent.keyboard(
    '{ArrowDown}{Tab}{Enter}{Escape}{Enter}{ArrowDown}{Enter}{Tab}{Tab}{Tab}{Tab}{Enter}',
  );
  expect(stateOf(picker)).toEqual(['3/4/2024 9:35 AM', false, true]);
});

test('a range is picked by keys, over the end of a month', async () => {
  const picker = create('3/20/2024 - 3/21/2024', { range: { useRange: true } });
  // From March 20 a week down is March 27, the first day; another week and one day give April 4,
  // the last.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}{ArrowDown}{ArrowRight}{Enter}');
  expect(stateOf(picker)).toEqual(['3/27/2024 - 4/4/2024', false, true]);
});

test('the time picker is worked by keys, and Tab goes round in it', async () => {
  const picker = new TimePicker(newField('8:35 AM'));
  picker.focusField();
  await userEvent.keyboard(`{ArrowDown}{ArrowLeft}{Enter}{ArrowDown}{Enter}{ArrowRight}${BACK}{Enter}`);
  expect(stateOf(picker)).toEqual(['8:35 PM', false, true]);
  await userEvent.keyboard('{ArrowDown}{Escape}');
  expect(stateOf(picker)).toEqual(['8:35 PM', false, true]);
});

test.each([360, 560])('in a window %i px high, the whole popup stays in sight', async (height) => {
  await page.viewport(800, height);
  const picker = create('3/4/2024 8:35 AM', { showTime: true });
  picker.openCalendar();
  const { top, bottom } = picker.popup[0]?.getBoundingClientRect() ?? {};
  expect(top).toBeGreaterThanOrEqual(0);
  // The extra pixel allows for edges that fall on fractions of a pixel.
  expect(bottom).toBeLessThanOrEqual(height + 1);
});

test('the buttons stay in the window also under the pane of months and years', async () => {
  const picker = create('3/4/2024');
  picker.element.css('margin-top', 300);
  picker.openCalendar();
  controlOf(picker.calendarAPI?.monthYearPane, 'expandablearea')?.open();
  const bottom = () => picker.popup[0]?.getBoundingClientRect().bottom;
  // The popup grows while the pane opens, so its edge is polled until it rests on the bottom of
  // the window, 800 px high by the hook above.
  await expect.poll(bottom).toBe(800);
});

test('in a dialog the picker keeps its focus, and its Escape', async () => {
  const field = newField('3/4/2024');
  const modal = new Modal(document.body, {
    title: 'Plan',
    content: field.parent(),
    buttons: [{ text: 'Close' }],
  });
  const picker = new DatePicker(field);
  // The dialog moves the focus into itself some time after it is built. Without this wait it could
  // take the focus away from the field again.
  await expect.poll(() => modal.element.has(':focus').length).toBe(1);
  picker.focusField();
  await userEvent.keyboard('{ArrowDown}{Escape}{ArrowDown}{ArrowRight}{Enter}');
  expect(stateOf(picker)).toEqual(['3/5/2024', false, true]);
  expect(modal.element).toSatisfy((element: JQuery) => element.hasClass('is-visible'));
});

test("a month view's title opens a picker, closes it again, and moves the view to the picked day", async () => {
  const view = new MonthView($('<div>').appendTo('body'), { year: 2024, month: 2, day: 4 });
  const title = $('.calendar-toolbar-title')[0] as HTMLElement;
  // The listener is bound before the click, so the event cannot be missed. The second click waits
  // for it, because it is meant to close a popup that is fully shown.
  const dismissible = new Promise((resolve) => view.element.one('aftershow', resolve));
  await userEvent.click(title);
  await dismissible;
  await userEvent.click(title);
  expect($('#monthview-popup')).toHaveLength(0);

  await userEvent.click(title);
  // The key counts months from 1, so "04" is April, while the Date below counts from 0 and has 3.
  await userEvent.click($('#monthview-popup [data-key="20240402"]')[0] as HTMLElement);
  expect([view.currentDate, title.textContent, $('#monthview-popup').length]).toEqual([
    new Date(2024, 3, 2),
    expect.stringMatching(/^Apr/),
    0,
  ]);
});
