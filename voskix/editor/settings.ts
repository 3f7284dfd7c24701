import type { AutomationAttributes } from '../core/attributes';
import type { Given } from '../core/settings';
import type { Editor } from './Editor';
import type { FontPickerSettings } from './fontpicker/FontPicker';

/** The block elements that count as the parent of a paragraph's text. */
export const EDITOR_PARENT_ELEMENTS: readonly string[] = [
  'p',
  'h1',
  'h2',
  'h3',
  'h4',
  'h5',
  'h6',
  'blockquote',
  'pre',
  'code',
];

/** One value for each view: `editor` is the visual one. */
interface ByView<T> {
  editor?: T;
  source?: T;
}

/** What the link dialog shows and applies. */
export interface AnchorSettings {
  url: string;
  class: string;
  /** A name of `targets`, or a target's value. */
  target: string;
  /** A clickable link is not editable, so that a click follows it. */
  isClickable: boolean;
  showIsClickable: boolean;
  /** The value of each target, by the key of its text. */
  targets?: Record<string, string>;
  /** The values at the start, which the editor writes down itself. */
  defaultUrl?: string;
  defaultClass?: string;
  defaultTargetText?: string;
  defaultTarget?: string;
  defaultIsClickable?: boolean;
}

export interface EditorSettings {
  /** The toolbar's entries by name. A given record replaces both lists. */
  buttons: ByView<readonly string[]>;
  excludeButtons: ByView<readonly string[]>;
  /** The height in rows of text. */
  rows: ByView<number | null>;
  /** The ms after which the buttons follow a selection that is being dragged. */
  delay: number;
  placeholder: string | null;
  /** A pasted picture file arrives only with this setting. */
  pasteAsPlainText: boolean;
  anchor: AnchorSettings;
  image: { url: string };
  onLinkClick:
    | ((event: JQuery.TriggeredEvent, link: { elem: Editor; url: string | undefined }) => void)
    | null;
  showHtmlView: boolean;
  preview: boolean;
  paragraphSeparator: 'p' | 'br' | 'div' | (string & {});
  useFlexToolbar: boolean;
  useSourceFormatter: boolean;
  formatterTabsize: number;
  fontpickerSettings: Given<FontPickerSettings>;
  attributes: AutomationAttributes;
  /** The markup that replaces a button's label, by the button's name. */
  buttonLabels?: Record<string, string>;
  /** @deprecated Use `fontpickerSettings.styles`. */
  firstHeader?: string;
  /** @deprecated Use `fontpickerSettings.styles`. */
  secondHeader?: string;
}

const GROUPS = [
  ['fontPicker'],
  ['bold', 'italic', 'underline', 'strikethrough'],
  ['foreColor', 'backColor'],
  ['justifyLeft', 'justifyCenter', 'justifyRight'],
  ['quote', 'orderedlist', 'unorderedlist'],
  ['anchor'],
  ['image'],
  ['clearFormatting'],
].flatMap((group) => [...group, 'separator']);

export const EDITOR_DEFAULTS: EditorSettings = {
  buttons: { editor: [...GROUPS, 'source'], source: [...GROUPS, 'visual'] },
  excludeButtons: { editor: ['backColor'], source: ['backColor'] },
  rows: { editor: null, source: null },
  delay: 200,
  placeholder: null,
  pasteAsPlainText: false,
  anchor: {
    url: 'https://www.example.com',
    class: 'hyperlink',
    target: 'NewWindow',
    isClickable: false,
    showIsClickable: false,
  },
  image: { url: '/images/placeholder-80x80.png' },
  onLinkClick: null,
  showHtmlView: false,
  preview: false,
  paragraphSeparator: 'p',
  useFlexToolbar: true,
  useSourceFormatter: false,
  formatterTabsize: 4,
  fontpickerSettings: { popupmenuSettings: { showArrow: false, offset: { y: 0 } } },
  attributes: null,
};
