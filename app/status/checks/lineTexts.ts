// The lines in which a refusal names the records that stand in the way.
import { costStatusName } from 'tavrin-common/api/MiscCostReportingAPI';
import { isOwn } from 'tavrin-common/api/time/readReports';
import * as timeValues from 'tavrin-common/api/time/timeValues';
import { isByHours, ServiceAssignmentReportedTimeStatus as Status } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { lengthOfTime } from 'tavrin-common/common/dates/lengthOfTime';
import { getString } from 'tavrin-common/common/facts/texts';
import type { ServiceAssignmentReportedTime } from 'tavrin-common/common/records/transactions';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { digitsIn, writtenNumber } from 'tavrin-common/common/utils/writtenNumber';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';
import { populateCodeDisplayOptions } from 'tavrin-common/ui/controls/choice/codeEntries';
import { isSameKey } from 'tavrin-common/ui/controls/recordValues';
import { technicianName } from '../technicianName';

type Codes = readonly EntityRecord[];
type Report = ServiceAssignmentReportedTime & {
  RejectionReasonCODE?: unknown;
  RejectionReasonText?: unknown;
};

const LONG_DATE_AND_TIME = 1;

export const readCodes = async (groupId: string): Promise<Codes> =>
  (await BaseDataDbService.fetchCodeGroupsFromDb([groupId]))[groupId] ?? [];

const lineOf = (...items: readonly unknown[]): string => items.join(' | ');
/** An item that is left out when it has no value. */
const ifAny = (item: unknown): unknown[] => (item ? [item] : []);

function codeText(key: unknown, codes: Codes): string | undefined {
  const code = codes.find(({ PrimaryKey }) => isSameKey(PrimaryKey, key));
  return code && populateCodeDisplayOptions(code.GlobalCodeId, code.Description, undefined);
}

/** A bare number says nothing among others. One without a value is left out with its name. */
const named = (name: string, amount: unknown, unit?: string): string[] =>
  Number(amount) ? [[name, writtenNumber(amount), unit].filter(Boolean).join(' ')] : [];
const lineNumber = ({ ServiceLineNumber }: EntityRecord): string[] =>
  named(getString('Label_Line', 'Line'), ServiceLineNumber);

const quantityText = (quantity: unknown, { QtyBasicUnitCODE }: EntityRecord, units: Codes): string[] =>
  named(getString('Label_Quantity', 'Quantity'), quantity, codeText(QtyBasicUnitCODE, units));

/** A part by its number and name, and how many of it are meant where that is known. */
export const materialLine = (line: EntityRecord, quantity?: number, units: Codes = []): string =>
  lineOf(
    ...lineNumber(line),
    line.ProductNo,
    ...ifAny(line.ProductName),
    ...quantityText(quantity, line, units),
  );

export const costLine = (line: EntityRecord, units: Codes): string =>
  lineOf(
    ...lineNumber(line),
    line.ProductNo,
    ...quantityText(line.UsedQty, line, units),
    ...named(getString('Label_Price', 'Price'), digitsIn('SalesPrice', line.SalesPrice)),
    ...ifAny(Number(line.MiscCostStatus) !== Status.Preliminary && costStatusName(line.MiscCostStatus)),
  );

/** How long the work took, and since when unless only its hours are known. What still runs has only begun. */
function timeItems(report: Report, lineType: number): unknown[] {
  const minutes = timeValues.minutesOf(report);
  if (isByHours(lineType)) return [minutes ? lengthOfTime(minutes) : ''];
  const start = DateUtils.utcDateTimeToLocalDateTime(report.ActualStartDATE, LONG_DATE_AND_TIME) || '';
  return report.ActualFinishDATE
    ? [start, lengthOfTime(minutes)]
    : [getString('Label_TimeSince', 'since {0}', start)];
}

export function timeReportLine(report: Report, rejectionReasons: Codes): string {
  const [lineType, status] = [
    ParseUtils.parseInt(report.TimeReportLineType),
    ParseUtils.parseInt(report.Status),
  ];
  const isRejected = status === Status.Rejected;
  // What has reported itself is nobody's draft.
  const isOrdinary = status === Status.Preliminary || (!isRejected && Number(report.AutoReporting));
  return lineOf(
    ...ifAny(timeValues.convertLineTypeToStringDescription(lineType)),
    ...ifAny(!isOwn(report) && technicianName(report.TechnicianCRMUserID)),
    ...timeItems(report, lineType),
    ...ifAny(!isOrdinary && timeValues.statusName(report.Status)),
    ...ifAny(status >= Status.Preliminary && codeText(report.RejectionReasonCODE, rejectionReasons)),
    ...ifAny(isRejected && report.RejectionReasonText),
  );
}

/** The totals of all reports behind a gap, with the drafts that are handed in; nothing when no time is reported. */
export function totalsLines(reports: readonly Report[]): string[] {
  const [labour, travel] = timeValues.getTotalTimeForLaborAndTravel(
    reports.map((report) => ({ ...report, Status: Math.max(report.Status, Status.Preliminary) })),
  );
  if (!labour && !travel) return [];
  return [
    '\n',
    `${getString('Label_LaborInAll', 'Labor in all:')} ${lengthOfTime(labour)}`,
    `${getString('Label_TravelInAll', 'Travel in all:')} ${lengthOfTime(travel)}`,
  ];
}
