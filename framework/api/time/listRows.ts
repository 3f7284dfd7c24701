// Time reports of this device as rows of the time log.

import { isByHours, isToBeHandedIn } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { splitColumnName } from '../../common/entities/entityMaps';
import { noNumberYet } from '../../common/entities/jobNumber';
import { withNews } from '../../common/entities/news';
import { automaticTimeOf, isDraft } from '../../common/entities/standing';
import { withoutAnsweredRejection } from '../../common/lists/answeredRejection';
import { compareValues } from '../../common/lists/compareValues';
import { givesDay } from '../../common/lists/dayOfReport';
import type { QueryOrder } from '../../common/lists/queryClauses';
import { getValueFromFilterRow, getValueOfNamedColumn, type Layout } from '../../common/lists/rowValues';
import type { FilterRow } from '../../common/records/lists';
import type { ColumnName } from '../../common/records/tables';
import type { EntityMap, EntityUploadRecord } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { REPORT } from './readReports';

type Maybe<T> = T | null | undefined;
type Rows = readonly FilterRow[];
type Change = Pick<EntityUploadRecord, 'entityId' | 'entityMap' | 'status'> & { readonly errorMsg?: string };

const ID = `${REPORT}.${REPORT}ID`;
const UPDATED = `${REPORT}.UpdateDATE`;
const ASSIGNMENT = `${REPORT}.ServiceAssignmentID`;
const DATES = [
  'TransactionDATE',
  'ActualStartDATE',
  'ActualFinishDATE',
  'ApprovedDATE',
  'CreateDATE',
  'UpdateDATE',
];
/**
 * The columns that a report takes from its assignment's row in the agenda, each with the column of its key, and with what
 * stands there before the office has given the number.
 */
const FROM_AGENDA = [
  ['ServiceOrderHead.OrderNumber', 'ServiceOrderHead.ServiceOrderHeadID', noNumberYet],
  ['ServiceAssignment.ServiceAssignmentNumber', 'ServiceAssignment.ServiceAssignmentID', () => null],
] as const;
/** The names that it takes along, too. Lists need not have them. */
const NAMES_FROM_AGENDA = ['ServiceAssignment.Description', 'Account.Name1'] as const;

const upper = (key: unknown): string => String(key).toUpperCase();

export const findColumnOrder = (layout: Maybe<Layout>, columnName: string): number | undefined =>
  layout?.ColumnList.find(({ ColumnName }) => ColumnName === columnName)?.ColumnOrder;

/** Orders two values of a list; one that is missing comes first. */
export function compareListValues(a: unknown, b: unknown): number {
  const [isFirstMissing, isSecondMissing] = [StringUtils.isEmpty(a), StringUtils.isEmpty(b)];
  return isFirstMissing || isSecondMissing
    ? Number(isSecondMissing) - Number(isFirstMissing)
    : compareValues(a, b);
}

/** Makes one row of each table's record. A column that the record lacks has an undefined value. */
export function transformEntityMapDataIntoFilterRow(
  entityMap: EntityMap,
  layout: Layout,
  dateColumns: readonly string[] = [],
): FilterRow[] {
  return Object.entries(entityMap).map(([table, record = {}]) => ({
    PrimaryKey: String(record.PrimaryKey),
    Row: layout.ColumnList.map(({ ColumnName, ColumnOrder }) => {
      const [, column] = splitColumnName(ColumnName);
      const value = record[column === `${table}ID` ? 'PrimaryKey' : column];
      const isTime = dateColumns.includes(column) && typeof value === 'number';
      return {
        ColumnOrder,
        PrimaryKey: null,
        Value: isTime ? DateUtils.epochTimeToUTCDateTime(value) : value,
      };
    }),
  }));
}

