import { RowLinks, TableIDs, TRANSACTIONS_LIST, TransactionType } from 'tavrin-common/common/constants';
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import type { DetailRoute } from '../base/navigation/detailRoute';

export type ConfirmDialogType = 'ACTION_CONFIRM_DIALOG' | 'RESEND_CONFIRM_DIALOG' | 'DELETE_CONFIRM_DIALOG';
type Kind = keyof typeof TransactionType;

/** The form in which a transaction of each kind is corrected. The other kinds that can be, take their table's own. */
const TransactionRowLinkMap: Readonly<Partial<Record<Kind, RowLinks>>> = {
  AddWorkRequest: RowLinks.createWorkRequest,
  AddWorkOrder: RowLinks.createWorkOrder,
  AddOperation: RowLinks.createAssignmentFromDetail,
  AddMaterial: RowLinks.material,
  ChangeMaterial: RowLinks.material,
  AddMiscCost: RowLinks.expense,
  ChangeMiscCost: RowLinks.expense,
  AddLabor: RowLinks.labor,
  AddTravel: RowLinks.travel,
  AddMeterReading: RowLinks.assignmentMeterReading,
  UpdateAssignmentMeter: RowLinks.assignmentMeterReading,
  UpdateEquipmentMeter: RowLinks.assignmentMeterReading,
  AddServiceReport: RowLinks.multipleServiceErrorReportUpdate,
  UpdateServiceReport: RowLinks.multipleServiceErrorReportUpdate,
  UpdateServiceRepairNotebook: RowLinks.multipleServiceErrorReportUpdate,
  ChangePOLine: RowLinks.purchaseOrderLine,
  AddDOLine: RowLinks.distributionOrderLine,
  AddPackageLine: RowLinks.orderLines,
};
/** The kinds whose failed request can be given up as well as resent. */
const CAN_BE_GIVEN_UP: readonly Kind[] = [
  'DeleteMaterial',
  'DeleteMiscCost',
  'AsBuiltRemove',
  'AsBuiltInstall',
  'UpdateAsBuiltStructureMeters',
];

export const isKind = (row: TransactionRow, ...kinds: readonly Kind[]): boolean =>
  kinds.some((kind) => TransactionType[kind].Value === row.TransactionType);

const onAssignment = (row: TransactionRow): TransactionRow => ({
  ...row,
  TableID: TableIDs.ServiceAssignment,
  Key: row.ServiceAssignmentID ?? row.Key,
});

/** The row as the form is to find it: notes and the customer's order number are corrected on their assignment. */
export const rowToSelect = (row: TransactionRow): TransactionRow =>
  isKind(row, 'UpdateServiceRepairNotebook', 'UpdateMCO') ? onAssignment(row) : row;

/** The question that a tap asks about a row that cannot be corrected in a form. */
export const dialogFor = (row: TransactionRow): ConfirmDialogType =>
  row.ChangeID || isKind(row, ...CAN_BE_GIVEN_UP) ? 'ACTION_CONFIRM_DIALOG' : 'RESEND_CONFIRM_DIALOG';

/** The form that corrects a selected row. */
export function routeFor(row: TransactionRow): DetailRoute {
  const [, rowLink] = Object.entries(TransactionRowLinkMap).find(([kind]) => isKind(row, kind as Kind)) ?? [];
  const { TableID, Key } = isKind(row, 'AddWorkOrder', 'AddWorkRequest') ? onAssignment(row) : row;
  return {
    mainTableId: TableID ?? '',
    filterGroupId: TRANSACTIONS_LIST,
    rowLink,
    primaryKey: Key,
    elementId: row.ElementID ?? undefined,
    equipmentId: row.EquipmentID ?? undefined,
    isFromTransaction: true,
    orrexRequestTableId: row.ORREXRequestTableID,
    transactionType: Number(row.TransactionType) || 0,
  };
}
