// Pages write fields into many places. Wherever one stands, it looks and works as what it is.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import '../components';
import '../css/index.css';
import '../locale/english';
import '../page/findComponents';

/**
 * The empty value of the first option lets an untouched select fail the check for required fields.
 */
const OPTIONS = '<option value=""></option><option value="a">Alpha</option>';
/** The kinds of field, with "*" where their attributes go. */
const KINDS: Readonly<Record<string, string>> = {
  text: '<input type="text" *>',
  textarea: '<textarea *></textarea>',
  select: `<select *>${OPTIONS}</select>`,
  dropdown: `<select class="dropdown" *>${OPTIONS}</select>`,
  multiselect: `<select class="multiselect" multiple *>${OPTIONS}</select>`,
  checkbox: '<input type="checkbox" class="checkbox" *>',
  radio: '<input type="radio" class="radio" *>',
  switch: '<input type="checkbox" class="switch" *>',
  date: '<input type="text" class="datepicker" *>',
  time: '<input type="text" class="timepicker" *>',
  spinbox: '<input type="text" class="spinbox" *>',
  slider: '<input class="slider" *>',
  color: '<input type="text" class="colorpicker" *>',
  search: '<input type="search" class="searchfield" *>',
  lookup: '<input type="text" class="lookup" *>',
  file: '<input type="file" class="fileupload" *>',
  editor: '<div class="editor" *></div>',
};
const BOX = '[type="checkbox"], [type="radio"]';
/** What is seen of the fields, and can be pressed. */
const FIELDS = 'input, select, textarea, .dropdown, .slider-wrapper, .editor';
/**
 * The fields and the smaller pieces of their controls. Widths are measured on FIELDS alone, as a
 * handle or a swatch would say nothing about them.
 */
const PARTS = `${FIELDS}, .spinbox-control, .slider-handle, .trigger, .swatch`;

type Parts = readonly (readonly [kind: string, part: HTMLElement])[];

/** Draws all kinds into a place each, and starts them. */
function draw(place: string, attributes = ''): Parts {
  // The kind serves as the id to which the label points. Two drawings at once would share their
  // ids, so the body must be emptied before the next.
  const parts = Object.entries(KINDS).map(([kind, markup]) => {
    const field = markup.replace('*', `id="${kind}" name="${kind}" ${attributes}`);
    const part = $('<section>').html(place.replace('*', `<label for="${kind}">${kind}</label>${field}`));
    return [kind, part[0] as HTMLElement] as const;
  });
  // One fieldset holds all the parts, so that a single property locks or frees every field.
  const fieldset = $('<fieldset>').append(parts.map(([, part]) => part));
  $('<form data-validate-on="submit">').append(fieldset).appendTo('body');
  $('body').initialize('en-US');
  return parts;
}
// The controls are destroyed while their elements still stand in the page; only then is the body
// emptied.
afterEach(() => $('body').destroy().empty());

/**
 * An element with an opacity of 0 counts as unseen too, such as a native input that lies invisibly
 * under a drawn control.
 */
const seenOf = (part: HTMLElement, selector: string): HTMLElement[] =>
  [...part.querySelectorAll<HTMLElement>(selector)].filter((each) =>
    each.checkVisibility({ opacityProperty: true }),
  );
/**
 * One string for each visible part, in document order. Looks are later compared by index, so that
 * order has to stay the same between two readings.
 */
const lookOf = (part: HTMLElement): string[] =>
  seenOf(part, PARTS).map((each) => {
    const { color, backgroundColor, borderColor, cursor } = getComputedStyle(each);
    return [color, backgroundColor, borderColor, cursor].join();
  });
const valuesOf = (part: HTMLElement): unknown[] =>
  [...part.querySelectorAll('input')].map(({ checked, value }) => [checked, value]);

/** Presses all that is seen of a field and not shut by the browser, and an arrow key there. */
function use(part: HTMLElement): void {
  // The browser's own :disabled covers only form elements. Drawn pieces such as a handle stay in
  // the list, and their controls must refuse the press themselves.
  for (const each of seenOf(part, PARTS).filter((one) => !one.matches(':disabled'))) {
    const { left, bottom } = each.getBoundingClientRect();
    // The press lands one pixel inside the lower left corner: a box with left 10 and bottom 40 is
    // pressed at 11, 39.
    const press = { bubbles: true, cancelable: true, clientX: left + 1, clientY: bottom - 1 };
    for (const type of ['mousedown', 'mouseup', 'click']) each.dispatchEvent(new MouseEvent(type, press));
    each.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true }));
  }
}

