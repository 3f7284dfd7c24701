import type { EntitySyncStatus } from '../constants/sync';
import type { RefusedRequest } from '../entities/standing';
import type { RecordOf, TableName } from './tables';

export type EntityRecord = Record<string, unknown>; // column → value
type KnownRecords = { [Table in TableName]?: RecordOf<Table> };
/** The records of one form by table name. A name that is worked out at run time reads any column. */
export interface EntityMap extends KnownRecords {
  [table: string]: EntityRecord | undefined;
}
export interface EntityListItem {
  TableID: string;
  Value: EntityRecord;
}
export type ParamMap = Partial<
  Record<`P${0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 'A' | 'B' | 'C' | 'D'}`, unknown>
>;

/** New work by what its creation makes: an order with its assignments, or an operation of an order. */
export type NewWorkKind = 'order' | 'operation';
/** The goods that were received last on an order's line. */
export interface LastReceipt {
  readonly quantity: number;
  /**
   * What is entered next takes the place of a receipt that is still 'HERE' or was 'REFUSED', and is added to one that has 'LEFT'.
   * What the form calls received counts only one that is 'COUNTED'. Of one that is 'UNREAD' only its refusal is known.
   */
  readonly state: 'HERE' | 'REFUSED' | 'LEFT' | 'COUNTED' | 'UNREAD';
  /** What the office has refused, and the next save corrects: of this receipt, or of one whose correction is still 'HERE'. */
  readonly refused?: readonly RefusedRequest[];
}
/** What the form has to know of how its record was read. */
export interface RecordReading {
  /** The record's tables that could not be read: nobody knows what they hold. */
  readonly unreadTables?: readonly string[];
  /** The tables of which the server has told nothing. They have only the columns that this device has filled. */
  readonly tablesOfDevice?: readonly string[];
  /** The device's own copy stands in until the server has answered. Nothing may be edited in it. */
  readonly isPreliminary?: boolean;
  /** Set while the server may lack the assignment. */
  readonly newWork?: NewWorkKind;
  readonly lastReceipt?: LastReceipt;
  /** Values that only the form's triggers see in place of the record's own, such as those that pick its tabs. */
  readonly seenByTriggers?: EntityMap;
}

/**
 * Where a pending record stands in its life, which `cache/recordLife` draws. Only the cache sets these. Who stores a record
 * that is only shown may say whether the server has it, and who saves one to queue it at once sets `isBeingQueued`.
 */
export interface RecordLife {
  /** The revision of the last save, from a counter that never goes back; 0 when there was nothing to send. */
  revision: number;
  /** The last revision that was handed to a queue. */
  queuedRevision: number;
  /** The last revision that the server has completed. */
  arrivedRevision: number;
  /** NO for a record that was made on this device, until something of it may have arrived. */
  serverHasIt: 'YES' | 'NO' | 'PERHAPS';
  /** True when the last save was the record's removal. */
  isRemoved: boolean;
  /** True from the save of what is to be sent at once until it is queued. A start that finds it finishes that. */
  isBeingQueued: boolean;
}

/** Times in epoch ms, by table and column. */
export type ColumnTimes = Readonly<Record<string, Readonly<Record<string, number>>>>;

/** One pending change. The cache alone turns its maps into JSON and back. */
export interface EntityUploadRecord extends RecordLife {
  entityId: string;
  queueId: string;
  parentQueueId: string; // upper case, '' for none
  eventId: string; // "NO_EVENT_ID" until queued
  entityName: string;
  /** The record as far as this device has to know it: what was changed here, and what was known beside that. */
  entityMap: EntityMap;
  /** The columns of `entityMap` that wait for nothing, each with the time at which the server took it; 0 if it was only read. */
  knownSince: ColumnTimes;
  /** The other columns that were changed by a save before the last one, each with that save's revision. */
  sentWith: Readonly<Record<string, Readonly<Record<string, number>>>>;
  status: EntitySyncStatus;
  errorMsg: string;
  parentStatus: EntitySyncStatus | '';
  parentErrorMsg: string;
  filterGroupId: string;
  childFilterParams: ParamMap;
  linkEntityName: string;
  linkEntityId: string;
  linkEntityParams: Record<string, unknown>;
  updateDate: number; // epoch ms, set by the cache
  /** When the technician last saved it, in epoch ms; the cache alone tells. */
  readonly savedAt?: number;
}
/** The thing that entries are for, such as a record, and which of its lists they stand in; without one its form. */
export type EntriesPlace = readonly [id: string | null, list?: string];
/** What was typed at a place, by its names. */
export interface TypedEntries {
  readonly place: EntriesPlace;
  readonly entries: Readonly<Record<string, unknown>>;
}
/** What the cache is given: a field left out keeps its stored value. */
export type EntityUpload = Partial<EntityUploadRecord> &
  Pick<EntityUploadRecord, 'entityId'> & {
    /** The records as they were read. What `entityMap` repeats of them was not changed, and is not sent. */
    readonly known?: EntityMap;
    /** What the change saves of the entries that wait for a Save. They leave in the same write. */
    readonly typed?: TypedEntries;
  };

/** A change item of the transaction reads. */
export interface CachedTransaction {
  queueId: string;
  entityId: string;
  dataForCache: EntityUploadRecord;
  currentEntities: EntityMap | null; // its entity map
  status?: EntitySyncStatus;
  errorMsg?: string;
}
