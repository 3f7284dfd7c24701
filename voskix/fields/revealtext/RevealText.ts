import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { translate } from '../../locale/translate';
import './RevealText.css';

export interface RevealTextSettings {
  /** "show" begins with the text readable; anything else with it hidden. */
  initialState: string;
}
export const REVEALTEXT_DEFAULTS: RevealTextSettings = { initialState: 'hide' };

/** The switch in a password field that shows and hides what was typed. */
@control('revealText', REVEALTEXT_DEFAULTS)
class RevealText extends Control<RevealTextSettings> {
  private label = $();

  override build(): void {
    this.label = this.own($('<span class="input-hideshow-text" role="button" tabindex="0">'));
    this.element.after(this.label);
    this.show(this.settings.initialState === 'show');
  }
  override handleEvents(): void {
    this.listen(document.documentElement, 'culturechanged', () =>
      this.show(this.element.hasClass('input-show-text')),
    );
    this.listen(this.label, 'click', () => this.toggle());
    this.listen(this.label, 'keydown', (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      this.toggle();
    });
    this.on('keydown', ({ ctrlKey, key, which, originalEvent }) => {
      // Windows reports AltGr as Ctrl with the code of Alt: typing "@" must not show the password.
      const isAlt = key ? key === 'Alt' : which === 18;
      if (ctrlKey && isAlt && !originalEvent?.repeat) this.toggle();
    });
  }

  toggle(): void {
    this.show(this.element.hasClass('input-hide-text'));
  }
  private show(isShown: boolean): void {
    this.setClass(this.element, 'input-show-text', isShown);
    this.setClass(this.element, 'input-hide-text', !isShown);
    this.setAttr(this.element, { type: isShown ? 'text' : 'password' });
    this.label.text(isShown ? translate('Hide') : translate('Show'));
  }
}

declare global {
  interface VoskControls {
    revealText: RevealText;
  }
}
