/*
 * Works out which request a pending change stands for, from the cached record and the entities as
 * they are now. Small rules each give a kind or nothing; mapTransactionType runs them in order,
 * takes the name from the last match and the value from the last match that has one other than
 * "0". An update of the order's number skips the rules. Two further functions start from a value
 * instead: one tells what may be done after a refusal, the other fills in a value that the
 * server's log left out, by table and assignment.
 */
import {
  ServiceAssignmentDocumentTypes,
  ServiceAssignmentReportedTimeStatus,
  ServiceLineMiscCostStatuses,
  ServiceLineStatus,
  ServiceLineTypes,
  StatusType,
  TableIDs,
  TransactionType,
} from '../../common/constants';
import { isAccepted } from '../../common/entities/standing';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { CachedTransaction, EntityMap, EntityUploadRecord } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { isRefusedCreation } from '../newwork/creation';

type Kind = (typeof TransactionType)[keyof typeof TransactionType];
/**
 * A rule that does not apply has to give undefined, which mapTransactionType drops. Giving K.None
 * instead would replace the name that an earlier rule had found.
 */
type Rule = (change: EntityUploadRecord, entities: EntityMap) => Kind | undefined;

const K = TransactionType;
/**
 * Called without its object from here on, so it must not depend on `this`.
 */
const whole = ParseUtils.parseInt;

/**
 * By the InternalStatus of the assignment. A status that is not listed, such as 7, gives no kind,
 * and the request then reads "None".
 */
const OF_NEW_ASSIGNMENT: Readonly<Record<number, Kind>> = {
  0: K.AddOperation,
  3: K.AddWorkRequest,
  20: K.AddWorkOrder,
};
/**
 * By the Status of the assignment's element. Other statuses become a plain ChangeStatus in the
 * assignment rule.
 */
const OF_ELEMENT_STATUS: Readonly<Record<number, Kind>> = {
  [StatusType.Rejected]: K.RejectOperation,
  [StatusType.ToBeReasigned]: K.ReassignOperation,
  [StatusType.Deferred]: K.RescheduleOperation,
};
/**
 * Tables where the name alone decides, whatever the record holds. ServiceAssignment_Close is a
 * record name of its own, so the assignment rule does not see it.
 */
const OF_TABLE: Readonly<Record<string, Kind>> = {
  EquipmentMeter: K.UpdateEquipmentMeter,
  AssignmentMeter: K.UpdateAssignmentMeter,
  AsBuiltStructureMeters: K.UpdateAsBuiltStructureMeters,
  ServiceAssignmentElementValue: K.ChangeInspection,
  PurchaseOrderLine: K.ChangePOLine,
  DistributionOrderLine: K.AddDOLine,
  PackageLine: K.AddPackageLine,
  ServiceAssignment_Close: K.CompleteOperation,
};
const MATERIAL: readonly Kind[] = [K.AddMaterial, K.ChangeMaterial, K.DeleteMaterial];
const MISC_COST: readonly Kind[] = [K.AddMiscCost, K.ChangeMiscCost, K.DeleteMiscCost];
/**
 * The order inside a list is add, change, remove, because the serviceLine rule takes them by
 * position. Labor and travel have one entry, which then stands for all three.
 */
const OF_LINE: Readonly<Record<number, readonly Kind[]>> = {
  [ServiceLineTypes.Material_LineType_0]: MATERIAL,
  [ServiceLineTypes.Material_LineType_1]: MATERIAL,
  [ServiceLineTypes.Material_LineType_2]: MATERIAL,
  [ServiceLineTypes.Material_LineType_3]: MATERIAL,
  [ServiceLineTypes.MiscCost]: MISC_COST,
  [ServiceLineTypes.Labor]: [K.AddLabor],
  [ServiceLineTypes.Travel]: [K.AddTravel],
};

/** A status change is kept under the assignment's key, "_" and a time. */
const isStatusChange = ({ entityName, entityId }: EntityUploadRecord): boolean =>
  entityName === 'ServiceAssignment' && !StringUtils.isGUID(entityId);

/**
 * Handles two sorts of record under one name: a status change, told by an id that is not a GUID,
 * and the assignment's own record, which is either a report or new work.
 */
