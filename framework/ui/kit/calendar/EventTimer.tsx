import { useEffect, useState } from 'react';
import { DateRelation } from '../../../common/constants';
import { DateUtils } from '../../../common/dates/DateUtils';
import type { RemainingTime } from '../../../common/dates/differences';
import { timeLeft } from '../../../common/dates/lengthOfTime';
import { text } from '../text';

const TICK_MS = 1_000;

/** Both are UTC texts as they stand in the rows of lists. */
export interface EventTimerProps {
  /** Empty for an event that has begun, whatever was planned. */
  startDateString: string;
  endDateString: string;
}

function countdown(remaining: RemainingTime): string {
  if (remaining.scheduledAt === DateRelation.Past) return '';
  const isAhead = remaining.scheduledAt === DateRelation.Future;
  return `${isAhead ? text('Label_StartsIn', 'Starts in') : text('Label_EndsIn', 'Ends in')} ${timeLeft(remaining)}`;
}

/** Counts down to an event's start, then to its end. Afterwards it shows nothing. */
export function EventTimer({ startDateString, endDateString }: EventTimerProps) {
  const [words, setWords] = useState('');
  useEffect(() => {
    const count = (): void => {
      const now = DateUtils.nowToEpochTime();
      const left = countdown(DateUtils.calculateRemainingTime(startDateString, endDateString, now));
      setWords(left);
      if (!left) clearInterval(timer);
    };
    const timer = setInterval(count, TICK_MS);
    count();
    return () => clearInterval(timer);
  }, [startDateString, endDateString]);
  return words ? <p className="eventtimer">{words}</p> : null;
}
