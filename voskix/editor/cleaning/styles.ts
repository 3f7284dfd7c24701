const ALLOWED_PROPERTIES = [
  'color',
  'font-size',
  'background',
  'font-weight',
  'font-style',
  'text-decoration',
  'text-align',
];

/** The allowed declarations of a style attribute. One with a second colon holds an address, and goes too. */
export function reduceStyle(style: string): string {
  return style
    .replace(/["']/g, '')
    .split(';')
    .map((declaration) => declaration.split(':'))
    .filter(
      (parts) => parts.length === 2 && ALLOWED_PROPERTIES.includes(parts[0]?.trim().toLowerCase() ?? ''),
    )
    .map(([name = '', value]) => `${name.trim()}:${value};`)
    .join('');
}

/** Reduces the style attributes that a pattern finds in a text. The result is not sanitised. */
export function stripStyles(html: string, pattern: RegExp): string {
  return html.replace(pattern, (attribute) => {
    const style = reduceStyle(attribute.replace(/ style=/gi, ''));
    return style && ` style="${style}"`;
  });
}

/** Takes the attributes that a pattern finds out of a text; styles are only reduced. The result is not sanitised. */
export const stripAttribute = (html: string, name: string, pattern: RegExp): string =>
  name === 'style' ? stripStyles(html, pattern) : html.replace(pattern, '');
