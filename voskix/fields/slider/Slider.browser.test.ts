/*
 * Runs the slider in a real browser, with real keys and clicks, and with made-up pointer events
 * for drags. Most tests start from sliderOf, which puts an input on the page, records the slider's
 * events and focuses the first handle, so that keys can follow at once. They then compare the
 * slider's value with what the input, the text box, the tooltips or a sent form hold. The clean-up
 * after each test removes the main element and resets the direction of the page, which the tests
 * share.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { Slider, type SliderSettings } from './Slider';

/**
 * Listens before the slider is made, so the change that comes with building it is the first entry
 * in heard. Only events from an input that has become hidden are recorded.
 */
function sliderOf(attributes: string, settings?: Given<SliderSettings>) {
  const page = $(`<main><label>Load</label><input style="width: 200px" ${attributes}></main>`).appendTo(
    'body',
  );
  const heard: string[] = [];
  page.on('change slidestart sliding slidestop', '[type=hidden]', ({ type }) => void heard.push(type));
  const slider = new Slider(page.find('input'), settings);
  slider.handles[0]?.[0]?.focus();
  return { slider, heard };
}
afterEach(() => {
  $('main').destroy().remove();
  document.dir = '';
});

// The first row adds 1, 1 and 10 to 50. From right to left, ArrowLeft raises, so 50 goes to 55, 60
// and back to 55. End stops at 60 and PageDown takes off one step of 7. In the range, Home brings
// the higher handle down only to the lower one, which stands at 1.
test.each([
  ['ltr', 'value="50"', '{ArrowRight}{ArrowUp}{PageUp}', '62'],
  ['rtl', 'value="50" step="5"', '{ArrowLeft}{ArrowLeft}{ArrowDown}', '55'],
  ['ltr', 'value="50" max="60" step="7"', '{End}{PageDown}', '53'],
  ['ltr', 'value="20,70" data-range="true"', '{End}{Home}{ArrowUp}{Tab}{Home}', '1,1'],
  ['ltr', 'value="50" readonly', '{End}', '50'],
])('by keyboard, %s: <input %s> and %s give %s', async (direction, attributes, keys, value) => {
  document.dir = direction;
  const { slider } = sliderOf(attributes);
  await userEvent.keyboard(keys);
  expect([slider.element.val(), slider.handles.map((each) => each.attr('aria-valuenow')).join()]).toEqual([
    value,
    value,
  ]);
});

// On a track of 200 pixels, 12 pixels are 6 per cent, which step 10 rounds to 10; from right to
// left they mean 94, rounded to 90. At 197 pixels the value is 98.5, nearer to the end at 100 than
// to the last step of 30 at 90.
test.each([
  ['ltr', 10, 12, '10,80'],
  ['rtl', 10, 12, '20,90'],
  ['ltr', 30, 197, '20,100'],
])(
  '%s: a tap beside a step of %d or an end moves the nearer handle onto it',
  async (direction, step, x, value) => {
    document.dir = direction;
    const { slider } = sliderOf('value="20,80"', { range: true, step });
    await userEvent.click(slider.wrapper[0] as HTMLElement, { position: { x, y: 4 }, force: true });
    expect(slider.element.val()).toBe(value);
  },
);

// A move of 41 pixels out of 200 is 20.5 per cent, so 50 becomes 70.5 or 29.5, rounded to 71 and
// 30. The vertical drag goes far past the top and stops at 100. The first change heard comes from
// building, and the drag adds just one, after slidestop.
test.each([
  ['ltr', '', [41, 0], 71],
  ['rtl', '', [41, 0], 30],
  ['ltr', 'class="vertical"', [0, -500], 100],
] as const)('%s %s: a drag by %j ends at %d, with one "change"', (direction, attributes, [x, y], value) => {
  document.dir = direction;
  const { slider, heard } = sliderOf(attributes);
  const points = { pointerdown: [0, 0], pointermove: [x, y], pointerup: [x, y] };
  for (const [type, [clientX, clientY]] of Object.entries(points))
    slider.handles[0]?.[0]?.dispatchEvent(new PointerEvent(type, { clientX, clientY, bubbles: true }));
  expect([slider.value(), heard]).toEqual([
    [value],
    ['change', 'slidestart', 'sliding', 'slidestop', 'change'],
  ]);
});

test('the text box of a slider in its label can be pressed and typed into', async () => {
  const { slider } = sliderOf('value="20"', { sliderBox: true });
  // The slider looks up the label around its input when it binds its events, so it has to be
  // updated once the label is there.
  slider.element.add(slider.wrapper).add(slider.sliderBox).wrapAll('<label>');
  slider.updated();
  await userEvent.tripleClick(slider.sliderBox[0] as HTMLElement);
  await userEvent.keyboard('55{Enter}');
  expect(slider.value()).toEqual([55]);
});

