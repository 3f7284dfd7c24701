import { uniqueId } from '../../core/uniqueId';

/** Names a day by all that it shows, and then by its label, the date, which alone would hide a month's name or events. */
export function nameByContent(cell: JQuery): void {
  const parts = [...cell.find('.day-text'), ...cell.find('.day-container'), ...cell];
  for (const part of parts) part.id ||= uniqueId(part, 'calendar-day');
  cell.attr('aria-labelledby', parts.map(({ id }) => id).join(' '));
}
