/*
 * Lays the changes of this device over the rows of a list. Changes are first cut to those that the
 * answer cannot know yet and grouped by record key, oldest first; records without a row get an
 * empty one, removed ones lose theirs. Each row then takes its changes cell by cell. Its used
 * quantity is marked after that, because the mark depends on the progress that the cell step has
 * noted.
 */
import { askedAtOf, noteAskedAt } from '../../core/read/answerOrigin';
import { isDateField, isToBeHandedIn } from '../constants';
import { DateUtils } from '../dates/DateUtils';
import { withoutAnsweredRejection } from '../lists/answeredRejection';
import { givesDay } from '../lists/dayOfReport';
import { getValueFromFilterRow, mapFilterRowValues } from '../lists/rowValues';
import type {
  CellChange,
  FilterColumn,
  FilterLayoutResponse,
  FilterRow,
  LayoutAndContent,
} from '../records/lists';
import { StringUtils } from '../utils/StringUtils';
import {
  columnValue,
  convertIfColumnNameIsPrimaryKey,
  convertMapToEntityAll,
  splitColumnName,
} from './entityMaps';
import { getIgnoreEntityFieldList } from './ignoredFields';
import {
  type Change,
  isGone,
  isNews,
  isTakenBefore,
  isWordOfOffice,
  lastWords,
  newsOf,
  progressOf,
} from './news';
import { recordKeyOf } from './recordKeyOf';
import { replacedByRest, replacedUseOf, toBeBooked } from './replacedUse';
import { automaticTimeOf, isDraft } from './standing';

const USED = 'ServiceLine.UsedQty';

/** The rows with the changes of this device: in the cells of their row, or as a row of their own. `askedAt`: see `isNews`. */
export function getMergedFilterRow(
  rows: readonly FilterRow[],
  layout: FilterLayoutResponse,
  changes: readonly Change[],
  askedAt: number,
): FilterRow[] {
  // A sent change with updateDate 500 counts over an answer asked for at 400, not over one asked
  // for at 600. One that is not sent yet counts over both.
  const pending = changes.filter((change) => isNews(change, askedAt));
  const byKey = new Map<string, Change[]>();
  // mergeRow takes the last change of a group as the newest, so this order matters. A change
  // without a date sorts as the oldest.
  for (const change of pending.toSorted((a, b) => (a.updateDate ?? 0) - (b.updateDate ?? 0))) {
    const key = recordKeyOf(change);
    if (key) byKey.set(key, [...(byKey.get(key) ?? []), change]);
  }
  const changesOf = ({ PrimaryKey }: FilterRow): readonly Change[] =>
    byKey.get(PrimaryKey.toUpperCase()) ?? [];

  // Taken from all changes, not just the pending ones: a used quantity may still need its mark
  // when the answer already knows of the change but the office has not booked it.
  const uses = changes.filter(replacedUseOf);
  const known = new Set(rows.map(({ PrimaryKey }) => PrimaryKey.toUpperCase()));
  // One row for a key, however many changes it has. The oldest just lends its ids; mergeRow fills
  // the cells from the whole group.
  const added = [...byKey].flatMap(([key, [first]]) =>
    first && !known.has(key) ? newRow(first, layout) : [],
  );
  const isLeft = (row: FilterRow): boolean => !changesOf(row).some((change) => isGone(change, askedAt));
  const withDay = givesDay(layout);
  return [...rows, ...added].filter(isLeft).map((row) => {
    const merged = markUse(mergeRow(row, layout, changesOf(row), askedAt), layout, uses);
    const shown = withoutAnsweredRejection(withDay(merged, row), layout);
    return noteAskedAt(shown, askedAtOf(row) || askedAt);
  });
}

