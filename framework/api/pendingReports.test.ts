/*
 * Checks when an assignment counts as having no pending time reports or costs: first by feature,
 * table and status of one saved record, then by whether the server could be asked.
 */
import { other } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { onJob } from './testing/onJob';

/**
 * With `UseTkw402MiForMiscCost` on as well, costs come from `readCostRecords` instead of the
 * service lines.
 */
const RECORDS = 'ServiceMiscCostLine';
/**
 * A time report with status 20 is pending unless this feature is turned off;
 * `FlagTimeReportStatus20AsPending` makes it pending again.
 */
const NOT_RETAINED = { RetainCompletedWOWithPendingTimeReportsInAgendaList: false };

// The flag reverses the cost rows: status 30 is pending without it and not with it, where status
// 20 is.
test.each([
  [{}, 'ServiceLine', { LineType: 2, MiscCostStatus: 30 }, false],
  [{}, 'ServiceLine', { LineType: 10 }, true],
  [{ FlagMiscCostsStatus10And20AsPending: true }, 'ServiceLine', { LineType: 2, MiscCostStatus: 30 }, true],
  [{ FlagMiscCostsStatus10And20AsPending: true }, 'ServiceLine', { LineType: 2, MiscCostStatus: 20 }, false],
  [
    { FlagMiscCostsStatus10And20AsPending: true, UseTkw402MiForMiscCost: true },
    RECORDS,
    { MiscCostStatus: 20 },
    false,
  ],
  [{}, 'ServiceAssignmentReportedTime', { Status: 20 }, false],
  [NOT_RETAINED, 'ServiceAssignmentReportedTime', { Status: 20 }, true],
  [
    { ...NOT_RETAINED, FlagTimeReportStatus20AsPending: true },
    'ServiceAssignmentReportedTime',
    { Status: 20 },
    false,
  ],
] as const)(
  'with %j and a %s %j, that nothing is pending is %s',
  async (features, table, fields, expected) => {
    const { id, server } = await onJob(7, { features });
    const { hasNoPendingMiscCostAndTimeReport } = await import('./pendingReports');
    server.store.table(table).save({ PrimaryKey: other(9900), ServiceAssignmentID: id, ...fields });
    expect(await hasNoPendingMiscCostAndTimeReport(id)).toBe(expected);
  },
);

// The first expectation shows that the job has nothing pending, so each later `false` comes from a
// read that failed or is not certain.
test('that nothing is pending needs the server’s own word', async () => {
  const { id, server, device } = await onJob(7);
  const { hasNoPendingMiscCostAndTimeReport } = await import('./pendingReports');
  expect(await hasNoPendingMiscCostAndTimeReport(id)).toBe(true);
  for (const on of ['/ServiceAssignmentReportedTime/GetList', '/PendingLines']) {
    server.failures.order({ on, failure: { kind: 'error', status: 500, text: 'Out of order' } });
    expect(await hasNoPendingMiscCostAndTimeReport(id)).toBe(false);
  }
  device.setConnection('none');
  expect(await hasNoPendingMiscCostAndTimeReport(id)).toBe(false);
});
