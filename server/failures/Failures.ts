/** What can go wrong with one request. */
export type Failure =
  /** The request never arrives. */
  | { readonly kind: 'unreachable' }
  /** The request does its work, but its answer is lost. */
  | { readonly kind: 'answerLost' }
  /** The server answers with this body in place of its own, such as an empty menu. */
  | { readonly kind: 'otherAnswer'; readonly body: unknown }
  /** A proxy or a network's sign-in page answers in the server's place: the request never arrives. */
  | { readonly kind: 'page'; readonly status: number; readonly text: string }
  /** The sign-in is not accepted. */
  | { readonly kind: 'refused' }
  | { readonly kind: 'error'; readonly status: number; readonly text: string }
  | { readonly kind: 'slow'; readonly delayMs: number }
  /** The write is taken, its transaction fails and changes nothing. */
  | { readonly kind: 'transactionFailed'; readonly text: string }
  /** The transaction stays pending until `ServerTransactions.release`. */
  | { readonly kind: 'transactionPending' }
  | { readonly kind: 'transactionSlow'; readonly polls: number }
  /** The transaction is completed, the back office refuses the change afterwards. */
  | { readonly kind: 'backOfficeFailed'; readonly text: string };

export interface FailureRule {
  /** A text that the decoded request line ("POST /REST/ServiceLine/Save?…") must hold. Absent: any request. */
  readonly on?: string;
  /** The key of a record that the address or the body must name. */
  readonly record?: string;
  /** How many requests fail; one when absent. */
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
