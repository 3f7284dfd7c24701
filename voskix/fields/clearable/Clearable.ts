import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import '../../core/hidefocus/HideFocus';
import { audibleText } from '../../core/audibleText';
import { createIcon } from '../../core/icons';
import type { Given } from '../../core/settings';
import { translate } from '../../locale/translate';
import '../../overlays/icon/Icon';
import './Clearable.css';

export interface ClearableSettings {
  /** Whether the Tab key reaches the clear button. */
  tabbable: boolean;
}
export const CLEARABLE_DEFAULTS: ClearableSettings = { tabbable: false };

/** The button in a text field that empties it. */
@control('clearable', CLEARABLE_DEFAULTS, { plugin: false })
export class Clearable extends Control<ClearableSettings> {
  xButton = $();

  override build(): void {
    const { tabbable } = this.settings;
    const present = this.element.find('.icon.close').first();
    if (tabbable) {
      const label = audibleText(translate('Clear'));
      this.xButton = this.own($('<button type="button" class="btn-icon hide-focus close">'));
      this.xButton.append(createIcon('close'), label);
    } else
      this.xButton = present.length
        ? present
        : this.own($(createIcon({ icon: 'close', classes: 'close is-empty' })));
    this.element.after(this.xButton);
    this.setAttr(this.xButton, { tabindex: tabbable ? 0 : -1, focusable: 'true' });
    this.childControl(this.xButton, tabbable ? 'hideFocus' : 'icon');
  }
  override handleEvents(): void {
    this.listen(this.xButton, 'click', () => this.clear());
    this.listen(this.xButton, 'keydown', (event) => {
      const isErasing = event.altKey && (event.key === 'Delete' || event.key === 'Backspace');
      if (event.key !== 'Enter' && !isErasing) return;
      event.preventDefault();
      this.clear();
    });
    this.on('blur change keyup', () => this.checkContents());
    // Pasted or dictated text comes without a key.
    this.on('input', () => this.showButton());
    this.checkContents();
  }

  clear(): void {
    // A look-up that nobody can type in is filled by choosing.
    if (this.element.is(':disabled, [readonly]:not(.is-not-editable)')) return;
    this.element.val('');
    this.raise('change');
    this.element[0]?.focus();
    this.raise('cleared');
    this.checkContents();
  }
  checkContents(): void {
    this.showButton();
    this.raise('contents-checked');
  }
  private showButton(): void {
    this.xButton.toggleClass('is-empty', !this.element.val());
  }
}

// The plugin is written by hand, since callers read the button from the collection that they called it on.
$.fn.extend({
  clearable(this: JQuery, given?: Given<ClearableSettings>) {
    const controls = this.get().map(
      (each) => controlOf(each, 'clearable')?.updated(given) ?? new Clearable(each, given),
    );
    this.xButton = $(controls.flatMap((each) => each.xButton.get()));
    return this;
  },
});

declare global {
  interface VoskControls {
    clearable: Clearable;
  }
  interface JQuery {
    /** The clear buttons, once `clearable` has been called on this very collection. */
    xButton?: JQuery;
  }
}