const assignment: Rule = (change, { ServiceAssignment, ServiceAssignmentElement, ServiceRepairNotebook }) => {
  if (change.entityName !== 'ServiceAssignment' || !ServiceAssignment) return undefined;
  if (isStatusChange(change)) {
    // Comes before the element's status, so a completion is recognised even when no element is at
    // hand.
    if (whole(ServiceAssignment.IsComplete) === 1) return K.CompleteOperation;
    // Without an element this gives undefined, and the change has no kind from this rule.
    return (
      ServiceAssignmentElement &&
      (OF_ELEMENT_STATUS[whole(ServiceAssignmentElement.Status)] ?? K.ChangeStatus)
    );
  }
  // Notes count only with text in them; an empty TextData does not make a report. In the lookup
  // below, a missing or null InternalStatus becomes -1, which is not listed. Number(null) would be
  // 0 and pass for AddOperation.
  const isReport = change.linkEntityName === 'ServiceErrorReport' || Boolean(ServiceRepairNotebook?.TextData);
  // What was entered on refused new work waits for its creation.
  return isReport && !isRefusedCreation(change)
    ? K.AddServiceReport
    : OF_NEW_ASSIGNMENT[Number(ServiceAssignment.InternalStatus ?? -1)];
};

const serviceLine: Rule = ({ entityName }, { ServiceLine }) => {
  if (entityName !== 'ServiceLine' || !ServiceLine) return undefined;
  // The defaults let a shorter list answer for all cases: labor with a line number of 3 asks for
  // `change` and gets AddLabor. A line type that is not listed gives an empty list, so all three
  // are undefined.
  const [add, change = add, remove = add] = OF_LINE[whole(ServiceLine.LineType)] ?? [];
  // Checked before acceptance, since a deleted line may well have been accepted: type 2 with
  // number 3 and status 94 is "Delete Misc Cost", not a change.
  if (whole(ServiceLine.LineStatus) === ServiceLineStatus.Deleted) return remove;
  return isAccepted('ServiceLine', ServiceLine) ? change : add;
};

/**
 * Keeps the order of the serviceLine rule, deletion first and then acceptance, but needs no line
 * type because this table holds costs only.
 */
const costRecord: Rule = ({ entityName }, { ServiceMiscCostLine: cost }) => {
  if (entityName !== 'ServiceMiscCostLine' || !cost) return undefined;
  if (whole(cost.MiscCostStatus) === ServiceLineMiscCostStatuses.Deleted) return K.DeleteMiscCost;
  return isAccepted('ServiceMiscCostLine', cost) ? K.ChangeMiscCost : K.AddMiscCost;
};

const timeReport: Rule = ({ entityName }, { ServiceAssignmentReportedTime: report }) => {
  if (entityName !== 'ServiceAssignmentReportedTime' || !report) return undefined;
  if (whole(report.Status) === ServiceAssignmentReportedTimeStatus.Deleted) return K.DeleteTimeTransaction;
  // A TimeSuffix that is absent differs from one that is null. Absent means that the record
  // doesn't tell, and counts as an update; null is present but not accepted, and gives
  // AddTimeTransaction. A suffix of 2 gives an update.
  return report.TimeSuffix === undefined || isAccepted('ServiceAssignmentReportedTime', report)
    ? K.UpdateTimeTransaction
    : K.AddTimeTransaction;
};

/**
 * Goes by the entities and not by the name of the change. An InstallAsBuiltStructureID makes it an
 * installation; without one it is a removal.
 */
const exchangedPart: Rule = (_, { AsBuiltRemoveInstall: exchange }) =>
  exchange && (exchange.InstallAsBuiltStructureID ? K.AsBuiltInstall : K.AsBuiltRemove);

/**
 * With the feature off, `category` is false, which equals neither document type, so the rule gives
 * nothing.
 */
const signedDocument: Rule = (_, { ServiceAssignmentDocument }) => {
  const category =
    IsFeatureEnabled('HandlingMultipleSignatures') && whole(ServiceAssignmentDocument?.Category);
  if (category === ServiceAssignmentDocumentTypes.CUSTOMER_SIGNATURE)
    return K.CustomerServiceAssignmentDocument;
  return category === ServiceAssignmentDocumentTypes.TECHNICIAN_SIGNATURE
    ? K.TechnicianServiceAssignmentDocument
    : undefined;
};
/**
 * Each step into the attributes is optional, so a signature without them, or with another document
 * type, gives undefined instead of throwing.
 */
const signature: Rule = (_, { Signature }) => {
  if (!Signature || !IsFeatureEnabled('HandlingMultipleSignatures')) return undefined;
  const { item } = Signature as { item?: { attrs?: { attr?: readonly { name: string; value: unknown }[] } } };
  const type = item?.attrs?.attr?.find(({ name }) => name === 'VOKL_DocType')?.value;
  if (type === 'Customer Signature') return K.CustomerSignature;
  return type === 'Technician Signature' ? K.TechnicianSignature : undefined;
};

