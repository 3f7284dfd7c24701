// Which records open ready for editing.

import {
  EquipmentStatus,
  RowLinks,
  ServiceAssignmentReportedTimeStatus,
  ServiceLineStatus,
  TableIDs,
} from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { isAwaited } from 'tavrin-common/common/validation/awaitedMaterial';
import { isOpenCost } from 'tavrin-common/common/validation/handedIn';
import { checkTimeReportEditAllowable } from 'tavrin-common/common/validation/listEditRules';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { readAssignmentSummary } from '../base/state/assignmentSummary';
import { isApproved } from './header/buttonRule';
import { isDeletionRefused, isNew, type OpenRecord, waitsHere } from './OpenRecord';
import { correctedRequest } from './save/correction';

const AUTO_EDIT_LINKS: readonly unknown[] = [
  RowLinks.material,
  RowLinks.expense,
  'Inspection Tasks',
  RowLinks.travel,
  RowLinks.labor,
  RowLinks.assignmentMeterReading,
  RowLinks.equipmentMeterReading,
  RowLinks.asBuiltMeterReading,
  RowLinks.multipleServiceErrorReportUpdate,
  RowLinks.multipleInspectionTaskReportUpdate,
];
const READINGS_AFTER_APPROVAL: readonly unknown[] = [
  RowLinks.asBuiltMeterReading,
  RowLinks.assignmentMeterReading,
];
/** The line statuses from which on a cost or a time is final. */
const FINAL_COST = 25;
const FINAL_TIME = 90;

/** Whether the record is opened only to be edited, so that it has no view to return to. */
export const isAutoEdit = ({ mainTableId, rowLink }: DetailRoute): boolean =>
  AUTO_EDIT_LINKS.includes(rowLink) || mainTableId === TableIDs.ServiceAssignmentElementValue;

const isPreliminaryCost = ({ loaded }: OpenRecord): boolean =>
  isOpenCost('ServiceLine', loaded.ServiceLine?.MiscCostStatus);

type LineRule = (status: number, record: OpenRecord) => boolean;
const isOpenTime: LineRule = (status, { isOnline, row }) =>
  status < FINAL_TIME && (!isOnline || checkTimeReportEditAllowable(row?.Layout, row?.Content));
const LINE_RULES: Readonly<Record<string, LineRule>> = {
  [RowLinks.material]: (status) => !isAwaited(status) && status < ServiceLineStatus.Deleted,
  [RowLinks.expense]: (status, record) =>
    IsFeatureEnabled('MiscCostReporting')
      ? isPreliminaryCost(record) && status < ServiceLineStatus.Deleted
      : status < FINAL_COST,
  [RowLinks.travel]: isOpenTime,
  [RowLinks.labor]: isOpenTime,
};

/** Whether approved work still takes entries in a record of that kind. */
function isOpenAfterApproval(rowLink: string, isPreliminary: boolean): boolean {
  if (rowLink === RowLinks.expense)
    return IsFeatureEnabled('FlagMiscCostsStatus10And20AsPending') && isPreliminary;
  return IsFeatureEnabled('MandatoryMeterReading') && READINGS_AFTER_APPROVAL.includes(rowLink);
}

/**
 * Whether the open job's list takes a new record. Approved work takes none that could not be changed afterwards: nobody
 * could report what was used of it.
 */
export function takesNewRecord({ MainTableID, RowLink }: FilterLayoutResponse): boolean {
  const route = { mainTableId: MainTableID.toUpperCase(), rowLink: RowLink ?? '' };
  if (!isApproved({ summary: readAssignmentSummary() }) || !isAutoEdit(route)) return true;
  const isCostApart = route.mainTableId === TableIDs.ServiceMiscCostLine;
  if (isCostApart && IsFeatureEnabled('UseTkw402MiForMiscCost')) return true;
  return isOpenAfterApproval(route.rowLink, IsFeatureEnabled('MiscCostReporting')); // new costs are preliminary with it
}

function isAutoEditOpen(record: OpenRecord): boolean {
  const { rowLink = '' } = record.route;
  const { ServiceLine: line, ServiceMiscCostLine: cost, Equipment: equipment } = record.loaded;
  const isCost = rowLink === RowLinks.expense;
  if (isCost && !line && IsFeatureEnabled('UseTkw402MiForMiscCost'))
    return isOpenCost('ServiceMiscCostLine', cost?.MiscCostStatus);

  const isPreliminaryEquipment = ParseUtils.parseInt(equipment?.Status) === EquipmentStatus.Preliminary;
  if (rowLink === RowLinks.equipmentMeterReading && isPreliminaryEquipment)
    if (IsFeatureEnabled('UseFullEquipmentView')) return false;

  if (isApproved(record)) {
    const isOpen = isOpenAfterApproval(rowLink, isPreliminaryCost(record));
    if (isCost || !isOpen) return isOpen;
  }
  return !line || (LINE_RULES[rowLink]?.(ParseUtils.parseInt(line.LineStatus), record) ?? true);
}

function isTimeReportOpen(record: OpenRecord): boolean | undefined {
  if (!IsFeatureEnabled('EnhancedTimeReporting')) return false;
  const { Status, TimeReportMode, TimeSuffix } = record.current.ServiceAssignmentReportedTime ?? {};
  const status = ParseUtils.parseInt(Status);
  const { Draft, Rejected } = ServiceAssignmentReportedTimeStatus;
  if (isNew(record) || status === Draft || StringUtils.isNullOrEmptyOrNULLString(TimeReportMode))
    return waitsHere(record) || undefined;
  return !waitsHere(record) && status > Draft && status <= Rejected && TimeSuffix !== null;
}

/** Gives the edit mode that a record takes when it has been read. Undefined: it keeps the one that it has. */
export function editModeOf(record: OpenRecord): boolean | undefined {
  const { route } = record;
  const isOfTime = route.mainTableId === TableIDs.ServiceAssignmentReportedTime;
  const isOpportunity = route.mainTableId === TableIDs.Opportunity;
  if (isDeletionRefused(record)) return false;
  // A refused record is opened to be corrected, whatever status it was sent with.
  const isRefused =
    record.standing.change === 'REFUSED' || correctedRequest({ record, entities: record.current })?.id;
  if ((isAutoEdit(route) || isOfTime || isOpportunity) && isRefused) return true;
  if (isAutoEdit(route)) return isAutoEditOpen(record);
  if (isOfTime) return isTimeReportOpen(record);
  return (isOpportunity && waitsHere(record)) || undefined;
}
