import {
  ServiceAssignmentReportedTimeInjuryFreeFlags as InjuryFree,
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ServiceAssignmentReportedTimeStatus as Status,
} from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import { LeftPanelLocalStorage } from '../../common/storage/LeftPanelLocalStorage';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { EntityService } from '../../services/EntityService';
import { ServiceAssignmentReportedTimeStore } from '../../stores/ServiceAssignmentReportedTimeStore';
import { SettingsStore } from '../../stores/SettingsStore';
import { REPORT, readReports, runningAmong } from './readReports';
import { proposedRange } from './statusHistory';
import { defaultLaborTime, defaultTravelTime } from './timeRanges';

const { LaborByHours, LaborByStartStop, TravelByHours, TravelByStartStop } = LineTypes;

const orNone = (code: string): string | null =>
  StringUtils.isNullOrEmptyOrNULLStringWithTrim(code) ? null : code;

/** The charge code and the cost type that the settings give reports of this line type. */
function defaultCodes(lineType: number): [charge: string, cost: string] {
  if (lineType === LaborByHours || lineType === LaborByStartStop)
    return [
      SettingsStore.getDefaultAutoReportTimeLabChargeCode(),
      SettingsStore.getDefaultAutoReportTimeLabCostType(),
    ];
  if (lineType === TravelByHours || lineType === TravelByStartStop)
    return [
      SettingsStore.getDefaultAutoReportTimeTravChargeCode(),
      SettingsStore.getDefaultAutoReportTimeTravCostType(),
    ];
  return ['', ''];
}

/** The kind of report that the technician most likely wants; undefined when the settings prefer none. */
async function proposedLineType(assignmentId: string): Promise<LineTypes | undefined> {
  if (SettingsStore.getUseHourForTimeReporting()) return LaborByHours;
  if (!SettingsStore.getUseStartStopForTimeReporting()) return undefined;
  // The store gets the reports only while the form opens, and may still hold those of an earlier one.
  const { records } = await readReports(assignmentId, 'KEPT_FIRST');
  return runningAmong(records, LaborByStartStop) ? TravelByStartStop : LaborByStartStop;
}

/** The template as the signed-in technician's report of that line type, without any time yet. */
function emptyReport(template: Partial<Report>, lineType: LineTypes, assignmentId: string | null): Report {
  const user = UserLocalStorage.crmUser.get();
  const [chargeCode, costType] = defaultCodes(ParseUtils.parseInt(lineType));
  const now = DateUtils.nowToEpochTimeZeroSec();
  return {
    ...template,
    PrimaryKey: String(template.PrimaryKey),
    ServiceAssignmentID: template.ServiceAssignmentID || assignmentId,
    TechnicianCRMUserID: template.TechnicianCRMUserID || (user?.PrimaryKey ?? null),
    FacilityID: template.FacilityID || (user?.FacilityID ?? null),
    TimeReportLineType: lineType,
    Status: ParseUtils.parseInt(template.Status) || Status.Preliminary,
    LaborRunTimeHrs: null,
    TravelTimeHrs: null,
    ActualStartDATE: null,
    ActualFinishDATE: null,
    TimeSuffix: null,
    LabourChargeCODE: orNone(chargeCode),
    LaborCostingTypeCODE: orNone(costType),
    UpdateDATE: now,
    TransactionDATE: now,
    InjuryFreeFlag: InjuryFree.Blank,
  };
}

/** A new report that no form will show: the caller gives it its time. */
export async function newReportOf(assignmentId: string, lineType: LineTypes): Promise<Report> {
  return {
    ...emptyReport(await EntityService.newRecord(REPORT), lineType, null),
    ServiceAssignmentID: assignmentId,
  };
}

const RANGES: Readonly<Partial<Record<number, typeof defaultLaborTime>>> = {
  [LaborByStartStop]: defaultLaborTime,
  [TravelByStartStop]: defaultTravelTime,
};

/** The report with what a form proposes for the open assignment. Start and finish come from its status changes. */
export async function setDefaultValues(
  template: Partial<Report>,
  lineType?: LineTypes | null,
): Promise<Report> {
  const { serviceAssignmentID = null, serviceAssignmentElementId } =
    LeftPanelLocalStorage.serviceAssignmentData.get() ?? {};
  const type =
    lineType ||
    (await proposedLineType(serviceAssignmentID ?? '')) ||
    template.TimeReportLineType ||
    LaborByHours;
  const report = emptyReport(template, type, serviceAssignmentID);
  if (ServiceAssignmentReportedTimeStore.getReportLaborTimePriorToOperationCompletion())
    report.ForApproval = 1;

  const rangeOf = RANGES[type];
  if (!rangeOf) return report;
  // It is only a proposal that the technician sees, so it is made of what is known.
  const { start, finish } = await proposedRange(rangeOf, serviceAssignmentID, serviceAssignmentElementId);
  if (start === undefined || finish === undefined) return report;
  return { ...report, ActualStartDATE: start, ActualFinishDATE: start > finish ? null : finish };
}

/** A new, unsaved report for the form. */
export const createEntity = async (
  entityName: string = REPORT,
  lineType?: LineTypes | null,
): Promise<Report> => setDefaultValues(await EntityService.newRecord(entityName), lineType);
