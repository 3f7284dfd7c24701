import { finishReplacement as finishReplacementOf } from '../../api/newwork/finishReplacement';
import { getSelectedEntities } from '../../api/transactions/correctionRequests';
import type { CorrectedRequest } from '../../api/transactions/corrections';
import type { TransactionToEdit } from '../../api/transactions/loadForEdit';
import { ViewTransactionAPI } from '../../api/ViewTransactionAPI';
import { TransactionType } from '../../common/constants';
import { noConnectionText } from '../../common/device/noConnectionText';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { IsFeatureEnabled } from '../../common/facts/features';
import { getString } from '../../common/facts/texts';
import type { TransactionRow } from '../../common/records/transactions';
import type { EntityRecord, EntityUpload } from '../../common/records/uploads';
import { DetailStore } from '../../stores/DetailStore';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { announce, type Outcome } from '../announce';
import { openRecord } from '../entities/openRecord';

const SOURCE = 'ViewTransactionActionCreator';

type FailedType = 'EDIT_TRANSACTION_FAILED' | 'RESEND_TRANSACTION_FAILED';
/** What a form's Save does with a failed transaction. */
export type Decision =
  'PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION' | 'PROCESS_EDIT_TRANSACTION' | 'CONFIRM_RESEND_TRANSACTION';

/** Announces a failure with the text for the technician, which it gives back. Offline, that is the likelier reason. */
export function failedTransactionDispatch(message: string, type: FailedType): string {
  const shown = ZelkUtils.isOnline() ? message : noConnectionText();
  dispatch(type, shown);
  return shown;
}

/** Does a repair. The error of its outcome has the text for the technician as its message. */
async function repair(
  operation: string,
  work: () => Promise<void>,
  failure: { readonly type: FailedType; readonly text: string },
  done?: () => void,
): Promise<Outcome> {
  const outcome = await announce(`${SOURCE} - ${operation}`, work, done);
  if (outcome.ok) return outcome;
  const shown = failedTransactionDispatch(`${failure.text} ${outcome.error.message}`, failure.type);
  return { ok: false, error: new Error(shown, { cause: outcome.error }) };
}

function decide(transactionType: string): Decision {
  // This question comes first: it also notes whether the change takes a new order.
  const tables = getSelectedEntities(transactionType);
  if (!DetailStore.isEntitiesChanged(tables, transactionType)) return 'CONFIRM_RESEND_TRANSACTION';
  const isOrder = [TransactionType.AddWorkOrder, TransactionType.AddWorkRequest].some(
    ({ Value }) => Value === transactionType,
  );
  const isMadeAnew =
    isOrder &&
    IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions') &&
    ViewTransactionStore.isDeleteAndCreateNewEntities;
  return isMadeAnew ? 'PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION' : 'PROCESS_EDIT_TRANSACTION';
}

/** Decides from what was changed in the open form whether its transaction is resent, corrected or made anew. */
export function executeTransactionAction(transactionType: string): Decision {
  const decision = decide(transactionType);
  dispatch(decision);
  return decision;
}

export const fetchTransactionEntity = (transaction: TransactionToEdit) =>
  repair(
    'fetchTransactionEntity',
    () => ViewTransactionAPI.fetchTransactionEntity({ ...transaction, isWanted: openRecord.begin() }),
    {
      type: 'EDIT_TRANSACTION_FAILED',
      text: getString('MessageBox_EditDetailsDialogFailed', 'Failed showing edit details dialog.'),
    },
  );

export const editTransaction = (
  requestId: string | null | undefined,
  transactionType: string,
  edited: EntityUpload,
  changes?: Readonly<EntityRecord>,
  overtaken: CorrectedRequest['overtaken'] = [],
) =>
  repair(
    'editTransaction',
    () => ViewTransactionAPI.editTransaction(requestId, transactionType, edited, changes, overtaken),
    {
      type: 'EDIT_TRANSACTION_FAILED',
      text: getString('MessageBox_EditTransactionFailed', 'Edit transaction failed.'),
    },
    () => {
      dispatch('EDIT_TRANSACTION_SUCCESS', requestId ?? '');
      for (const { id = '' } of overtaken) dispatch('DELETE_TRANSACTIONS_SUCCESS', id);
    },
  );

export const resendTransaction = (requestId: string, assignmentId?: string | null) =>
  repair(
    'resendTransaction',
    () => ViewTransactionAPI.resendTransaction(requestId, assignmentId),
    {
      type: 'RESEND_TRANSACTION_FAILED',
      text: getString('MessageBox_ResendTransactionFailed', 'Resend transaction failed.'),
    },
    () => dispatch('RESEND_TRANSACTION_SUCCESS', requestId),
  );

/** Cancels a failed request of the server's log. */
export const deleteTransaction = (
  requestId: string,
  entityId: string,
  transactionType: string,
  assignmentId?: string | null,
) =>
  announce(
    `${SOURCE} - deleteTransaction`,
    () => ViewTransactionAPI.deleteTransaction(requestId, entityId, transactionType, assignmentId),
    () => dispatch('DELETE_TRANSACTIONS_SUCCESS', requestId),
    () => dispatch('DELETE_TRANSACTIONS_FAILED'),
  );

/** Finishes the replacement of refused work, which was saved with the new one. */
export const finishReplacement = (requestId: string) =>
  announce(
    `${SOURCE} - finishReplacement`,
    () => finishReplacementOf(requestId),
    () => dispatch('DELETE_TRANSACTIONS_SUCCESS', requestId),
  );

/** Deletes the unsent change of a row. */
export const deleteCachedTransaction = (row: Pick<TransactionRow, 'ChangeID'>) =>
  announce(`${SOURCE} - deleteCachedTransaction`, () => ViewTransactionAPI.deleteCachedTransaction(row));
