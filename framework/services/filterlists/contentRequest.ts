import { DateUtils } from '../../common/dates/DateUtils';
import type { FilterRequest } from '../../common/records/lists';
import type { ParamMap } from '../../common/records/uploads';
import type { RequestOptions } from '../../core/types';
import { isListContent } from '../answerForms';

export type Params = ParamMap | null | undefined;

/** A request for something of a list. */
export type ListRequest = RequestOptions & {
  readonly data: { readonly FilterGroupID: string; readonly [parameter: string]: unknown };
};

/** What a parent record hands to its child lists, under the server's names. */
const DRILL_DOWN: Readonly<Record<keyof ParamMap, string>> = {
  P0: 'DrillDownStringParam0',
  P1: 'DrillDownStringParam1',
  P2: 'DrillDownStringParam2',
  P3: 'DrillDownStringParam3',
  P4: 'DrillDownIntParam4',
  P5: 'DrillDownIntParam5',
  P6: 'DrillDownDoubleParam6',
  P7: 'DrillDownDoubleParam7',
  P8: 'DrillDownCalendarParam8',
  P9: 'DrillDownCalendarParam9',
  PA: 'DrillDownStringParamA',
  PB: 'DrillDownStringParamB',
  PC: 'DrillDownStringParamC',
  PD: 'DrillDownStringParamD',
};

/** Maps parameters to the server's fields, always in the table's order: a kept answer is found by its address. */
export function drillDownFields(params: Params): Record<string, unknown> {
  const fields = Object.entries(DRILL_DOWN).map(([key, name]) => [name, params?.[key as keyof ParamMap]]);
  return Object.fromEntries(fields.filter(([, value]) => value !== null && value !== undefined));
}

/** Gives the midnight that began this day, as the UTC text that the server's lists want. */
export const startOfToday = (): string => new Date(DateUtils.todayToEpochTime()).toISOString();

const upper = (id: string | null | undefined): string | null => id?.toUpperCase() || null;

/** How many rows the screen of a paged list asks for at a time. */
export const PAGE_SIZE = 100;

const CONTENT = '/Filter/GetFilterContent';
const DAY = 'DrillDownCalendarParam8';

/**
 * Says what form the rows have, and what the key of their kept answer leaves out. It serves on every day. Each part of
 * a list has an answer of its own; asked for whole, a list is named by its own id.
 */
function keptAnswer({ mode, filterGroupId, filterId }: FilterRequest): RequestOptions['zelk'] {
  const isWhole = !filterId || upper(filterId) === upper(filterGroupId);
  return {
    ...(mode && { mode }),
    isWellFormed: isListContent,
    omitUrlParameterValues: [DAY, 'Today', ...(isWhole ? ['FilterID'] : [])],
  };
}

const resourceOf = ({ isPaging }: FilterRequest): string =>
  isPaging ? '/Filter/GetFilterContentByPage' : CONTENT;

/** Asks for the rows of a list on the screen. */
export function listRequest(filter: FilterRequest, params: Params): ListRequest {
  return {
    urlResource: resourceOf(filter),
    data: {
      FilterGroupID: filter.filterGroupId.toUpperCase(),
      FilterID: upper(filter.filterId),
      AccountID: filter.accountId || null,
      Today: filter.today || startOfToday(),
      EntityID: null,
      PageSize: filter.pageSize || null,
      PageNumber: filter.pageNumber || null,
      ...(filter.codeId !== undefined && { CodeID: filter.codeId }), // an empty one asks for the rows without a code
      DateRangeCode: filter.dateRangeCode || null,
      ...drillDownFields(params),
    },
    zelk: keptAnswer(filter),
  };
}

/** Asks for rows to choose from. `extra` holds what they are searched by, and may replace the filter's fields. */
export function choiceRequest(
  filter: FilterRequest,
  params: Params,
  extra?: Readonly<Record<string, unknown>>,
): ListRequest {
  return {
    urlResource: resourceOf(filter),
    data: {
      FilterGroupID: filter.filterGroupId.toUpperCase(),
      FilterID: upper(filter.filterId),
      AccountID: filter.accountId || null,
      EntityID: null,
      PageSize: filter.pageSize || null,
      PageNumber: filter.pageNumber || null,
      Today: filter.today || null,
      ...extra,
      ...drillDownFields(params),
    },
    zelk: keptAnswer(filter),
  };
}

/** Asks for rows to be kept for offline work, with the filter's own parameters and without a day. */
export function offlineRequest(filter: FilterRequest): ListRequest {
  return {
    urlResource: resourceOf(filter),
    data: {
      FilterGroupID: filter.filterGroupId,
      FilterID: upper(filter.filterId),
      AccountID: filter.accountId,
      EntityID: filter.entityId,
      PageSize: filter.pageSize,
      PageNumber: filter.pageNumber,
      ...drillDownFields(filter.filterParams),
    },
    zelk: keptAnswer({ mode: 'WAIT_FOR_NETWORK', ...filter }),
  };
}

/** Asks for the rows of a whole list. */
export const wholeListRequest = (filterGroupId: string): ListRequest => ({
  urlResource: CONTENT,
  data: { FilterGroupID: filterGroupId },
  zelk: { isWellFormed: isListContent },
});

/** Asks for the rows of a whole list with all fourteen parameters, empty or not. */
export function allParamsRequest(filterGroupId: string, params: Params): ListRequest {
  const empty = Object.fromEntries(Object.values(DRILL_DOWN).map((name) => [name, null]));
  return {
    urlResource: CONTENT,
    data: { FilterGroupID: filterGroupId, ...empty, ...drillDownFields(params) },
    zelk: { isWellFormed: isListContent, omitUrlParameterValues: [DAY] },
  };
}
