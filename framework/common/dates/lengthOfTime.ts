import { getString } from '../facts/texts';
import type { RemainingTime } from './differences';

const HOURS = ['Label_hours', 'hour(s)'] as const;
const MINUTES = ['Label_minutes', 'minute(s)'] as const;
const twoDigits = (count: number): string => String(count).padStart(2, '0');

/** Writes the minutes that the office takes back with a minus before all of them: "-30 min". */
const signed =
  (write: (hours: number, minutes: number) => string) =>
  (minutes: number): string => {
    const total = Math.round(Math.abs(minutes));
    const text = write(Math.floor(total / 60), total % 60);
    return total && minutes < 0 ? `-${text}` : text;
  };

/** Writes minutes as lists, cards and totals show them: "1 h 05 min", "2 h", "30 min", and "0 h" for none. */
export const lengthOfTime = signed((hours, minutes) => {
  const [hoursText, minutesText] = [`${hours} ${getString(HOURS[0])}`, getString(MINUTES[0])];
  if (!minutes) return hoursText;
  return hours ? `${hoursText} ${twoDigits(minutes)} ${minutesText}` : `${minutes} ${minutesText}`;
});

/** Writes minutes in both units, "0 h 30 min", where hours are checked that were typed as "0:30". */
export const lengthInFull = signed(
  (hours, minutes) => `${hours} ${getString(...HOURS)} ${twoDigits(minutes)} ${getString(...MINUTES)}`,
);

/** Writes what a countdown has left: "2 d 3 h", and within the last day "3 h 5 min". */
export const timeLeft = ({ days, hours, minutes }: RemainingTime): string =>
  [
    days && `${days} ${getString('Label_days', 'day(s)')}`,
    hours && `${hours} ${getString(...HOURS)}`,
    !days && `${minutes} ${getString(...MINUTES)}`,
  ]
    .filter(Boolean)
    .join(' ');
