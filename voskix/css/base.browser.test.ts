/*
 * Measures the library's stylesheet in a real browser: hidden parts, scrolling to a focused field,
 * widths on small screens and the distances between fields. The tests put small pieces of markup
 * into the body and read positions or computed styles, so they hold for the result and not for
 * single rules. Since the page is shared, what a test adds is removed when it finishes, even if it
 * fails.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import './index.css';
import '../components';

test.each(['btn', 'btn-icon', 'field', 'toolbar', 'card'])(
  'the attribute "hidden" hides a .%s until the page shows it',
  (name) => {
    const element = $(`<div class="${name}" hidden>`).appendTo('body');
    onTestFinished(() => void element.remove());
    expect(element.css('display')).toBe('none');
    // `show()` leaves the attribute in place and sets an inline `display`. The rule for `hidden`
    // must therefore beat the `display` of these classes but not an inline style, which
    // `!important` would do.
    expect(element.show().css('display')).not.toBe('none');
  },
);

test('a field that was half in view when it gets the focus shows its caption and its message, too', () => {
  const box = $(`<div style="height: 200px; overflow: auto"><div style="height: 900px; padding-top: 400px">
    <div class="field"><label for="hours">Hours</label><input id="hours"><p id="message">Too many</p></div>
  </div></div>`).appendTo('body');
  onTestFinished(() => void box.remove());
  const edges = (part: JQuery) => part[0]?.getBoundingClientRect() ?? new DOMRect();
  const { top, bottom } = edges(box);
  const input = box.find('input');
  // How far the middle of the input is below the top of the box before scrolling. Scrolled by that
  // much, the upper half of the input is cut off; with 200 less, the height of the box, the lower
  // half is.
  const middle = edges(input).top - top + edges(input).height / 2;
  for (const start of [middle, middle - 200]) {
    box.scrollTop(start);
    // The blur is needed for the second round: focusing a field that has the focus already would
    // scroll nothing.
    input.trigger('blur')[0]?.focus();
    expect(edges(box.find('label')).top, `from ${start}`).toBeGreaterThanOrEqual(top);
    expect(edges(box.find('#message')).bottom, `from ${start}`).toBeLessThanOrEqual(bottom);
  }
});

test.each([
  ['fields', '<div class="row"><div class="columns one-half"><div class="field"><input></div></div></div>'],
  [
    'the long words of vertical tabs',
    '<div class="tab-container vertical"><ul class="tab-list"><li><a href="#a">Auftragsbearbeitung</a></ul></div>',
  ],
])('%s stay inside a narrow part of a phone', (_name, markup) => {
  const part = $(`<div style="width: 180px">${markup}</div>`).appendTo('body');
  onTestFinished(() => void part.remove());
  // A part whose content is wider than itself would be cut off or make the page scroll sideways.
  // The outer part is added by hand, since `find` gives just what is inside it.
  const cutOff = [part[0], ...part.find('*')].filter((each) => each && each.scrollWidth > each.clientWidth);
  expect(cutOff).toEqual([]);
});

test('between values that are only read, fields keep their distance', () => {
  const field = '<div class="field"><input></div>';
  const section = $(
    `<div class="ui-section-content"><div class="field"><output>7</output></div>${field}${field}</div>`,
  ).appendTo('body');
  onTestFinished(() => void section.remove());
  const [upper, lower] = [...section.find('input')].map((each) => each.getBoundingClientRect());
  // If a field were missing, its edge would count as 0 and the distance would not be 16.
  expect((lower?.top ?? 0) - (upper?.bottom ?? 0)).toBe(16);
});

test('a value behind a slider is no field that is only read', () => {
  // The `<output>` alone would make this look like a field that shows a value to read; the hidden
  // input of the slider has to prevent that.
  const field = $('<div class="field"><input type="hidden" class="slider"><output>7</output></div>');
  onTestFinished(() => void field.remove());
  expect(field.appendTo('body').css('border-bottom-width')).toBe('0px');
});

test('a wide table leaves its section as wide as the page', () => {
  const section = $('<div class="ui-section-content" style="width: 300px; padding: 0"><div></div></div>');
  onTestFinished(() => void section.remove());
  const part = section.appendTo('body').children().append('<div style="width: 900px">');
  // Without a limit, the 900 px inside would stretch this part beyond the 300 px of its section.
  expect(part.outerWidth()).toBe(300);
});

/** How far each part behind a field is from the one above it. */
function distancesIn(page: JQuery): number[] {
  onTestFinished(() => void page.remove());
  // The selector takes fields and what follows them on the same level, in page order and without
  // duplicates. What is nested in a following row is not measured by itself.
  const boxes = [...page.appendTo('body').find('.field, .field ~ *')].map((each) =>
    each.getBoundingClientRect(),
  );
  // The first box has nothing above it. After `slice(1)`, `index` points at the box before: if one
  // ends at 34 and the next begins at 50, the distance is 16. Three boxes give two distances.
  return boxes.slice(1).map(({ top }, index) => top - (boxes[index]?.bottom ?? 0));
}

