import { askedAtOf, noteAskedAt } from '../../core/read/answerOrigin';
import { isDateField } from '../constants';
import { isSentStatus } from '../constants/syncStatuses';
import { DateUtils } from '../dates/DateUtils';
import { mapFilterRowValues } from '../lists/rowValues';
import type { FilterColumn, FilterLayoutResponse, FilterRow, LayoutAndContent } from '../records/lists';
import type { EntityMap, EntityUpload } from '../records/uploads';
import { convertIfColumnNameIsPrimaryKey, convertMapToEntityAll, splitColumnName } from './entityMaps';
import { getIgnoreEntityFieldList } from './ignoredFields';
import { recordKeyOf } from './recordKeyOf';

/** What is merged: a pending change, or a record that looks like one. */
type Change = EntityUpload & { readonly entityMap: EntityMap };

/**
 * Whether a change of this device belongs over an answer of the server's, for which that was asked at `askedAt` (epoch
 * ms). Once the server has taken the change, later answers know of it, and of what the office has changed since.
 */
export const isNews = ({ status, updateDate = 0 }: EntityUpload, askedAt: number): boolean =>
  !isSentStatus(status) || askedAt < updateDate;

/** Whether the record has repair notes that the server lacks: those of new work follow once it has that. */
export const hasNotesDue = ({ status, entityMap }: EntityUpload): boolean =>
  status === 'CACHED_SERVICE_REPORT' && Boolean(entityMap?.ServiceRepairNotebook?.TextData);

/** The tables of the change that belong over an answer for which the server was asked at that time. */
export function newsOf(change: Change, askedAtOfTable: (table: string) => number): EntityMap {
  const isNew = (table: string): boolean =>
    isNews(change, askedAtOfTable(table)) || (table === 'ServiceRepairNotebook' && hasNotesDue(change));
  return Object.fromEntries(Object.entries(change.entityMap).filter(([table]) => isNew(table)));
}

/**
 * The rows with the changes of this device: in the cells of their row, or as a row of their own. `askedAt`: see
 * `isNews`.
 */
export function getMergedFilterRow(
  rows: readonly FilterRow[],
  layout: FilterLayoutResponse,
  changes: readonly Change[],
  askedAt: number,
): FilterRow[] {
  const pending = changes.filter((change) => isNews(change, askedAt));
  const byKey = new Map<string, Change[]>();
  for (const change of pending.toSorted((a, b) => (a.updateDate ?? 0) - (b.updateDate ?? 0))) {
    const key = recordKeyOf(change);
    if (key) byKey.set(key, [...(byKey.get(key) ?? []), change]);
  }
  const changesOf = ({ PrimaryKey }: FilterRow): readonly Change[] =>
    byKey.get(PrimaryKey.toUpperCase()) ?? [];

  const known = new Set(rows.map(({ PrimaryKey }) => PrimaryKey.toUpperCase()));
  const added = [...byKey].flatMap(([key, [first]]) =>
    first && !known.has(key) ? newRow(first, layout) : [],
  );
  return [...rows, ...added].map((row) => {
    const merged = mergeRow(row, layout, changesOf(row));
    return noteAskedAt(merged, askedAtOf(row) || askedAt);
  });
}

function newRow({ entityId, entityName = '', entityMap }: Change, layout: FilterLayoutResponse): FilterRow {
  const [id = ''] = entityId.split('_', 1);
  const own = String(entityMap[entityName]?.PrimaryKey ?? '');
  const elementId = entityMap.ServiceAssignmentElement?.PrimaryKey;
  return {
    PrimaryKey: own.toUpperCase() === id.toUpperCase() ? own : id,
    Row: layout.ColumnList.map(({ ColumnOrder }) => ({ ColumnOrder, PrimaryKey: null, Value: null })),
    HasNoFilterContent: true,
    ...(elementId ? { ServiceAssignmentElementID: String(elementId) } : {}),
  };
}

/** The newest change is the last one. */
function mergeRow(row: FilterRow, layout: FilterLayoutResponse, changes: readonly Change[]): FilterRow {
  const newest = changes.at(-1);
  if (!newest) return row;
  const ofServer = row.HasNoFilterContent ? {} : convertMapToEntityAll(mapFilterRowValues(layout, row));
  const ignored = new Set(getIgnoreEntityFieldList(ofServer, 'ENTITY_UPLOAD'));
  const values = new Map<number, unknown>();
  for (const column of layout.ColumnList.filter(({ ColumnName }) => !ignored.has(ColumnName))) {
    const [table, name] = splitColumnName(convertIfColumnNameIsPrimaryKey(column.ColumnName));
    const record = changes.findLast(({ entityMap }) => name in (entityMap[table] ?? {}))?.entityMap[table];
    if (record) values.set(column.ColumnOrder, cellValue(column, record[name]));
  }
  return {
    // Before the row: one that is merged once more keeps what the server had said.
    ServiceOrderHeadStatus: ofServer.ServiceOrderHead?.Status,
    ServiceAssignmentStatus: ofServer.ServiceAssignment?.Status,
    ...row,
    Row: row.Row.map((cell) =>
      values.has(cell.ColumnOrder) ? { ...cell, Value: values.get(cell.ColumnOrder) } : cell,
    ),
    CacheStatus: newest.status === 'NO_ENTITY_STATUS' ? undefined : newest.status,
    ErrorMsg: newest.errorMsg,
    ParentQueueId: newest.parentQueueId,
    ParentCacheStatus: newest.parentStatus,
    ParentErrorMsg: newest.parentErrorMsg,
  };
}

/** Lists have their dates as text. */
function cellValue({ FilterFieldType }: FilterColumn, value: unknown): unknown {
  return isDateField(FilterFieldType) && typeof value === 'number'
    ? DateUtils.epochTimeToUTCDateTime(value)
    : value;
}

export function mergeEntityToFilterLayoutAndContent(
  list: LayoutAndContent,
  changes: readonly Change[],
  askedAt = askedAtOf(list.Content),
): LayoutAndContent {
  const { Layout, Content } = list;
  const FilterRow = getMergedFilterRow(Content?.FilterRow ?? [], Layout, changes, askedAt);
  if (!Content && !FilterRow.length) return list;
  return { ...list, Content: { ...(Content ?? { MainTableID: Layout.MainTableID }), FilterRow } };
}
