/*
 * Puts a dot, wrapped in a container, into the host element and registers the container's removal
 * as an undo step. The position and colour become classes when the dot is built; afterwards
 * showing and hiding only switch a class on that same dot, which stays in the page.
 */
import $ from 'jquery';
import type { AutomationAttributes } from '../core/attributes';
import { Control, control } from '../core/Control';
import './NotificationBadge.css';

export interface NotificationBadgeSettings {
  position: 'upper-left' | 'upper-right' | 'lower-left' | 'lower-right';
  color: 'alert' | 'warning' | 'yield' | 'complete' | 'progress' | 'caution';
  attributes: AutomationAttributes;
}
export const NOTIFICATION_BADGE_DEFAULTS: NotificationBadgeSettings = {
  position: 'upper-right',
  color: 'alert',
  attributes: null,
};

/** A coloured dot on a button or header: something here needs attention. */
@control('notificationbadge', NOTIFICATION_BADGE_DEFAULTS)
export class NotificationBadge extends Control<NotificationBadgeSettings> {
  /**
   * An empty set until build() has run, so that show() and hide() do nothing before then.
   */
  private dot = $();

  override build(): void {
    const { position, color } = this.settings;
    const host = this.element;
    const container = $('<span class="notification-badge-container">');
    this.dot = $('<span>', {
      class: `notification-dot notification-dot-${position} notification-dot-${color}`,
    }).appendTo(container);
    // In these buttons the dot has to follow the icon directly; other hosts get it as their last
    // child.
    if (host.is('.btn-tertiary, .btn-icon:not(.application-menu-trigger)')) host.find('svg').after(container);
    else host.append(container);
    this.mark(container, 'container');
    this.mark(this.dot, 'dot');
    this.undo(() => host.find('.notification-badge-container').remove());
  }
  show(): void {
    this.dot.removeClass('is-disabled');
  }
  hide(): void {
    this.dot.addClass('is-disabled');
  }
}
