// The lines in which a refusal names the records that stand in the way.
import { costStatusName } from 'tavrin-common/api/MiscCostReportingAPI';
import * as timeValues from 'tavrin-common/api/time/timeValues';
import {
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ServiceAssignmentReportedTimeStatus as Status,
} from 'tavrin-common/common/constants';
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
    ...ifAny(costStatusName(line.MiscCostStatus)),
  );

function hoursText(decimalHours: unknown): string {
  const hours = ParseUtils.parseFloat(decimalHours);
  return hours ? lengthOfTime(hours * 60) : '';
}

function timeItems(report: Report, lineType: number): unknown[] {
  if (lineType === LineTypes.TravelByHours) return [hoursText(report.TravelTimeHrs)];
  if (lineType === LineTypes.LaborByHours) return [hoursText(report.LaborRunTimeHrs)];
  const [start, finish] = [report.ActualStartDATE, report.ActualFinishDATE].map(
    (time) => DateUtils.utcDateTimeToLocalDateTime(time, LONG_DATE_AND_TIME) || '',
  );
  return finish ? [start, finish] : [getString('Label_TimeSince', 'since {0}', start)];
}

export function timeReportLine(report: Report, rejectionReasons: Codes): string {
  const [lineType, status] = [
    ParseUtils.parseInt(report.TimeReportLineType),
    ParseUtils.parseInt(report.Status),
  ];
  const isRejected = status === Status.Rejected;
  const mayHaveReason = isRejected || status === Status.Preliminary;
  return lineOf(
    ...ifAny(timeValues.convertLineTypeToStringDescription(lineType)),
    ...ifAny(technicianName(report.TechnicianCRMUserID)),
    ...timeItems(report, lineType),
    timeValues.statusName(report.Status),
    ...ifAny(mayHaveReason && codeText(report.RejectionReasonCODE, rejectionReasons)),
    ...ifAny(isRejected && report.RejectionReasonText),
  );
}

/** The totals of all reports behind a gap; nothing when no time is reported. */
export function totalsLines(reports: readonly Report[]): string[] {
  const [labour, travel] = timeValues.getTotalTimeForLaborAndTravel(reports);
  if (!labour && !travel) return [];
  return [
    '\n',
    `${getString('Label_TotalLaborTime')} ${lengthOfTime(labour)}`,
    `${getString('Label_TotalTravelTime')} ${lengthOfTime(travel)}`,
  ];
}
