/*
 * Checks how changes saved on the device are merged into rows of the time log, and how those rows
 * are sorted. Small builders make a layout and rows whose cells match by position, so values must
 * be given in the order of the layout's names.
 */
import { expect, test } from 'vitest';
import type { EntitySyncStatus } from '../../common/constants';
import type { Layout } from '../../common/lists/rowValues';
import type { FilterRow } from '../../common/records/lists';
import { mergeServiceAssignmentReportedTimeResults as merge, sortTimeReports } from './listRows';

const TABLE = 'ServiceAssignmentReportedTime';
const [ORDER, OPERATION] = ['ServiceOrderHead.OrderNumber', 'ServiceAssignment.ServiceAssignmentNumber'];

const layoutOf = (...names: string[]) =>
  ({
    ColumnList: names.map((name, index) => ({
      ColumnName: name.includes('.') ? name : `${TABLE}.${name}`,
      ColumnOrder: index + 1,
    })),
  }) as unknown as Layout;
/**
 * The key fills cell 1, so each layout here must name the ID column first.
 */
const rowOf = (PrimaryKey: string, ...values: unknown[]): FilterRow => ({
  PrimaryKey,
  Row: [PrimaryKey, ...values].map((Value, index) => ({ ColumnOrder: index + 1, PrimaryKey: null, Value })),
});
const valuesOf = (rows: readonly FilterRow[]) => rows.map(({ Row }) => Row.map(({ Value }) => Value));

const layout = layoutOf(`${TABLE}ID`, 'UpdateDATE', 'Status', 'ServiceAssignmentID', ORDER, OPERATION);
const NOON = '2026-01-05T12:00:00';
/**
 * The upper-case `entityId` beside a key in its own case makes the merge match without regard to
 * case.
 */
const change = (key: string, status: EntitySyncStatus, hour: number) => ({
  entityId: key.toUpperCase(),
  status,
  updateDate: Date.UTC(2026, 0, 5, hour),
  entityMap: {
    ServiceAssignment: { PrimaryKey: 'JOB', Status: 60 },
    [TABLE]: {
      PrimaryKey: key,
      UpdateDATE: Date.UTC(2026, 0, 5, 11),
      Status: 0,
      ServiceAssignmentID: 'JOB',
    },
  },
});

// Only a change sent successfully by the time the list was asked for, 12 o'clock, gives way to the
// list's status 20.
test.each([
  ['CACHED', 11, 0],
  ['QM_SYNC_STOPPED_SINCE_ERROR', 12, 0],
  ['QM_SYNC_WITH_SUCCESS', 12, 20],
  ['QM_SYNC_WITH_SUCCESS', 13, 0],
] as const)(
  'a report that is %s since %i o’clock stays one row and keeps its order, and shows status %i in a list of 12 o’clock',
  (status, hour, shown) => {
    const known = [rowOf('a', NOON, 20, 'JOB', '4001', '10')];
    // Without an agenda, 4001 and 10 can only come from the known row. The `Z` matters: a time
    // without a zone would be parsed as local.
    const rows = merge(known, layout, [change('a', status, hour)], null, null, Date.parse(`${NOON}Z`));
    expect(valuesOf(rows)).toEqual([['a', expect.any(String), shown, 'JOB', '4001', '10']]);
  },
);

test('a new report gets a row of its own, with the numbers from the agenda', () => {
  const agenda = layoutOf(
    'ServiceAssignment.ServiceAssignmentID',
    'ServiceOrderHead.ServiceOrderHeadID',
    ORDER,
    OPERATION,
  );
  const changes = [change('B', 'CACHED_NEW', 12)];
  // 11 o'clock is the record's own `UpdateDATE`, not the change's `updateDate` of 12.
  expect(valuesOf(merge([], layout, changes, [rowOf('JOB', 'HEAD', '4002', '20')], agenda))).toEqual([
    ['B', '2026-01-05T11:00:00', 0, 'JOB', '4002', '20'],
  ]);
  // A layout that lacks the ID and `UpdateDATE` columns gives the rows back untouched.
  expect(merge([], layoutOf('Status'), changes)).toEqual([]);
});

test('reports without a finish are placed by their day or their start, and the last entry of the order decides', () => {
  const times = layoutOf(
    `${TABLE}ID`,
    'TimeReportLineType',
    'TransactionDATE',
    'ActualStartDATE',
    'ActualFinishDATE',
  );
  const rows = [
    rowOf('finished', 32, '2026-01-01T00:00:00', '2026-01-04T23:00:00', '2026-01-05T01:00:00'),
    rowOf('undated', 31, null, null, null),
    rowOf('hours', 31, '2026-01-04T00:00:00', null, '2026-01-09T00:00:00'),
    rowOf('running', 32, null, '2026-01-05T08:00:00', null),
  ];
  const byFinish = { table: TABLE, column: 'ActualFinishDATE', direction: 'DESC' };
  const byType = { table: TABLE, column: 'TimeReportLineType', direction: '' };
  const sorted = (...order: (typeof byType)[]) =>
    sortTimeReports(rows, order, times).map(({ PrimaryKey }) => PrimaryKey);
  // The keys are 08:00 and 01:00 on the 5th, then the 4th for `hours`, whose finish on the 9th is
  // ignored; a missing key comes last when descending.
  expect(sorted(byFinish)).toEqual(['running', 'finished', 'hours', 'undated']);
  // Sorting by type keeps the earlier order within 31 and within 32, which relies on a stable
  // sort.
  expect(sorted(byFinish, byType)).toEqual(['hours', 'undated', 'running', 'finished']);
});
