import type { EntitySyncStatus } from 'tavrin-common/common/constants';
import type {
  FilterContentResponse,
  FilterLayoutResponse,
  FilterRow,
} from 'tavrin-common/common/records/lists';
import type { CalendarLook } from 'tavrin-common/ui/kit/calendar/calendarTypes';

export interface AgendaRow extends FilterRow {
  elementSyncStatus?: EntitySyncStatus;
  isRefusedWork?: boolean;
  ServiceOrderHeadStatus?: unknown;
  ServiceAssignmentStatus?: unknown;
  ServiceOrderHeadInternalOrderNumber?: string;
  /** The technician has done an earlier visit of the same job. */
  hasPastVisit?: boolean;
  /** Another visit of the same job follows this one. */
  hasNextVisit?: boolean;
}
export interface LatestStatusChange {
  ServiceAssignmentId: string;
  ServiceAssignmentElementId: string;
  Status: number;
  /** UTC text */
  ChangeStatusDate: string;
}
/** Work approved by the customer that was examined: is something of it still open? */
export interface OpenWork {
  ServiceAssignmentID: string;
  HasIncompletedTransaction: boolean;
  HasNoPending: boolean;
  /** The technician has not handed in all of its time and costs. */
  IsToBeHandedIn?: boolean;
}
/** The number of an assignment's unsent changes. */
export interface CachedCount {
  serviceAssignmentID: string;
  CachedTransactionsCount: number;
}
export interface CalendarFilterListResult {
  layout: FilterLayoutResponse;
  filter: (FilterContentResponse & { FilterRow: readonly AgendaRow[] }) | null;
  maxChangeStatusList: readonly LatestStatusChange[];
  isFromManualRefresh: boolean;
  withIncompleteAndPendingTransactions: readonly OpenWork[];
}
export interface GroupByColumn {
  CardViewIndex: number;
  Description: string;
  ColumnName: string;
}
/** Stored under "CALENDAR_FIILTER_SETTING". */
export interface CalendarFilterSetting {
  searchString: string;
  isSearchVisible: boolean;
  isAscending: boolean;
  selectedGroupByColumn: GroupByColumn | null;
  navigationData: { filterGroupId: string } | null;
  filterGroupList?: readonly GroupByColumn[];
  /** How the calendar of the modern look was looked at last. */
  calendarLook?: CalendarLook;
}
