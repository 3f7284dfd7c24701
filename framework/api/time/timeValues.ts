/*
 * Converts reported hours, or start and finish times, to minutes, sums them for labour and travel,
 * and turns hours into the entered form and back. The line type decides the path: types by hours
 * use an hours column, the others the difference of the two times. `getTotalTimeForLaborAndTravel`
 * filters by status and leaves the minutes of a report to `minutesOf`, which picks the column and
 * calls `getTotalTimeInMins`. The lookups at the end give statuses and line types their texts.
 */
import {
  isByHours,
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ServiceAssignmentReportedTimeStatus as Status,
} from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { getString } from '../../common/facts/texts';
import type { ServiceAssignmentReportedTime } from '../../common/records/transactions';
import { codeWithName } from '../../common/utils/codeWithName';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';

const MINUTE_MS = 60_000;
type Time = number | string | null | undefined;

/** Records carry epoch ms, list rows UTC text. */
const toEpoch = (time: Time): number =>
  typeof time === 'string' ? DateUtils.utcDateTimeToEpochTime(time) : (time ?? Number.NaN);

/** A report that is still open counts 0. */
export function getTotalTimeInMins(lineType: unknown, hours: unknown, start: Time, finish: Time): number {
  if (isByHours(ParseUtils.parseInt(lineType))) return Math.round(ParseUtils.parseFloat(hours) * 60);
  // A missing time becomes NaN, which `Math.max` passes on and `|| 0` turns into 0; a finish
  // before the start gives 0 through `Math.max`. The quotient isn't rounded, so 90 seconds are 1.5
  // minutes.
  return Math.max(0, (toEpoch(finish) - toEpoch(start)) / MINUTE_MS) || 0;
}

type Report = Pick<
  ServiceAssignmentReportedTime,
  | 'TimeReportLineType'
  | 'Status'
  | 'LaborRunTimeHrs'
  | 'TravelTimeHrs'
  | 'ActualStartDATE'
  | 'ActualFinishDATE'
> &
  Partial<Pick<ServiceAssignmentReportedTime, 'AutoReporting'>>;

/**
 * Relies on the numbering: the travel types come from `TravelByHours` on, the labour types below
 * it.
 */
const isTravel = ({ TimeReportLineType }: Report): boolean =>
  ParseUtils.parseInt(TimeReportLineType) >= LineTypes.TravelByHours;
/** How long the reported work took. A report that is still open counts 0. */
export const minutesOf = (report: Report): number =>
  getTotalTimeInMins(
    report.TimeReportLineType,
    isTravel(report) ? report.TravelTimeHrs : report.LaborRunTimeHrs,
    report.ActualStartDATE,
    report.ActualFinishDATE,
  );

/** Drafts and deleted reports don't count. Hours that report themselves are nobody's draft. */
export function getTotalTimeForLaborAndTravel(
  reports: readonly Report[],
): [labourMinutes: number, travelMinutes: number] {
  const totals: [number, number] = [0, 0];
  for (const report of reports) {
    const status = ParseUtils.parseInt(report.Status);
    // Without `AutoReporting`, `Number(undefined)` is NaN, so a report at or below `Draft` counts
    // as a draft.
    const isDraft = status <= Status.Draft && !Number(report.AutoReporting);
    if (isDraft || status > Status.Completed) continue;
    totals[isTravel(report) ? 1 : 0] += minutesOf(report);
  }
  return totals;
}

/** "1.30" of 1.5: the form in which hours are entered. '' of what is no number. */
export function convertTimeValueInHrsMins(hours: unknown): string {
  if (!StringUtils.isNumeric(hours)) return '';
  // Rounds to whole minutes before splitting: 1.999 hours are 119.94, so 120 minutes and "2.00".
  // Rounding the minutes after the split would give "1.60".
  const minutes = Math.round(Number(hours) * 60);
  return `${Math.floor(minutes / 60)}.${String(minutes % 60).padStart(2, '0')}`;
}
/** 1.5 of "1.30"; of "1.3" too, since a number loses its last zero. */
export function convertTimeValueInUnits(entered: unknown): number {
  // Text without a dot has no minutes: for "2" they are padded to "00". "1.3" gives 30 minutes,
  // "2.05" gives 5, and digits after the second are cut off.
  const [hours, minutes = ''] = String(entered ?? '').split('.');
  return ParseUtils.parseInt(hours) + ParseUtils.parseInt(minutes.padEnd(2, '0').slice(0, 2)) / 60;
}

const STATUS_TEXT: Readonly<Record<number, string>> = {
  [Status.Draft]: 'Label_Draft',
  [Status.Split]: 'ServiceAssignReportedTimeStatus_SplitTime',
  [Status.Preliminary]: 'ServiceAssignReportedTimeStatus_Preliminary',
  [Status.Rejected]: 'ServiceAssignReportedTimeStatus_Rejected',
  [Status.ForApproval]: 'ServiceAssignReportedTimeStatus_ForApproval',
  [Status.Completed]: 'ServiceAssignReportedTimeStatus_Completed',
};
/** The status in words; one without a name stays as it is. */
export function statusName(status: number | string): string {
  const key = STATUS_TEXT[ParseUtils.parseWithDefault(status, -1)];
  return key ? getString(key) : String(status);
}
/** "10 - Preliminary". */
export const getCorrespondingStatusText = (status: number | string): string =>
  codeWithName(status, statusName(status));

const LINE_TYPE_TEXT: Readonly<Record<number, string>> = {
  [LineTypes.LaborByHours]: 'Label_LaborByHours',
  [LineTypes.LaborByStartStop]: 'Label_LaborByStartStop',
  [LineTypes.TravelByHours]: 'Label_TravelByHours',
  [LineTypes.TravelByStartStop]: 'Label_TravelByStartStop',
};
/**
 * A type outside the table passes `undefined` to `getString`; unlike in `statusName`, the number
 * doesn't take the place of the text.
 */
export const convertLineTypeToStringDescription = (lineType: unknown): string | undefined =>
  getString(LINE_TYPE_TEXT[ParseUtils.parseInt(lineType)]);
