/*
 * Turns the outcome of cancelling an assignment's transactions into events for screens and keeps
 * no state. Each handler unwraps its action's data, so listeners get the bare result or error; as
 * the event names differ from the action names, `relay` cannot serve here.
 */
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_DONE: { result: unknown };
    CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_FAILED: { error: unknown };
  }
}

interface Events {
  SERVICE_ASSIGNMENT_TRANSACTION_CANCELLED: unknown;
  SERVICE_ASSIGNMENT_TRANSACTION_CANCEL_FAILED: unknown;
}

/** Whether all transactions of an assignment could be cancelled. */
class Transactions extends Store<Events> {
  protected override readonly handlers: ActionHandlers = {
    CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_DONE: ({ result }) => {
      this.emit('SERVICE_ASSIGNMENT_TRANSACTION_CANCELLED', result);
    },
    CANCEL_SERVICE_ASSIGNMENT_TRANSACTIONS_FAILED: ({ error }) => {
      this.emit('SERVICE_ASSIGNMENT_TRANSACTION_CANCEL_FAILED', error);
    },
  };
}
export const TransactionStore = new Transactions();
