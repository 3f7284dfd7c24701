// A stored record comes out of its form as it went in, whatever its fields are and however the page fills them.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../components';
import '../css/index.css';
import { read, write } from '../examples/testing/fields';
import '../locale/english';
import '../page/findComponents';
import '../page/listeners';
import { modalManager } from '../page/modalManager';
import { inCulture } from '../testing/cultures';

/**
 * The empty first option lets a single select hold nothing. Without it the browser would choose
 * North at the start, and a record without a value could not be shown.
 */
const SITES = '<option value=""></option><option>North</option><option>South</option>';
/**
 * The argument is put into the middle of an object literal, so one that isn't empty must end with
 * its own comma, as 'showSymbol: currency,' does.
 */
const amount = (options: string): string =>
  `<input data-mask data-options="{process: 'number', ${options} patternOptions: {decimalLimit: 2, allowThousandsSeparator: true}}">`;

/**
 * A missing third entry means that the German text is the English one. The test fills it in when
 * it builds the record.
 */
type Kind = readonly [markup: string, english: string, german?: string];
/** Each kind of field with what a record has for it, as a page writes it in English, and in German where that differs. */
const KINDS: Readonly<Record<string, Kind>> = {
  text: ['<input>', 'Pump'],
  'long text': ['<textarea class="textarea"></textarea>', 'Leaks\nat the seal'],
  'e-mail': ['<input type="email" data-validate="required email">', 'ada@example.com'],
  password: ['<input type="password">', 'Abcdefg1!x'],
  'tick box': ['<input type="checkbox" value="yes">', 'yes'],
  switch: ['<input type="checkbox" class="switch" value="yes">', 'yes'],
  'radio buttons': ['<input type="radio" value="a"><input type="radio" value="b">', 'b'],
  select: [`<select>${SITES}</select>`, 'South'],
  dropdown: [`<select class="dropdown">${SITES}</select>`, 'South'],
  'dropdown with a source': [
    '<select class="dropdown" data-options="{source: [{value: North}, {value: South}]}"></select>',
    'South',
  ],
  'dropdown for several': [`<select class="dropdown" multiple>${SITES}</select>`, 'North,South'],
  multiselect: [`<select class="multiselect" multiple>${SITES}</select>`, 'North,South'],
  suggestions: ['<input class="autocomplete">', 'Bern'],
  'search field': ['<input class="searchfield">', 'Bern'],
  'look-up': ['<input class="lookup">', '4711'],
  'look-up without typing': ['<input class="lookup" data-options="{editable: false}">', '4711'],
  date: ['<input class="datepicker" data-validate="required date">', '4/3/2027', '03.04.2027'],
  'date and time': [
    '<input class="datepicker" data-options="{showTime: true}" data-validate="required date">',
    '4/3/2027 3:45 PM',
    '03.04.2027 15:45',
  ],
  period: [
    '<input class="datepicker" data-options="{range: {useRange: true}}" data-validate="required rangeDate">',
    '4/3/2027 - 5/4/2027',
    '03.04.2027 - 04.05.2027',
  ],
  time: ['<input class="timepicker" data-validate="required time">', '3:45 PM', '15:45'],
  'number box': ['<input class="spinbox">', '7'],
  number: ['<input type="number" step="any">', '7.5'],
  amount: [amount(''), '1,234.5', '1.234,5'],
  money: [amount('showSymbol: currency,'), '$1,234.5', '1.234,5 €'],
  'card number': ['<input data-mask="####-####">', '1234-5678'],
  slider: ['<input class="slider">', '30'],
  'slider for a span': ['<input class="slider" data-range="true">', '20,60'],
  colour: ['<input class="colorpicker">', '#2578A9'],
  'colour by name': [
    '<input class="colorpicker" data-options="{showLabel: true}">',
    'Amber06',
    'Bernstein06',
  ],
  file: ['<input type="file" class="fileupload">', 'plan.pdf'],
  editor: ['<div class="editor"></div>', '<p>Worn</p>'],
};
/** What a field shows for a record that has nothing for it. */
const WITHOUT_VALUE: Readonly<Record<string, string>> = { slider: '0', 'slider for a span': '0,100' };
/** A stored file is with the page already, which also reads its editors itself. */
const NOT_SENT = { file: '', editor: '' };

