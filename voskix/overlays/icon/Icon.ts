import { base } from '../../core/base';
import { Control, control } from '../../core/Control';
import type { Given } from '../../core/settings';

export interface IconSettings {
  /** Name of the icon, without "icon-". */
  use: string;
}
export const ICON_DEFAULTS: IconSettings = { use: 'user-profile' };

/** Keeps an icon pointing at its symbol in the page's sprite. */
@control('icon', ICON_DEFAULTS, { selector: 'svg.icon' })
export class Icon extends Control<IconSettings> {
  override build(): void {
    this.getExistingUseTag();
    this.render();
  }
  override updated(given?: Given<IconSettings>): this {
    if (given?.use) this.element.find('use').removeAttr('href xlink:href');
    return super.updated(given);
  }
  /** What the markup already shows wins over the setting that the control starts with. */
  getExistingUseTag(): void {
    const use = this.element.filter('svg').children('use').first();
    const reference = use.attr('href') || use.attr('xlink:href');
    if (!reference) return;
    const inPage = base.element.length ? reference.replace(base.url, '') : reference;
    this.settings.use = inPage.replace('#icon-', '');
  }
  getBasedUseTag(): string {
    return base.getBaseURL(`#icon-${this.settings.use}`);
  }
  render(): void {
    this.element.addClass('icon');
    const use = this.element.filter('svg').find('use').first();
    const reference = this.getBasedUseTag();
    if (use.attr('href') !== reference) use.attr('href', reference);
  }
}
