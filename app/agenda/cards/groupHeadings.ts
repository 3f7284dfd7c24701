/*
 * Words the title and subtitle above a group of cards, by the kind of column they are grouped on.
 * Dates take their title from the group's key, which is a day, and other values from the cell of
 * its first card.
 */
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { text } from 'tavrin-common/ui/kit/text';
import { COLUMN } from '../columns';
import { dayName, longDate } from '../days';
import { type CardWords, displayText, isDateCell } from './cardLines';
import type { CardGroup } from './groupCards';

export interface GroupHeading {
  readonly title: string;
  readonly subtitle?: string;
}

const appointmentsFor = (what: string): string =>
  text('Label_AppointmentMessage', 'Appointments for {0}', what);

/** Gives the heading above a group of cards. */
export function groupHeading({ key, cell }: Omit<CardGroup, 'cards'>, words: CardWords): GroupHeading {
  if (!key || !cell) return { title: text('Label_Others', 'Others') };
  // Has to come before the general date case, which would put the long date in the title.
  if (cell.ColumnName === COLUMN.plannedStart)
    return { title: dayName(key), subtitle: appointmentsFor(longDate(key)) };
  if (isDateCell(cell)) {
    const time = DateUtils.utcDateTimeToLocalDateTime(String(cell.Value), 1);
    return { title: longDate(key), subtitle: appointmentsFor(time) };
  }
  const title = displayText(cell, words);
  return { title, subtitle: title && appointmentsFor(title) };
}
