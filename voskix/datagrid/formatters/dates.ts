// Cells that show a date or a time.
import { calendar } from '../../locale/calendar';
import { formatDate } from '../../locale/formatDate';
import { parseDate } from '../../locale/parseDate';
import type { Column, Row } from '../columns/column';
import { namedIcon, textOf } from './markup';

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

function readTime(text: string): Date | undefined {
  const match = /(\d+):(\d\d)(?::(\d\d))?/.exec(text);
  if (!match) return undefined;
  const [hours = 0, minutes, seconds] = match.slice(1).map((part) => Number(part) || 0);
  const period = calendar().dayPeriods.findLastIndex((name) => name && text.includes(name));
  // Not today: on the day the clocks go forward, one hour does not exist.
  return new Date(2001, 0, 1, period < 0 ? hours : (hours % 12) + 12 * period, minutes, seconds);
}
