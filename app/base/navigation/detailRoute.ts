import { StringUtils } from 'tavrin-common/common/utils/StringUtils';

/** The record that the detail screen shows or creates. */
export interface DetailRoute {
  /** The id of the record's table, in upper case when it was read from a path. */
  mainTableId: string;
  filterGroupId?: string;
  /** Picks the form: a value of `RowLinks`, or the list's own. */
  rowLink?: string;
  /** The record's key; a new record has none. */
  primaryKey?: string;
  parentQueueId?: string;
  elementId?: string;
  equipmentId?: string;
  isFromTransaction?: boolean;
  orrexRequestTableId?: string;
  transactionType?: number;
  parentSecurityCode?: string;
}

const ROOT = 'childdetail';
const SEGMENTS = [
  'mainTableId',
  'filterGroupId',
  'rowLink',
  'primaryKey',
  'parentQueueId',
  'elementId',
  'equipmentId',
  'isFromTransaction',
  'orrexRequestTableId',
  'transactionType',
  'parentSecurityCode',
] as const satisfies readonly (keyof DetailRoute)[];
const REQUIRED = 4;

/** "/childdetail/…": what is absent stands as "null", or not at all at the end. */
export function detailPath(route: DetailRoute): string {
  const isGiven = (name: (typeof SEGMENTS)[number]): boolean =>
    !StringUtils.isNullOrEmptyOrNULLString(
      name === 'isFromTransaction' ? String(route[name] ?? '') : route[name],
    );
  const count = Math.max(REQUIRED, SEGMENTS.findLastIndex(isGiven) + 1);
  const segments = SEGMENTS.slice(0, count).map((name) =>
    isGiven(name) ? encodeURIComponent(String(route[name])) : 'null',
  );
  return ['', ROOT, ...segments].join('/');
}

/** Reads the route from the segments as they stand in the path. */
function readDetailRoute(segments: Partial<Record<keyof DetailRoute, string>>): DetailRoute {
  const value = (name: keyof DetailRoute): string | undefined => {
    const segment = segments[name];
    return StringUtils.isNullOrEmptyOrNULLString(segment) ? undefined : decodeURIComponent(segment);
  };
  return {
    mainTableId: value('mainTableId')?.toUpperCase() ?? '',
    filterGroupId: value('filterGroupId'),
    rowLink: value('rowLink'),
    primaryKey: value('primaryKey'),
    parentQueueId: value('parentQueueId'),
    elementId: value('elementId'),
    equipmentId: value('equipmentId'),
    isFromTransaction: StringUtils.isTrue(value('isFromTransaction')),
    orrexRequestTableId: value('orrexRequestTableId'),
    transactionType: Number(value('transactionType') ?? 0),
    parentSecurityCode: value('parentSecurityCode'),
  };
}

/** undefined: the path opens another screen. */
export function readDetailPath(path: string): DetailRoute | undefined {
  const [, root, ...segments] = path.split('/');
  return root === ROOT
    ? readDetailRoute(Object.fromEntries(SEGMENTS.map((name, at) => [name, segments[at]])))
    : undefined;
}
