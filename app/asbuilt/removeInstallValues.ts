/*
 * Derives form values from a picked position and from the chosen type of transaction. Both
 * functions only read their arguments and return a new record keyed by "Table.Column", so the
 * caller decides how the values reach the form.
 */
import { ReferenceOrderCategory } from 'tavrin-common/common/constants';
import type {
  AsBuiltSelection,
  AsBuiltTransactionTypes,
} from 'tavrin-common/stores/AsBuiltRemoveInstallStore';

/** Values for the form, by "Table.Column". */
export type FormValues = Readonly<Record<string, unknown>>;

const POSITION_COLUMNS = [
  'ProductNo',
  'SerialNumber',
  'ComponentProductNo',
  'ComponentSerialNumber',
  'Position',
];

/** What the form shows of the position that was picked. */
export const positionValues = ({ asBuiltStructure }: AsBuiltSelection): FormValues =>
  Object.fromEntries(
    POSITION_COLUMNS.map((column) => [`AsBuiltStructure.${column}`, asBuiltStructure[column]]),
  );

/** What follows from the chosen type of transaction; nothing for an unknown one. */
export function typeValues(
  typeId: unknown,
  groups: readonly AsBuiltTransactionTypes[],
  { serviceAssignment }: AsBuiltSelection,
): FormValues {
  // The groups are searched as one list and the first equal key wins. The comparison is strict: an
  // id of another JavaScript type finds nothing.
  const type = groups
    .flatMap((group) => group.AsBuiltUpdTransType)
    .find(({ PrimaryKey }) => PrimaryKey === typeId);
  if (!type) return {};
  // A category that is missing, zero or not numeric counts as a work order.
  const category = Number(type.ReferenceOrderCategory) || ReferenceOrderCategory.WorkOrder;
  const namesJob = category === ReferenceOrderCategory.WorkOrder;
  // Both reference numbers are present for each category, blank for other than work orders, so
  // merging this over older values also clears an order number set before.
  return {
    'AsBuiltRemoveInstall.AsBuiltUpdTransReasonCODE': type.AsBuiltUpdTransReasonCODE,
    'AsBuiltRemoveInstall.Status': type.Status,
    'AsBuiltRemoveInstall.ReferenceOrderCategory': category,
    'AsBuiltRemoveInstall.ReferenceOrderNumber': namesJob ? serviceAssignment.OrderNumber : '',
    'AsBuiltRemoveInstall.ReferenceOrderLineNumber': namesJob
      ? serviceAssignment.ServiceAssignmentNumber
      : '',
  };
}
