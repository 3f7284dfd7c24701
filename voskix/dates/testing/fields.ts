import $ from 'jquery';
import { controlOf } from '../../core/Control';

/** A text field in the page, in a frame that can hold its messages. */
export const newField = (text = ''): JQuery =>
  $('<input aria-label="When">').val(text).appendTo($('<div class="field">').appendTo('body'));

/** Runs the rules of a picker's field, and gives the messages that are then shown. */
export function errorsOf({ element }: { element: JQuery }): string {
  const validator = controlOf(element, 'validate');
  if (!validator) throw new Error('The field has no validator');
  validator.validate(element, true, undefined);
  return element.parent().find('.message-text').text();
}
