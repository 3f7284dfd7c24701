/*
 * Offers the twelve short month names as choices, where a name's position in the list is its
 * value, so choosing the second one reports 1, the numbering that `Date` uses.
 */
import { DateUtils } from '../../../common/dates/DateUtils';
import { CalendarChoices } from './CalendarChoices';
import { CalendarHeader } from './CalendarHeader';

export interface MonthListPickerProps {
  /** 0 to 11. */
  selectedMonth: number;
  /** The name of the month that the calendar shows. */
  month: string;
  onMonthChange: (month: number) => void;
}

export function MonthListPicker({ selectedMonth, month, onMonthChange }: MonthListPickerProps) {
  // The order of the names matters, because the index becomes the month.
  const entries = DateUtils.getMonthsShort().map((description, value) => ({ value, description }));
  return (
    <>
      <CalendarHeader>{month}</CalendarHeader>
      <CalendarChoices entries={entries} selected={selectedMonth} onChoose={onMonthChange} />
    </>
  );
}
