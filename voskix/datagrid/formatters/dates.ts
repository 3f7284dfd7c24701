// Cells that show a date or a time.
import { formatDate } from '../../locale/formatDate';
import type { Column, Row } from '../columns/column';
import { type MomentKind, momentIn, timePatternOf } from '../columns/moments';
import { escapeValue, namedIcon, textOf, unescaped } from './markup';

/** Whether a column holds dates or times. */
export function momentKindOf({ editor, formatter, sourceFormat }: Column): MomentKind | undefined {
  if (editor?.kind === 'time' || formatter === Time) return 'time';
  return editor?.kind === 'date' || formatter === DateCell || sourceFormat ? 'date' : undefined;
}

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
  const moment = momentIn(value, isShortDate ? { ...column, dateFormat: format } : column);
  const text = formatDate(moment ?? (typeof value === 'string' ? value : undefined), format);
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
  const moment = momentIn(value, column, 'time');
  const text = (moment && formatDate(moment, timePatternOf(column))) || textOf(value).replace(/^\s/, '');
  return withTrigger(text, 'clock', column, item);
}
