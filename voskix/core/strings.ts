/** The day as a text of eight digits, for the month from 0: (2024, 2, 6) is "20240306". */
function padDate(year: number, month: number, day: number): string {
  return [
    String(year).padStart(4, '0'),
    ...[month + 1, day].map((part) => String(part).padStart(2, '0')),
  ].join('');
}

let canvas: CanvasRenderingContext2D | null | undefined;
/** The width in pixels of a text in the page's font. */
function textWidth(text: string): number {
  canvas ??= document.createElement('canvas').getContext('2d');
  if (!canvas) return 0;
  canvas.font = getComputedStyle(document.body).font;
  return canvas.measureText(text).width;
}

export const stringUtils = {
  padDate,
  textWidth,
  /** Markup without the line breaks and indentation between its tags. */
  stripWhitespace: (markup: string): string => markup.trim().replace(/>\s*\n\s*(?=<)/g, '>'),
  escapeRegExp: (text: string): string => text.replace(/[.*+?^${}()|[\]\\/-]/g, '\\$&'),
  containsHTML: (text: unknown): boolean => /<\/?[a-z][^>]*>/i.test(String(text)),
  capitalize: (text: string): string => text.charAt(0).toUpperCase() + text.slice(1),
  count: (text: string, part: string): number => (part ? text.split(part).length - 1 : 0),
  toBoolean: (value: unknown): boolean => String(value).toLowerCase() === 'true',
  removeDuplicates: (text: string): string => [...new Set(text)].join(''),
  splice: (text: string, index: number, deleteCount: number, insert = ''): string =>
    text.slice(0, index) + insert + text.slice(index + deleteCount),
};
