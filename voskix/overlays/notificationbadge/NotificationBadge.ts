/*
 * Draws a dot into its host and lets callers hide and show it without drawing it anew. `build`
 * turns position and colour into classes, and the hidden state is kept apart from the element, so
 * that both drawing and switching go by the same field.
 */
import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import './NotificationBadge.css';

export const NOTIFICATION_BADGE_POSITION_OPTIONS = [
  'upper-left',
  'upper-right',
  'lower-left',
  'lower-right',
] as const;
export const NOTIFICATION_BADGE_COLOR_OPTIONS = [
  'alert',
  'warning',
  'yield',
  'complete',
  'progress',
  'caution',
] as const;

export interface NotificationBadgeSettings {
  position: (typeof NOTIFICATION_BADGE_POSITION_OPTIONS)[number];
  color: (typeof NOTIFICATION_BADGE_COLOR_OPTIONS)[number];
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
  private dot = $();
  private isHidden = false;

  override build(): void {
    const { position, color } = this.settings;
    const host = this.element;
    const container = $('<span class="notification-badge-container">');
    this.dot = $('<span>', {
      class: `notification-dot notification-dot-${position} notification-dot-${color}`,
    }).appendTo(container);
    // A `hide` that came before this drawing still holds for the new dot.
    this.dot.toggleClass('is-disabled', this.isHidden);
    // In these buttons the dot's container follows the icon itself; the svg of the ripple effect
    // is passed over, or it would get a container as well.
    if (host.is('.btn-tertiary, .btn-icon:not(.application-menu-trigger)'))
      host.find('svg').not('.ripple-effect').after(container);
    else host.append(container);
    this.mark(container, 'container');
    this.mark(this.dot, 'dot');
    this.undo(() => host.find('.notification-badge-container').remove());
  }
  show(): void {
    this.setHidden(false);
  }
  hide(): void {
    this.setHidden(true);
  }
  /**
   * Sets field and class together, so that a later `build` agrees with what is seen now.
   */
  private setHidden(isHidden: boolean): void {
    this.isHidden = isHidden;
    this.dot.toggleClass('is-disabled', isHidden);
  }
}
