import type { Diary } from './Diary';
import { brokenByApplying, type Item, isOnServer, REMOVED } from './model';

/** One request's share of a save. */
export interface Change {
  readonly item: Item;
  readonly part: number;
  readonly value: number;
  /** Whether the server refuses it unless it holds the record. */
  readonly needsRecord: boolean;
}
interface Transaction extends Change {
  readonly dueAt: number;
  readonly ending?: 'fails' | 'is forgotten';
  status: number | undefined;
}

const STATUS = { completed: 3, failed: 4, pending: 7 } as const;

/** Odd values are wrong entries: one request of their save is refused however often it comes. */
export const isWrong = ({ item, part, value }: Change): boolean =>
  value % 2 === 1 && (value >> 1) % item.held.length === part;

/** The records of the server. It applies a change when its transaction completes, those of one record in their order. */
export class BackOffice {
  readonly #transactions: Transaction[] = [];
  #open: Transaction[] = [];

  constructor(
    readonly items: readonly Item[],
    readonly diary: Diary,
    readonly now: () => number,
  ) {}

  /** Opens a transaction and gives its id. */
  take(change: Change, takesMs: number, ending?: Transaction['ending']): number {
    const before = this.#open.findLast(({ item }) => item === change.item)?.dueAt ?? 0;
    const dueAt = Math.max(this.now() + takesMs, before);
    const transaction = { ...change, dueAt, ending, status: STATUS.pending };
    this.#open = [...this.#open, transaction].sort((one, other) => one.dueAt - other.dueAt);
    return this.#transactions.push(transaction);
  }

  /** The status of a transaction; undefined when the server does not know it. */
  statusOf = (id: number): number | undefined => this.#transactions[id - 1]?.status;
  isCompleted = (id: number): boolean => this.statusOf(id) === STATUS.completed;
  isAtWorkOn = (item: Item): boolean => this.#open.some((open) => open.item === item);

  /** Ends the transactions whose time has come. */
  work(): void {
    const due = this.#open.filter(({ dueAt }) => dueAt <= this.now());
    this.#open = this.#open.slice(due.length);
    for (const transaction of due) transaction.status = this.#end(transaction);
  }

  /** Notes that the server has said no to a record. */
  refuse(item: Item): void {
    item.wasRefused = true;
    item.mayRepeatUpTo = item.entered;
  }

  #end(transaction: Transaction): number | undefined {
    const { item, part, value, needsRecord, ending } = transaction;
    if (ending === 'is forgotten') {
      item.mayRepeatUpTo = item.entered;
      return undefined;
    }
    if (ending === 'fails' || isWrong(transaction) || (needsRecord && !isOnServer(item))) {
      this.refuse(item);
      return STATUS.failed;
    }
    this.diary.blame(item, brokenByApplying(item, part, value, this.items));
    this.diary.note(`    the server applies ${item.id} = ${value === REMOVED ? 'removed' : value}`);
    item.held[part] = value;
    return STATUS.completed;
  }
}
