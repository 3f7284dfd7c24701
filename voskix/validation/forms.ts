// Operations on all fields of a form.
import $ from 'jquery';
import { removeMessage } from './messages/messages';
import { messagesOf } from './messages/store';
import { setIconOnParent } from './parentMarks';
import { decidingFields, isAwaited } from './primaryButton';
import { Validation } from './Validation';
import { dropFindings, dropWaiting } from './validate';

const HIDE_SUMMARY_MS = 300;

/** Removes all messages of one type from a field. */
export function removeMessages(field: JQuery, type: string, triggersEvents?: boolean): void {
  const list = messagesOf(field, type);
  for (const message of list) removeMessage(field, message, triggersEvents);
  if (list.length) setIconOnParent(field, type);
}

// A select comes before its dropdown's field, which holds the messages of both.
const HOLDERS = 'input, select, textarea, button, div.dropdown, div.editor, div[data-validate]';

// A reset takes away what was found in the entries that it takes back. The page's hints stay. Until the event has come
// to the window, the page may refuse the reset.
window.addEventListener('reset', (event) => {
  if (event.defaultPrevented) return;
  const fields = $(event.target as HTMLFormElement).find(HOLDERS);
  for (const field of fields) {
    removeMessages($(field), 'error', false);
    dropFindings($(field));
  }
  dropWaiting(fields);
});

/** Takes all messages and marks off a form, and gives its fields their first values back. */
export function resetForm(form: JQuery): void {
  const fields = form.find(HOLDERS);
  for (const field of fields)
    for (const type of Object.keys(Validation.ValidationTypes)) removeMessages($(field), type, false);
  // The page may have written messages itself.
  for (const type of ['error', 'alert', 'info']) {
    form.find(`.${type}`).removeClass(type);
    form.find(`.icon-${type}, .${type}-message`).remove();
  }
  form.find('.icon-success').remove();

  const summary = $('#validation-errors');
  if (summary.length) setTimeout(() => summary.addClass('is-hidden'), HIDE_SUMMARY_MS);
  dropWaiting(fields);
  fields.data('isDirty', false).add(form).removeData('isValid');
  form.find('.isDirty').removeClass('isDirty');
  for (const each of form) if (each instanceof HTMLFormElement) HTMLFormElement.prototype.reset.call(each);
}

/** Whether a form shows no error and has all that is required. It runs no rule. */
export function isFormValid(form: JQuery): boolean {
  return !form.find('.error-message').length && !decidingFields(form).some(isAwaited);
}