// The box holds per cent of the track: 100 of 200 shows as 50, and 60 typed in gives 120. An entry
// of 999 ends at the maximum. The comma in tooltipContent parts the text before the value from the
// text after it.
test('the box shows per cent, leaves the value alone when passed through, and sets it when typed into', async () => {
  const { slider } = sliderOf('value="100" max="200"', { sliderBox: true, tooltipContent: ', kg' });
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}');
  expect([slider.sliderBox.val(), slider.value()]).toEqual(['50', [100]]);
  await userEvent.keyboard('{Tab}60{Enter}');
  expect(slider.value()).toEqual([120]);
  await userEvent.keyboard('{Tab}999{Enter}');
  expect([slider.value(), $('.tooltip.is-open').text()]).toEqual([[200], '200 kg']);
});

test('tooltips that stay stand in the same part of the page as their handles, and follow these', async () => {
  const shown = { persistTooltip: true, showTooltipOnLoad: true, tooltipContent: '' };
  const { slider } = sliderOf('value="20,80"', { range: true, ...shown });
  // Dividing the sum of both edges by 20 gives the middle in tens of pixels, so closeTo with 0
  // digits allows just under 5 pixels of difference.
  const middlesOf = (parts: string) =>
    [...$(parts)].map((each) => each.getBoundingClientRect()).map(({ left, right }) => (left + right) / 20);
  for (const width of [200, 300]) {
    slider.wrapper.css('width', width);
    const handles = middlesOf('.slider-handle').map((each) => expect.closeTo(each, 0));
    await expect.poll(() => middlesOf('main .slider-tooltip')).toEqual(handles);
  }
});

test('a slider that starts in a locked fieldset is free with it', async () => {
  const markup = '<main><fieldset disabled><div class="field"><input></div></fieldset></main>';
  const fieldset = $(markup).appendTo('body').find('fieldset');
  new Slider(fieldset.find('input'));
  fieldset.prop('disabled', false);
  // The slider learns of the fieldset's change with a delay, hence the polling.
  await expect.poll(() => $('.is-disabled').length).toBe(0);
});

test('a form that Enter sends from the box has the new value', async () => {
  const { slider } = sliderOf('value="50"', { sliderBox: true });
  const sent: unknown[] = [];
  const form = slider.element.parent().wrap('<form>').parent();
  // The push returns the new length, so its negation is false, which keeps the browser from
  // leaving the page.
  form.on('submit', () => !sent.push(slider.element.val()));
  await userEvent.fill(slider.sliderBox[0] as HTMLElement, '60');
  await userEvent.keyboard('{Enter}');
  expect(sent).toEqual(['60']);
  // The form stands around the main element, so the clean-up, which removes only the latter, would
  // leave it behind.
  form.children().unwrap();
});

test('an update starts again from the settings, and only an input can be a slider', () => {
  const { slider } = sliderOf('type="range" value="30"');
  slider.setValue(80);
  expect([slider.updated().value(), slider.updated({ value: 5 }).value()]).toEqual([[30], [5]]);
  expect(() => $('<p id="a">').slider()).toThrow('Element with ID "a" cannot invoke a slider');
});

test('what the page has written into the input outlasts an update, and what the user has set does not', () => {
  const input = $('<input value="20">').val('30').appendTo($('<main>').appendTo('body'));
  const slider = new Slider(input);
  const values = [slider.value()];
  slider.setValue(60);
  // Writing 60 over 60 still counts as the page's doing: the value of a hidden input is its
  // attribute, and an observer records a write even if nothing differs. So 60 outlasts the later
  // update, and the 80 set through the slider does not.
  input.val('60').trigger('updated');
  values.push(slider.value());
  slider.setValue(80);
  values.push(slider.updated().value());
  expect(values).toEqual([[30], [60], [60]]);
});

// An empty text puts the handle at 0, so one step gives 1. The second change is the one triggered
// here; the slider raises none of its own for a value that the page wrote.
test.each([
  ['80', '81'],
  ['', '1'],
])(
  'a record that writes "%s" into the input moves the handle there, and is told once',
  async (value, next) => {
    const { slider, heard } = sliderOf('value="50"');
    slider.element.val(value).trigger('change');
    expect(heard).toEqual(['change', 'change']);
    await userEvent.keyboard('{ArrowRight}');
    expect(slider.element.val()).toBe(next);
  },
);

test('a form sends the value of a read-only slider, and not that of a disabled one', () => {
  const form = $('<form><input name="load" value="30"></form>').appendTo($('<main>').appendTo('body'));
  const slider = new Slider(form.find('input'));
  // Making FormData from a form fires formdata, where the slider adds the value of a read-only
  // input, which is disabled and would be left out.
  const sent = () => new FormData(form[0] as HTMLFormElement).getAll('load');
  const states = [slider.readonly, slider.disable, slider.enable].map((state) => {
    state.call(slider);
    return sent();
  });
  expect(states).toEqual([['30'], [], ['30']]);
});
