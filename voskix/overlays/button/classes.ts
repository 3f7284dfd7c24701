// A button's style and type as classes: read from the markup, and written to it.
import { controlOf } from '../../core/Control';
import { definedOnly } from '../../core/objects';
import { stripTags } from '../../core/sanitize';
import type { Button } from './Button';
import { type ButtonSettings, buttonStyles, buttonTypes } from './settings';

/** The styles that a dialog's button row shows by another class. */
const IN_DIALOG = [
  ['btn', 'btn-modal'],
  ['btn-primary', 'btn-modal-primary'],
  ['btn-secondary', 'btn-modal-secondary'],
] as const;

const isClass = (names: readonly string[], name: string): boolean =>
  name !== 'default' && names.includes(name);

/** Reads the settings that the markup gives, and takes them over unless told only to read. */
export function getSettingsFromElement(this: Button, onlyReads = false): Partial<ButtonSettings> {
  const { element } = this;
  // The search starts at the parent. A set found there wins over one that came with the settings.
  const container = element.parent().closest('.buttonset, .modal-buttonset');
  this.buttonsetAPI = controlOf(container, 'buttonset') ?? this.buttonsetAPI;

  const has = (name: string): boolean => name !== 'default' && element.hasClass(name);
  const isInDialog = this.buttonsetAPI?.settings.style === 'modal';
  // In a modal set the shown class is read back as the plain style: "btn-modal-primary" gives
  // "btn-primary". Elsewhere the empty array leaves dialogStyle undefined.
  const [dialogStyle] = (isInDialog && IN_DIALOG.findLast(([, shown]) => has(shown))) || [];
  const type = buttonTypes.findLast(has);
  // Of several style classes the last in buttonStyles wins, so "btn btn-primary" reads as
  // "btn-primary". The disabled state is read only when the settings leave it open.
  const found: Partial<ButtonSettings> = {
    style: dialogStyle ?? buttonStyles.findLast(has),
    type,
    disabled: this.settings.disabled === undefined ? this.disabled : undefined,
    id: element.attr('id') || undefined,
    title: element.attr('title') || undefined,
    ...(type === 'icon-favorite' && {
      toggleOnIcon: 'icon-star-filled',
      toggleOffIcon: 'icon-star-outlined',
    }),
    ...(has('no-ripple') && { ripple: false }),
    ...(element.find('span.audible').length > 0 && { audible: true }),
  };
  // Undefined entries are dropped first, since Object.assign would copy them over settings that
  // were given.
  const read = definedOnly(found);
  if (!onlyReads) Object.assign(this.settings, read);
  return read;
}

/**
 * Takes isDefault out of the settings but leaves the primary style it stands for, so a later
 * redraw treats the button as an ordinary primary one.
 */
export function drawClasses(button: Button): void {
  const { isDefault, ...settings } = button.settings;
  if (isDefault) settings.style = 'btn-primary';
  button.settings = settings;
  const { element, buttonsetAPI: set, markupSettings } = button;
  const { style, type, cssClass } = settings;

  // A style that was set later replaces that of the markup.
  const markupStyle = markupSettings?.style;
  // Both names of a pair go, because the markup may have shown the style by its plain or its
  // dialog class.
  if (markupStyle && markupStyle !== style) {
    const names = IN_DIALOG.find(([plain]) => plain === markupStyle) ?? [markupStyle];
    button.setClass(element, names.join(' '), false);
  }
  if (isClass(buttonStyles, style)) button.setClass(element, style);
  if (isClass(buttonTypes, type)) button.setClass(element, type);

  const pair = IN_DIALOG.find((names) =>
    names.some((name) => name === (style === 'default' ? 'btn' : style)),
  );
  // In a modal set "btn-primary" was added just above and is now swapped for "btn-modal-primary".
  // A default button is shown so even without a set. A style with no pair, such as "btn-tertiary",
  // stays as it is.
  if (pair && (set || isDefault)) {
    const isInDialog = !!isDefault || set?.settings.style === 'modal';
    button.setClass(element, pair[0], !isInDialog);
    button.setClass(element, pair[1], isInDialog);
  }
  if (typeof cssClass === 'string') button.setClass(element, stripTags(cssClass));
}
