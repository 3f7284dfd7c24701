import { keepRefusedReceipts } from '../../api/receipts/refusedReceipt';
import { ServiceAssignmentReportedTimeAPI } from '../../api/ServiceAssignmentReportedTimeAPI';
import { REPORT } from '../../api/time/readReports';
import { withMended } from '../../api/transactions/failedTransactions';
import { LocalCache } from '../../common/cache/LocalCache';
import { ServiceAssignmentReportedTimeStatus, TableIDs } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { getMergedFilterRow } from '../../common/entities/mergeRows';
import { isGone, newsOf } from '../../common/entities/news';
import { IsFeatureEnabled } from '../../common/facts/features';
import {
  getParsedOrderByClause,
  getParsedWhereClause,
  type QueryCondition,
  validateIfCachedFilterIsAllowed,
} from '../../common/lists/queryClauses';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRequest, FilterRow, ListContent } from '../../common/records/lists';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { RequestError } from '../../core/errors';
import { askedAtOf } from '../../core/read/answerOrigin';
import { FilterListService } from '../../services/FilterListService';
import { type Params, startOfToday } from '../../services/filterlists/contentRequest';
import { rowsBy } from '../../services/filterlists/rowsWithLayout';
import { FilterListStore } from '../../stores/FilterListStore';

type Rows = readonly FilterRow[];

const isOfTimeReports = ({ MainTableID }: { readonly MainTableID?: string }): boolean =>
  MainTableID?.toUpperCase() === TableIDs.ServiceAssignmentReportedTime;

/** Whether the device lays the time reports of all jobs over the list, for which it has to know the list's own query. */
export const takesTimeReports = (layout: FilterLayoutResponse): boolean =>
  IsFeatureEnabled('CacheAndDraftsInTimeLogSummaryScreen') && isOfTimeReports(layout);

/** The parameters that a list is asked for with. Were a selected row's among them, no kept answer would fit offline. */
export const sentParams = ({ standsAlone }: FilterRequest, params: Params): Params =>
  standsAlone && params ? Object.fromEntries(Object.keys(params).map((name) => [name, null])) : params;

/** Reads a whole list as the technician is to see it: the server's rows with the changes of this device. */
export async function readListContent(filter: FilterRequest, params: Params): Promise<ListContent> {
  const { filterGroupId } = filter;
  const sent = sentParams(filter, params);
  const withDay = sent && { ...sent, P8: sent.P8 ?? startOfToday() };
  // The service has logged why there is no answer.
  const content = await FilterListService.getFilterContent(filter, withDay).catch(() => null);
  if (!content) throw new RequestError(`No Layout/FilterRow retrieved for ${filterGroupId}`);
  return withChanges(content, filter, params, 'ALL');
}

/**
 * Gives a page with the changes of this device in its rows. A change of any other row belongs to another page, but for
 * new time reports, which come with the first one.
 */
export const withChangesOfItsRows = (
  page: ListContent,
  filter: FilterRequest,
  params: Params,
): Promise<ListContent> =>
  withChanges(page, filter, params, (filter.pageNumber ?? 1) > 1 ? 'NONE' : 'TIME_REPORTS');

async function withChanges(
  content: ListContent,
  filter: FilterRequest,
  params: Params,
  addedRows: 'ALL' | 'TIME_REPORTS' | 'NONE',
): Promise<ListContent> {
  const { filterGroupId } = filter;
  const { FilterRow: ofServer, Layout: layout } = content;
  const changes = await LocalCache.getCachedFilterEntities(filterGroupId, { P0: params?.P0 });
  const merged = getMergedFilterRow(ofServer, layout, changes, askedAtOf(content));
  let rows: Rows = addedRows === 'ALL' ? merged : merged.filter((row) => !row.HasNoFilterContent);
  if (takesTimeReports(layout))
    rows = await withTimeReports(rows, layout, filter, askedAtOf(content), addedRows !== 'NONE');
  if (IsFeatureEnabled('EditEditableTimeSummaryScreen') && isOfTimeReports(content))
    rows = rows.filter((row) => !isDeletedTimeReport(layout, row));
  const FilterRow = await withMended(rows, layout, askedAtOf(content));
  keepRefusedReceipts(FilterRow, layout);
  return { ...content, FilterRow };
}