function newRow({ entityId, entityName = '', entityMap }: Change, layout: FilterLayoutResponse): FilterRow {
  // Cuts the id at the first underscore, "ab12_7" to "ab12". If the record's own key differs from
  // that at most in case, its spelling wins.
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

/** Leaves out what the changes say of another element than the row's: the office has planned the work anew since. */
function aboutElement(id: unknown, changes: readonly Change[]): readonly Change[] {
  const isOther = ({ entityMap: { ServiceAssignmentElement: element } }: Change): boolean =>
    Boolean(id && element?.PrimaryKey) &&
    !StringUtils.equalsIgnoreCase(String(element?.PrimaryKey), String(id));
  return changes.map((change) => {
    if (!isOther(change)) return change;
    const { ServiceAssignmentElement: _, ...entityMap } = change.entityMap;
    return { ...change, entityMap };
  });
}

/** The newest change is the last one. */
function mergeRow(
  row: FilterRow,
  layout: FilterLayoutResponse,
  own: readonly Change[],
  askedAt: number,
): FilterRow {
  const newest = own.at(-1);
  if (!newest) return row;
  // Of a row that only the device has, it alone knows the other columns too.
  const news = row.HasNoFilterContent
    ? own
    : own.map((change) => ({ ...change, entityMap: newsOf(change, () => askedAt) }));
  const read = mapFilterRowValues(layout, row);
  // Empty for a row of the device alone, so no element id is compared below and no server status
  // makes a column ignored.
  const ofServer = row.HasNoFilterContent ? {} : convertMapToEntityAll(read);
  const elementId = columnValue(ofServer, 'ServiceAssignmentElement.ServiceAssignmentElementID');
  // Columns of another element have to go first, or they could overtake those of the right element
  // in lastWords, and then both would be lost.
  const changes = lastWords(aboutElement(elementId, news));
  const ignored = new Set(getIgnoreEntityFieldList(ofServer, 'ENTITY_UPLOAD'));
  const values = new Map<number, unknown>();
  const progress: Record<string, CellChange> = {};
  const before: Record<string, unknown> = {};
  for (const column of layout.ColumnList.filter(({ ColumnName }) => !ignored.has(ColumnName))) {
    const [table, name] = splitColumnName(convertIfColumnNameIsPrimaryKey(column.ColumnName));
    // Asks whether the column is there, not what it holds, so a change to null empties the cell.
    const change = changes.findLast(({ entityMap }) => name in (entityMap[table] ?? {}));
    if (!change) continue;
    values.set(column.ColumnOrder, cellValue(column, change.entityMap[table]?.[name]));
    // A column that was only read still fills its cell but gets no entry here, so it is not marked
    // as changed.
    const reached = progressOf(change, table, name);
    if (reached) progress[column.ColumnName] = reached;
    // Keeps what the office has: the change's own value once it has taken that, otherwise what the
    // row held.
    before[column.ColumnName] = isWordOfOffice(change, table, name)
      ? change.entityMap[table]?.[name]
      : read[column.ColumnName];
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
    IsDraft: isDraft(newest),
    AutomaticTime: automaticTimeOf(newest.entityMap),
    IsToBeHandedIn: isToBeHandedIn(newest.entityMap.ServiceAssignmentReportedTime ?? {}),
    ErrorMsg: newest.errorMsg,
    Changes: progress,
    Before: { ...before, ...row.Before },
    ReplacedUse: USED in progress ? changes.map(replacedUseOf).findLast(Boolean) : undefined,
    ParentQueueId: newest.parentQueueId,
    ParentCacheStatus: newest.parentStatus,
    ParentErrorMsg: newest.parentErrorMsg,
  };
}

/** Marks a line's used quantity as sent until the office has booked it, and as taken where something else was sent since. */
function markUse(row: FilterRow, layout: FilterLayoutResponse, uses: readonly Change[]): FilterRow {
  const own = uses.find((change) => recordKeyOf(change) === row.PrimaryKey.toUpperCase());
  if (!own) return row;
  const IsUseTaken = isTakenBefore(own, 'ServiceLine', 'UsedQty');
  // mergeRow has already set the progress and the replaced use of such a row, so just the flag is
  // added.
  if (row.Changes && USED in row.Changes) return { ...row, IsUseTaken };
  const used = getValueFromFilterRow(layout, row, USED);
  const booked = getValueFromFilterRow(layout, row, 'ServiceLine.ReportedQty');
  return toBeBooked(own, used, booked) === undefined
    ? row
    : {
        ...row,
        Changes: { ...row.Changes, [USED]: 'SENT' },
        ReplacedUse: replacedByRest(own, used),
        IsUseTaken,
      };
}

/** Lists have their dates as text. */
function cellValue({ FilterFieldType }: FilterColumn, value: unknown): unknown {
  // Numbers are taken as epoch times; a date that is text already, or null, passes unchanged.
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
  // Without content and without rows from the device, the list comes back as the same object.
  // Otherwise missing content is made up of the main table's id and the rows.
  if (!Content && !FilterRow.length) return list;
  return { ...list, Content: { ...(Content ?? { MainTableID: Layout.MainTableID }), FilterRow } };
}
