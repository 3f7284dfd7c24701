import { refuse } from '../RecordCheck';

/** What both kinds of reported time, service lines and time reports, are refused with. */
export function timeRefusals(table: string) {
  const [start, finish] = [`${table}.ActualStartDATE`, `${table}.ActualFinishDATE`];
  return {
    incomplete: () =>
      refuse(
        'MessageBox_DateTimeQuantityMustBeEntered',
        'Date/Time or Quantity must be entered',
        start,
        finish,
      ),
    reversed: () => refuse('MessageBox_StartDateTimevsFinishDateTime', undefined, finish),
    future: () => refuse('MessageBox_FutureDateNotAllowed', undefined, finish),
    overlap: () => refuse('MessageBox_OverlappingTime', undefined, start, finish),
    alreadyReported: () => refuse('MessageBox_StartStopAlreadyReported', undefined, start, finish),
    tooLong: () =>
      refuse(
        'MessageBox_TimeReportExceeds',
        'Only a one-day difference between start and stop is allowed.',
        finish,
      ),
  };
}
