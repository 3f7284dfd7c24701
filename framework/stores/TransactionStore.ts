import { keySet } from '../common/constants';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_DONE: { result: unknown };
    CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_FAILED: { error: unknown };
  }
}

/** Whether all transactions of an assignment could be cancelled. */
class Transactions extends Store {
  readonly events = keySet(
    'SERVICE_ASSIGNMENT_TRANSACTION_CANCELLED',
    'SERVICE_ASSIGNMENT_TRANSACTION_CANCEL_FAILED',
  );
  protected override readonly handlers: ActionHandlers = {
    CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_DONE: ({ result }) => {
      this.emit(this.events.SERVICE_ASSIGNMENT_TRANSACTION_CANCELLED, result);
    },
    CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_FAILED: ({ error }) => {
      this.emit(this.events.SERVICE_ASSIGNMENT_TRANSACTION_CANCEL_FAILED, error);
    },
  };
}
export const TransactionStore = new Transactions();
