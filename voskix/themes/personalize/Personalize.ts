import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { colorUtils } from '../../core/colors';
import { equals } from '../../core/objects';
import type { Given } from '../../core/settings';
import type { Shade } from '../colors';
import { hexOf } from '../hexOf';
import { currentThemeId, theme } from '../theme';
import './Personalize.css';

const classOf = (id: string): string =>
  ['light', 'dark', 'high-contrast'].includes(id) ? `${id}-theme` : id;

type Colors = string | { header?: string };
export interface PersonalizeSettings {
  /** A colour, the name of one of `theme.personalizationColors()`, or a record that holds it as `header`. */
  colors: Colors;
  theme: string;
  font: string;
  /** Whether the page is covered while the styles of a theme load. */
  blockUI: boolean;
  noInit: boolean;
}
export const PERSONALIZE_DEFAULTS: PersonalizeSettings = {
  colors: '',
  theme: '',
  font: '',
  blockUI: true,
  noInit: false,
};

const SHEETS = '#stylesheet, #voskix-stylesheet';
const RULES = 'vosk-personalization';
const OVERLAY_COLORS = [
  [/dark/, '#313236'],
  [/contrast/, '#d8d8d8'],
  [/./, '#f0f0f0'],
] as const;

/** Changes the look of the page: theme, colour of the header, font. */
@control('personalize', PERSONALIZE_DEFAULTS)
export class Personalize extends Control<PersonalizeSettings> {
  currentTheme = '';
  pageOverlay: JQuery | undefined;
  /** The style sheets that wait for a newer one to arrive, the last one last. */
  private outdated: JQuery[] = [];

  override build(): void {
    const { noInit, colors, font } = this.settings;
    if (noInit) return;
    this.setTheme(this.settings.theme || this.getThemeFromStylesheet());
    if (colors) this.setColors(colors);
    if (font) this.setFont(font);
  }
  /** Applies what has changed. Nothing that is on the page is taken back. */
  override updated(given?: Given<PersonalizeSettings>): this {
    if (!given) return this;
    const old = this.settings;
    this.merge(given);
    const { theme: id, colors, font } = this.settings;
    if (this.settingsDidChange(old, 'theme')) this.setTheme(id);
    if (this.settingsDidChange(old, 'colors')) this.setColors(colors);
    if (this.settingsDidChange(old, 'font')) this.setFont(font);
    return this;
  }
  settingsDidChange(old: PersonalizeSettings, key: keyof PersonalizeSettings): boolean {
    const value = this.settings[key];
    return Boolean(value) && !equals(value, old[key]);
  }

  setTheme(requested: string): void {
    if (!requested) return;
    const id = currentThemeId(requested);
    const former = theme.currentTheme.id;
    if (id === former) {
      this.currentTheme = id;
      $(document.documentElement).addClass(id);
      return;
    }
    this.takeTheme(id);
    this.swapStyleSheet(classOf(id), () => {
      this.takeTheme(former);
      this.setColors(this.settings.colors);
    });
    this.setColors(this.settings.colors);
  }
  private takeTheme(id: string): void {
    $(document.documentElement)
      .removeClass((_index, classes) =>
        classes
          .split(' ')
          .filter((each) => each.includes('theme'))
          .join(' '),
      )
      .addClass(classOf(id));
    this.currentTheme = this.settings.theme = id;
    theme.setTheme(id);
  }

