import { useState } from 'react';
import { CalendarChoices } from './CalendarChoices';
import { CalendarHeader } from './CalendarHeader';

const YEARS_SHOWN = 12;
/** A technician looks back more often than ahead. */
const YEARS_BEFORE = 7;

export interface YearListPickerProps {
  selectedYear: number;
  onYearChange: (year: number) => void;
}

/** Twelve years around the selected one; the arrows lead to earlier and later ones. */
export function YearListPicker({ selectedYear, onYearChange }: YearListPickerProps) {
  const [first, setFirst] = useState(selectedYear - YEARS_BEFORE);
  const years = Array.from({ length: YEARS_SHOWN }, (_, index) => first + index);
  return (
    <>
      <CalendarHeader onTurn={(pages) => setFirst(first + pages * YEARS_SHOWN)}>
        {`${first} – ${years.at(-1)}`}
      </CalendarHeader>
      <CalendarChoices
        entries={years.map((value) => ({ value, description: String(value) }))}
        selected={selectedYear}
        onChoose={onYearChange}
      />
    </>
  );
}
