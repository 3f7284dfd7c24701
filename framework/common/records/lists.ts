import type { ReadMode, ReplacedUse } from '../../core/types';
import type { EntitySyncStatus } from '../constants/sync';
import type { ParamMap } from './uploads';

export interface FilterColumn {
  /** "Table.Column" */
  ColumnName: string;
  /** The column's position, counted from 1. */
  ColumnOrder: number;
  Caption: string;
  CardViewIndex: number;
  Hidden: 0 | 1;
  Visible: 0 | 1;
  FilterFieldType: number;
  CodeGroupID: string | null;
  DBDescriptionColumn: string | null;
  Format: string | null;
  TableID: string;
  ChildFilterParameter: string | null;
}
export interface FilterLayoutResponse {
  FilterGroupID: string;
  MainTableID: string;
  RowLink: string | null;
  RowAction: number;
  ColumnList: readonly FilterColumn[];
}
/** A draft is in no request yet. What was sent may have arrived, and the row's answer doesn't count it. */
export type CellChange = 'DRAFT' | 'SENT';
export interface FilterRow {
  PrimaryKey: string;
  Row: readonly { ColumnOrder: number; PrimaryKey: string | null; Value: unknown }[];
  // from the merge with cached changes
  CacheStatus?: EntitySyncStatus;
  /** The last change stays here until the technician makes more of it. */
  IsDraft?: boolean;
  /** The row's time was reported by itself, and waits for the end of the work. */
  AutomaticTime?: 'RUNNING' | 'ENDED';
  /** The row's hours are handed in once the last change is sent. */
  IsToBeHandedIn?: boolean;
  ErrorMsg?: string;
  /** The cells that this device has changed, by "Table.Column". */
  Changes?: Readonly<Record<string, CellChange>>;
  /** What the server says in these cells, by "Table.Column". */
  Before?: Readonly<Record<string, unknown>>;
  /** What the used quantity of a part takes the place of that this device has changed. */
  ReplacedUse?: ReplacedUse;
  /** Whether the server had taken that quantity before the last change: what is refused then is something else. */
  IsUseTaken?: boolean;
  ParentQueueId?: string;
  ParentCacheStatus?: EntitySyncStatus | '';
  ParentErrorMsg?: string;
  HasNoFilterContent?: boolean;
  ServiceAssignmentElementID?: string;
  /** What the server says of the order and of the assignment, whatever a change has put into their cells. */
  ServiceOrderHeadStatus?: unknown;
  ServiceAssignmentStatus?: unknown;
}
export interface FilterContentResponse {
  MainTableID: string;
  FilterRow: readonly FilterRow[];
}
/** Rows as they were read, with the layout whose columns are theirs. */
export interface ListContent extends FilterContentResponse {
  Layout: FilterLayoutResponse;
}
export interface LayoutAndContent {
  Layout: FilterLayoutResponse;
  Content: FilterContentResponse | null;
  error?: string;
}
export interface FilterGroupMetadata {
  FilterGroupID: string;
  MainTableID: string;
  UsePaging: 0 | 1;
  SubFilterList: readonly { FilterID: string; Description: string }[];
}
export interface FilterRequest {
  filterGroupId: string;
  filterId?: string | null;
  accountId?: string | null;
  entityId?: string | null;
  /** The code id that is sent with the request. Absent and null differ. */
  codeId?: string | null;
  today?: string | null;
  isPaging?: boolean;
  pageSize?: number | null;
  pageNumber?: number | null;
  dateRangeCode?: string | null;
  dateRangeCodeV2?: string | null;
  mode?: ReadMode;
  filterParams?: ParamMap;
  /** The list is a screen of its own. The parameters at hand are then those of its selected row, and are not sent. */
  standsAlone?: boolean;
  /** The list is one to choose from. Where its rows for the open record are unknown, those for any record stand in. */
  isBrowsed?: boolean;
}
export interface CardViewItem {
  PrimaryKey: string;
  FilterGroupID: string;
  FilterID: string;
  AccountID?: string;
  CardHeading: string;
  CardDetail: string;
  CardDetailExtraline: string;
  RawContent: Record<string, unknown>;
}
