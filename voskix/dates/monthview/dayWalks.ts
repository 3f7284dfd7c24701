// Counts days for the date picker's ranges. An Umm al-Qura view gives parts where another gives dates.
import { dateUtils } from '../../core/dates';
import { Locale } from '../../locale/Locale';
import { asDate, type DayValue, daysBetween, daysFrom } from '../days';
import { isKnownDisabled } from './disabledDays';
import type { MonthView } from './MonthView';

/** The disabled days in a row after which a walk gives up: beyond a bound there is no other day. */
const LONGEST_GAP = 800;

export interface DayLimits {
  before?: DayValue;
  beforetime?: number;
  after?: DayValue;
  aftertime?: number;
}

const inCalendar = (view: MonthView, date: Date): DayValue =>
  (view.isIslamic && Locale.gregorianToUmalqura(date)) || date;

/** The days from one through another. */
export function getDateRange(this: MonthView, start: DayValue, end: DayValue, include?: boolean): DayValue[] {
  const countsAll = include ?? this.settings.range.includeDisabled;
  return daysFrom(asDate(start), daysBetween(asDate(start), asDate(end)) + 1)
    .filter((day) => countsAll || !isKnownDisabled(this, day))
    .map((day) => inCalendar(this, day));
}

/** The days that lie that many counted days before and after a date. A count of 0 sets no limits. */
export function getDifferenceToDate(
  this: MonthView,
  from: DayValue,
  count: number,
  include?: boolean,
): DayLimits {
  if (!count) return {};
  const countsAll = include ?? this.settings.range.includeDisabled;
  const walk = (step: number): Date => {
    let last = asDate(from);
    for (let counted = 0, gap = 1; counted < count && gap <= LONGEST_GAP; ) {
      const day = dateUtils.add(last, step * gap);
      if (countsAll || !isKnownDisabled(this, day)) [last, counted, gap] = [day, counted + 1, 1];
      else gap++;
    }
    return last;
  };
  const [before, after] = [walk(-1), walk(1)];
  return {
    before: inCalendar(this, before),
    beforetime: before.getTime(),
    after: inCalendar(this, after),
    aftertime: after.getTime(),
  };
}