  /** Loads the style sheet of a theme. The old ones stay until the newest has arrived. */
  private swapStyleSheet(id: string, goBack: () => void): void {
    const old = $<HTMLLinkElement>(SHEETS).first();
    const address = old.attr('href') ?? '';
    const next = `${address.replace(/[^/]*$/, '')}${id}${address.includes('.min') ? '.min' : ''}.css`;
    if (!old.length || address.replace(/\?.*/, '') === next) {
      // All themes are in the page's own styles, or the right one is there already.
      this.triggerEvent(id);
      return;
    }
    this.blockUi();
    const link = $('<link>', { rel: 'stylesheet', id: old.attr('id'), href: next });
    const isNewest = (): boolean => link.is(SHEETS);
    link.on('load', () => {
      if (!isNewest()) return;
      for (const each of this.outdated.splice(0)) each.remove();
      this.unBlockUi();
      this.triggerEvent(id);
    });
    link.on('error', () => {
      if (isNewest()) {
        this.outdated.pop()?.attr('id', link.attr('id') ?? '');
        this.unBlockUi();
        goBack();
      } else this.outdated = this.outdated.filter((each) => !each.is(link));
      link.remove();
    });
    this.outdated.push(old.removeAttr('id').before(link));
  }
  getThemeFromStylesheet(): string {
    const address = $(SHEETS).first().attr('href') ?? '';
    return (address.split('/').at(-1) ?? '')
      .replace(/\?[^?]*$/, '')
      .replace('.min', '')
      .replace('.css', '');
  }

  blockUi(): void {
    if (!this.settings.blockUI || this.pageOverlay) return;
    const [, background = ''] = OVERLAY_COLORS.find(([pattern]) => pattern.test(this.currentTheme)) ?? [];
    this.pageOverlay = $('<div class="personalize-overlay">').css({ background }).appendTo('body');
  }
  unBlockUi(): void {
    const overlay = this.pageOverlay;
    this.pageOverlay = undefined;
    overlay?.fadeOut(300, () => overlay.remove());
  }

  setColors(colors: Colors | null | undefined): this {
    if (colors === '' || colors === 'default' || (typeof colors === 'object' && colors?.header === 'default'))
      return this.setColorsToDefault();
    if (!colors) return this;
    const chosen = typeof colors === 'string' ? theme.personalizationColors()[colors]?.value : undefined;
    const value = chosen ?? colors;
    this.appendStyleSheet(this.getColorStyleSheet(value));
    this.settings.colors = value;
    this.ask('colorschanged', { colors: this.headerColor(value), isDefault: false, theme: this.themeInUse });
    return this;
  }
  setColorsToDefault(): this {
    this.settings.colors = '';
    $(`#${RULES}`).remove();
    this.ask('colorschanged', { colors: 'default', isDefault: true, theme: this.themeInUse });
    return this;
  }
  getColorMap(shade: Shade): Record<string, string> {
    return theme.colorMap(shade);
  }

  /** The rules that put a colour under the header and what else stands on the dark ground. */
  getColorStyleSheet(colors: Colors): string {
    // The value becomes part of a style sheet: nothing but a colour may pass.
    const ground = hexOf(this.headerColor(colors));
    if (!ground) return '';
    const text = colorUtils.getContrastColor(ground);
    return `:root:root {
  --vosk-header: ${ground};
  --vosk-hand: ${ground};
  --vosk-on-header: ${text};
  --vosk-on-hand: ${text};
  --vosk-on-hand-muted: ${text};
  --vosk-hand-line: ${text};
}`;
  }
  appendStyleSheet(rules: string): void {
    $(`#${RULES}`).remove();
    $('<style>', { id: RULES, text: rules }).appendTo('head');
  }
  setFont(font: string): void {
    $(document.documentElement).addClass(`font-${font}`);
    this.settings.font = font;
  }

  triggerEvent(id: string): void {
    this.ask('themechanged', {
      colors: this.headerColor(this.settings.colors),
      theme: id || 'theme-new-light',
    });
    $('body').trigger('resize');
  }
  private get themeInUse(): string {
    return this.currentTheme || 'theme-new-light';
  }
  private headerColor(colors: Colors): string {
    const color = typeof colors === 'string' ? colors : colors.header;
    return color || theme.themeColors().brand.primary.alt.value;
  }
}

/** The page's own `Personalize`. Controls that follow the theme listen on the root element. */
export const personalization = new Personalize(document.documentElement);
export const setTheme = (id: string): void => personalization.setTheme(id);
export const setColors = (colors: Colors): Personalize => personalization.setColors(colors);
export const getColorStyleSheet = (colors: Colors): string => personalization.getColorStyleSheet(colors);
