// Where a record stands between this device and the office. What may be done with it follows from that, wherever it is opened.

import {
  ServiceLineMiscCostStatuses as CostStatus,
  isRunningReport,
  ServiceLineStatus as LineStatus,
  ServiceAssignmentReportedTimeStatus as TimeStatus,
} from '../constants';
import { isFailedStatus, isKeptStatus } from '../constants/syncStatuses';
import type { EntityMap, EntityRecord, EntityUpload } from '../records/uploads';
import { StringUtils } from '../utils/StringUtils';
import { isNumbered } from './isNumbered';

/** A request that the back office has refused. */
export interface RefusedRequest {
  readonly id: string | undefined;
  /** `Value` of a `TransactionType`. A list's row doesn't tell it. */
  readonly type?: string;
  /** The record that the request is about. */
  readonly key?: string;
}

export interface Standing {
  /**
   * What has become of the change that the office lacks; absent when it has all. A draft stays on the device until the
   * technician makes more of it.
   */
  readonly change?: 'DRAFT' | 'WAITING' | 'ON ITS WAY' | 'REFUSED';
  /** The record says that it was deleted. */
  readonly isDeleted: boolean;
  /** The office has accepted the record once. */
  readonly isAccepted: boolean;
  /** The requests about it that the back office has refused. */
  readonly refused: readonly RefusedRequest[];
}

/** What a table's own columns tell of its records. */
interface OwnWord {
  /** The number that the office gives a record with its acceptance. */
  readonly number: string;
  /** The status, and those in which a record is a draft. */
  readonly drafts?: readonly [column: string, ...statuses: number[]];
  readonly deleted: readonly [column: string, status: number];
}
const OWN_WORDS: Readonly<Partial<Record<string, OwnWord>>> = {
  ServiceLine: { number: 'ServiceLineNumber', deleted: ['LineStatus', LineStatus.Deleted] },
  ServiceMiscCostLine: {
    number: 'ServiceLineNumber',
    drafts: ['MiscCostStatus', CostStatus.Draft, CostStatus.Deleted],
    deleted: ['MiscCostStatus', CostStatus.Deleted],
  },
  ServiceAssignmentReportedTime: {
    number: 'TimeSuffix',
    drafts: ['Status', TimeStatus.Draft, TimeStatus.Deleted],
    deleted: ['Status', TimeStatus.Deleted],
  },
};

/** Whether the office has accepted the table's record once. Where it gives no numbers, all records are its own. */
export function isAccepted(table: string, record: EntityRecord | undefined): boolean {
  const column = OWN_WORDS[table]?.number;
  return !column || isNumbered(record?.[column]);
}

function isDeleted(table: string, record: EntityRecord = {}): boolean {
  const [column = '', status] = OWN_WORDS[table]?.deleted ?? [];
  return status !== undefined && Number(record[column]) === status;
}

/** Whether the record is a draft, which stays on the device. */
export function isHeldBack(table: string, entities: EntityMap): boolean {
  const [column, ...statuses] = OWN_WORDS[table]?.drafts ?? [''];
  const own = entities[table]?.[column];
  return StringUtils.isNumeric(own) && statuses.includes(Number(own));
}

function changeOf({ entityName = '', entityMap = {}, status }: Change): Standing['change'] {
  // A customer's opportunity is queued as it is saved, unless it is a draft: it has no job whose steps would send it.
  if (isKeptStatus(status))
    return entityName === 'Opportunity' || isHeldBack(entityName, entityMap) ? 'DRAFT' : 'WAITING';
  if (isFailedStatus(status)) return 'REFUSED';
  return status === 'QM_SYNC_IN_PROGRESS' ? 'ON ITS WAY' : undefined;
}

type Change = Partial<Pick<EntityUpload, 'entityName' | 'entityMap'>> & {
  readonly status?: EntityUpload['status'] | null;
};

const REPORT = 'ServiceAssignmentReportedTime';
/** Whether the change is time that was reported by itself. The status that ends the work hands it in. */
export const reportsItself = (entities: EntityMap): boolean =>
  Boolean(Number(entities[REPORT]?.AutoReporting)) &&
  isHeldBack(REPORT, entities) &&
  !isDeleted(REPORT, entities[REPORT]);
/** How time that was reported by itself stands; undefined for other changes. */
export function automaticTimeOf(entities: EntityMap): 'RUNNING' | 'ENDED' | undefined {
  if (!reportsItself(entities)) return undefined;
  return isRunningReport(entities[REPORT] ?? {}) ? 'RUNNING' : 'ENDED';
}
/** Whether the change is time that still runs by itself. */
export const runsByItself = (entities: EntityMap): boolean => automaticTimeOf(entities) === 'RUNNING';
/** Whether only the technician can have the change sent, by making more of it than a draft. */
export const isDraft = (change: Change): boolean =>
  changeOf(change) === 'DRAFT' && !reportsItself(change.entityMap ?? {});

/** Tells where a record stands, from what the device has of it and what is known to be refused. */
export function standingOf(change: Change, refused: Standing['refused'] = []): Standing {
  const { entityName: table = '', entityMap = {} } = change;
  const own = [table, entityMap[table]] as const;
  return { change: changeOf(change), isAccepted: isAccepted(...own), isDeleted: isDeleted(...own), refused };
}
