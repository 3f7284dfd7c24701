/*
 * Turns an element into a button whose look follows its settings. A build reads the markup, then
 * sets classes, disabled state, label, pressed state, icon, arrow, badge and hit area, and binds
 * the click and ripple handlers last. The drawing helpers take the button itself and share its
 * settings and element. A redraw is a teardown followed by init, and the pressed state crosses it
 * in wasPressed.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import type { Target } from '../../core/elementOf';
import '../../core/hidefocus/HideFocus';
import { Locale } from '../../locale/Locale';
import type { ButtonSet } from '../buttonset/ButtonSet';
import '../notificationbadge/NotificationBadge';
import '../tooltip/Tooltip';
import { drawClasses, getSettingsFromElement } from './classes';
import { drawIcon, drawLabel, drawMenuArrow, stateIcon } from './parts';
import { animateWithJS, createRipple } from './ripple';
import { BUTTON_DEFAULTS, type ButtonSettings, buttonStyles, buttonTypes, pressableTypes } from './settings';
import './Button.css';

export { BUTTON_DEFAULTS, type ButtonSettings, buttonStyles, buttonTypes, pressableTypes } from './settings';

export type ButtonData = ButtonSettings & { pressed: boolean; element?: HTMLElement };

/**
 * Without the filter the selector would also match elements that carry the plain classes "default"
 * or "input".
 */
const MARKUP = [...buttonStyles, ...buttonTypes]
  .filter((name) => name !== 'default' && name !== 'input')
  .map((name) => `.${name}`);

/** Gives a button the library's look and behaviour: style, icon, label, pressed state, ripple and badge. */
@control('button', BUTTON_DEFAULTS, { selector: MARKUP.join() })
export class Button extends Control<ButtonSettings> {
  buttonsetAPI: ButtonSet | undefined;
  hitboxArea = $();
  /** What the markup said when the control was made. */
  markupSettings: Partial<ButtonSettings> | undefined;
  /** The pressed state from a teardown to the next build. */
  private wasPressed: boolean | undefined;

  getSettingsFromElement = getSettingsFromElement;
  createRipple = createRipple;
  animateWithJS = animateWithJS;

  get tooltipAPI(): VoskControls['tooltip'] | undefined {
    return controlOf(this.element, 'tooltip');
  }
  /**
   * The ripple and the menu arrow are svg elements too, so they are left out; otherwise changeIcon
   * could alter one of them.
   */
  get icon(): JQuery {
    return this.element.find('svg:not(.ripple-effect, .icon-dropdown)').first();
  }
  /**
   * A button directly inside a spinbox wrapper reports the state of the input there instead of its
   * own.
   */
  get disabled(): boolean {
    const spinbox = this.element.parent('.spinbox-wrapper');
    return this.isDisabled(spinbox.length ? spinbox.find('input') : this.element);
  }
  /**
   * Only true disables; a string or a missing value enables.
   */
  set disabled(value: boolean) {
    this.element.prop('disabled', value === true);
  }
  /**
   * The aria-pressed attribute holds the state. Types that cannot be pressed report false whatever
   * the attribute says.
   */
  get pressed(): boolean {
    return pressableTypes.includes(this.settings.type) && this.element.attr('aria-pressed') === 'true';
  }
  set pressed(value: boolean) {
    const isPressed = value === true;
    // Some screen readers notice only a value that differs from the last one.
    this.setAttr(this.element, { 'aria-pressed': 'x' });
    this.setAttr(this.element, { 'aria-pressed': isPressed });
    this.setClass(this.element, 'is-pressed', isPressed);
    const { type, toggleOnIcon, toggleOffIcon } = this.settings;
    // This must follow the change of aria-pressed, because stateIcon reads the pressed state back
    // from it.
    if (type === 'icon-favorite' || (toggleOnIcon && toggleOffIcon)) this.icon.changeIcon(stateIcon(this));
  }

