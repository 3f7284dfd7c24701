import { DateUtils } from '../../common/dates/DateUtils';
import type { FilterRequest } from '../../common/records/lists';
import type { ParamMap } from '../../common/records/uploads';
import type { RequestOptions } from '../../core/types';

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

/** Always in the same order: a kept answer is found by its address. */
export function drillDownFields(params: ParamMap | null | undefined): Record<string, unknown> {
  const fields = Object.entries(DRILL_DOWN).map(([key, name]) => [name, params?.[key as keyof ParamMap]]);
  return Object.fromEntries(fields.filter(([, value]) => value !== null && value !== undefined));
}

/** As the server's lists want it: the midnight that began this day. */
export const startOfToday = (): string => new Date(DateUtils.todayToEpochTime()).toISOString();

const upper = (id: string | null | undefined): string | null => id?.toUpperCase() || null;

/** One kept answer serves a list on every day and, unless `keepsFilterId`, for all its parts. */
function contentRequest(
  { filterGroupId, filterId, accountId, pageSize, pageNumber, isPaging, mode }: FilterRequest,
  fields: Readonly<Record<string, unknown>>,
  keepsFilterId = false,
): RequestOptions {
  return {
    urlResource: isPaging ? '/Filter/GetFilterContentByPage' : '/Filter/GetFilterContent',
    data: {
      FilterGroupID: upper(filterGroupId),
      FilterID: upper(filterId),
      AccountID: accountId || null,
      PageSize: pageSize || null,
      PageNumber: pageNumber || null,
      ...fields,
    },
    zelk: {
      ...(mode && { mode }),
      omitUrlParameterValues: ['DrillDownCalendarParam8', 'Today', ...(keepsFilterId ? [] : ['FilterID'])],
    },
  };
}

/** The rows of a list on the screen. */
export function listRequest(
  filter: FilterRequest,
  params: ParamMap | null | undefined,
  keepsFilterId?: boolean,
): RequestOptions {
  const fields = {
    Today: filter.today || startOfToday(),
    ...(filter.codeId !== undefined && { CodeID: filter.codeId }), // empty: those without a code
    DateRangeCode: filter.dateRangeCode || null,
    ...drillDownFields(params),
  };
  return contentRequest(filter, fields, keepsFilterId);
}

/** Rows to choose from. `extra`: what they are searched by. */
export function choiceRequest(
  filter: FilterRequest,
  params: ParamMap | null | undefined,
  extra?: Readonly<Record<string, unknown>>,
): RequestOptions {
  return contentRequest(filter, { Today: filter.today || null, ...extra, ...drillDownFields(params) });
}
