/*
 * Runs the transaction manager's model against a test server and a simulated device, to see what
 * its rows show when answers are late, missing or refused. Each test opens its own model, which is
 * stopped when the test ends. The server's log starts with five rows, while unsent changes sit in
 * a second table that switchTable brings up. Time passes only as far as the tests advance the
 * device's clock, wherever a retry is due.
 */
import { withChanges } from 'tavrin-common/actions/testing/withChanges';
import { assignment, line, request } from 'tavrin-server/data/keys';
import { expect, onTestFinished, test, vi } from 'vitest';

/** The open transaction manager of a technician with so many unsent deletions. */
async function opened(unsent = 0) {
  const work = await withChanges('AllowTechEditCacheInTransactionManager', 'CachedTransactionsCount');
  // Each deletion gets a line of its own, 900, 901 and so on, so that they count as separate
  // changes.
  for (let n = 0; n < unsent; n++)
    await work.keep(assignment(3), line(900 + n), 'ServiceLine', {
      ServiceLine: { LineType: 10, LineStatus: 94 },
    });
  const { ViewTransactionStore } = await import('tavrin-common/stores/ViewTransactionStore');
  const model = new (await import('./TransactionModel')).TransactionModel();
  onTestFinished(model.start());
  await vi.waitFor(() => expect(model.total).toBe(5));

  /** Holds back the server's answers until the function that it gives is called. */
  function holdAnswers(): () => void {
    let release = (): void => undefined;
    const released = new Promise<void>((resolve) => {
      release = resolve;
    });
    // Requests made after the release pass straight through, because the promise stays resolved.
    // Holding back again takes a new call.
    work.device.fetch = (asked) => released.then(() => work.server.fetch(asked));
    return release;
  }
  return { ...work, model, holdAnswers, ViewTransactionStore };
}

test('a slow answer of the server lands neither in the other table nor under a newer filter', async () => {
  const { model, holdAnswers, ViewTransactionStore } = await opened(1);
  let release = holdAnswers();
  // Both requests are under way before either is answered. Only the filtered rows may remain,
  // whichever answer is handled last.
  const slow = [model.fetchTransactions(1), model.applyFilter({ ...model.filter, statusId: '4' })];
  release();
  await Promise.all(slow);
  expect(model.rows.map((row) => row.RequestStatus)).toEqual(['Failed', 'Failed']);

  release = holdAnswers();
  const late = model.fetchTransactions(2);
  // Finishes while the server is still held back, so the late answer for page 2 meets a table that
  // is already showing the unsent change.
  await model.switchTable();
  release();
  await late;
  expect(model.rows.map((row) => row.RequestStatus)).toEqual(['Queued']);
  expect([ViewTransactionStore.pageNumber, model.filter.statusId]).toEqual([1, '']);
});

test('deleting the only row of the last page shows the page before', async () => {
  const { model } = await opened(11);
  expect(model.cachedTransactionsCount).toBe(11);
  await model.switchTable();
  // With ten rows to a page, the eleventh change stands alone on page 2. Once it is deleted, that
  // page no longer exists, and page 1 shows the ten that are left.
  await model.fetchTransactions(2);
  for (const row of model.rows) model.repairs.open(row);
  model.repairs.ask('DELETE_CONFIRM_DIALOG');
  await model.repairs.confirm();
  expect([model.pageNumber, model.rows.length, model.total]).toEqual([1, 10, 10]);
});

test('a time report that is kept as a draft says so, and cannot be uploaded', async () => {
  const { model, keep } = await opened();
  await keep(assignment(3), line(950), 'ServiceAssignmentReportedTime', {
    ServiceAssignmentReportedTime: { Status: 0 },
  });
  await model.switchTable();
  expect(model.rows.map((row) => model.stateOf(row))).toMatchObject([{ status: 'Draft', isPending: false }]);
});

test('a resent request shows "Resent" while that is on its way, and a second refusal is not hidden', async () => {
  const { model, device, server, sent } = await opened();
  const failed = () => model.rows.filter((row) => row.ORREXRequestTableID === request(2));
  const shown = () => failed().map((row) => model.stateOf(row).status);
  // The back office refuses a quantity of 13 every time.
  const body = JSON.stringify([{ TableID: 'ServiceLine', Value: { PrimaryKey: line(301), Qty: 13 } }]);
  await server.fetch(new Request('https://server.test/_test/records', { method: 'POST', body }));
  // The first attempt to resend fails on the way, which leaves the request waiting on the device
  // long enough to see its state.
  server.failures.order({ on: '/Transaction/Resend', failure: { kind: 'unreachable' } });

  // Without a form to open, the row leads to the question about resending, which is then confirmed
  // twice at once like a double tap.
  for (const row of failed()) model.repairs.open({ ...row, CanEdit: false });
  await Promise.all([model.repairs.confirm(), model.repairs.confirm()]);
  await model.refresh();
  expect(shown()).toEqual(['Resent']);

  // Enough time for another attempt, which arrives and is refused for the quantity of 13. The row
  // must then read "Failed" again, not "Resent".
  await device.advance(120_000);
  await sent();
  await model.refresh();
  expect([shown(), failed()[0]?.ResponseErrorMessage]).toEqual([['Failed'], expect.stringContaining('13')]);
});

test('a page that cannot be read is a failure: neither an empty log nor the end of the rows that stood there', async () => {
  const { model, device, server } = await opened();
  const failure = { kind: 'otherAnswer', body: {} } as const;
  // Two failures cover the two reads that follow: the refresh, which has a kept page to fall back
  // on, and the filtered read, which has none.
  server.failures.order({ on: 'GetAssignmentTransactionList', times: 2, failure });
  await model.refresh();
  // The page that the device has kept stands in.
  expect([model.hasFailed, model.isUnanswered, model.rows.length]).toEqual([false, true, 5]);
  await model.applyFilter({ ...model.filter, statusId: '4' });
  expect([model.hasFailed, model.rows.length]).toEqual([true, 0]);
  await device.advance(10_000); // it is read again by itself
  await vi.waitFor(() => expect([model.hasFailed, model.rows.length]).toEqual([false, 2]));
});

test('a kept page gives way by itself to that of a server that answers again', async () => {
  const { model, device, server } = await opened();
  const { fetch } = device;
  // Rejects the way fetch does when there is no connection.
  device.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
  await model.refresh();
  await device.advance(10_000);
  expect(model.isUnanswered).toBe(true);

  // Removed while the device is cut off, so a total of 4 can only come from a new answer; the kept
  // page would still say 5.
  server.store.table('ORREXRequestTable').remove(request(2));
  device.fetch = fetch;
  await device.advance(120_000);
  await vi.waitFor(() => expect([model.isUnanswered, model.total]).toEqual([false, 4]));
});
