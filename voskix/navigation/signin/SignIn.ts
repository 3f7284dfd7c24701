/*
 * Puts an icon into the field of a password input, with an audible-only toast, when a key press
 * reports Caps Lock. One icon element serves the whole form and moves from field to field. Leaving
 * or changing an input checks again after the validation delay, so that a field marked with an
 * error loses the icon.
 */
import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { createIconElement } from '../../core/icons';
import { translate } from '../../locale/translate';
import '../../overlays/toast/Toast';
import './SignIn.css';

const PASSWORD = 'input[type="password"]';
/** How long validation may take to mark a field that was left. */
const VALIDATION_MS = 150;

/** Warns in the password fields of a form while Caps Lock is on. */
@control('signin', {}, { selector: 'form.signin' })
export class SignIn extends Control {
  private icon = $();

  override handleEvents(): void {
    this.handleKeys();
  }
  handleKeys(): void {
    // Dropping the `.keys` handlers and the former icon first lets this run again without handling
    // a key press twice.
    this.off('.keys');
    this.icon.remove();
    this.icon = this.own(createIconElement({ icon: 'capslock', classes: 'icon-capslock' }));
    this.setClass(this.element, 'has-capslock-warning');

    this.on('keypress.keys', PASSWORD, (event) => {
      const input = $<HTMLElement>(event.currentTarget);
      const field = input.parent('.field');
      if (!this.isCapslock(event) || input.hasClass('error')) field.find(this.icon).detach();
      else if (field.length && !field.find(this.icon).length) {
        field.append(this.icon);
        // Reached only when the icon is newly put in, so typing on with Caps Lock is announced
        // once.
        $('body').toast({ audibleOnly: true, message: translate('CapsLockOn') });
      }
    });
    this.on('blur.keys change.keys', PASSWORD, (event: JQuery.TriggeredEvent) => {
      const input = $<HTMLElement>(event.currentTarget);
      const field = input.closest('.field');
      if (!field.find(this.icon).length) return;
      this.after(VALIDATION_MS, () => {
        if (input.hasClass('error')) field.find(this.icon).detach();
      });
    });
  }
  /**
   * An event from jQuery's `trigger` carries no native key event and gives false.
   */
  isCapslock(event: { originalEvent?: Event }): boolean {
    const key = event.originalEvent ?? event;
    return key instanceof KeyboardEvent && key.getModifierState('CapsLock');
  }
}

declare global {
  interface VoskControls {
    signin: SignIn;
  }
}