test.each([
  ['a field', '<div class="field">*</div>'],
  ['no place of its own', '*'],
  ['a table cell', '<table><tr><td>*</td></tr></table>'],
  ['a column', '<div class="row"><div class="columns">*</div></div>'],
  [
    'a compact form',
    '<div class="form-compact-container"><div class="row"><div class="columns">*</div></div></div>',
  ],
  ['a line with a button', '<div class="with-buttons">*<button type="button">Go</button></div>'],
])('in %s', async (_name, place) => {
  await page.viewport(390, 800);
  const faults: string[] = [];
  // Faults are gathered instead of thrown, so one run names every kind that fails in a place.
  const check = (isRight: boolean, fault: string): void => void (isRight || faults.push(fault));

  for (const [kind, part] of draw(place)) {
    // Some visible field must be wider than 60 pixels, except for a checkbox, radio or switch,
    // where none may be. The two sides must therefore differ: wide and no box, or a box and not
    // wide.
    const isWide = seenOf(part, FIELDS).some((field) => field.offsetWidth > 60);
    // An editor takes whole lines.
    check(
      isWide !== $(part).find(BOX).is(BOX) || (kind === 'editor' && /button/.test(place)),
      `${kind}: its width`,
    );
    part.querySelector<HTMLElement>('label:not(.audible)')?.click();
    // Pressing a label either moves the focus into the part or checks its box. A chosen option
    // matches ":checked" as well, hence the second test against BOX.
    check(part.contains(document.activeElement) || $(part).find(':checked').is(BOX), `${kind}: its label`);
  }
  $('body').destroy().empty();

  const required = draw(place, 'data-validate="required"');
  $('form').validate().trigger('submit');
  for (const [kind, part] of required)
    check(kind === 'slider' || seenOf(part, '.error-message').length > 0, `${kind}: is required`);
  $('body').destroy().empty();

  const parts = draw(place).filter(([kind]) => kind !== 'editor');
  const lock = async (isLocked: boolean): Promise<void> => {
    $('fieldset').prop('disabled', isLocked);
    // The timer lets work that was put off when the property changed run before anything is
    // checked.
    await new Promise((done) => setTimeout(done));
  };
  // Taken before the first lock, as the measure for both the locked and the freed state.
  const free = parts.map(([, part]) => ({ look: lookOf(part), values: valuesOf(part) }));
  await lock(true);
  for (const [index, [kind, part]] of parts.entries()) {
    // Each visible part must differ from its free look in at least one of the four styles; a
    // changed cursor is enough.
    check(!lookOf(part).some((look, at) => look === free[index]?.look[at]), `${kind}: looks free`);
    use(part);
    check(String(valuesOf(part)) === String(free[index]?.values), `${kind}: changes`);
    // Searched in the whole page, because a list or popup may be drawn outside the part.
    check(!$('.is-open, .popupmenu.colorpicker').length, `${kind}: opens`);
  }
  await lock(false);
  // Unlocking must bring back exactly the look from before, with no trace of the lock or the
  // presses.
  for (const [index, [kind, part]] of parts.entries())
    check(String(lookOf(part)) === String(free[index]?.look), `${kind}: stays locked`);
  expect(faults).toEqual([]);
});

test('in a table that scrolls by itself, a file field shows its name, and messages do not widen the page', async () => {
  await page.viewport(390, 800);
  const cells = [KINDS.text, KINDS.file].map(
    (field) => `<td>${field?.replace('*', 'data-validate="required"')}`,
  );
  // The paragraph of 600 pixels makes the table wider than the viewport of 390, so the form has to
  // scroll.
  const form = $('<form data-validate-on="submit" style="overflow: auto">').appendTo('body');
  form.html(`<table><tr><td><p style="width: 600px">${cells.join('')}</table>`);
  $('body').initialize('en-US');
  form.validate().trigger('submit');
  expect(form.find('.error-message')).toHaveLength(2);
  expect(form.find('.fileupload').outerWidth()).toBe(200);
  const { scrollWidth, clientWidth } = document.documentElement;
  // Equal widths mean that the page itself does not scroll sideways, even with both messages
  // shown.
  expect(scrollWidth).toBe(clientWidth);
});

test('what the page has sized and placed itself stays so', () => {
  // The style element stands for a page's own rules, which have to win over those of the library.
  $(`<form><style>
      .check .switch { width: 44px }
      .field { grid-template-columns: 1fr auto }
      .field > label { grid-area: 1 / 1 }
    </style>
    <label class="check"><input type="checkbox" class="switch">Alarm</label>
    <div class="with-buttons"><select class="dropdown dropdown-sm">${OPTIONS}</select><button>Go</button></div>
    <div class="with-buttons"><input class="slider" style="width: 200px"><button>Go</button></div>
    <div class="field"><input type="checkbox" id="copy"><label for="copy">Copy</label></div></form>`).appendTo(
    'body',
  );
  $('body').initialize('en-US');
  const widths = ['.switch', '.dropdown-wrapper', '.slider-wrapper'].map((part) => $(part).outerWidth());
  expect(widths).toEqual([44, 150, 200]);
  // The box comes first in the markup, but the page's grid puts the label into the first column,
  // so it must lie further left.
  expect($('.field label').offset()?.left).toBeLessThan($('#copy').offset()?.left ?? 0);
});
