// What is told of each kind of pending record, once for all roads by which it is sent.

import type { Send } from '../../../common/cache/queueAndMark';
import type { TableIDs, TransactionType } from '../../../common/constants';
import { toBeWhole } from '../../../common/entities/news';
import type {
  EntityListItem,
  EntityMap,
  EntityRecord,
  EntityUpload,
  EntityUploadRecord,
} from '../../../common/records/uploads';
import { RequestError } from '../../../core/errors';
import { type CorrectionQueue, ViewTransactionService } from '../../../services/ViewTransactionService';

export type Change = EntityUploadRecord;
/** Hands a record to its queue, as it was read. */
export type Sender = (change: Change) => Promise<void>;
type AtOnce = (change: EntityUpload) => Promise<void>;
export type Table = keyof typeof TableIDs;
/** The key of a `TransactionType`. */
export type RequestKind = keyof typeof TransactionType;

/** What corrects a request that the back office has refused. */
export interface Correction {
  /** What the technician changes in these arrives. */
  readonly tables: readonly Table[];
  /** Without one of these there is nothing that could be sent. */
  readonly needed?: readonly Table[];
  /** The tables that the request cannot carry, each with one of its own. */
  readonly others?: Readonly<Partial<Record<Table, Send>>>;
  /** Makes the request that corrects the one with this id. */
  readonly correct: (requestId: string) => Send;
}

/** A kind of pending record, with each request that brings it to the office. */
export interface Kind {
  /** Whether the server keeps such records. */
  readonly isOn?: () => boolean;
  /** Tells the records of this kind from others of their name. */
  readonly fits?: (change: Change) => unknown;
  /** Sends a record that waits for a sync point. */
  readonly send: Sender;
  /** These send what a form saves to be sent at once. A new record of a kind without `create` waits. */
  readonly update?: AtOnce;
  readonly create?: AtOnce;
  /** Sends a removal that was saved and never queued, or given up. */
  readonly remove?: Sender;
  readonly corrections?: Readonly<Partial<Record<RequestKind, Correction>>>;
}
/** Kinds by the name of their records. Of those that share one, the first that fits counts. */
export type Kinds = Readonly<Record<string, Kind | readonly Kind[]>>;

/** Gives the record that the change is named after. Throws without one: an empty request would pass for the change. */
export function mainRecord({ entityMap, entityName }: Change): EntityRecord {
  const record = entityMap[entityName];
  if (!record) throw new RequestError(`The change holds no ${entityName}`);
  return record;
}

type Body = EntityRecord | readonly EntityListItem[];

/** Corrects by a request that takes whole records. */
export const correctWith =
  (
    queueCorrection: (
      requestId: string,
      records: EntityMap,
      queue: CorrectionQueue,
      stored: EntityUploadRecord,
    ) => Promise<string>,
  ): Correction['correct'] =>
  (requestId) =>
  (record, queue) => {
    const { records, whole } = toBeWhole(record);
    return queueCorrection(requestId, records, { ...queue, whole }, record);
  };

/** `kind` is what the server calls the request. */
export const correctBy = (kind: string, bodyOf: (records: EntityMap) => Body): Correction['correct'] =>
  correctWith((requestId, records, queue) =>
    ViewTransactionService.editFailedTransactions(requestId, kind, bodyOf(records), queue),
  );

/** Corrects a request that carries one record. */
export const correctRecord = (kind: string, table: Table): Correction => ({
  tables: [table],
  correct: correctBy(kind, ({ [table]: record = {} }) => record),
});