// The star is where the parts go, the third column is a style of the page, and the number is the
// distance in pixels. A page's own margin wins, here 4. A class of its own on a card's content
// turns the distances off, but one on a dialog's form doesn't, and neither does an empty `class`,
// which scripts leave behind.
test.each([
  ['a column', '<div class="row"><div class="columns">*</div></div>', '', 16],
  [
    'a column of a page with a margin',
    '<div class="row"><div class="columns">*</div></div>',
    'margin-top: 4px',
    4,
  ],
  ['a card', '<div class="card-content">*</div>', '', 16],
  ['a card that the page lays out', '<div class="card-content mine">*</div>', '', 0],
  ['an accordion that has a gap', '<div class="accordion-content ui-section-content">*</div>', '', 16],
  ["a dialog's form", '<div class="modal-body"><form class="mine">*</form></div>', '', 16],
  [
    'a set of fields, which a script has touched',
    '<fieldset class=""><legend>Address</legend>*</fieldset>',
    '',
    16,
  ],
])('fields, sets of them and tables keep their distance in %s', (_name, part, style, distance) => {
  const parts = ['<div class="field"><input></div>', '<fieldset><input></fieldset>', '<table><td>1</table>'];
  const page = $(
    `<div><style>.field, fieldset, table { ${style} }</style>${part.replace('*', parts.join(''))}</div>`,
  );
  expect(distancesIn(page)).toEqual([distance, distance]);
});

test.each([
  ['a dialog', '<div class="modal-body"><form>*</form></div>'],
  ['a card', '<div class="card-content">*</div>'],
])('columns and texts keep their distance from what is above them in %s', (_name, part) => {
  // The input has no `.field` around it, so the distance has to come from the row. One field, two
  // rows and a text make four boxes and three distances.
  const row = '<div class="row"><div class="columns"><input></div></div>';
  const parts = `<div class="field"><input></div>${row}${row}<p>By post</p>`;
  expect(distancesIn($(part.replace('*', parts)))).toEqual([16, 16, 16]);
});

test.each(['field', 'row'])('a hidden field leaves no room above a .%s', (name) => {
  // The hidden field is still the first child, so a rule that spares just the first child would
  // give the second one a margin.
  const card = $(
    `<div class="card-content"><div class="field" hidden></div><div class="${name}"></div></div>`,
  );
  onTestFinished(() => void card.remove());
  expect(card.appendTo('body').children().last().css('margin-top')).toBe('0px');
});

test.each([
  ['a map fills its section', '<div>Map</div>', 300],
  ['a field is as high as its content', '<div class="field"><div style="height: 40px"></div></div>', 40],
])('%s, however high the list beside it is', (_name, content, height) => {
  // The fixed height stands for a section that is stretched by a higher neighbour.
  const section = $(`<div class="ui-section-content" style="height: 300px; padding: 0">${content}</div>`);
  onTestFinished(() => void section.remove());
  expect(section.appendTo('body').children().outerHeight()).toBe(height);
});

test("a page's basic styles before the library's leave tabs, a list and a card's header as high as they are", () => {
  const parts = $(`<div>
    <div class="tab-container"><ul class="tab-list"><li class="tab"><a href="#pump">Pump</a></li></ul></div>
    <div class="listview"><ul><li><p class="listview-heading">Pump</p></li></ul></div>
    <div class="card-header"><h2 class="card-title">Pump</h2></div>
  </div>`).appendTo('body');
  const basic = $('<style>p, ul, h2 { margin-bottom: 2rem }</style>');
  onTestFinished(() => void parts.add(basic).remove());
  const heights = () => [...parts.children()].map((each) => each.offsetHeight);
  // Taken before the page's styles are added, as the measure for the comparison.
  const without = heights();
  // At the start of the head, these rules come before the library's, which win where both are
  // equally specific. A margin the library doesn't set itself would let the 2rem through and
  // change a height.
  basic.prependTo('head');
  expect(heights()).toEqual(without);
});

test('a page of limited width has that width, whatever it holds', () => {
  // With automatic margins at its sides, an element in a flex or grid container shrinks to its
  // content. The short text would then make it narrower than 300 px.
  const main = $('<main style="max-width: 300px; margin: 0 auto">Short</main>').appendTo('body');
  onTestFinished(() => void main.remove());
  expect(main.outerWidth()).toBe(300);
});
