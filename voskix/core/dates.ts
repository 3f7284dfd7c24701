/** What the calendars take for the present. A page whose dates show another zone's clocks sets its own `now`. */
export const clock = { now: (): Date => new Date() };

/** Adds calendar days, not spans of 24 hours: the time of day stays where the clocks change. */
function add(date: Date, count: number, _unit: 'days' = 'days'): Date {
  const moved = new Date(date);
  moved.setDate(moved.getDate() + count);
  return moved;
}
/** The first day of a date's week, at the date's time of day. Weeks begin with the given weekday, 0 for Sunday. */
function firstDayOfWeek(date: Date, startsOn = 0): Date {
  return add(date, -((date.getDay() - startsOn + 7) % 7));
}

export const dateUtils = {
  add,
  subtract: (date: Date, count: number, unit?: 'days'): Date => add(date, -count, unit),
  firstDayOfWeek,
  lastDayOfWeek: (date: Date, startsOn = 0): Date => add(firstDayOfWeek(date, startsOn), 6),
  monthDiff: (from: Date, to: Date): number =>
    (to.getFullYear() - from.getFullYear()) * 12 + to.getMonth() - from.getMonth(),
  isToday: (date: Date): boolean => date.toDateString() === clock.now().toDateString(),
  isWithinRange: (start: Date, end: Date, date: Date): boolean => date >= start && date <= end,
  isDaylightSavingTime: (date: Date): boolean => {
    const offsets = [0, 6].map((month) => new Date(date.getFullYear(), month, 1).getTimezoneOffset());
    return date.getTimezoneOffset() < Math.max(...offsets);
  },
  /** The hour from 0 to 23 for one of the clock's face and its half of the day: 0 morning, 1 afternoon, -1 not known. */
  hoursTo24: (hour: number, dayPeriod: number): number => {
    if (dayPeriod === 1 && hour < 12) return hour + 12;
    return dayPeriod === 0 && hour === 12 ? 0 : hour;
  },
};
