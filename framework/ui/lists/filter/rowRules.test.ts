/*
 * Checks the order of rows, the short card and the totals of time reports on layouts and rows
 * built in memory. The tests share the layout `reports`, whose columns follow the order of
 * `LINES`, so the values of a row are given by place. The feature list is shared state, and the
 * tests that depend on it set it first.
 */
import { expect, test } from 'vitest';
import { TableIDs } from '../../../common/constants';
import { features } from '../../../common/facts/features';
import { timeReportTotals } from '../cards/timeReportTotals';
import { layoutOf, rowOf } from '../testing/rows';
import { inListOrder } from './rowOrder';
import { timeReportCard } from './timeReportCard';

/**
 * Each number is the line of the card that the column goes to. Columns with the same number share
 * a line; -1 keeps the line type off the card, though the code still reads it.
 */
const LINES = {
  TimeReportLineType: -1,
  Status: 1,
  LaborRunTimeHrs: 2,
  TravelTimeHrs: 2,
  ActualStartDATE: 3,
  ActualFinishDATE: 3,
};
const reports = layoutOf(
  Object.entries(LINES).map(([name, CardViewIndex]) => ({
    ColumnName: `ServiceAssignmentReportedTime.${name}`,
    CardViewIndex,
  })),
  { MainTableID: TableIDs.ServiceAssignmentReportedTime },
);
const TIMES = ['2026-01-05T08:00:00', '2026-01-05T10:00:00'];

test('rows are sorted by text, then by number; the time log keeps its order', () => {
  features.list = [{ FeatureID: 'TimeLogSummaryScreen', Enabled: true }];
  const rows = [
    ['b', '2'],
    ['a', '10'],
    ['a', '9'],
  ].map(([ColumnOrder3, ColumnOrder5]) => ({
    PrimaryKey: `${ColumnOrder3}${ColumnOrder5}`,
    ColumnOrder3,
    ColumnOrder5,
  }));
  // As text '10' would come before '9', so this shows that the fifth column is compared as a
  // number. 'b2' is last because the third column counts first.
  expect(inListOrder(layoutOf([]), rows).map(({ PrimaryKey }) => PrimaryKey)).toEqual(['a9', 'a10', 'b2']);
  expect(inListOrder(reports, rows)).toEqual(rows);
  features.list = [];
  // The rows were written in exactly the reverse of the sorted order.
  expect(inListOrder(reports, rows)).toEqual(rows.toReversed());
});

// In the first case 1.5 labour hours become 1 hour 30 minutes, and the 4 travel hours must not
// show. In the second, 08:00 to 10:00 gives 2 hours.
test.each([
  ['a draft by hours', [31, 0, 1.5, 4, ...TIMES], ['1 Label_hours 30 Label_minutes'], true],
  [
    'a report by start and stop',
    [32, 90, 0, 0, ...TIMES],
    ['ServiceAssignReportedTimeStatus_Completed', '2 Label_hours', TIMES.join(' | ')],
    false,
  ],
])('the short card of %s', (_, values, lines, isDraft) => {
  features.list = [{ FeatureID: 'TimeLogSummaryScreen', Enabled: true }];
  const cells = values.map((value, place) => [`ColumnOrder${place + 1}`, value]);
  expect(timeReportCard(reports, { PrimaryKey: 'A', ...Object.fromEntries(cells) }, {})).toMatchObject({
    lines,
    isDraft,
  });
});

test('the totals count labour and travel apart, and neither drafts nor deleted reports', () => {
  const rows = [
    [31, 90, 1.5],
    [32, 10, 0, 0, ...TIMES],
    [41, 20, 0, 0.5],
    [31, 0, 8],
    [41, 99, 0, 8],
    [7, 10, 0, 0, ...TIMES],
  ];
  // Labour is 1.5 hours plus 08:00 to 10:00, so 90 + 120 = 210 minutes; travel is 0.5 hours, so
  // 30. The rows with status 0 or 99 and the one of line type 7 add nothing.
  expect(
    timeReportTotals(
      reports,
      rows.map((values) => rowOf('A', values)),
    ),
  ).toEqual([210, 30]);
});
