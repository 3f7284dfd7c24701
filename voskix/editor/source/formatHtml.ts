// How markup is laid out in the source view. A line may only begin where white space means nothing: beside a block.

const BLOCK =
  'address|article|aside|blockquote|br|caption|col|colgroup|dd|details|div|dl|dt|fieldset|figcaption|figure|footer|form|' +
  'h[1-6]|header|hr|li|main|nav|ol|p|section|summary|table|tbody|td|tfoot|th|thead|tr|ul';
/** A `pre` element keeps its own lines, and so counts as one piece. */
const PIECES = new RegExp(`(<pre\\b.*?</pre>|</?(?:${BLOCK})\\b(?:"[^"]*"|[^">])*>)`, 'is');
const VOID_TAG = /^<(?:br|col|hr)\b/i;

/** Writes each block's tag and each text on a line of its own, indented by its depth. */
export function formatHtml(html: string, tabSize: unknown = 4): string {
  const size = typeof tabSize === 'number' ? tabSize : 4;
  const lines: string[] = [];
  let level = 0;
  /** A text behind a tag without content stands one level deeper. */
  let extra = 0;
  const write = (line: string): void =>
    void lines.push(' '.repeat(Math.max(0, (level + extra) * size)) + line);

  for (const [index, piece] of html.trim().split(PIECES).entries()) {
    const isTag = index % 2 === 1;
    if (!isTag && piece.trim()) write(piece.trim().replace(/\s+/g, ' '));
    extra = 0;
    if (!isTag) continue;
    if (piece.startsWith('</')) level--;
    write(piece);
    if (VOID_TAG.test(piece)) extra = 1;
    else if (!/^<(?:\/|pre\b)/i.test(piece)) level++;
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
