import { RowLinks, StatusType } from '../common/constants';
import { DateUtils } from '../common/dates/DateUtils';
import type { CrmUser } from '../common/records/session';
import type { EntityListItem, EntityMap, EntityRecord } from '../common/records/uploads';
import { InternalOrderNumberLocalStorage } from '../common/storage/InternalOrderNumberLocalStorage';
import type { AssignmentSummary } from '../common/storage/LeftPanelLocalStorage';
import { withValues } from './entityLists';

const ADDING_MODES: readonly unknown[] = [RowLinks.createAssignment, RowLinks.createAssignmentFromDetail];
/** Whether a form with that row link makes a further operation of an order. */
export const addsOperation = (rowLink: unknown): boolean => ADDING_MODES.includes(rowLink);

/** What a further operation has in common with the one beside which it is added. */
const SHARED_COLUMNS = [
  'ServiceOrderHeadID',
  'ServiceID',
  'ServiceCenterID',
  'EquipmentID',
  'EquipmentNumber',
  'EquipmentSerialNumber',
  'EquipmentProductID',
  'MainEquipmentID',
] as const;

function sharedValues(selected: AssignmentSummary | null, open: EntityMap | null): EntityRecord {
  const known: EntityRecord = {
    ServiceOrderHeadID: selected?.orderHeadId,
    ServiceID: selected?.Service_ServiceID,
  };
  const values = SHARED_COLUMNS.map((column) => [
    column,
    open?.ServiceAssignment?.[column] ?? selected?.[`ServiceAssignment_${column}`] ?? known[column],
  ]);
  return Object.fromEntries(values.filter(([, value]) => value));
}

/** Takes the next of the technician's own order numbers; null when the server has not given a range yet. */
function takeInternalOrderNumber(): string | null {
  const last = InternalOrderNumberLocalStorage.getLastInternalOrderNumber();
  if (!last) return null;
  InternalOrderNumberLocalStorage.saveLastInternalOrderNumberStorage(Number(last) + 1);
  return InternalOrderNumberLocalStorage.getLastInternalOrderNumber();
}

export const ServiceAssignmentDefaultValues = {
  /**
   * Gives the template of a new work order, work request or operation as the technician's own, planned for the next
   * hour. `mode` is the form's row link. An added operation joins the order of the open, or else the selected, assignment.
   */
  setupDefaultValue(
    template: readonly EntityListItem[],
    mode: string,
    user: CrmUser | null,
    selected: AssignmentSummary | null = null,
    openEntities: EntityMap | null = null,
  ): EntityListItem[] {
    const now = DateUtils.nowToEpochTimeZeroSec();
    const inAnHour = DateUtils.addHoursInEpochTime(1, now);
    const isAdded = addsOperation(mode);
    const planned = withValues(template, 'ServiceAssignment', () => ({
      RequestedStartDATE: now,
      RequestedFinishDATE: inAnHour,
      AssignmentPlannedStartDATE: now,
      AssignmentPlannedFinishDATE: inAnHour,
      UpdateDATE: now,
      ...(isAdded && sharedValues(selected, openEntities)),
    }));
    const assigned = withValues(planned, 'ServiceAssignmentElement', () => ({
      CRMUserID: user?.PrimaryKey ?? null,
      EmployeeNumber: user?.EmployeeNumber ?? null,
      Status: StatusType.Assigned,
      StatusChangeDATE: now,
    }));
    if (isAdded) return assigned;
    return withValues(assigned, 'ServiceOrderHead', () => ({
      FacilityID: user?.FacilityID ?? null,
      ErrorReportDATE: now,
      InternalOrderNumber: takeInternalOrderNumber(),
    }));
  },

  /** The records of an added operation without the order that they were proposed for, and what came with it. */
  withoutOrder({ ServiceOrderHead: _, ServiceOrderHeadAddress: __, ...others }: EntityMap): EntityMap {
    const blank = Object.fromEntries(SHARED_COLUMNS.map((column) => [column, null]));
    return { ...others, ServiceAssignment: { ...others.ServiceAssignment, ...blank } };
  },
};
