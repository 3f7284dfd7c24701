// Adding a message to a field and removing it, whichever way it is shown.
import $ from 'jquery';
import { unescapeHTML } from '../../core/sanitize';
import { Locale } from '../../locale/Locale';
import '../../overlays/toast/Toast';
import { getField } from '../fields';
import { typeOf } from '../Validation';
import { framesOf, removeInlineMessage, showInlineMessage, toggleRadioMessage } from './inline';
import { classOf, joined, keyOf, messagesOf, storeMessages, type ValidationMessage } from './store';
import { removeTooltipMessage, showTooltipMessage, tooltipOf } from './tooltips';
import './messages.css';

/** Records a message on a field, shows it inline or as a tooltip, and has it read out. Help leaves the field unmarked. */
export function addMessage(
  field: JQuery,
  given: ValidationMessage,
  isInline = false,
  showsNow = false,
  isHelp = false,
): void {
  const isChoosing = field.is('.dropdown, .multiselect') && $('#dropdown-list').is(':visible');
  if (!given.message || isChoosing) return;
  if (!isHelp) getField(field).addClass(classOf(given.type));
  const earlier = messagesOf(field, given.type);
  const { id, message, type: name, refused } = given;
  const same = earlier.find((each) => keyOf(each) === keyOf(given) && each.message === message);
  if (same) {
    same.refused = refused;
    return;
  }

  const list = [
    ...earlier.filter((each) => keyOf(each) !== keyOf(given)),
    { id, message, type: name, refused },
  ];
  storeMessages(field, given.type, list);
  const { type, titleMessageID } = typeOf(given.type);
  $('body').toast({
    title: Locale.translate(titleMessageID),
    message: unescapeHTML(joined(list, ' ')),
    audibleOnly: true,
  });

  // Advice leaves a field valid; an error does not, however it is shown.
  if (typeOf(given.type).errorsForm && !isHelp) field.data('isValid', false);
  if (isInline) showInlineMessage(field, given, isHelp);
  else {
    removeInlineMessage(field, given);
    showTooltipMessage(field, joined(list, '<br>'), type, showsNow);
  }
}

/** Takes the marks of one type off a field. */
function unmark(field: JQuery, message: ValidationMessage): void {
  const { type } = typeOf(message.type);
  const uploads = field.closest('.field-fileupload').find('input');
  const display = getField(field);
  field
    .add(display)
    .add(framesOf(field))
    .add(uploads)
    .removeClass([classOf(type), classOf(message.type)]);
  if (field.is(':radio')) toggleRadioMessage(field, message.message, type);
  removeTooltipMessage(field, type);
  // An advice that goes does not make a field valid that still has an error.
  const hasError = messagesOf(field, 'error').length > 0;
  field.data('isValid', !hasError);
  if (!hasError) field.add(display).removeAttr('aria-invalid');
}

export function removeMessage(field: JQuery, given: ValidationMessage, triggersEvents = true): void {
  const earlier = messagesOf(field, given.type);
  const rest = earlier.filter((each) => keyOf(each) !== keyOf(given));
  if (rest.length === earlier.length) return;
  storeMessages(field, given.type, rest);
  removeInlineMessage(field, given);
  const { type } = typeOf(given.type);
  if (rest.length) {
    if (tooltipOf(field, type)) showTooltipMessage(field, joined(rest, '<br>'), type);
    return;
  }
  unmark(field, given);
  if (type !== 'error' || !triggersEvents) return;
  for (const target of [field, field.closest('form')]) target.triggerHandler('valid', { field, message: '' });
}
