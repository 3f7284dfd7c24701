import './DateRangeSelector.css';
import { useState } from 'react';
import type { DateFormat } from '../../../common/dates/DateUtils';
import { displayZone } from '../../../common/dates/displayZone';
import { text } from '../text';
import { DateTimePicker } from './DateTimePicker';
import { dayNumber } from './pickedInstant';

const NUMERIC_DATE: DateFormat = 5;

/** All instants in epoch ms. */
export interface DateRangeSelectorProps {
  startDateValue: number;
  endDateValue: number;
  /** The two fields stand side by side. */
  isHorizontalView?: boolean;
  onDateRangeChangedListener?: (start: number, end: number) => void;
  onInvalidDateRangeListener?: () => void;
}
interface Range {
  readonly start: number;
  readonly end: number;
}

const dayOf = (instant: number): number => dayNumber(instant, displayZone());
const isInOrder = ({ start, end }: Range): boolean => dayOf(start) <= dayOf(end);

/**
 * A first and a last day. It keeps what was picked until its owner gives it other days. A range that ends before it
 * starts stays on the screen with a message, so that its other end can be moved, and is not reported as a change.
 */
export function DateRangeSelector(props: DateRangeSelectorProps) {
  const { startDateValue, endDateValue, isHorizontalView } = props;
  const givenDays = `${dayOf(startDateValue)} ${dayOf(endDateValue)}`;
  const [picked, setPicked] = useState<Range & { readonly givenDays: string }>();
  if (picked && picked.givenDays !== givenDays) setPicked(undefined);
  const range: Range = picked ?? { start: startDateValue, end: endDateValue };

  function pick(which: keyof Range, instant: number | null): void {
    const next = { ...range, [which]: instant ?? range[which] };
    setPicked({ ...next, givenDays });
    if (isInOrder(next)) props.onDateRangeChangedListener?.(next.start, next.end);
    else props.onInvalidDateRangeListener?.();
  }
  const dateFormat = isHorizontalView ? NUMERIC_DATE : undefined;
  return (
    <div className={`date-range-selector ${isHorizontalView ? 'is-horizontal' : ''}`.trim()}>
      <DateTimePicker
        controlName="startDate"
        label={text('Label_StartDate', 'Start date')}
        value={range.start}
        dateFormat={dateFormat}
        onValueChange={(_, instant) => pick('start', instant)}
      />
      <DateTimePicker
        controlName="endDate"
        label={text('Label_EndDate', 'End date')}
        value={range.end}
        dateFormat={dateFormat}
        errorMessage={
          isInOrder(range)
            ? null
            : text('MessageBox_EndBeforeStartDate', 'The end date is before the start date')
        }
        onValueChange={(_, instant) => pick('end', instant)}
      />
    </div>
  );
}
