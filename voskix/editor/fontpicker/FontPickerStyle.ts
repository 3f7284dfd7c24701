import { stripHTML } from '../../core/sanitize';

export const validTagNames: readonly string[] = [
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
  'div',
];

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** One style that a font picker offers: its name, and the block element that it stands for. */
export class FontPickerStyle {
  readonly id: string;
  readonly displayName: string;
  readonly tagName: string;
  readonly className?: string;
  readonly styleProps?: CSSStyleDeclaration;
  selected = false;

  constructor(
    id: string,
    displayName: string,
    tagName = 'p',
    className?: string,
    styleProps?: CSSStyleDeclaration,
  ) {
    if (!isText(id)) throw new Error('"id" property must be defined and unique.');
    if (!isText(displayName)) throw new Error('"displayName" property must be defined.');
    this.id = id;
    this.displayName = displayName;
    const tag = String(tagName).toLowerCase();
    this.tagName = validTagNames.includes(tag) ? tag : 'p';
    if (isText(className)) this.className = className;
    if (styleProps && styleProps instanceof CSSStyleDeclaration) this.styleProps = styleProps;
  }

  /** The markup of a text in this style, without the text's own tags. */
  render(text: string): string {
    return `<${this.tagName}>${stripHTML(text)}</${this.tagName}>`;
  }
}
