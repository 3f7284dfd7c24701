import type { Call } from '../Demo';
import type { Failure } from '../failures/Failures';
import { Refusal } from '../http/Refusal';

const status = { created: 1, sent: 2, completed: 3, failed: 4, pending: 7 } as const;

interface Transaction {
  /** The work of the write; undefined once it was tried. */
  effect: (() => void) | undefined;
  /** How many more polls find the transaction under way; infinite while it is pending. */
  pollsLeft: number;
  error: string | null;
}

export interface TransactionState {
  readonly TransactionID: string;
  readonly Status: number;
  readonly Error: string | null;
}

/**
 * Every write is answered at once with the number of its transaction and takes effect when that is completed.
 * Clients ask for its state until then.
 */
export class ServerTransactions {
  readonly #newId: () => string;
  readonly #transactions = new Map<string, Transaction>();

  constructor(newId: () => string) {
    this.#newId = newId;
  }

  accept(c: Call, effect: () => void): Response {
    const id = this.begin(effect, c.env.failure);
    return c.json({}, 200, { 'TavrinCore-TransactionID': id });
  }

  begin(effect: () => void, failure?: Failure): string {
    const id = this.#newId();
    const transaction: Transaction = { effect, pollsLeft: 0, error: null };
    if (failure?.kind === 'transactionPending') transaction.pollsLeft = Number.POSITIVE_INFINITY;
    if (failure?.kind === 'transactionSlow') transaction.pollsLeft = failure.polls;
    if (failure?.kind === 'transactionFailed') {
      transaction.effect = () => {
        throw new Refusal(409, failure.text);
      };
    }
    this.#transactions.set(id, transaction);
    this.#carryOut(transaction);
    return id;
  }

  poll(id: string): TransactionState | undefined {
    const transaction = this.#transactions.get(id.toUpperCase());
    if (!transaction) return undefined;
    const { pollsLeft, effect, error } = transaction;
    const underWay = pollsLeft === Number.POSITIVE_INFINITY ? status.pending : status.sent;
    const state = {
      TransactionID: id,
      Status: effect ? underWay : error === null ? status.completed : status.failed,
      Error: error,
    };
    if (pollsLeft > 0) transaction.pollsLeft--;
    this.#carryOut(transaction);
    return state;
  }

  /** Lets all pending transactions go on. */
  release(): void {
    for (const transaction of this.#transactions.values()) {
      transaction.pollsLeft = 0;
      this.#carryOut(transaction);
    }
  }

  #carryOut(transaction: Transaction): void {
    const { effect, pollsLeft } = transaction;
    if (!effect || pollsLeft > 0) return;
    transaction.effect = undefined;
    try {
      effect();
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(error);
      transaction.error = error instanceof Refusal ? error.message : 'The server has failed';
    }
  }
}
