/** What can go wrong with one request. */
export type Failure =
  /** Never arrives. */
  | { readonly kind: 'unreachable' }
  /** Does its work, but nobody hears of it. */
  | { readonly kind: 'answerLost' }
  /** Something else than what the server knows: other features, an empty menu. */
  | { readonly kind: 'otherAnswer'; readonly body: unknown }
  /** The sign-in is not accepted. */
  | { readonly kind: 'refused' }
  | { readonly kind: 'error'; readonly status: number; readonly text: string }
  | { readonly kind: 'slow'; readonly delayMs: number }
  /** The write is taken, its transaction fails and changes nothing. */
  | { readonly kind: 'transactionFailed'; readonly text: string }
  /** Until `ServerTransactions.release`. */
  | { readonly kind: 'transactionPending' }
  | { readonly kind: 'transactionSlow'; readonly polls: number }
  /** The transaction is completed, the back office refuses the change afterwards. */
  | { readonly kind: 'backOfficeFailed'; readonly text: string };

export interface FailureRule {
  /** Part of "POST /REST/ServiceLine/Save?…", as decoded text; absent: any request. */
  readonly on?: string;
  /** Key of a record that the address or the body names. */
  readonly record?: string;
  /** 1 when absent. */
  readonly times?: number | 'always';
  readonly failure: Failure;
}

const onlyWrites: ReadonlySet<Failure['kind']> = new Set([
  'transactionFailed',
  'transactionPending',
  'transactionSlow',
  'backOfficeFailed',
]);

const decoded = (address: string): string => {
  try {
    return decodeURIComponent(address);
  } catch {
    return address;
  }
};

/** Failures that tests have ordered. The first rule that fits and has times left decides. */
export class Failures {
  #rules: { rule: FailureRule; left: number }[] = [];

  order(rule: FailureRule): void {
    const { times = 1 } = rule;
    this.#rules.push({ rule, left: times === 'always' ? Number.POSITIVE_INFINITY : times });
  }

  clear(): void {
    this.#rules = [];
  }

  async take(request: Request): Promise<Failure | undefined> {
    if (!this.#rules.length || request.method === 'OPTIONS') return undefined;
    const { pathname, search } = new URL(request.url);
    const line = `${request.method} ${decoded(pathname + search)}`;
    const isWrite = request.method === 'POST' || request.method === 'DELETE';
    const readsBody = request.method === 'POST' && this.#rules.some(({ rule }) => rule.record);
    const everything = (line + (readsBody ? await request.clone().text() : '')).toUpperCase();
    const found = this.#rules.find(
      ({ rule, left }) =>
        left > 0 &&
        line.includes(rule.on ?? '') &&
        everything.includes((rule.record ?? '').toUpperCase()) &&
        (isWrite || !onlyWrites.has(rule.failure.kind)),
    );
    if (found) found.left--;
    return found?.rule.failure;
  }
}
