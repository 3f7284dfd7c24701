import { ParseUtils } from '../../../common/utils/ParseUtils';
import { text } from '../../kit/text';

/** Columns that store decimal hours, and are shown and typed as hours and minutes: 1.5 is "1.30". */
const TIME_COLUMNS: readonly string[] = [
  'ServiceAssignmentReportedTime.LaborRunTimeHrs',
  'ServiceAssignmentReportedTime.TravelTimeHrs',
];
const HOUR_DIGITS = 6;

export const isTimeColumn = (controlName: string): boolean => TIME_COLUMNS.includes(controlName);

export const isTimeText = (typed: string): boolean => /^\d{0,6}(\.([0-5]\d?)?)?$/.test(typed);

/** Makes hours and minutes of any number: no sign, six digits of hours, and no minutes from 60 on. */
export function correctedTime(typed: string): string {
  const [hours = '', minutes = ''] = String(Math.abs(ParseUtils.parseFloat(typed))).split('.');
  const whole = hours.slice(0, HOUR_DIGITS);
  return /^[0-5]/.test(minutes) ? `${whole}.${minutes.slice(0, 2)}` : whole;
}

/** "1 hours 30 minutes" of "1.3". */
export function timeInWords(typed: string): string {
  const [hours, minutes = ''] = typed.split('.');
  const [hoursWord, minutesWord] = [text('Label_hours', 'hours'), text('Label_minutes', 'minutes')];
  return `${ParseUtils.parseInt(hours)} ${hoursWord} ${minutes.padEnd(2, '0')} ${minutesWord}`;
}