  override build(): void {
    // The set is kept in a field and leaves the settings, so toData does not hand it out.
    const { buttonsetAPI, ...settings } = this.settings;
    if (typeof buttonsetAPI?.render === 'function') this.buttonsetAPI = buttonsetAPI;
    this.settings = settings;
    // Only the first build reads the markup; a later one would take the control's own classes for
    // the page's. The read also writes into the settings, so at first the markup wins over the
    // settings given, and a later update wins over the markup.
    this.markupSettings ??= this.getSettingsFromElement();

    this.renderAttributes();
    drawClasses(this);
    this.takeDisabled();
    drawLabel(this);
    const isPressable = pressableTypes.includes(this.settings.type);
    // On the first build wasPressed is undefined and the markup's aria-pressed decides. The state
    // must be set before drawIcon, which chooses the icon by it.
    if (isPressable) this.pressed = this.wasPressed ?? this.pressed;
    drawIcon(this);
    drawMenuArrow(this);
    this.createNotificationBadge();
    if (this.settings.hitbox) {
      this.setClass(this.element, 'hitbox');
      this.hitboxArea = this.own($('<span class="hitbox-area">').prependTo(this.element));
    }
    if (isPressable) this.on('click.favorite', () => this.toggle());
    // Returning here also skips the hideFocus control.
    if (this.addMoreTooltip()) return;
    this.setClass(this.element, 'no-ripple', !this.settings.ripple);
    if (this.settings.ripple) this.on('touchstart click', (event) => this.createRipple(event));
    if (!controlOf(this.element, 'hideFocus')) this.childControl(this.element, 'hideFocus');
  }
  /** Draws the button anew from its settings. */
  render(): this {
    return this.teardown().init();
  }
  renderAttributes(): void {
    this.mark(this.element);
  }
  createNotificationBadge(): void {
    const { notificationBadge, notificationBadgeOptions } = this.settings;
    // A container that is already in the button means it has its badge, so no second one is made.
    if (notificationBadge && !this.element.find('.notification-badge-container').length)
      this.childControl(this.element, 'notificationbadge', notificationBadgeOptions);
  }

  toggle(): void {
    this.pressed = !this.pressed;
  }
  /**
   * Reads the attribute, not the property: disabled="" and disabled="disabled" count as disabled,
   * while disabled="false", a missing attribute and an empty target do not.
   */
  isDisabled(target: Target): boolean {
    const value = $(target ?? [])[0]?.getAttribute('disabled');
    return typeof value === 'string' && value !== 'false';
  }
  toData(withElement = false): ButtonData {
    return { ...this.settings, pressed: this.pressed, ...(withElement && { element: this.element[0] }) };
  }

  override teardown(): this {
    // Read before the parent's teardown, while the attribute that was drawn still stands.
    if (this.element.is('[aria-pressed]')) this.wasPressed = this.element.attr('aria-pressed') === 'true';
    this.element.find('.ripple-effect').stop().remove();
    this.hitboxArea = $();
    return super.teardown();
  }
  override destroy(): void {
    super.destroy();
    if (this.element.hasClass('btn-actions')) this.tooltipAPI?.destroy();
    controlOf(this.element, 'hideFocus')?.destroy();
    controlOf(this.element, 'notificationbadge')?.destroy();
    this.buttonsetAPI = undefined;
  }

  /**
   * Takes both settings out, so a later redraw does not apply them again. True disables, false
   * alone changes nothing, and forceDisable with false or with no value enables.
   */
  private takeDisabled(): void {
    const { disabled, forceDisable, ...settings } = this.settings;
    this.settings = settings;
    if (forceDisable || disabled) this.disabled = disabled === true;
  }
  /** Gives a more button that has no title its tooltip, and tells whether it has. Such a button has no ripple. */
  private addMoreTooltip(): boolean {
    const { element } = this;
    if (!element.hasClass('btn-actions') || element.closest('.field, .toolbar').length) return false;
    // A button with a tooltip or title of its own keeps it, and goes on to get its ripple like any
    // other.
    if (this.tooltipAPI || element.attr('title')) return false;
    const more = Locale.translate('More');
    this.setAttr(element, { title: more });
    this.childControl(element, 'tooltip', { content: more });
    return true;
  }
}