/** The ways in which pages fill a form, each with the event by which it tells the fields of a later record. */
const WAYS = {
  'in the markup': 'change',
  'before the start': 'change',
  'with "change"': 'change',
  'with "input"': 'input',
  'with "updated"': 'updated',
  'right after a reset': 'change',
  'in a dialog': 'change',
};
/**
 * Two cultures times seven ways give 14 cases, each with its event, so that the test needn't look
 * the event up again.
 */
const CASES = ['en-US', 'de-DE'].flatMap((culture) =>
  Object.entries(WAYS).map(([way, event]) => [culture, way, event] as const),
);

type Values = Readonly<Record<string, string>>;
/**
 * Takes its keys from KINDS, so that what is held, what is sent and what is expected can be
 * compared as whole objects.
 */
const valuesOf = (find: (kind: string, line: Kind) => string): Values =>
  Object.fromEntries(Object.entries(KINDS).map(([kind, line]) => [kind, find(kind, line)]));

/** Has what was written into a field stand in its markup. */
function keepInMarkup(field: JQuery): void {
  // A select keeps its state in its options, so these are visited too. A file input is left out,
  // and the div of an editor matches none of the branches.
  for (const each of [...field, ...field.find('option')]) {
    if (each instanceof HTMLOptionElement) each.defaultSelected = each.selected;
    else if (each instanceof HTMLInputElement && each.type !== 'file')
      Object.assign(each, { defaultValue: each.value, defaultChecked: each.checked });
    else if (each instanceof HTMLTextAreaElement) each.defaultValue = each.value;
  }
}
/** Long enough for rules and editors, which wait for a pause. */
const settled = () => new Promise((done) => setTimeout(done, 500));

afterEach(() => {
  // The manager is shared by all cases here, so its dialogs go first, before the body loses its
  // controls and its content.
  modalManager.destroyAll();
  $('body').destroy().empty();
});

test.each(CASES)('%s, %s', async (culture, way, event) => {
  await inCulture(culture);
  const form = $('<form data-validate-on="submit">').appendTo('body');
  // The kind does three jobs: as the name it is the key in the form data, as the label text it is
  // what kindsOf gives back, and with hyphens for spaces it is the id.
  const fields = Object.entries(KINDS).map(([kind, [markup]]) => {
    const field = $(markup).attr({ name: kind, 'data-trackdirty': 'true' });
    // A kind without a rule of its own becomes required, so that a value which the field has lost
    // shows up as an error too.
    if (!field.is('[data-validate]')) field.attr('data-validate', 'required');
    // Radio buttons are two inputs in one set. Just the first gets the id, since an id must be
    // unique in the page.
    field.first().attr('id', kind.replaceAll(' ', '-'));
    $('<div class="field">').append($('<label>').text(kind), field).appendTo(form);
    return [kind, field] as const;
  });
  // Shows a record as a page does: write a value, tell the field, go on to the next. A kind that
  // the record lacks is written as empty, so show({}) clears the form.
  const show = (record: Values): void => {
    // There is no wait after the reset, so whatever a control puts off until later runs when the
    // new values are already there and must not undo them.
    if (way === 'right after a reset') (form[0] as HTMLFormElement).reset();
    for (const [kind, field] of fields) {
      write(field, record[kind] ?? '');
      field.trigger(field.is(':file') ? 'updated' : event);
    }
    // Comes after all the writing, so that the values of the new record count as unchanged.
    // Earlier, the events above could still mark fields as modified.
    form.find('[data-trackdirty]').trigger('resetdirty');
  };
  // Turns marked elements into the names of their kinds. Just a label directly under the field
  // counts, not one deeper inside a control.
  const kindsOf = (marks: string): string[] =>
    [...form.find(marks)].map((each) => $(each).closest('.field').children('label').first().text());
  // Reads the fields twice, from the controls and from what the form would send. Several entries
  // under one name are joined, so North and South become "North,South". A file counts by its name,
  // which is empty if none is chosen.
  const state = async () => {
    await settled();
    const data = new FormData(form[0] as HTMLFormElement);
    return {
      held: Object.fromEntries(fields.map(([kind, field]) => [kind, read(field)])),
      sent: valuesOf((kind) =>
        data
          .getAll(kind)
          .map((each) => (each instanceof File ? each.name : each))
          .join(),
      ),
      modified: kindsOf('.dirty'),
    };
  };

  // For de-DE the date is 03.04.2027, while a text without a German form stays "Pump" through the
  // default in the pattern.
  const record = valuesOf((_kind, [, english, german = english]) => (culture === 'de-DE' ? german : english));
  // These two ways write before the controls exist, so the controls must take over what they find.
  // The other ways write into controls that have started.
  const isEarly = way === 'in the markup' || way === 'before the start';
  if (isEarly) for (const [kind, field] of fields) write(field, record[kind] ?? '');
  // Must follow the writing, since it copies the current state into the defaults.
  if (way === 'in the markup') for (const [, field] of fields) keepInMarkup(field);
  $('body').initialize(culture);
  form.validate();
  // The dialog takes over a form that has started but is still empty. The record comes afterwards.
  if (way === 'in a dialog') $('body').modal({ content: form, buttons: [{ text: 'Save', isDefault: true }] });
  if (!isEarly) show(record);
  // Soft checks let the case run on, so that one run tells about the filled form, its submit and
  // the empty record.
  expect.soft(await state()).toEqual({ held: record, sent: { ...record, ...NOT_SENT }, modified: [] });
  expect.soft(kindsOf('.error-message')).toEqual([]);
  // Filling the form must leave no button of the dialog disabled. In the other ways there is no
  // dialog, and the count is 0 anyway.
  expect.soft($('.modal-buttonset :disabled').length).toBe(0);
  // The check before this line shows that filling alone raises no errors. This one has the rules
  // run on the filled fields.
  form.trigger('submit');
  expect.soft(kindsOf('.error-message')).toEqual([]);

  const empty = valuesOf((kind) => WITHOUT_VALUE[kind] ?? '');
  // The second record goes through show in all ways, even those that filled the form early. It
  // must wipe out the first one, except that sliders fall back to 0 and 0,100.
  show({});
  expect.soft(await state()).toEqual({ held: empty, sent: empty, modified: [] });
});

