import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import { createIconElement } from '../../core/icons';
import type { Given } from '../../core/settings';
import { Locale } from '../../locale/Locale';
import '../../overlays/button/Button';
import '../../overlays/popupmenu/PopupMenu';
import { audibleText } from '../../core/audibleText';
import type { PopupMenu, PopupMenuSettings } from '../../overlays/popupmenu/PopupMenu';
import { FontPickerStyle } from './FontPickerStyle';
import './FontPicker.css';

export { FontPickerStyle } from './FontPickerStyle';

export interface FontPickerSettings {
  popupmenuSettings: Given<PopupMenuSettings>;
  /** The styles in the menu's order. Without any, those of `fontpickerSettingsFactory`. */
  styles: readonly FontPickerStyle[];
}
const FONTPICKER_DEFAULTS: FontPickerSettings = {
  popupmenuSettings: { offset: { y: 10 } },
  styles: [],
};

/** The default settings. They are made anew for each picker, since a style has a translated name and its selection. */
export function fontpickerSettingsFactory(): FontPickerSettings {
  const header = (level: string): string => Locale.translate('FontPickerHeader').replace('{0}', level);
  return {
    ...structuredClone(FONTPICKER_DEFAULTS),
    styles: [
      new FontPickerStyle('default', Locale.translate('FontPickerNormal')),
      new FontPickerStyle('header1', header('1'), 'h3'),
      new FontPickerStyle('header2', header('2'), 'h4'),
    ],
  };
}

/** A style as it is, or one made from a plain record, which is all that "data-options" can hold. */
function styleOf(given: FontPickerStyle): FontPickerStyle {
  const { id, displayName, tagName, className, selected } = given;
  if (!$.isPlainObject(given)) return given;
  return Object.assign(new FontPickerStyle(id, displayName, tagName, className), { selected: !!selected });
}

/** A menu button that offers text styles, and says "font-selected" with the one that is picked. */
@control('fontpicker', FONTPICKER_DEFAULTS, {
  selector: '.fontpicker',
  bare: 'Property "element" is not an HTMLElement type',
  refreshes: false,
})
export class FontPicker extends Control<FontPickerSettings, HTMLElement> {
  ddIcon = $();
  audible = $();
  private isDisabled = false;

  get menuAPI(): PopupMenu | undefined {
    return controlOf(this.element, 'popupmenu');
  }
  /** The selected style; when none is, the first one becomes it. */
  get selected(): FontPickerStyle {
    const { styles } = this.settings;
    const style = styles.findLast((each) => each.selected) ?? styles[0] ?? this.getStyleById('default');
    style.selected = true;
    return style;
  }
  get supportedTagNames(): string[] {
    return this.settings.styles.map((style) => style.tagName);
  }
  get disabled(): boolean {
    return this.isDisabled;
  }
  set disabled(value: boolean) {
    this.isDisabled = value;
    $(this.element).prop('disabled', value === true);
  }

  override settle(settings: FontPickerSettings): FontPickerSettings {
    const { styles } = settings;
    const hasStyles = Array.isArray(styles) && styles.length > 0;
    return { ...settings, styles: hasStyles ? styles.map(styleOf) : fontpickerSettingsFactory().styles };
  }
  override build(): this {
    const button = $(this.element);
    // The button and the menu would take the picker's new settings for their own. Both are made anew anyway.
    this.on('updated', (event, given?: Given<FontPickerSettings>) => {
      event.stopImmediatePropagation();
      this.updated($.isPlainObject(given) ? given : undefined);
    });
    if (!this.label.length) this.own($('<span>').prependTo(button));
    this.ddIcon = button.find('svg.icon.icon-dropdown');
    if (!this.ddIcon.length)
      this.ddIcon = this.own(
        createIconElement({ icon: 'dropdown', classes: 'icon-dropdown' }).appendTo(button),
      );
    this.childControl(button, 'button');

    let menu = button.next('.popupmenu');
    if (!menu.length) menu = this.own($('<ul class="popupmenu fontpicker-menu">').insertAfter(button));
    menu.html(this.buildMenuHTML());
    this.childControl(button, 'popupmenu', {
      ...this.settings.popupmenuSettings,
      menu,
      stretchToWidestMenuItem: true,
    });

    this.label.text(this.selected.displayName);
    this.audible = button.find('span.audible');
    if (!this.audible.length)
      this.audible = this.own(audibleText(Locale.translate('FontPickerStyle')).prependTo(button));
    return this;
  }
  buildMenuHTML(): string {
    const item = (style: FontPickerStyle): string =>
      `<li class="fontpicker-style"><a href="#" data-val="${escapeHTML(style.id)}">${style.render(style.displayName)}</a></li>`;
    return this.settings.styles.map(item).join('');
  }
  override handleEvents(): this {
    // A toolbar's item tells of its own selection by the same event, but without an anchor.
    this.on('selected', (_event, anchor?: JQuery) => {
      if (anchor?.jquery) this.select(anchor.attr('data-val') ?? '');
    });
    return this;
  }

  getStyleById(id: string): FontPickerStyle {
    return this.styleWith('id', id);
  }
  getStyleByTagName(tagName: string): FontPickerStyle {
    return this.styleWith('tagName', tagName);
  }
  select(styleOrId: FontPickerStyle | string, isSilent = false): void {
    const isStyle = styleOrId instanceof FontPickerStyle;
    if (!styleOrId || (!isStyle && typeof styleOrId !== 'string'))
      throw new Error('"id" property must be defined in order to select.');
    const style = isStyle ? styleOrId : this.getStyleById(styleOrId);
    for (const each of this.settings.styles) each.selected = false;
    style.selected = true;
    // Any writing in the page ends a browser's step of typing, and undo would go letter by letter.
    if (this.label.text() !== style.displayName) this.label.text(style.displayName);
    if (!isSilent) this.ask('font-selected', style);
  }

  private get label(): JQuery {
    return $(this.element).find('span').not('.audible').first();
  }
  private styleWith(field: 'id' | 'tagName', value: string): FontPickerStyle {
    const style = this.settings.styles.findLast((each) => each[field] === value);
    if (!style) throw new Error(`No FontPickerStyle available with ${field} "${value}"`);
    return style;
  }
}
