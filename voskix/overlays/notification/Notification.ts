import $ from 'jquery';
import { safeUrl } from '../../core/addresses';
import '../../core/animation';
import type { AutomationAttributes } from '../../core/attributes';
import { audibleText } from '../../core/audibleText';
import { Control, control } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { DOM } from '../../core/elements';
import { createIcon } from '../../core/icons';
import type { Given } from '../../core/settings';
import { translate } from '../../locale/translate';
import { notificationManager } from '../../page/notificationManager';
import { Tooltip } from '../tooltip/Tooltip';
import './Notification.css';

export const notificationTypes = ['info', 'success', 'alert', 'error'] as const;

export interface NotificationSettings {
  /** The kind of bar, and the name of its icon. */
  type: (typeof notificationTypes)[number] | (string & {});
  /** The message as markup, which is cleaned. */
  message: string;
  link: string;
  linkText?: string | null;
  /** Selects the element after which the bar stands. Without one in the page, it is the first in the host. */
  parent: string;
  /** The name by which the manager of notifications finds this one. */
  id?: string;
  attributes: AutomationAttributes;
}
export const NOTIFICATION_DEFAULTS: NotificationSettings = {
  type: 'alert',
  message: '',
  link: '#',
  linkText: null,
  parent: '.header',
  id: undefined,
  attributes: null,
};

const LEFT_TO_RIGHT_MARK = '\u200e';
const plugin = (element: HTMLElement, given?: Given<NotificationSettings>): void =>
  void new Notification(element, given);

/** A bar with a message that stays until it is closed. One element can have several. */
@control('notification', NOTIFICATION_DEFAULTS, { plugin, several: '*', refreshes: false })
export class Notification extends Control<NotificationSettings> {
  notificationEl = $();

  override build(): this {
    const { type, message, link, linkText } = this.settings;
    const icon = $(createIcon({ icon: type, classes: `notification-icon icon-${type}` }));
    const text = $('<p class="notification-text">');
    const anchor = linkText
      ? $('<a class="notification-link">').attr('href', safeUrl(link, '#')).text(linkText)
      : $();
    DOM.html(text, message, '*');
    if (isRTL()) text.prepend(anchor).append(LEFT_TO_RIGHT_MARK);
    else text.append(anchor);
    const close = $('<button type="button" class="notification-close">');
    close.append(createIcon('close'), audibleText(translate('Close')));
    const bar = $('<div class="notification">')
      .addClass(type)
      .attr('role', type === 'error' ? 'alert' : 'status');
    this.notificationEl = this.own(bar.append(icon, text, close));
    this.place(bar);
    bar.animateOpen();

    this.mark(bar);
    this.mark(icon, 'icon');
    this.mark(text, 'text');
    this.mark(anchor, 'link');
    this.mark(close, 'btn-close');
    this.mark(close.children('.icon'), 'icon-close');
    this.setTooltip();
    notificationManager.register(this);
    this.undo(() => notificationManager.unregister(this));
    return this;
  }
  override handleEvents(): void {
    this.listen(this.notificationEl, 'click', '.notification-close', () => notificationManager.close(this));
    // The focus would go with the button, and whoever is typing would go on into nothing.
    this.listen(this.notificationEl, 'mousedown', '.notification-close', (event) => event.preventDefault());
  }

  private place(bar: JQuery): void {
    const parent = $(document).find(this.settings.parent).first();
    const panelBody = parent.closest('.contextual-action-panel').length
      ? parent.closest('.modal-body-wrapper')
      : $();
    if (panelBody.length) panelBody.prepend(bar.css('max-width', parent.width() ?? ''));
    else if (parent.length) parent.after(bar);
    else this.element.first().prepend(bar);
    this.followHeight(bar.prev('.header'));
  }
  /** The rows of a header come and go, and differ in height. The style sheet keeps the bar below them. */
  private followHeight([header]: JQuery): void {
    if (!header || !('ResizeObserver' in window)) return;
    const tell = () => this.notificationEl.css('--header-height', `${header.offsetHeight}px`);
    this.own(new ResizeObserver(tell)).observe(header);
  }
  /** Gives the message a tooltip where the page's styles cut it off. Those of the library let it wrap. */
  setTooltip(): void {
    const [text] = this.notificationEl.children('.notification-text');
    if (text && text.scrollWidth > text.clientWidth)
      this.own(new Tooltip(text, { content: () => text.innerHTML }));
  }
  close(): void {
    this.destroy();
  }
}
