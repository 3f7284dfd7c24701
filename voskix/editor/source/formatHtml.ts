// How markup is laid out in the source view.

const VOID_TAG = /^(?:area|base|br|col|command|embed|hr|img|input|link|meta|param|source)\b/;

/** Writes each tag and each text on a line of its own, indented by its depth. */
export function formatHtml(html: string, tabSize: unknown = 4): string {
  const size = typeof tabSize === 'number' ? tabSize : 4;
  const lines: string[] = [];
  let level = 0;
  const write = (line: string): void => void lines.push(' '.repeat(Math.max(0, level * size)) + line);

  for (const [index, piece] of html.trim().split('<').entries()) {
    const [tag = '', text, ...rest] = piece.split('>');
    if (!index || text === undefined || rest.length) {
      write(index ? `<${piece}` : piece);
      continue;
    }
    const isClosing = tag.startsWith('/');
    if (isClosing) level--;
    write(`<${tag.trim()}>`);
    if (!isClosing) level++;
    if (text.trim()) write(text.trim().replace(/\s+/g, ' '));
    if (VOID_TAG.test(tag)) level--;
  }
  return lines.join('\n').trim();
}

const BREAKS: readonly (readonly [found: RegExp, written: string])[] = [
  [/\s+/g, ' '],
  [/<br(?: \/)?>/g, '<br>\n'],
  [/<\/p> /g, '</p>\n\n'],
  [/<\/blockquote> ?/g, '</blockquote>\n\n'],
];

/** Starts a new line after breaks, paragraphs and quotations. A `pre` element keeps its own lines. */
export function breakLines(html: string): string {
  const lay = (part: string): string =>
    BREAKS.reduce((text, [found, written]) => text.replace(found, written), part);
  const parts = html.trim().split(/(<pre\b.*?<\/pre>)/s);
  return parts.map((part, index) => (index % 2 ? part : lay(part))).join('');
}
