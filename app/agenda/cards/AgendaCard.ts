/*
 * Describes one job as the cards read it: its cells, its own sync state and error, and those of
 * its parent.
 */
import type { EntitySyncStatus } from 'tavrin-common/common/constants';
import type { FilterColumn } from 'tavrin-common/common/records/lists';

export interface CardCell extends Partial<FilterColumn> {
  /**
   * Typed as unknown, so a reader has to narrow or convert it before use.
   */
  Value: unknown;
}

/** One assignment of the agenda. The left panel makes one of its own row. */
export interface AgendaCard {
  FilterGroupId: string;
  PrimaryKey: string;
  MainTableId: string;
  Content: readonly CardCell[];
  CacheStatus?: EntitySyncStatus;
  ErrorMsg?: string;
  ElementSyncStatus?: EntitySyncStatus;
  isRefusedWork?: boolean;
  hasNextVisit?: boolean;
  ParentQueueId?: string;
  ParentCacheStatus?: EntitySyncStatus | '';
  ParentErrorMsg?: string;
  ServiceOrderHeadStatus?: unknown;
  ServiceAssignmentStatus?: unknown;
  ServiceOrderHeadInternalOrderNumber?: string;
}
