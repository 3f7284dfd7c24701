// Each kind of field with what somebody enters in it, and how he does.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { editors } from '../../datagrid/editors';
import { click, press } from './days';

/** Finds a field with its label, or a cell of a table. The page may draw them anew at any step. */
export type Place = () => JQuery;
type Enter = (place: Place, value: string) => Promise<void>;
interface Field {
  readonly markup: string;
  /** As a record has them. */
  readonly values: readonly string[];
  /** Enters one of the values, where it is not just typed and Enter leads on from there. */
  readonly enter?: Enter;
  /** The editor of a table's cell that holds such a value. */
  readonly editor?: keyof typeof editors;
}

/** What has the focus while somebody is in a field. */
export const stopOf = (place: JQuery): JQuery =>
  place.find('input, textarea, div.dropdown, .slider-handle, [contenteditable]').filter(':visible').first();
/** A cell's field comes with the click. */
const targetOf = (place: JQuery): JQuery => (place.is('td') ? place : stopOf(place));
/** Clicks into a field, unless the Tab key has led there. */
async function goTo(place: Place): Promise<void> {
  if (!stopOf(place()).is(':focus')) await click(() => targetOf(place()));
}

export async function type(place: Place, value: string): Promise<void> {
  await goTo(place);
  await press(`{Control>}a{/Control}${value.replace(/<.*?>/g, '') || '{Backspace}'}`);
}
/** In a table the text stands in a popover, which is closed. */
async function compose(place: Place, value: string): Promise<void> {
  await type(place, value);
  if (place().is('td')) await press('{Control>}{Enter}{/Control}');
}
/** Chooses a suggestion, also after a key. */
const suggest =
  (key?: string): Enter =>
  async (place, value) => {
    await type(place, value.slice(0, 2));
    if (key) await press(key);
    if (value) await click(() => optionOf(value));
  };
const optionOf = (value: string): JQuery =>
  $('.dropdown-list li, ul.autocomplete li').filter(
    (_index, { textContent }) => textContent.trim() === value,
  );
async function open(place: Place): Promise<void> {
  if (stopOf(place()).is(':focus')) await press('{Enter}');
  else await click(() => targetOf(place()));
}
async function choose(place: Place, value: string): Promise<void> {
  await open(place);
  await click(() => optionOf(value));
}
async function chooseByKeys(place: Place, value: string): Promise<void> {
  await open(place);
  await press(`${value}{Enter}`);
}
/** Picks in the calendar or the dialog that the field's button opens. */
async function pick(place: Place, value: string): Promise<void> {
  const [, day = value] = value.split('/');
  await click(() => place().find('.trigger'));
  await click(() =>
    $(`#monthview-popup td:not(.alternate):contains(${day}), .lookup-modal td:contains(${day})`),
  );
  if (day !== value) await press('{Enter}'); // the calendar stays open
}
async function chooseSeveral(place: Place, value: string): Promise<void> {
  await open(place);
  const chosen = place().find('select').val() as string[];
  for (const site of SITES)
    if (chosen.includes(site) !== value.includes(site)) await click(() => optionOf(site));
  await press('{Escape}');
}
const tick: Enter = (place) => click(() => place().find('label').addBack().last());
const mark: Enter = (place, value) => click(() => place().find(`[value="${value}"]`));
async function slide(place: Place, value: string): Promise<void> {
  await goTo(place);
  await press(value === '100' ? '{End}' : `{Home}${'{ArrowRight}'.repeat(Number(value))}`);
}

const YES = ['yes', ''];
const SITES = ['North', 'South', 'West'];
const REPORTS = ['<p>Worn</p>', '<p>Tight</p>'];
/** Days of the present month, which an empty field's calendar shows. */
const DAYS = [10, 20].map((day) => new Date(new Date().setDate(day)).toLocaleDateString('en-US'));

const withOptions = (name: string, options: string): string =>
  `<input class="${name}" data-options="{${options}}">`;
const OPTIONS = SITES.map((site) => `<option>${site}</option>`).join('');
const DROPDOWN = `<select class="dropdown">${OPTIONS}`;
const MULTISELECT = `<select class="multiselect" multiple>${OPTIONS}`;
const RADIO_BUTTONS = '<input type="radio" value="a"><input type="radio" value="b">';
const TEXTAREA = '<textarea class="textarea">';
const TOWNS = withOptions('autocomplete', "source: ['Bern', 'Basel', 'Ulm']");
const SPARES = withOptions(
  'lookup',
  "options: {selectable: 'single', columns: [{field: 'id'}], dataset: [{id: 'Seal'}, {id: 'Belt'}]}",
);
const DAY_AND_TIME = withOptions('datepicker', 'showTime: true');
const PERIOD = withOptions('datepicker', 'range: {useRange: true}');
const AMOUNT = `<input data-mask="###,###.00" data-mask-mode="number">`;