/** The row with the numbers and names of its job, which only the agenda knows. */
export function setServiceAssignmentDetails(
  row: FilterRow,
  layout: Maybe<Layout>,
  agendaRows: Maybe<Rows>,
  agendaLayout: Maybe<Layout>,
): FilterRow {
  const assignmentId = upper(getValueFromFilterRow(layout, row, ASSIGNMENT));
  const agendaRow = agendaRows?.find(({ PrimaryKey }) => upper(PrimaryKey) === assignmentId);
  const hasAllColumns = FROM_AGENDA.every(
    ([column, key]) =>
      findColumnOrder(layout, column) &&
      findColumnOrder(agendaLayout, column) &&
      findColumnOrder(agendaLayout, key),
  );
  if (!agendaRow || !hasAllColumns) return row;
  const inAgenda = (column: ColumnName) => getValueFromFilterRow(agendaLayout, agendaRow, column);
  const names = NAMES_FROM_AGENDA.filter((column) => findColumnOrder(agendaLayout, column));
  const cells = new Map([
    ...FROM_AGENDA.map(
      ([column, key, unnumbered]) =>
        [
          findColumnOrder(layout, column),
          { PrimaryKey: String(inAgenda(key)), Value: inAgenda(column) || unnumbered() },
        ] as const,
    ),
    ...names.map((column) => [findColumnOrder(layout, column), { Value: inAgenda(column) }] as const),
  ]);
  return { ...row, Row: row.Row.map((cell) => ({ ...cell, ...cells.get(cell.ColumnOrder) })) };
}

/** The device's row over the server's, which keeps the cells of which the report says nothing. */
const laidOver = (own: FilterRow, held: FilterRow | undefined): FilterRow => ({
  ...own,
  ...held,
  Row: own.Row.map((cell) =>
    cell.Value === undefined
      ? (held?.Row.find(({ ColumnOrder }) => ColumnOrder === cell.ColumnOrder) ?? { ...cell, Value: null })
      : cell,
  ),
});

/** The rows with the device's reports, one for each report. `askedAt`: when the server was asked for the rows. */
export function mergeServiceAssignmentReportedTimeResults(
  rows: Rows,
  layout: Maybe<Layout>,
  changes: readonly Change[],
  agendaRows?: Maybe<Rows>,
  agendaLayout?: Maybe<Layout>,
  askedAt = 0,
): Rows {
  if (!layout || !findColumnOrder(layout, ID) || !findColumnOrder(layout, UPDATED)) return rows;
  const merged = [...rows];
  const withDay = givesDay(layout);
  // Each report is given its own row of the agenda alone: hundreds of reports would each search hundreds of rows.
  const ofAgenda = new Map(agendaRows?.map((row) => [upper(row.PrimaryKey), [row]]));
  const places = new Map(rows.map((row, place) => [upper(getValueFromFilterRow(layout, row, ID)), place]));
  for (const change of changes) {
    const place = places.get(upper(change.entityId)) ?? merged.length;
    const report = withNews(change, REPORT, merged[place] && {}, askedAt);
    const [own] = report ? transformEntityMapDataIntoFilterRow({ [REPORT]: report }, layout, DATES) : [];
    if (!own) continue;
    const shown = laidOver(own, merged[place]);
    const agendaRow = ofAgenda.get(upper(getValueFromFilterRow(layout, shown, ASSIGNMENT)));
    const row = withDay(setServiceAssignmentDetails(shown, layout, agendaRow, agendaLayout), merged[place]);
    // Without its own status the row would tell how the report's last request ended.
    const reported = {
      ...row,
      CacheStatus: change.status,
      IsDraft: isDraft(change),
      AutomaticTime: automaticTimeOf(change.entityMap),
      IsToBeHandedIn: isToBeHandedIn(change.entityMap[REPORT] ?? {}),
      ErrorMsg: change.errorMsg,
    };
    merged[place] = withoutAnsweredRejection(reported, layout);
  }
  return merged;
}

/** What a row is ordered by. A report that has no finish is placed by its day, or else by its start. */
function sortKey(row: FilterRow, { table, column }: QueryOrder, layout: Layout): unknown {
  const own = (name: string) => getValueOfNamedColumn(layout, row, `${table}.${name}`);
  if (table !== REPORT || column !== 'ActualFinishDATE') return own(column);
  if (isByHours(ParseUtils.parseInt(own('TimeReportLineType')))) return own('TransactionDATE');
  return own(column) || own('TransactionDATE') || own('ActualStartDATE');
}

/** The rows sorted by each entry in turn: the last entry decides, and the earlier ones break its ties. */
export function sortTimeReports(
  rows: Rows,
  order: Maybe<readonly QueryOrder[]>,
  layout: Maybe<Layout>,
): Rows {
  if (!order || !layout) return rows;
  return order.reduce((sorted: Rows, entry) => {
    const sign = entry.direction === 'DESC' ? -1 : 1;
    return sorted
      .map((row) => ({ row, key: sortKey(row, entry, layout) }))
      .sort((one, other) => sign * compareListValues(one.key, other.key))
      .map(({ row }) => row);
  }, rows);
}
