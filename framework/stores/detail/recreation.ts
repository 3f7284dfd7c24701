import { TransactionType } from '../../common/constants';
import { readUserDefinedData } from '../../common/dialogs/userDefinedData';
import { splitColumnName } from '../../common/entities/entityMaps';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { DialogDefinition } from '../../common/records/dialogs';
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
    /** The refused records whose place those take. */
    refusedEntities: {} as EntityMap,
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

/** These are kept even where the form has no field for them. */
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

/** The columns that the form lets the technician enter, and those that its browse fields write beside them. */
const enteredColumns = (dialog: DialogDefinition | null): string[] =>
  (dialog?.groups.group ?? [])
    .flatMap(({ section }) => section.flatMap(({ fields }) => fields.field))
    .filter(({ '@attributes': { readonly } }) => readonly !== '1')
    .flatMap(({ '@attributes': { name, userdefineddata } }) => {
      const written = [readUserDefinedData(userdefineddata)?.SetVal ?? []].flat().map(String);
      return [name, ...written.map((entry) => entry.split('=').at(-1) ?? '')];
    });

/** What the technician had entered in the refused record, as changes to the new one. */
export function keepEnteredValues(
  changes: Changes,
  refused: EntityMap,
  dialog: DialogDefinition | null,
): Changes {
  const usual = Object.entries(KEPT_FIELDS).flatMap(([table, columns]) =>
    columns.map((column) => `${table}.${column}`),
  );
  const kept = [...usual, ...enteredColumns(dialog)].flatMap((key) => {
    const [table, column] = splitColumnName(key);
    const value = refused[table]?.[column];
    return value === undefined || column === 'PrimaryKey' ? [] : [[key, value]];
  });
  return { ...Object.fromEntries(kept), ...changes };
}
