const REWRITES: readonly (readonly [found: RegExp, written: string])[] = [
  [/>\s+</g, '><'],
  [/\s+/g, ' '],
  [/ has-tooltip/, ''],
  [/<br\s*\/?>/g, '<br>\n'],
  [/<\/p>\s/g, '</p>\n\n'],
  [/<\/blockquote>\s*/g, '</blockquote>\n\n'],
  [/&nbsp;/g, ' '],
];

/** The markup of the rich-text editor in one spelling, so that two texts that look the same compare as equal. */
export const trimEditorText = (markup: string): string =>
  REWRITES.reduce((text, [found, written]) => text.replace(found, written), markup.trim());
