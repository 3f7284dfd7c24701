/*
 * Draws the form in which the settings of an example are changed by hand. Each default leads to a
 * list, a checkbox or a text field, depending on the choices offered for it and on its type, while
 * the value shown comes from `values`. Nothing is stored here: an entry goes to `change` with the
 * name of its setting, in the type that the setting has.
 */
import $ from 'jquery';
import '../core/icons';
import { uniqueId } from '../core/uniqueId';
import type { Example } from './Example';

type Value = string | number | boolean | null;
export type Values = Record<string, unknown>;
/**
 * Null and objects get no field of their own. Null can still be picked where a list of choices
 * contains it.
 */
const isEditable = (value: unknown): value is Value => ['string', 'number', 'boolean'].includes(typeof value);

/** A field for each setting that can be changed by hand. */
export function settingsForm(
  { defaults = {}, choices = {} }: Example,
  values: Values,
  change: (name: string, value: unknown) => void,
): JQuery {
  const lists = choices as Readonly<Record<string, readonly Value[] | undefined>>;
  const form = $('<form class="demo-settings">').on('submit', (event) => event.preventDefault());
  for (const [name, value] of Object.entries(defaults)) {
    const list = lists[name];
    // The list is asked for first, so a setting with choices becomes a select whatever the type of
    // its default.
    if (list) form.append(choice(name, list, values[name], change));
    else if (typeof value === 'boolean') form.append(check(name, values[name], change));
    else if (isEditable(value)) form.append(text(name, value, values[name], change));
  }
  return form;
}

type Change = Parameters<typeof settingsForm>[2];

export function field(label: string, input: JQuery): JQuery {
  const id = uniqueId(input, 'setting');
  input.attr('id', id);
  const box = input.is('select')
    ? $('<span class="picker">').append(input, $.createIcon('caret-down'))
    : input;
  return $('<div class="field">').append($('<label>', { for: id, text: label }), box);
}

function choice(name: string, list: readonly Value[], value: unknown, change: Change): JQuery {
  // An option can hold only text, so it holds the place in the list. For `[null, 5]`, picking
  // "none" gives 0 and reports null, and picking "5" gives 1 and reports the number 5.
  const options = list.map((each, index) => $('<option>', { value: index, text: String(each ?? 'none') }));
  const select = $('<select>')
    .append(options)
    .val(String(list.indexOf(value as Value)));
  return field(
    name,
    select.on('change', () => change(name, list[Number(select.val())])),
  );
}

function check(name: string, value: unknown, change: Change): JQuery {
  const input = $<HTMLInputElement>('<input type="checkbox" class="switch">').prop('checked', value === true);
  input.on('change', () => change(name, input.prop('checked')));
  return $('<label class="check">').append(input, $('<span>', { text: name }));
}

function text(name: string, standard: Value, value: unknown, change: Change): JQuery {
  // The default decides the type, not the current value: with a default of 150, an entry of "200"
  // is reported as the number 200.
  const isNumber = typeof standard === 'number';
  const input = $('<input>', { type: isNumber ? 'number' : 'text' }).val(String(value ?? ''));
  return field(
    name,
    input.on('change', () => change(name, isNumber ? Number(input.val()) : input.val())),
  );
}
