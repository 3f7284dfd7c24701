// The plugins by which a page validates single fields, and adds, reads and removes their messages.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import { warnAboutDeprecation } from '../core/deprecation';
import { definePlugin } from '../core/plugin';
import { entryOf, FIELDS, getField, isValid } from './fields';
import { removeMessages, resetForm } from './forms';
import { addMessage } from './messages/messages';
import { joined, messagesOf, type ValidationMessage } from './messages/store';
import { setIconOnParent } from './parentMarks';
import { Validator } from './Validator';
import { validate } from './validate';

/**
 * One shape serves all the plugins below, and each reads only its own part: `removeMessage` takes
 * `type` and `triggerEvents`, and `getMessages` and `getMessage` look at `type` alone.
 */
interface MessageOptions extends Partial<ValidationMessage> {
  /** Whether the message stands inline; else it shows as a tooltip. */
  inline?: boolean;
  /** Opens the tooltip at once. */
  showTooltip?: boolean;
  /** Leaves the field unmarked. */
  isAlert?: boolean;
  /** False removes an error without the event "valid". */
  triggerEvents?: boolean;
}
/**
 * The deprecated plugins spread this after the caller's options, so that `type` is "error"
 * whatever was passed.
 */
export const ERROR_MESSAGE_DEFAULTS = { type: 'error', inline: true };

/** Has the fields of an element validated from now on, unless a validator does that already. */
function watched(element: HTMLElement | JQuery): JQuery {
  const field = $(element);
  // The element itself counts too, since it may be a field with a validator of its own.
  const hasValidator = field
    .parents()
    .addBack()
    .is((_index, each) => !!controlOf(each, 'validate')?.inputs?.is(field));
  // The second test finds an element that has a validator which does not list the element among
  // its inputs. An element that neither is nor holds a field gets no validator, but can still
  // carry a message.
  if (!hasValidator && !controlOf(field, 'validate') && field.find(FIELDS).addBack(FIELDS).length)
    new Validator(field);
  return field;
}

definePlugin('addMessage', (element, options: MessageOptions = {}) => {
  // `id` falls back to the text, so `message` has to be taken out first. Two texts without an id
  // thus count as two messages.
  const { message = '', id = message, type, icon, inline, showTooltip, isAlert } = options;
  const field = watched(element);
  // The entry that the message speaks of. `validate` drops an error once the field's entry differs
  // from it. An alert has none, so a change of the entry alone does not remove it.
  const refused = isAlert ? undefined : entryOf(field);
  addMessage(field, { message, id, type, icon, refused }, inline, showTooltip, isAlert);
  // This has to come last, because it searches the panel for the classes that the message has set.
  setIconOnParent(field, type);
});

definePlugin('removeMessage', (element, { type = 'error', triggerEvents }: MessageOptions = {}) => {
  const field = watched(element);
  // The class goes even if the field holds no message.
  if (type === 'error') field.removeClass('error');
  removeMessages(field, type, triggerEvents);
});

$.fn.extend({
  isValid(this: JQuery): boolean {
    return isValid(this);
  },
  validateField(this: JQuery): JQuery {
    // The 0 stands for no event, so that a field which is merely read-only is checked too. The
    // runs are not handed on: an asynchronous rule may answer after this has returned.
    validate(this, false, 0);
    return this;
  },
  resetForm(this: JQuery): JQuery {
    resetForm(this);
    return this;
  },
  // With an argument, the set on which this is called plays no part.
  getField(this: JQuery, field: JQuery = this): JQuery {
    return getField(field);
  },
  getMessages(this: JQuery, { type }: MessageOptions = {}): ValidationMessage[] {
    return messagesOf(this, type);
  },
  getMessage(this: JQuery, { type }: MessageOptions = {}): string {
    return joined(messagesOf(this, type), '');
  },
  scrollIntoView(this: JQuery, alignToTop?: unknown): JQuery {
    const [display] = getField(watched(this));
    const label = this.filter('input.checkbox').next('.checkbox-label');
    // Anything but a boolean is dropped, which leaves the alignment to the browser. The label
    // comes after its check box and so has the last word on the position.
    for (const each of [display, ...label])
      each?.scrollIntoView(typeof alignToTop === 'boolean' ? alignToTop : undefined);
    display?.focus();
    return this;
  },

  addError(this: JQuery, options: MessageOptions = {}): JQuery {
    warnAboutDeprecation('addMessage', 'addError');
    // `inline` is set again after the defaults, whose true would otherwise override a caller's
    // false: `{ type: 'info', inline: false }` becomes an error in a tooltip.
    return this.addMessage({ ...options, ...ERROR_MESSAGE_DEFAULTS, inline: options.inline !== false });
  },
  removeError(this: JQuery, options?: MessageOptions): JQuery {
    warnAboutDeprecation('removeMessage', 'removeError');
    return this.removeMessage({ ...options, ...ERROR_MESSAGE_DEFAULTS });
  },
  getErrorMessage(this: JQuery, options?: MessageOptions): string {
    warnAboutDeprecation('getMessage', 'getErrorMessage');
    return this.getMessage({ ...options, ...ERROR_MESSAGE_DEFAULTS });
  },
});

declare global {
  interface JQuery {
    isValid(): boolean;
    /** Runs the field's rules at once. */
    validateField(): this;
    resetForm(): this;
    getField(field?: JQuery): JQuery;
    addMessage(options: MessageOptions): this;
    /** Removes all messages of a type. */
    removeMessage(options?: MessageOptions): this;
    getMessages(options?: MessageOptions): ValidationMessage[];
    getMessage(options?: MessageOptions): string;
    scrollIntoView(alignToTop?: unknown, options?: MessageOptions): this;
    /** @deprecated Use `addMessage`. */
    addError(options: MessageOptions): this;
    /** @deprecated Use `removeMessage`. */
    removeError(options?: MessageOptions): this;
    /** @deprecated Use `getMessage`. */
    getErrorMessage(options?: MessageOptions): string;
  }
}
