import { CancelEntityAPI } from '../api/CancelEntityAPI';
import { updateCompleteFilterRowWithSyncStatus } from '../api/transactions/rowSyncStatus';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { CancelTransactionService } from '../services/CancelTransactionService';
import { announce } from './announce';

/** Announces a cancellation after which a record is gone: `EntityStore` passes it on as a removal. */
const announceCancel = <T>(operation: string, cancel: () => Promise<T>) =>
  announce(
    `TransactionActionCreator - ${operation}`,
    cancel,
    (result) => dispatch('CANCEL_TRANSACTION_DONE', { result }),
    (error) => dispatch('CANCEL_TRANSACTION_FAILED', { error }),
  );

/** Cancels failed requests, and work that was made on this device. None of it waits for the server. */
export const TransactionActionCreator = {
  cancelServiceAssignmentTransactions: (assignmentId: string, queueId = `${assignmentId}_CANCEL`) =>
    announce(
      'TransactionActionCreator - cancelServiceAssignmentTransactions',
      () => CancelEntityAPI.cancelServiceAssignmentTransactions(assignmentId, queueId),
      (result) => dispatch('CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_DONE', { result }),
      (error) => dispatch('CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_FAILED', { error }),
    ),
  cancelAssignment: (assignmentId: string) =>
    announceCancel('cancelAssignment', () => CancelEntityAPI.cancelAssignment(assignmentId)),
  cancelWorkOrderOrWorkRequest: (assignmentId: string) =>
    announceCancel('cancelWorkOrderOrWorkRequest', () =>
      CancelEntityAPI.cancelWorkOrderOrWorkRequest(assignmentId),
    ),
  cancelTransaction: (requestId: string, primaryKey: string, assignmentId?: string | null) =>
    announceCancel('cancelTransaction', () =>
      CancelEntityAPI.cancelTransaction(requestId, primaryKey, assignmentId),
    ),
  /** Cancels the failed request of a labour or travel line. Its times go with its change. */
  cancelTransactionTimeReport: (requestId: string, primaryKey: string, assignmentId?: string | null) =>
    announceCancel('cancelTransactionTimeReport', () =>
      CancelEntityAPI.cancelTransaction(requestId, primaryKey, assignmentId),
    ),

  /** Finds the failed requests of a record. */
  getTransactionDetails: (primaryKey: string) =>
    announce('TransactionActionCreator - getTransactionDetails', () =>
      CancelTransactionService.getTransactionDetails(primaryKey),
    ),
  updateCompleteFilterRowWithSyncStatus,
};
