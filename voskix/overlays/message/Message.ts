import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { audibleText } from '../../core/audibleText';
import { Control, control } from '../../core/Control';
import { DOM } from '../../core/elements';
import { createIcon } from '../../core/icons';
import { stripTags } from '../../core/sanitize';
import type { Given } from '../../core/settings';
import { Locale } from '../../locale/Locale';
import { lend } from '../lending';
import { closeButton } from '../modal/frame';
import { Modal, type ModalButton } from '../modal/Modal';
import './Message.css';

export const MESSAGE_STATUSES: readonly string[] = ['error', 'alert', 'success', 'info'];

export interface MessageSettings {
  title: string;
  /** One of `MESSAGE_STATUSES` gives the title its icon. */
  status: string;
  message: string;
  /** The dialog's width; a bare number counts pixels. */
  width: number | string;
  /** The greatest width of the message's text. */
  maxWidth: number | string | null;
  buttons: readonly ModalButton[] | null;
  showCloseBtn: boolean;
  cssClass: string | null;
  /** What gets the focus when the message has closed. */
  returnFocus: JQuery | HTMLElement | null;
  /** The tags that title and message may hold. */
  allowedTags: string;
  /** The key of a text that screen readers get before the title. */
  audibleLabel: string;
  overlayOpacity: number;
  hideUnderneath: boolean;
  attributes: AutomationAttributes;
  noRefocus: boolean;
  resizable?: boolean;
  close?: unknown;
}
export const MESSAGE_DEFAULTS: MessageSettings = {
  title: 'Message Title',
  status: '',
  message: 'Message Summary',
  width: 'auto',
  maxWidth: null,
  buttons: null,
  showCloseBtn: false,
  cssClass: null,
  returnFocus: null,
  allowedTags: '<a><b><br><br/><del><em><i><ins><mark><small><strong><sub><sup>',
  audibleLabel: '',
  overlayOpacity: 0.7,
  hideUnderneath: false,
  attributes: null,
  noRefocus: false,
};

const plugin = (element: HTMLElement, given?: Given<MessageSettings>): void =>
  void new Message(element, given);

/**
 * A short message or question in a dialog that opens by itself and ends when it closes. Made on the body it shows
 * its text; made on another element it shows that element.
 */
@control('message', MESSAGE_DEFAULTS, { plugin, refreshes: false, several: '*' })
export class Message extends Control<MessageSettings> {
  /** The dialog. */
  readonly message = $('<div class="modal message">');
  readonly messageContent = $('<div class="modal-content">').appendTo(this.message);
  readonly title = $('<h1 class="modal-title" id="message-title">');
  readonly content = $('<div class="modal-body">');
  private modal: Modal | undefined;

  override build(): void {
    const { message, settings } = this;
    const { buttons, resizable, close, showCloseBtn, overlayOpacity, hideUnderneath, attributes, noRefocus } =
      settings;
    this.element.removeData(this.key);
    this.messageContent.append($('<div class="modal-header">').append(this.title), this.content);
    this.own(message.addClass(settings.cssClass ?? '').appendTo(document.body));
    this.drawTitle();
    if (this.element.is('body')) this.drawText();
    // The host is the page's, and goes back before the dialog is removed.
    else for (const place of this.content) this.undo(lend(this.element, place));

    const width = String(settings.width);
    if (width !== 'auto')
      message.css({ maxWidth: 'none', width: /px|%/i.test(width) ? width : `${width}px` });
    const handedOn = {
      buttons,
      resizable,
      close,
      showCloseBtn,
      overlayOpacity,
      hideUnderneath,
      attributes,
      noRefocus,
    };
    this.modal = new Modal(message, { ...handedOn, trigger: 'immediate', isAlert: true });
    if (showCloseBtn)
      this.listen(closeButton().appendTo(this.messageContent), 'click', () => this.modal?.cancel());
  }
  override handleEvents(): void {
    // The body hears what bubbles without being told.
    const relayed = this.element.is('body') ? 'beforeclose' : 'beforeclose beforeopen open';
    this.listen(this.message, relayed, ({ type, target }) => {
      const answer = this.message.is(target) ? this.ask(type) : undefined;
      return type === 'open' ? undefined : answer;
    });
    this.listen(this.message, 'afterclose', ({ target }) => {
      if (!this.message.is(target)) return;
      const [next] = $(this.settings.returnFocus ?? []);
      if (next) this.modal?.merge({ noRefocus: true });
      this.destroy();
      next?.focus();
    });
  }

  /** Takes the settings over; the message that is shown stays as it is. */
  override updated(given?: Given<MessageSettings>): this {
    this.merge(given);
    return this;
  }
  /** Closes the message and removes it at once, unless the closing is refused. */
  override destroy(): void {
    this.modal?.destroy();
    if (this.modal?.visible) return;
    this.modal?.finishClosing?.();
    super.destroy();
  }

  private write(target: JQuery, markup: string): void {
    const { allowedTags } = this.settings;
    if (/<\w+>/.test(allowedTags)) DOM.html(target, markup, allowedTags);
    else target.text(stripTags(markup));
  }
  private drawTitle(): void {
    const { title, status, audibleLabel } = this.settings;
    this.write(this.title, title);
    if (audibleLabel) this.title.prepend(audibleText(`${Locale.translate(audibleLabel)} `));
    if (MESSAGE_STATUSES.includes(status))
      this.title
        .addClass(`has-status is-${status}`)
        .prepend(createIcon({ icon: status, classes: `icon-${status}` }));
  }
  private drawText(): void {
    const text = $('<div class="message" id="message-text">').css('max-width', this.settings.maxWidth ?? '');
    this.write(text.appendTo(this.content), this.settings.message);
  }
}
