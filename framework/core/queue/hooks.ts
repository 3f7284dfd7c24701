import type { OutcomeKind, RequestOptions, ServerResponse } from '../types';
import type { StoredEvent } from './storedEvent';

/** How an event ended or stopped. */
export interface Outcome {
  readonly kind: OutcomeKind;
  readonly event: StoredEvent;
  /** The refusal, or why an event was given up. */
  readonly response?: ServerResponse;
}

/** The records that an event carries, and whose they are. */
export type Load = Pick<StoredEvent, 'owner' | 'carries'>;

/**
 * How an event leaves: as this request; not now (null); or not at all, since there is nothing left to say, or for a reason
 * that counts as the server's refusal.
 */
export type Leaving = RequestOptions | 'NEEDLESS' | { readonly refusal: string } | null;

/** What the queues ask of the floors above. */
export interface QueueHooks {
  /** Writes an outcome on the event's records. The core keeps it, and asks again, until this has resolved. */
  settleRecords?: (outcome: Outcome) => Promise<void>;
  /**
   * Whether the server already holds what an event that was posted before is to bring; 'UNCLEAR' when it answers with an
   * error. Rejects when it does not answer.
   */
  hasArrived?: (event: StoredEvent) => Promise<boolean | 'UNCLEAR'>;
  /** Whether an event's records are all kept, so that nothing is lost with the event: they wait again. */
  isKeptInRecords?: (event: Load) => Promise<boolean>;
  /** Hears that events or outcomes of any user were lost with a damaged file. */
  onLoss?: () => Promise<void>;
  /** Whether an event whose turn has come has to leave after others that are on their way in queues of their own. */
  mustFollow?: (event: StoredEvent) => Promise<boolean>;
  /**
   * Whether an event whose turn has come must not be sent any more, and is given up, perhaps for a reason that its records are
   * told; 'UNANSWERED' when only the server can tell, and does not answer.
   */
  isObsolete?: (event: StoredEvent) => Promise<boolean | { readonly reason: string } | 'UNANSWERED'>;
  /**
   * Gives the request of an event as it has to leave now: its server may have moved, and the office have numbered what the
   * request names, or changed what it repeats.
   */
  asItLeaves?: (event: StoredEvent) => Promise<Leaving>;
  /** Gets new credentials in place of refused ones. False: there are none just now, which is not the user's fault. */
  renewCredentials?: (refused: string | undefined) => Promise<boolean>;
  /** Asks the server about the user whose credentials are refused. One whom it refuses too has to sign in again. */
  confirmSignIn?: () => Promise<'ACCEPTED' | 'REFUSED' | 'UNANSWERED'>;
}

export const hooks: QueueHooks = {};

export const queueHooks = {
  /** Registers hooks. That comes before `zelk.init`, which begins to send. */
  register(own: QueueHooks): void {
    Object.assign(hooks, own);
  },
};
