import type { AutomationAttributes } from '../../core/attributes';
import { Control, control, controlOf } from '../../core/Control';
import '../../core/hidefocus/HideFocus';
import './Hyperlink.css';

export interface HyperlinkSettings {
  attributes: AutomationAttributes;
}
const HYPERLINK_DEFAULTS: HyperlinkSettings = { attributes: null };

/** A link that shows its focus ring only for the keyboard, and leads nowhere while it is disabled. */
@control('hyperlink', HYPERLINK_DEFAULTS, { selector: 'a.hyperlink' })
export class Hyperlink extends Control<HyperlinkSettings> {
  override build(): void {
    this.mark(this.element);
    if (!controlOf(this.element, 'hideFocus')) this.childControl(this.element, 'hideFocus');
  }
  override handleEvents(): void {
    this.on('click', (event) => {
      if (this.element.is('[disabled], .is-disabled, [aria-disabled="true"]')) event.preventDefault();
    });
  }
}
