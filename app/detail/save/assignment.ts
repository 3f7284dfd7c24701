// What a save does with an assignment's own record: its service report, or the customer's order number.
import { isCreationMode } from 'tavrin-common/actions/ServiceAssignmentEntityActionCreator';
import { goesWithCreation } from 'tavrin-common/api/newwork/waitingCreations';
import { REPORT_LINK } from 'tavrin-common/api/upload/sendOtherSaveFirst';
import { RowLinks, ServiceReportStatus, TransactionType } from 'tavrin-common/common/constants';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { isNumbered } from 'tavrin-common/common/entities/isNumbered';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ServiceReportActionCreator } from '../../selection/ServiceReportActionCreator';
import { isFromCachedTransaction, type OpenRecord, transactionTypeOf } from '../OpenRecord';
import { endBatch } from './batchEnd';
import { type Save, type SaveStep, setColumns } from './Save';

export const ASSIGNMENT = 'ServiceAssignment';
export const NOTEBOOK = 'ServiceRepairNotebook';
/** The status of repair notes that are to be sent. */
export const NOTES_TO_SEND = 20;

/** Whether the office has yet to number the record's order. */
export const isOfNewOrder = ({ loaded: { ServiceOrderHead: order } }: OpenRecord): boolean =>
  order !== undefined && !isNumbered(order.OrderNumber);

/** Whether the order, and not the job's report, is told of a changed column. What its creation tells is no matter of either. */
export const isOfOrder = (record: OpenRecord, column: string): boolean =>
  column.startsWith('ServiceOrderHead.') &&
  IsFeatureEnabled('UpdateCustomerOrderNumberForDispatchedWO') &&
  !(isOfNewOrder(record) && goesWithCreation(column));

/** Whether the save is about the customer's order number rather than the service report. */
export function changesOrder(record: OpenRecord): boolean {
  const columns = Object.keys(record.changes);
  const isOfItsRow = !isFromCachedTransaction(record) || !columns.length;
  return (
    columns.some((column) => isOfOrder(record, column)) ||
    (isOfItsRow && transactionTypeOf(record) === TransactionType.UpdateMCO.Value)
  );
}

/** A further operation starts from the open one's records, but has no part in its notes. */
export function removeServiceRepairNotebook(save: Save): void {
  const { entities, record } = save;
  if (record.route.rowLink !== RowLinks.createAssignmentFromDetail || !entities[NOTEBOOK]?.PrimaryKey) return;
  setColumns(save, NOTEBOOK, {
    PrimaryKey: null,
    ServiceAssignmentID: entities[ASSIGNMENT]?.PrimaryKey,
    TextData: null,
  });
}

/** Saves the report for all selected assignments. A transaction's report opens in the same form, and is saved alone. */
export const batchReport: SaveStep = async ({ record: { route } }) => {
  if (route.rowLink !== RowLinks.multipleServiceErrorReportUpdate || route.isFromTransaction)
    return undefined;
  const outcome = await ServiceReportActionCreator.saveMultipleServiceReport(route.filterGroupId ?? '');
  return endBatch(outcome, text('MessageBox_FailedServiceReportUpdate', 'Failed to update sevice report.'));
};

export const prepareAssignment: SaveStep = (save) => {
  removeServiceRepairNotebook(save);
  const { [ASSIGNMENT]: assignment, [NOTEBOOK]: notebook } = save.entities;
  if (
    notebook?.TextData &&
    ParseUtils.parseInt(assignment?.ServiceReportStatus) < ServiceReportStatus.Draft
  ) {
    setColumns(save, ASSIGNMENT, { ServiceReportStatus: ServiceReportStatus.Draft });
    setColumns(save, NOTEBOOK, { Status: NOTES_TO_SEND });
  }
  const dialog = DetailStore.getDialog();
  if (dialog && !DialogUtils.isColumnExistingInDialog(dialog, ASSIGNMENT, 'MainService'))
    setColumns(save, ASSIGNMENT, { MainService: 1 });
  save.isSyncPoint = SettingsStore.getServiceErrorReport();
  return undefined;
};

/** Says on an assignment's change which of the two it is, and so which request sends it. */
export function linkAssignment(change: EntityUpload, record: OpenRecord): EntityUpload {
  if (record.table !== ASSIGNMENT || isCreationMode(record.route.rowLink)) return change;
  const notebook = change.entityMap?.[NOTEBOOK];
  // Notes get their keys when they are first sent, perhaps behind the form's back. Without them they would be sent as new.
  const keyless = notebook &&
    !notebook.PrimaryKey && {
      [NOTEBOOK]: { ...notebook, PrimaryKey: undefined, ServiceAssignmentID: undefined },
    };
  return {
    ...change,
    entityMap: { ...change.entityMap, ...keyless },
    linkEntityName: changesOrder(record) ? 'ServiceOrderHead' : REPORT_LINK,
    linkEntityId: change.entityId,
  };
}
