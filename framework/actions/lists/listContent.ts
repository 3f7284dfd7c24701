import { ServiceAssignmentReportedTimeAPI } from '../../api/ServiceAssignmentReportedTimeAPI';
import { LocalCache } from '../../common/cache/LocalCache';
import { ServiceAssignmentReportedTimeStatus, TableIDs } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { getMergedFilterRow } from '../../common/entities/mergeRows';
import { IsFeatureEnabled } from '../../common/facts/features';
import { getParsedOrderByClause, getParsedWhereClause } from '../../common/lists/queryClauses';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import type {
  FilterContentResponse,
  FilterLayoutResponse,
  FilterRequest,
  FilterRow,
} from '../../common/records/lists';
import { RequestError } from '../../core/errors';
import { askedAtOf } from '../../core/read/answerOrigin';
import { FilterListService } from '../../services/FilterListService';
import { type Params, startOfToday } from '../../services/filterlists/contentRequest';
import { FilterListStore } from '../../stores/FilterListStore';

type Rows = readonly FilterRow[];

const isOfTimeReports = ({ MainTableID }: { readonly MainTableID?: string }): boolean =>
  MainTableID?.toUpperCase() === TableIDs.ServiceAssignmentReportedTime;

/** The parameters that a list is asked for with. Were a selected row's among them, no kept answer would fit offline. */
export const sentParams = ({ standsAlone }: FilterRequest, params: Params): Params =>
  standsAlone && params ? Object.fromEntries(Object.keys(params).map((name) => [name, null])) : params;

/** Reads a whole list as the technician is to see it: the server's rows with the changes of this device. */
export async function readListContent(filter: FilterRequest, params: Params): Promise<FilterContentResponse> {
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
  page: FilterContentResponse,
  filter: FilterRequest,
  params: Params,
): Promise<FilterContentResponse> =>
  withChanges(page, filter, params, (filter.pageNumber ?? 1) > 1 ? 'NONE' : 'TIME_REPORTS');

async function withChanges(
  content: FilterContentResponse,
  filter: FilterRequest,
  params: Params,
  addedRows: 'ALL' | 'TIME_REPORTS' | 'NONE',
): Promise<FilterContentResponse> {
  const { filterGroupId } = filter;
  const ofServer = content?.FilterRow ?? [];
  const layout = FilterListStore.getLayout(filterGroupId);
  if (!layout) return { ...content, FilterRow: ofServer };

  const changes = await LocalCache.getCachedFilterEntities(filterGroupId, { P0: params?.P0 });
  const merged = getMergedFilterRow(ofServer, layout, changes, askedAtOf(content));
  let rows: Rows = addedRows === 'ALL' ? merged : merged.slice(0, ofServer.length);
  if (IsFeatureEnabled('CacheAndDraftsInTimeLogSummaryScreen') && isOfTimeReports(layout))
    rows = await withTimeReports(rows, layout, filter, askedAtOf(content), addedRows !== 'NONE');
  if (IsFeatureEnabled('EditEditableTimeSummaryScreen') && isOfTimeReports(content))
    rows = rows.filter((row) => !isDeletedTimeReport(layout, row));
  return { ...content, FilterRow: rows };
}

const isDeletedTimeReport = (layout: FilterLayoutResponse, row: FilterRow): boolean =>
  Number(getValueFromFilterRow(layout, row, 'ServiceAssignmentReportedTime.Status')) ===
  ServiceAssignmentReportedTimeStatus.Deleted;

/**
 * Lays the time reports of all assignments that the list's own query would show over its rows, in that query's order. A
 * failure is announced, and the server's rows are shown all the same.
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
    const reports = await LocalCache.getAllCachedEntitiesWithSubfilter(
      'ServiceAssignmentReportedTime',
      getParsedWhereClause(query),
      askedAt,
    );
    if (!reports.length) return rows;
    const merged = ServiceAssignmentReportedTimeAPI.mergeServiceAssignmentReportedTimeResults(
      rows,
      layout,
      reports,
      FilterListStore.getCalendarFilterData(),
      FilterListStore.getCalendarFilterLayout(),
      askedAt,
    ).slice(0, addsNew ? undefined : rows.length);
    return query
      ? ServiceAssignmentReportedTimeAPI.sortTimeReports(merged, getParsedOrderByClause(query), layout)
      : merged;
  } catch (error) {
    LoggerUtils.logZelkError('[listContent - withTimeReports]', error);
    dispatch('FETCH_FILTER_CONTENT_FAILED', { filterGroupId: filter.filterGroupId, error });
    return rows;
  }
}
