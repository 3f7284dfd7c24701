import type { AutomationAttributes } from '../../core/attributes';
import type { ButtonSet } from '../buttonset/ButtonSet';
import type { NotificationBadgeSettings } from '../notificationbadge/NotificationBadge';

export const buttonStyles = [
  'default',
  'btn',
  'btn-primary',
  'btn-secondary',
  'btn-tertiary',
  'btn-destructive',
] as const;
export const buttonTypes = [
  'default',
  'btn-icon',
  'btn-menu',
  'btn-actions',
  'btn-toggle',
  'icon-favorite',
  'btn-editor',
  'input',
] as const;
export const pressableTypes: readonly string[] = ['icon-favorite', 'btn-toggle'];

type ButtonStyle = (typeof buttonStyles)[number];
type ButtonType = (typeof buttonTypes)[number];

export interface ButtonSettings {
  style: ButtonStyle | (string & {});
  type: ButtonType | (string & {});
  /** The icons of a "btn-toggle", pressed and not. */
  toggleOnIcon: string | null;
  toggleOffIcon: string | null;
  hideMenuArrow: boolean | null;
  /** The label of a menu button follows the chosen item. */
  replaceText: boolean;
  ripple: boolean;
  /** Gives the button a hit area that is larger than it looks. */
  hitbox: boolean;
  notificationBadge: boolean;
  notificationBadgeOptions: Pick<NotificationBadgeSettings, 'position' | 'color'>;
  attributes: AutomationAttributes;
  /** The icon's name, such as "icon-more". It wins over that of the type. */
  icon?: string;
  text?: string;
  /** Whether the button's label is hidden from sight and left to screen readers. */
  audible?: boolean;
  cssClass?: string;
  id?: string;
  title?: string;

  // The settings below act once, and then leave the settings.
  disabled?: boolean;
  /** Makes a false `disabled` enable the button. */
  forceDisable?: boolean;
  /** Makes this the primary button of a dialog. */
  isDefault?: boolean;
  buttonsetAPI?: ButtonSet;
}

export const BUTTON_DEFAULTS: ButtonSettings = {
  style: 'default',
  type: 'default',
  toggleOnIcon: null,
  toggleOffIcon: null,
  hideMenuArrow: null,
  replaceText: false,
  ripple: true,
  hitbox: false,
  notificationBadge: false,
  notificationBadgeOptions: { position: 'upper-right', color: 'alert' },
  attributes: null,
};
