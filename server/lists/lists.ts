/*
 * Answers what a client asks about a list: its layout, its parts, its rows and the text of its
 * query. The list routes first look up the definition, and rowsOf then joins, filters and sorts
 * the records for the routes that send content. Rows get their positions before a page is cut, so
 * a number counts within the whole list. The query text and the rows choose their part in the same
 * way, which keeps the two in step. A further route gives security codes by table.
 */
import type {
  FilterContentResponse,
  FilterGroupMetadata,
  FilterLayoutResponse,
} from 'tavrin-common/common/records/lists';
import { utcText } from '../core/baseData';
import type { Call, Demo, Resources } from '../Demo';
import { lists } from '../data/lists';
import { DemoTableIDs } from '../data/tables';
import { parameter, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import { JoinedRow } from './JoinedRow';
import { type ListColumn, type ListDefinition, type ListPart, ROW_NUMBER, type Slot } from './ListDefinition';
import { pageOf } from './page';

const parameterOf: Readonly<Record<Slot, string>> = {
  P0: 'DrillDownStringParam0',
  P1: 'DrillDownStringParam1',
  P2: 'DrillDownStringParam2',
  P3: 'DrillDownStringParam3',
  P4: 'DrillDownIntParam4',
  P8: 'DrillDownCalendarParam8',
  PA: 'DrillDownStringParamA',
  PB: 'DrillDownStringParamB',
};

function listOf(c: Call): ListDefinition {
  // The wanted ID is put in upper case and then compared exactly, so a definition whose ID has
  // lower-case letters would not be found.
  const id = requiredParameter(c, 'FilterGroupID').toUpperCase();
  const list = lists.find((one) => one.id === id);
  if (!list) throw new Refusal(404, `There is no list ${id}`);
  return list;
}

/**
 * ColumnOrder counts from 1 here and in contentOf, which lets a cell be matched to its column. A
 * column whose name starts with no known table, such as RowNumber, gets the ID of the main table.
 */
const layoutOf = (list: ListDefinition): FilterLayoutResponse => ({
  FilterGroupID: list.id,
  MainTableID: DemoTableIDs[list.mainTable],
  RowLink: list.rowLink,
  RowAction: list.isClosed ? -1 : 0,
  ColumnList: list.columns.map((column, index) => ({
    ColumnName: column.name,
    ColumnOrder: index + 1,
    Caption: column.caption,
    CardViewIndex: column.card,
    Hidden: column.isHidden ? 1 : 0,
    Visible: column.isHidden ? 0 : 1,
    FilterFieldType: column.type,
    CodeGroupID: column.codes ?? null,
    DBDescriptionColumn: null,
    Format: null,
    TableID:
      DemoTableIDs[(column.name.split('.')[0] ?? '') as keyof typeof DemoTableIDs] ??
      DemoTableIDs[list.mainTable],
    ChildFilterParameter: column.fills ?? null,
  })),
});

function cellOf(row: JoinedRow, column: ListColumn): unknown {
  const value = row.value(column.from ?? column.name);
  // The ending of `name` decides, not that of `from`: a number taken from a DATE column but listed
  // under another name stays a number.
  return typeof value === 'number' && column.name.endsWith('DATE') ? utcText(value) : value;
}

/**
 * Letter case does not count, and a number equals its digits: 5 matches "5". Null and undefined
 * match an empty text.
 */
const isSame = (value: unknown, wanted: string): boolean =>
  String(value ?? '').toUpperCase() === wanted.toUpperCase();

/** A search looks at what people read: the digits of keys would match most numbers. */
const isText = ({ isHidden, codes }: ListColumn): boolean => !isHidden && !codes;

/** Compares numbers by their value and all else as text. */
function compare(a: unknown, b: unknown): number {
  // As text, 10 would come before 9.
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  // A missing value counts as empty text and so comes first in ascending order.
  return String(a ?? '').localeCompare(String(b ?? ''));
}

/** The part that is asked for; without a name the first. */
const partOf = (c: Call, { parts }: ListDefinition): ListPart | undefined =>
  parts?.find(({ id }) => isSame(id, parameter(c, 'FilterID') ?? '')) ?? parts?.[0];

/**
 * Tests run from the list's own conditions to the search, which may join records for each visible
 * column and so comes last. A row must pass all of them.
 */
function rowsOf(c: Call, { store, switchboard }: Demo, list: ListDefinition): readonly JoinedRow[] {
  // The numbers in the part's `where` are compared strictly with the main record: a column that
  // holds the text "3" does not match 3.
  const part = partOf(c, list);
  // A search of percent signs alone becomes empty and then keeps all rows.
  const search = parameter(c, 'SearchKey')?.replaceAll('%', '').toLowerCase();
  // Without orderBy the sort column is empty, each comparison gives 0, and the stable sort keeps
  // the order of the store. DESC turns only the first comparison round; amongEqual stays
  // ascending.
  const [sortColumn = '', direction] = (list.orderBy ?? '').split(' ');
  // A table that may not be read adds no rows, so the list gets shorter or empty instead of being
  // refused.
  return [list.mainTable, ...(list.moreTables ?? [])]
    .filter((table) => switchboard.may('read', table))
    .flatMap((table) =>
      store
        .table(table)
        .all()
        .map((record) => new JoinedRow(store, table, record)),
    )
    .filter(
      (row) =>
        Object.entries(list.by ?? {}).every(([name, slot]) => {
          // A slot is required: if the request leaves it out, no row passes, rather than the rows
          // of all records.
          const wanted = parameter(c, parameterOf[slot]);
          return wanted !== undefined && isSame(row.value(name), wanted);
        }) &&
        Object.entries(list.narrowedBy ?? {}).every(([name, column]) => {
          // Here a missing parameter narrows nothing, unlike a slot above.
          const wanted = parameter(c, name);
          return wanted === undefined || isSame(row.value(column), wanted);
        }) &&
        (list.only?.(row, c.var.user) ?? true) &&
        (part?.only?.(row) ?? true) &&
        Object.entries(part?.where ?? {}).every(([column, value]) => row.main[column] === value) &&
        (!search ||
          list.columns.some(
            (column) =>
              isText(column) &&
              String(cellOf(row, column) ?? '')
                .toLowerCase()
                .includes(search),
          )),
    )
    .sort((a, b) =>
      sortColumn
        ? compare(a.value(sortColumn), b.value(sortColumn)) * (direction === 'DESC' ? -1 : 1) ||
          compare(list.amongEqual?.(a), list.amongEqual?.(b))
        : 0,
    );
}

/**
 * Positions count from 0 and are shown from 1. The key of a row is that of its main record, while
 * each cell carries the key of the joined record its value comes from, or null where none was
 * found.
 */
const contentOf = (
  list: ListDefinition,
  rows: Iterable<[position: number, row: JoinedRow]>,
): FilterContentResponse => ({
  MainTableID: DemoTableIDs[list.mainTable],
  FilterRow: [...rows].map(([position, row]) => ({
    PrimaryKey: row.main.PrimaryKey,
    Row: list.columns.map((column, index) => ({
      ColumnOrder: index + 1,
      ...(column.name === ROW_NUMBER
        ? { PrimaryKey: null, Value: position + 1 }
        : {
            PrimaryKey: row.record((column.from ?? column.name).split('.')[0] ?? '')?.PrimaryKey ?? null,
            Value: cellOf(row, column),
          }),
    })),
  })),
});

/** Lists are defined here and drawn by the client: their columns, their parts and their rows. */
export const listResources: Resources = (server, demo) => {
  const { store, switchboard } = demo;

  server.get('/Filter/FilterLayout', (c) => c.json(layoutOf(listOf(c))));

  server.get('/Filter/FilterGroupMetaData', (c) => {
    // A list without parts offers a single one under its own ID. partOf finds nothing for that ID,
    // so the whole list is sent.
    const { id, mainTable, isPaged, parts = [{ id, name: 'All' }] } = listOf(c);
    const answer: FilterGroupMetadata = {
      FilterGroupID: id,
      MainTableID: DemoTableIDs[mainTable],
      UsePaging: isPaged ? 1 : 0,
      SubFilterList: parts.map((part) => ({ FilterID: part.id, Description: part.name })),
    };
    return c.json(answer);
  });

  server.get('/Filter/GetFilterContent', (c) => {
    const list = listOf(c);
    return c.json(contentOf(list, rowsOf(c, demo, list).entries()));
  });
  server.get('/Filter/GetFilterContentByPage', (c) => {
    const list = listOf(c);
    // With a size of 2, page 2 takes the positions 2 and 3, which are shown as 3 and 4. Cutting
    // first would start each page at 1 again.
    return c.json(contentOf(list, pageOf(c, [...rowsOf(c, demo, list).entries()])));
  });

  /** Clients read from a list's query how it is sorted, and what belongs into it. */
  server.get('/FilterTest/Query', (c) => {
    const list = listOf(c);
    // Only `where` can be put into words here; a part's `only` is a function and does not show in
    // the text. A `where` of { LineType: 2 } on ServiceLine gives "ServiceLine.LineType = 2".
    const conditions = Object.entries(partOf(c, list)?.where ?? {}).map(
      ([column, value]) => `${list.mainTable}.${column} = ${value}`,
    );
    const where = conditions.length ? ` WHERE ${conditions.join(' AND ')}` : '';
    const order = list.orderBy ? ` ORDER BY ${list.orderBy}` : '';
    return c.json({ Query: `SELECT * FROM ${list.mainTable}${where}${order}` });
  });

  server.get('/EntityPermissions/Get', (c) => {
    // The code depends on the table alone, so it is worked out once and repeated for each key,
    // whether or not a record has that key.
    const SecurityCode = switchboard.securityCode(
      store.find(parameter(c, 'TableID') ?? '')?.definition.name ?? '',
    );
    return c.json(
      requiredParameter(c, 'PrimaryKeys')
        .split(',')
        .map((PrimaryKey) => ({ PrimaryKey, SecurityCode })),
    );
  });
};
