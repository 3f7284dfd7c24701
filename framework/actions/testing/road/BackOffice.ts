import type { Diary } from './Diary';
import { brokenByApplying, type Item, isOnServer, REMOVED } from './model';

/** One row in a request. */
export interface Change {
  readonly item: Item;
  readonly part: number;
  readonly value: number;
  /** Whether the server refuses it unless it holds the record. */
  readonly needsRecord: boolean;
}
interface Transaction {
  readonly changes: readonly Change[];
  readonly dueAt: number;
  readonly ending?: 'fails' | 'is forgotten';
  status: number | undefined;
}

const STATUS = { completed: 3, failed: 4, pending: 7 } as const;

/** Odd values are wrong entries: one request of their save is refused however often it comes. */
export const isWrong = ({ item, part, value }: Change): boolean =>
  value % 2 === 1 && (value >> 1) % item.held.length === part;

const isOf = (item: Item, { changes }: Transaction): boolean =>
  changes.some((change) => change.item === item);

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
  take(changes: readonly Change[], takesMs: number, ending?: Transaction['ending']): number {
    const before = this.#open.findLast((open) => changes.some(({ item }) => isOf(item, open)))?.dueAt ?? 0;
    const dueAt = Math.max(this.now() + takesMs, before);
    const transaction = { changes, dueAt, ending, status: STATUS.pending };
    this.#open = [...this.#open, transaction].sort((one, other) => one.dueAt - other.dueAt);
    return this.#transactions.push(transaction);
  }

  /** The status of a transaction; undefined when the server does not know it. */
  statusOf = (id: number): number | undefined => this.#transactions[id - 1]?.status;
  isCompleted = (id: number): boolean => this.statusOf(id) === STATUS.completed;
  isAtWorkOn = (item: Item): boolean => this.#open.some((open) => isOf(item, open));

  /** Ends the transactions whose time has come. */
  work(): void {
    const due = this.#open.filter(({ dueAt }) => dueAt <= this.now());
    this.#open = this.#open.slice(due.length);
    for (const transaction of due) transaction.status = this.#end(transaction);
  }

  /** Notes that the server has said no to a request. */
  refuse(changes: readonly Change[]): void {
    for (const { item } of changes) {
      item.wasRefused = true;
      item.mayRepeatUpTo = item.entered;
    }
  }

  #end({ changes, ending }: Transaction): number | undefined {
    if (ending === 'is forgotten') {
      for (const { item } of changes) item.mayRepeatUpTo = item.entered;
      return undefined;
    }
    const isRefused = (change: Change) => isWrong(change) || (change.needsRecord && !isOnServer(change.item));
    if (ending === 'fails' || changes.some(isRefused)) {
      this.refuse(changes);
      return STATUS.failed;
    }
    for (const { item, part, value } of changes) {
      this.diary.blame(item, brokenByApplying(item, part, value, this.items));
      this.diary.note(`    the server applies ${item.id} = ${value === REMOVED ? 'removed' : value}`);
      item.held[part] = value;
    }
    return STATUS.completed;
  }
}