/**
 * A look-up with a single row, 4711. The attribute stands in double quotes, so the texts in its
 * options need single ones.
 */
const parts = (selectable: string): string =>
  `<input class="lookup" data-options="{options: {selectable: '${selectable}', columns: [{field: 'id'}], dataset: [{id: 4711}]}}">`;

// Each row has a name, the markup, the keys that open the choice and the keys that make it. The
// keys come apart because the test waits for the list in between.
test.each([
  [
    'suggestions',
    `<input class="autocomplete" data-options="{source: ['Bern']}">`,
    'b',
    '{ArrowDown}{Enter}',
  ],
  [
    'suggestions, by Tab',
    `<input class="autocomplete" data-options="{source: ['Bern']}">`,
    'b',
    '{ArrowDown}{Tab}',
  ],
  ['a dropdown, by Tab', `<select class="dropdown">${SITES}</select>`, '{ArrowDown}', '{ArrowDown}{Tab}'],
  ['a date', '<input class="datepicker">', '{ArrowDown}', '{Enter}'],
  ['a time', '<input class="timepicker">', '{ArrowDown}', '{Shift>}{Tab}{/Shift}{Enter}'],
  ['a look-up', parts('single'), '{ArrowDown}', '{Enter}'],
  ['a look-up for several', parts('multiple'), '{ArrowDown}', ' {Tab}{Tab}{Enter}'],
])(
  'what is scanned after a choice among %s lands where the page has led',
  async (_name, markup, open, choose) => {
    // The last input is there to catch a mistake: if the Tab that chooses also moved the focus on
    // from the barcode field, the digits would land there.
    $('<form>')
      .html(`<div class="field"><label>Reader</label>${markup}</div><input id="barcode"><input>`)
      .appendTo('body');
    $('body').initialize('en-US');
    const field = $('.field').find('input, select').first();
    // Plays the page that leads the user on after a choice. Suggestions report it by "selected",
    // the other kinds by "change".
    field.on(field.is('.autocomplete') ? 'selected' : 'change', () => $('#barcode').trigger('focus'));
    $('.field').find('input, div.dropdown').first().trigger('focus');
    await userEvent.keyboard(open);
    // Keys sent too early would miss the list. For a look-up, a cell must also have the focus
    // before the wait ends.
    await expect
      .poll(() => $('.popover, .popupmenu, .dropdown-list, .lookup-modal td:focus').length)
      .toBeGreaterThan(0);
    await userEvent.keyboard(choose);
    // Gives a control that returns the focus late the time to do so. Without the wait, the digits
    // could arrive first and hide it.
    await settled();
    await userEvent.keyboard('100500');
    // The first part proves that a choice was made at all, the second that no digit went
    // elsewhere.
    expect([field.val() !== '', $('#barcode').val()]).toEqual([true, '100500']);
  },
);