const reportIdOf = (layout: FilterLayoutResponse, row: FilterRow): string =>
  String(getValueFromFilterRow(layout, row, `${REPORT}.${REPORT}ID`)).toUpperCase();

const isDeletedTimeReport = (layout: FilterLayoutResponse, row: FilterRow): boolean =>
  Number(getValueFromFilterRow(layout, row, 'ServiceAssignmentReportedTime.Status')) ===
  ServiceAssignmentReportedTimeStatus.Deleted;

/**
 * Tells whether a list's own query would show a changed time report. Whatever the change does not hold, the server has judged
 * by its own records.
 */
function shownBy(query: string | undefined, listed: ReadonlySet<string>, askedAt: number) {
  const conditions = getParsedWhereClause(query);
  // Of alternatives nobody here can say which one the server has found fulfilled.
  const isPlain = !/\bOR\b|\bUNION\b|\bNOT\s*\(/i.test(query ?? '');
  return (change: EntityUploadRecord): boolean => {
    const isListed = listed.has(change.entityId.toUpperCase());
    const own = isListed ? newsOf(change, () => askedAt) : change.entityMap;
    const isHeld = ({ table, column }: QueryCondition): boolean =>
      isListed ? own[table]?.[column] !== undefined : own[table] !== undefined;
    return (isListed && !isPlain) || validateIfCachedFilterIsAllowed(own, conditions.filter(isHeld));
  };
}

/** Gives the agenda's rows, and before them the server's own: those still have work that has left the agenda since. */
async function jobsOfReports(agenda: FilterLayoutResponse | null): Promise<Rows> {
  const today = { P8: startOfToday() };
  const how = { mode: 'ONLY_FROM_CACHE' } as const;
  const kept =
    agenda &&
    (await FilterListService.getContentAsShown(agenda.FilterGroupID, today, how).catch(() => undefined));
  return [...(kept ? rowsBy(agenda, kept) : []), ...(FilterListStore.getCalendarFilterData() ?? [])];
}

/**
 * Lays the time reports of all assignments over the list's rows, in the order of the list's own query. What that would not show
 * is left out, also a row that the technician has changed so. A failure is announced, and the server's rows are shown all the same.
 */
async function withTimeReports(
  rows: Rows,
  layout: FilterLayoutResponse,
  filter: FilterRequest,
  askedAt: number,
  addsNew: boolean,
): Promise<Rows> {
  try {
    const used = await FilterListService.getFilterQueryUsed(filter, layout.MainTableID.toUpperCase()).catch(
      () => null,
    );
    const query = used?.Query;
    const changes = await LocalCache.getAllCachedEntitiesWithSubfilter(REPORT, [], askedAt);
    const listed = new Set(rows.map((row) => reportIdOf(layout, row)));
    const isOfList = shownBy(query, listed, askedAt);
    const isShown = (change: EntityUploadRecord): boolean => !isGone(change) && isOfList(change);
    const reports = changes.filter(isShown);
    const hidden = changes.filter((change) => !isShown(change));
    const gone = new Set(hidden.map(({ entityId }) => entityId.toUpperCase()));
    const left = rows.filter((row) => !gone.has(reportIdOf(layout, row)));
    if (!reports.length) return left;
    const agenda = FilterListStore.getCalendarFilterLayout();
    const merged = ServiceAssignmentReportedTimeAPI.mergeServiceAssignmentReportedTimeResults(
      left,
      layout,
      reports,
      await jobsOfReports(agenda),
      agenda,
      askedAt,
    ).slice(0, addsNew ? undefined : left.length);
    return query
      ? ServiceAssignmentReportedTimeAPI.sortTimeReports(merged, getParsedOrderByClause(query), layout)
      : merged;
  } catch (error) {
    LoggerUtils.logZelkError('[listContent - withTimeReports]', error);
    dispatch('FETCH_FILTER_CONTENT_FAILED', { filterGroupId: filter.filterGroupId, error });
    return rows;
  }
}
