// What validation reads of a field and of its surroundings.
import $ from 'jquery';
import { controlOf } from '../core/Control';

export const FIELDS = ['input', 'textarea', 'select', 'div']
  .flatMap((name) => [`${name}[data-validate]`, `${name}[data-validation]`])
  .join();

/** The fields whose rules ask for an entry. */
export const REQUIRED = '[data-validate*="required"], [data-validation*="required"]';

/** The hidden inputs of file fields whose name field has their rules. A stored file fills only the name field. */
export const NAMED_FILES = '.field-fileupload:has([readonly][data-validate]) :file[aria-hidden="true"]';

/** The element that is seen of a field: of a select with a dropdown, the dropdown's. */
export const getField = (field: JQuery): JQuery => controlOf(field, 'dropdown')?.pseudoElem ?? field;

export const containerOf = (field: JQuery): JQuery => getField(field).closest('.field, .field-short');

export function value(field: JQuery): unknown {
  if (field.is(':checkbox')) return field.prop('checked');
  return field.is('div') ? field.html() : field.val();
}

/** The radio buttons that share a field's name and form; none for one without a name. */
export function radioGroupOf(field: JQuery): JQuery {
  const { name, form } = (field[0] ?? {}) as Partial<HTMLInputElement>;
  const named = name ? [...document.getElementsByName(name)] : [];
  return $(
    named.filter((each) => each instanceof HTMLInputElement && each.type === 'radio' && each.form === form),
  );
}

/** The password that a field repeats, also while it is shown: the one before it, since the old one may be asked for first. */
export function repeatedPassword(field: JQuery): JQuery {
  const passwords = field
    .closest('.signin, form')
    .find('input[type="password"], .input-show-text')
    .add(field);
  return passwords.eq(passwords.index(field) - 1).not(field);
}

/** What is entered in a field, as text; of a radio group the chosen value. */
export const entryOf = (field: JQuery): string =>
  String(value(field.is(':radio') ? radioGroupOf(field).filter(':checked') : field));

export function isEmpty(field: JQuery): boolean {
  if (field.is(':radio')) return !radioGroupOf(field).is(':checked');
  const content = value(field);
  return Array.isArray(content) ? !content.length : !content;
}

/** Gives the candidates that open or close the element with this id, as a tab does its panel. */
export const controlling = (candidates: JQuery, id: string | undefined): JQuery =>
  candidates.filter((_index, each) => each.getAttribute('aria-controls') === id);

export const isOptedOut = (field: JQuery): boolean =>
  field.is('[data-disable-validation="true"], .disable-validation, :disabled');

/** Whether nobody can change the entry of a field. A file or a look-up's row is chosen in a read-only input all the same. */
export const isLocked = (field: JQuery): boolean =>
  field.is(':disabled') ||
  (field.is('[readonly]') && !field.is('.field-fileupload > *, .lookup.is-not-editable'));

export const hasError = (field: JQuery): boolean => getField(field).hasClass('error');

/** False while the field has an error. */
export const isValid = (field: JQuery): boolean => field.data('isValid') ?? true;
