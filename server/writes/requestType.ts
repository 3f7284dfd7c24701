import { StatusType } from 'tavrin-common/common/constants/statuses';
import { TransactionType as known } from 'tavrin-common/common/constants/sync';
import type { StoredRecord } from '../store/Table';
import { isInstallation } from './asBuiltWork';

type Kind = (typeof known)[keyof typeof known];
export interface Change {
  readonly table: string;
  readonly record: StoredRecord;
  readonly before: StoredRecord | undefined;
  /** The part of the address after table and verb: "WorkOrder", "Reschedule". */
  readonly part: string;
  /** The key of the user who made the change. */
  readonly by: string;
  /** The assignment that the address names. A meter's own record knows of none. */
  readonly assignmentId?: string;
}
/** The part of a change that takes the record away. */
export const REMOVAL = 'Remove';

const addOrChange =
  (added: Kind, changed: Kind) =>
  ({ before }: Change): Kind =>
    before ? changed : added;

function ofLine(change: Change): Kind {
  const type = Number(change.record.LineType);
  if (type === 2) return addOrChange(known.AddMiscCost, known.ChangeMiscCost)(change);
  if (type === 3) return known.AddLabor;
  if (type === 4) return known.AddTravel;
  return addOrChange(known.AddMaterial, known.ChangeMaterial)(change);
}

function ofElement({ record, before }: Change): Kind | undefined {
  if (!before || before.Status === record.Status) return undefined;
  if (record.Status === StatusType.Rejected) return known.RejectOperation;
  return record.Status === StatusType.ToBeReasigned ? known.ReassignOperation : known.ChangeStatus;
}

function ofAssignment({ before, part }: Change): Kind | undefined {
  if (part.startsWith('WorkOrder')) return known.AddWorkOrder;
  if (part.startsWith('WorkRequest')) return known.AddWorkRequest;
  if (part === 'Reschedule') return known.RescheduleOperation;
  if (part === 'ServiceErrorReport')
    return before?.ServiceReportStatus ? known.UpdateServiceReport : known.AddServiceReport;
  return before ? undefined : known.AddOperation;
}

const kinds: Readonly<Record<string, (change: Change) => Kind | undefined>> = {
  ServiceAssignment: ofAssignment,
  ServiceAssignmentElement: ofElement,
  // The tasks of new work come with it.
  ServiceAssignmentElementValue: ({ before }) => before && known.ChangeInspection,
  ServiceAssignmentReportedTime: addOrChange(known.AddTimeTransaction, known.UpdateTimeTransaction),
  ServiceLine: ofLine,
  ServiceMiscCostLine: addOrChange(known.AddMiscCost, known.ChangeMiscCost),
  ServiceOrderHead: ({ part }) => (part === 'CustomerOrderNumber' ? known.UpdateMCO : undefined),
  ServiceRepairNotebook: () => known.UpdateServiceRepairNotebook,
  EquipmentMeter: ({ part }) =>
    part === 'Assignment' ? known.UpdateAssignmentMeter : known.UpdateEquipmentMeter,
  AsBuiltStructureMeters: () => known.UpdateAsBuiltStructureMeters,
  AsBuiltRemoveInstall: ({ record }) => (isInstallation(record) ? known.AsBuiltInstall : known.AsBuiltRemove),
  PurchaseOrderLine: () => known.ChangePOLine,
  DistributionOrderLine: () => known.AddDOLine,
  PackageLine: () => known.AddPackageLine,
};

const removals: Readonly<Record<string, (record: StoredRecord) => Kind>> = {
  ServiceAssignmentReportedTime: () => known.DeleteTimeTransaction,
  ServiceLine: ({ LineType }) => (Number(LineType) === 2 ? known.DeleteMiscCost : known.DeleteMaterial),
  ServiceMiscCostLine: () => known.DeleteMiscCost,
};

const deletions: readonly number[] = [
  known.DeleteTimeTransaction,
  known.DeleteMaterial,
  known.DeleteMiscCost,
].map(({ Value }) => Number(Value));
/** Whether a logged request asks for its record to be taken away. */
export const asksForRemoval = ({ TransactionType }: StoredRecord): boolean =>
  deletions.includes(Number(TransactionType));

/** The request to the back office that a change makes, if it makes one. */
export const requestType = (change: Change): number | undefined => {
  const { table, record, part } = change;
  const kind = part === REMOVAL ? removals[table]?.(record) : kinds[table]?.(change);
  return kind && Number(kind.Value);
};

const names = new Map<number, string>(Object.values(known).map(({ Value, Name }) => [Number(Value), Name]));
export const requestName = (type: unknown): string => names.get(Number(type)) ?? '';