/** A later one counts more. */
const RULES: readonly Rule[] = [
  assignment,
  serviceLine,
  costRecord,
  ({ entityName }) => OF_TABLE[entityName],
  // Many records are named after what their request does.
  ({ entityName }) => (Object.hasOwn(K, entityName) ? K[entityName as keyof typeof K] : undefined),
  timeReport,
  exchangedPart,
  signedDocument,
  signature,
];

/**
 * The name and the value are found separately: `request` can name a kind while `transactionType`
 * stays "0".
 */
export interface TransactionKind {
  readonly tableName: string;
  /**
   * Undefined when there is no cached record to take it from. For a status change this is the
   * assignment's key, without the time.
   */
  readonly key: string | undefined;
  /** What the technician reads. */
  readonly request: string;
  /** `Value` of a `TransactionType`. */
  readonly transactionType: string;
}

/** What a pending change does. */
export function mapTransactionType({ dataForCache, currentEntities }: CachedTransaction): TransactionKind {
  // Without a cached record there is nothing to judge by, so the answer is an empty "None" rather
  // than an error.
  if (!dataForCache) return { tableName: '', key: undefined, request: K.None.Name, transactionType: '0' };
  const { entityName, entityId, linkEntityName } = dataForCache;
  // The rules take this apart in their parameters and would throw on undefined.
  const entities = currentEntities ?? {};
  const isOrderUpdate =
    entityName === 'ServiceAssignment' &&
    !isStatusChange(dataForCache) &&
    !isRefusedCreation(dataForCache) &&
    entities.ServiceAssignment &&
    linkEntityName === 'ServiceOrderHead' &&
    IsFeatureEnabled('UpdateCustomerOrderNumberForDispatchedWO');
  // An order number update is settled alone, so notes among the same entities can't turn it into a
  // service report. Elsewhere `?? []` makes flatMap leave out the rules without an answer and keep
  // the others in order.
  const kinds = isOrderUpdate ? [K.UpdateMCO] : RULES.flatMap((rule) => rule(dataForCache, entities) ?? []);
  return {
    tableName: entityName === 'AssignmentMeter' ? 'EquipmentMeter' : entityName,
    key:
      isStatusChange(dataForCache) && entities.ServiceAssignment
        ? String(entities.ServiceAssignment.PrimaryKey)
        : entityId,
    request: kinds.at(-1)?.Name ?? K.None.Name,
    // Kinds with the value "0" have a name only.
    transactionType: kinds.findLast(({ Value }) => Value !== '0')?.Value ?? '0',
  };
}

/**
 * Holds values, as that is what a refused transaction is looked up by. A kind with the value "0"
 * in here would make editable whatever has no value of its own.
 */
const EDITABLE: ReadonlySet<string> = new Set(
  [
    K.AddOperation,
    K.AddWorkOrder,
    K.AddWorkRequest,
    K.AddMaterial,
    K.ChangeMaterial,
    K.AddMiscCost,
    K.ChangeMiscCost,
    K.AddLabor,
    K.AddTravel,
    K.ChangeInspection,
    K.UpdateAssignmentMeter,
    K.UpdateEquipmentMeter,
    K.AddServiceReport,
    K.UpdateServiceReport,
    K.UpdateServiceRepairNotebook,
    K.ChangePOLine,
    K.AddDOLine,
    K.AddPackageLine,
    K.AddTimeTransaction,
    K.UpdateTimeTransaction,
    K.UpdateMCO,
  ].map(({ Value }) => Value),
);

/** What the technician may do with a refused transaction of that kind. */
export const mapTransactionExecution = (transactionType: string) => ({
  canEdit: EDITABLE.has(transactionType),
  canResend: true,
  canCancel: true,
});

/** The kind of a row of the server's log, which leaves some to their table. */
export function getTransactionTypeValue(
  transactionType: unknown,
  tableId: string | null | undefined,
  assignmentId: string | null | undefined,
): string {
  // 14 and "14" come out alike, and anything that is not numeric counts as "0", which means not
  // told.
  const value = StringUtils.isNumeric(transactionType) ? String(transactionType) : '0';
  if (value !== '0') return value;
  const table = tableId?.toUpperCase();
  if (table === TableIDs.ServiceRepairNotebook) return K.UpdateServiceRepairNotebook.Value;
  // A missing table id is undefined by now, matches neither table and leaves "0".
  if (table !== TableIDs.EquipmentMeter) return value;
  // Both sorts of reading share one table, and only the assignment tells them apart: "25" with
  // one, "26" without.
  return assignmentId ? K.UpdateAssignmentMeter.Value : K.UpdateEquipmentMeter.Value;
}
