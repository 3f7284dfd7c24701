import { refuse } from '../RecordCheck';

/** What both kinds of reported time, service lines and time reports, are refused with. */
export const timeRefusals = {
  incomplete: () =>
    refuse('MessageBox_DateTimeQuantityMustBeEntered', 'Date/Time or Quantity must be entered'),
  reversed: () => refuse('MessageBox_StartDateTimevsFinishDateTime'),
  future: () => refuse('MessageBox_FutureDateNotAllowed'),
  overlap: () => refuse('MessageBox_OverlappingTime'),
  alreadyReported: () => refuse('MessageBox_StartStopAlreadyReported'),
  tooLong: () =>
    refuse('MessageBox_TimeReportExceeds', 'Only a one-day difference between start and stop is allowed.'),
};
