import { TransactionType } from '../../common/constants';
import { logged } from '../../common/device/logged';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import type { DialogTable } from '../../common/records/dialogs';
import { StringUtils } from '../../common/utils/StringUtils';
import { RequestError } from '../../core/errors';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { DetailStore } from '../../stores/DetailStore';
import { EntityAPI } from '../EntityAPI';
import { withRefusedReceipt } from '../receipts/refusedReceipt';

/** The record that a transaction is about, and the tables of the form that shows it. */
export interface TransactionToEdit {
  /** The id of the back-office request; empty for a change that never left the device. */
  readonly requestId: string | null | undefined;
  readonly transactionType: string;
  readonly mainTable: DialogTable;
  readonly subTables: readonly DialogTable[];
  readonly primaryKey: string;
  readonly subTableKey?: string | null;
  /** Is asked when the record has come. False: the form has been left meanwhile, and gets nothing. */
  readonly isWanted?: () => boolean;
}

const NOT_FOUND = 'Failed to fetch dialog';

const { AddOperation, AddWorkRequest, AddWorkOrder, UpdateMCO } = TransactionType;
/** The kinds whose element only the request itself names. */
const NAMES_ITS_ELEMENT: readonly string[] = [AddOperation, AddWorkRequest, AddWorkOrder, UpdateMCO].map(
  ({ Value }) => Value,
);

const elementOfRequest = (requestId: string): Promise<string> =>
  logged('ViewTransactionAPI - fetchTransactionEntity - getReadableRequestData', async () => {
    const data = await ViewTransactionService.getReadableRequestData(requestId);
    const id =
      data?.['ServiceAssignmentElement.ServiceAssignmentElementID'] || data?.ServiceAssignmentElementID;
    if (!id) throw new RequestError(NOT_FOUND);
    return String(id);
  });

/** Puts the record of a transaction into the open form, in edit mode. */
export async function fetchTransactionEntity(transaction: TransactionToEdit): Promise<void> {
  const { requestId, transactionType } = transaction;
  const asksRequest =
    NAMES_ITS_ELEMENT.includes(transactionType) && !StringUtils.isNullOrEmptyOrNULLString(requestId);
  const subTableKey = asksRequest ? await elementOfRequest(String(requestId)) : transaction.subTableKey;
  await fetchTransactionEntityContinuation({ ...transaction, subTableKey });
}

export const fetchTransactionEntityContinuation = ({
  requestId,
  mainTable,
  subTables,
  primaryKey,
  subTableKey,
  isWanted = () => true,
}: Omit<TransactionToEdit, 'requestId'> & Partial<TransactionToEdit>): Promise<void> =>
  logged('ViewTransactionAPI - fetchTransactionEntityContinuation - fetchAllEntityAsPromise', async () => {
    const read = await EntityAPI.fetchAllEntityAsPromise(mainTable, subTables, primaryKey, subTableKey);
    if (!Object.keys(read.Entity).length) throw new RequestError(NOT_FOUND);
    const loaded = await withRefusedReceipt(mainTable['@attributes'].name, read, requestId);
    if (!isWanted()) return;
    DetailStore.setIsEditMode(true);
    const { Entity, CacheStatus, ChildFilterParams, ...reading } = loaded;
    dispatch('FETCH_ALL_ENTITY_DONE', {
      ...reading,
      entityData: Entity,
      cacheStatus: CacheStatus,
      childFilterParams: ChildFilterParams,
    });
  });
