// The buttons that a toolbar can have.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { Locale } from '../../locale/Locale';
import type { Editor } from '../Editor';

/**
 * Only the title is required. labelOf and buttonTemplate fill in or leave out whatever else an
 * entry lacks.
 */
interface ButtonKind {
  /** The key of the tooltip, and unless `label` has another, of the name. */
  title: string;
  /**
   * A key for Locale.translate, like the title, and not the text itself.
   */
  label?: string;
  icon?: string;
  iconClass?: string;
  /** The markup that stands in the place of an icon. */
  sign?: string;
  /** The action, where it is not the button's name. */
  action?: string;
  /** The tag of the elements in which the button shows as active. */
  element?: string;
  /**
   * Classes of the button itself, whereas `iconClass` goes to the icon inside it.
   */
  classes?: string;
  /**
   * Names the dialog in "data-modal": "url" in an editor with the id "e1" gives "modal-url-e1".
   * Having that attribute also keeps the button out of SWITCHES.
   */
  dialog?: 'url' | 'image';
}

/**
 * toolbar.ts finds the buttons that get a ColorPicker by this class, and buttonStates.ts leaves
 * them out of "aria-pressed" by it, so all three must agree.
 */
const COLOR = 'colorpicker-editor-button';
/**
 * The keys are the names that the toolbar settings list. A key is also the button's action unless
 * the entry has its own, as "quote" has with "append-blockquote".
 */
const BUTTONS: Readonly<Record<string, ButtonKind>> = {
  bold: { title: 'ToggleBold', label: 'Bold', icon: 'bold', element: 'b' },
  italic: { title: 'ToggleItalic', label: 'Italic', icon: 'italic', element: 'i' },
  underline: {
    title: 'ToggleUnderline',
    label: 'Underline',
    icon: 'underline',
    element: 'u',
    classes: 'underline',
  },
  strikethrough: { title: 'StrikeThrough', icon: 'strike-through', element: 'strike' },
  foreColor: { title: 'TextColor', icon: 'fore-color', element: 'foreColor', classes: COLOR },
  backColor: { title: 'BackgroundColor', icon: 'back-color', element: 'backColor', classes: COLOR },
  superscript: { title: 'Superscript', sign: '<b aria-hidden="true">x<sup>1</sup></b>', element: 'sup' },
  subscript: { title: 'Subscript', sign: '<b aria-hidden="true">x<sub>1</sub></b>', element: 'sub' },
  anchor: { title: 'InsertLink', icon: 'link', element: 'a', dialog: 'url' },
  image: { title: 'InsertImage', icon: 'insert-image', element: 'img', dialog: 'image' },
  header1: { title: 'ToggleH3', icon: 'h3', action: '' },
  header2: { title: 'ToggleH4', icon: 'h4', action: '' },
  quote: { title: 'Blockquote', icon: 'quote', action: 'append-blockquote', element: 'blockquote' },
  orderedlist: { title: 'OrderedList', icon: 'number-list', action: 'insertorderedlist', element: 'ol' },
  unorderedlist: {
    title: 'UnorderedList',
    icon: 'bullet-list',
    action: 'insertunorderedlist',
    element: 'ul',
  },
  fontPicker: { title: 'ChooseFont', action: 'fontStyle', classes: 'fontpicker' },
  justifyLeft: { title: 'JustifyLeft', icon: 'left-text-align' },
  justifyCenter: { title: 'JustifyCenter', icon: 'center-text' },
  justifyRight: { title: 'JustifyRight', icon: 'right-text-align' },
  clearFormatting: { title: 'ClearFormatting', icon: 'clear-formatting' },
  source: { title: 'ViewSource', icon: 'html', iconClass: 'html-icon' },
  visual: { title: 'ViewVisual', icon: 'visual', iconClass: 'visual-icon' },
};

/**
 * The translation is joined into markup as a string, so it has to be escaped here.
 */
const audible = (key: string): string => `<span class="audible">${escapeHTML(Locale.translate(key))}</span>`;

export const getIcon = (labelKey: string, icon: string, classes = ''): string =>
  audible(labelKey) + createIcon({ icon, classes });

/**
 * The default makes the title serve as the name too: "orderedlist" uses "OrderedList" for both,
 * while "bold" has the tooltip "ToggleBold" and the name "Bold". An icon wins over a sign, and an
 * entry with neither gets the fixed text.
 */
function labelOf({ title, label = title, icon, iconClass, sign }: ButtonKind): string {
  if (icon) return getIcon(label, icon, iconClass);
  return sign ? audible(label) + sign : '<span>FontPicker</span>';
}

/** The markup of each button's label. The overrides are the page's own markup. */
export function getButtonLabels(overrides?: Record<string, string>): Record<string, string> {
  // Spread last, an override replaces the label of the same name, and one for an unknown name is
  // simply added.
  return {
    ...Object.fromEntries(Object.entries(BUTTONS).map(([name, kind]) => [name, labelOf(kind)])),
    ...overrides,
  };
}

/** The markup of a toolbar's entry; nothing for a name that no button has. */
export function buttonTemplate(this: Editor, name: string): string | undefined {
  if (name === 'separator') return '<div class="separator"></div>';
  // Names come from settings. Without the check for own keys, one such as "constructor" would find
  // what every object inherits.
  const kind = Object.hasOwn(BUTTONS, name) && BUTTONS[name];
  if (!kind) return undefined;
  const { title, action = name, element, classes = '', dialog } = kind;
  // jQuery writes no attribute for null, so a button without a dialog has no "data-modal" at all.
  // The result is a string that drawToolbar joins with others, so a handler bound here would be
  // lost; the disabled state survives as an attribute.
  return $('<button type="button" class="btn btn-editor">')
    .addClass(classes)
    .attr({
      title: Locale.translate(title),
      'data-action': action,
      'data-element': element ?? null,
      'data-modal': dialog ? `modal-${dialog}-${this.id}` : null,
      'data-init': name === 'foreColor' || name === 'fontPicker' ? 'false' : null,
    })
    .prop('disabled', this.sourceViewActive() && name !== 'visual')
    .html(this.settings.buttonLabels?.[name] ?? labelOf(kind))
    .prop('outerHTML');
}

/**
 * Before the toolbar is drawn, or after it is removed, this is an empty set, on which callers can
 * go on working. The button of the more menu has no "data-action" and is not included.
 */
export const buttonsOf = (editor: Editor): JQuery => editor.toolbar?.find('button[data-action]') ?? $();

/**
 * Gives an empty set where the toolbar lacks the button, which callers test by its length.
 */
export const buttonOf = (editor: Editor, action: string): JQuery =>
  buttonsOf(editor)
    .filter((_index, button) => button.dataset.action === action)
    .first();
