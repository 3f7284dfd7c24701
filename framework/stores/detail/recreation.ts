import { TransactionType } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { ColumnOf, TableName } from '../../common/records/tables';
import type { EntityMap } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { Store } from '../Store';
import type { Changes } from './deltaMap';

/**
 * A work order or request that the server refused cannot be given another equipment or service: it is cancelled and
 * created anew.
 *
 *   idle ── such a field was changed ──► needed ── the technician agrees ──► confirmed ── new records ──► saved: idle
 */
class Recreation extends Store {
  /** Shared by `DetailStore` and `ViewTransactionStore`, through which everyone else reads and changes it. */
  readonly state = this.hold(() => ({
    isNeeded: false,
    isConfirmed: false,
    newEntities: {} as EntityMap,
    /** The field that makes it necessary. */
    editedFieldName: '',
  }));
}
export const recreation = new Recreation();

const FORCING_COLUMNS = ['EquipmentID', 'ServiceID'] as const;
const CREATIONS: readonly unknown[] = [
  TransactionType.AddWorkOrder.Value,
  TransactionType.AddWorkRequest.Value,
];

/** The changed field that cannot be corrected in a transaction of this type. */
export function forcingField(
  transactionType: string | null | undefined,
  changes: Changes,
  { ServiceAssignment: loaded }: EntityMap,
): string | undefined {
  const isCreation = CREATIONS.includes(transactionType);
  if (!loaded || !isCreation || !IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions')) return undefined;
  const column = FORCING_COLUMNS.find((name) => {
    const entered = changes[`ServiceAssignment.${name}`];
    return !StringUtils.isNullOrEmptyOrNULLString(entered) && entered !== loaded[name];
  });
  return column && `ServiceAssignment.${column}`;
}

const KEPT_FIELDS: { readonly [Table in TableName]?: readonly ColumnOf<Table>[] } = {
  ServiceAssignment: [
    'AssignmentPlannedFinishDATE',
    'AssignmentPlannedStartDATE',
    'Description',
    'PlannedCompletionTime',
    'RequestedFinishDATE',
    'RequestedStartDATE',
    'ServiceAssignmentPriorityCODE',
    'ServiceID',
    'TransactionReasonCODE',
  ],
  ServiceOrderHead: [
    'CustomerOrderNumber',
    'ErrorReportDATE',
    'FreeText2',
    'ServiceWarrantyID',
    'YourReference',
  ],
};

/** What the technician had entered in the refused record, as changes to the new one. */
export function keepEnteredValues(changes: Changes, refused: EntityMap): Changes {
  const kept = Object.entries(KEPT_FIELDS).flatMap(([table, columns]) => {
    const record = refused[table];
    return columns.flatMap((column) =>
      record?.[column] === undefined ? [] : [[`${table}.${column}`, record[column]]],
    );
  });
  return { ...Object.fromEntries(kept), ...changes };
}
