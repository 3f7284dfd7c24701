// Cells that show a date or a time.
import { calendar } from '../../locale/calendar';
import { formatDate } from '../../locale/formatDate';
import { parseDate } from '../../locale/parseDate';
import type { Column, Row } from '../columns/column';
import { escapeValue, namedIcon, textOf, unescaped } from './markup';
import { readTime } from './readTime';

const isMoment = (value: unknown): value is Date | number =>
  value instanceof Date || (typeof value === 'number' && value !== 0);

/** An editor asks for the bare text by handing `true` in place of the row. */
const withTrigger = (text: string, icon: string, column: Column, item: unknown): string =>
  column.editor && item !== true ? `<span class="trigger">${text}</span>${namedIcon(icon)}` : text;

export function DateCell(
  _row: number,
  _cell: number,
  value: unknown,
  column: Column,
  item?: Row | true,
  _grid?: unknown,
  isShortDate = false,
): string {
  const format = isShortDate ? undefined : column.dateFormat;
  let text: string | undefined;
  if (isMoment(value)) text = formatDate(value, format);
  else if (typeof value === 'string' && value)
    text = formatDate(parseDate(value, column.sourceFormat ?? format) ?? value, format);
  return withTrigger(
    text === undefined || text.includes('NaN') ? textOf(value) : text,
    'calendar',
    column,
    item,
  );
}

/** A date as its cell will show it. What was typed is in that form already, never in that of the rows. */
export const editedDate = (value: unknown, column: Column): string =>
  unescaped(DateCell(0, 0, escapeValue(value), { ...column, sourceFormat: undefined }, true));

export function Time(_row: number, _cell: number, value: unknown, column: Column, item?: Row | true): string {
  const { sourceFormat, timeFormat } = column;
  const pattern =
    (typeof sourceFormat === 'object' ? sourceFormat.pattern : sourceFormat) ||
    timeFormat ||
    calendar().timeFormat;
  const time = typeof value === 'string' ? readTime(value) : value;
  const text = (isMoment(time) && formatDate(time, { pattern })) || textOf(value).replace(/^\s/, '');
  return withTrigger(text, 'clock', column, item);
}