export const FIELDS: Readonly<Record<string, Field>> = {
  text: { markup: '<input>', values: ['Pump', 'Valve 7', ''], editor: 'Input' },
  notes: { markup: TEXTAREA, values: ['Leaks', 'Worn', ''], enter: type, editor: 'Textarea' },
  report: { markup: '<div class="editor">', values: REPORTS, enter: compose, editor: 'Editor' },
  paid: { markup: '<input type="checkbox" value="yes">', values: YES, enter: tick, editor: 'Checkbox' },
  urgent: { markup: '<input type="checkbox" class="switch" value="yes">', values: YES, enter: tick },
  grade: { markup: RADIO_BUTTONS, values: ['a', 'b'], enter: mark },
  site: { markup: DROPDOWN, values: SITES, enter: choose, editor: 'Dropdown' },
  state: { markup: DROPDOWN, values: SITES, enter: chooseByKeys },
  sites: { markup: MULTISELECT, values: ['North,South', ''], enter: chooseSeveral, editor: 'MultiSelect' },
  town: { markup: TOWNS, values: ['Bern', 'Ulm', ''], enter: suggest(), editor: 'Autocomplete' },
  client: { markup: TOWNS, values: ['Bern', 'Ulm', ''], enter: suggest('{Enter}') },
  part: { markup: '<input class="lookup">', values: ['4711', '4712', ''], editor: 'Lookup' },
  spare: { markup: SPARES, values: ['Seal', 'Belt'], enter: pick },
  day: { markup: '<input class="datepicker">', values: ['4/3/2027', '11/24/2026', ''], editor: 'Date' },
  due: { markup: '<input class="datepicker">', values: DAYS, enter: pick },
  visit: { markup: DAY_AND_TIME, values: ['4/3/2027 3:45 PM', '11/24/2026 8:00 AM', ''] },
  stay: { markup: PERIOD, values: ['4/3/2027 - 5/4/2027', '11/24/2026 - 11/26/2026', ''] },
  time: { markup: '<input class="timepicker">', values: ['3:45 PM', '8:00 AM', ''], editor: 'Time' },
  count: { markup: '<input class="spinbox">', values: ['7', '12', '0'], editor: 'Spinbox' },
  price: { markup: AMOUNT, values: ['1,234.5', '12', ''], editor: 'Input' },
  card: { markup: '<input data-mask="####-####">', values: ['1234-5678', '8765-4321', ''] },
  load: { markup: '<input class="slider">', values: ['0', '3', '100'], enter: slide },
  colour: { markup: '<input class="colorpicker">', values: ['#2578A9', '#F2BC41'] },
};

export const isTyped = (kind = ''): kind is string => Boolean(FIELDS[kind] && !FIELDS[kind].enter);

/** A field with its label. */
export function markupOf(name: string): JQuery {
  const field = $(FIELDS[name]?.markup ?? '').attr('name', name);
  const place = $('<div class="field">').attr('data-kind', name);
  if (field.is(':checkbox')) return place.append($('<label class="check">').append(field, name));
  if (field.is(':radio')) return place.append($('<fieldset>').append(`<legend>${name}</legend>`, field));
  return place.append($('<label>').attr('for', name).text(name), field.attr('id', name));
}

/** Writes a record's value into its field. The page then tells the field of it. */
export function write(field: JQuery, value: string): void {
  const dropdown = controlOf(field, 'dropdown');
  if (field.is(':file')) field.attr('value', value);
  else if (field.is('.editor')) field.html(value);
  else if (dropdown?.settings.source) dropdown.setCode(value || undefined);
  else if (field.is('select:empty')) field.append(new Option(value, value, true, true));
  else field.val(field.is(':checkbox, :radio, [multiple]') ? value.split(',') : value);
}
/** What stands in a field, as its record has it. */
export function read(field: JQuery): string {
  if (field.is(':file')) return String(controlOf(field, 'fileupload')?.textInput.val());
  if (field.is('.editor')) return field.html();
  return String((field.is(':checkbox, :radio') ? field.filter(':checked') : field).val() ?? '');
}
