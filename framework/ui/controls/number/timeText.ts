import { convertTimeValueInHrsMins } from '../../../api/time/timeValues';
import { lengthInFull } from '../../../common/dates/lengthOfTime';
import { isNumeric, ParseUtils } from '../../../common/utils/ParseUtils';
import { text } from '../../kit/text';

/** Columns that store decimal hours, and are shown and typed as hours and minutes: 1.5 is "1:30". */
const TIME_COLUMNS: readonly string[] = [
  'ServiceAssignmentReportedTime.LaborRunTimeHrs',
  'ServiceAssignmentReportedTime.TravelTimeHrs',
];
export const isTimeColumn = (controlName: string): boolean => TIME_COLUMNS.includes(controlName);

/** Hours, and minutes up to 59, both digits of them: "1.5" may be meant for 1:50 as well as for one and a half. */
const HOURS_AND_MINUTES = /^(\d{0,6})(?:[.,:]([0-5]\d))?$/;

/** Reads "1:30", "1.30" or "1,30" as 1.5 hours. undefined: the text is no time. */
export function hoursOf(typed: string): number | undefined {
  const [isTime, hours, minutes = '0'] = HOURS_AND_MINUTES.exec(typed.trim()) ?? [];
  if (!isTime || !/\d/.test(isTime)) return undefined;
  return ParseUtils.parseInt(hours) + ParseUtils.parseInt(minutes) / 60;
}

/** Hours as their box shows them: "1:30" of 1.5, which nobody takes for a decimal number. '' for what is no number. */
export const textOfHours = (hours: unknown): string =>
  isNumeric(hours) ? convertTimeValueInHrsMins(hours).replace('.', ':') : '';

/** More than a working day has. Most who enter them mean minutes: 45 for 0:45. */
const MANY_HOURS = 12;

/** What speaks against so many hours in one day. undefined: nothing does. */
export function doubtAbout(hours: number): string | undefined {
  if (hours <= MANY_HOURS) return undefined;
  const doubt = text('Label_ManyHours', '{0} in one day?', timeInWords(hours));
  if (!Number.isInteger(hours)) return doubt;
  // A phone's keypad of numbers may have no colon.
  return `${doubt} ${text('Label_MinutesMeant', 'Enter {0} minutes as {1}.', hours, convertTimeValueInHrsMins(hours / 60))}`;
}

/** "1 h 30 min" of 1.5. */
export const timeInWords = (hours: number): string => lengthInFull(hours * 60);
