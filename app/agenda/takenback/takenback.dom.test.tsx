/*
 * These tests drive the agenda's whole screen against the demo server and check what happens to
 * work that the office has cancelled, planned anew, closed or taken away. Each test builds its own
 * app with onScreen, prepares the server's history and the unsent changes on the device, and only
 * then shows the screen, since the agenda finds such work as it loads. Dialogs are answered by
 * their words, and the outcome is read from the requests sent, the server's records and what still
 * waits on the device. The lists of requests grow through a whole test, so expected counts include
 * the earlier steps.
 */
import { fireEvent, render, screen, within } from '@testing-library/react';
import { assignment, element, other } from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import { expect, test, vi } from 'vitest';
import { AGENDA, cardOf, onAgenda } from '../testing/onAgenda';

/**
 * Lies apart from the history's keys, which begin at 8000, so that the time report can be looked
 * up alone on the device and on the server.
 */
const REPORT = other(7001);
const HOUR_MS = 3_600_000;

/** The agenda's whole screen. The demo's own deallocation is taken out. */
async function onScreen(switches?: Parameters<typeof onAgenda>[0]) {
  // The agenda's modules are imported only after the app has been set up, so that they load
  // against its device and not before it exists.
  const app = await onAgenda(switches);
  const { AgendaContainer } = await import('../AgendaContainer');
  const { RouterAPI } = await import('../../base/navigation/RouterAPI');
  const history = app.server.store.table('DeallocatedWork');
  // The entry is taken off the server but kept here as the pattern for deallocate, which copies
  // its other fields into each row it saves.
  const [entry] = history.all();
  if (entry) history.remove(entry.PrimaryKey);
  return {
    ...app,
    path: () => RouterAPI.history.location.pathname,
    // Matches the start of the path after /REST, and counts from the moment the app was built, not
    // from the last step.
    asked: (start: string) => app.network.asked.filter((path) => path.startsWith(start)),
    // Adds one row to the history. The part tells rows of the same job apart: deallocate(2) saves
    // key 8002 for element 2, while deallocate(2, now, 202) saves key 8202 for element 202, both
    // under order-2.
    deallocate: (job: number, TransactionDATE = app.device.now, part = job) =>
      history.save({
        ...entry,
        PrimaryKey: other(8000 + part),
        ServiceAssignmentID: assignment(job),
        ServiceAssignmentElementID: element(part),
        OrderNumber: `order-${job}`,
        TransactionDATE,
      }),
    // A row leaves this list when its deallocation has been confirmed, so an empty list means that
    // nothing is left to settle.
    stillListed: () => history.all().map((one) => one.OrderNumber),
    /** Leaves a service report without notes unsent. */
    async describe(job: number): Promise<void> {
      // The record is queued under the assignment's own key, as are the changes of leaveWork, so
      // both wait in the queue of the same job.
      const [id, entityName] = [assignment(job), 'ServiceAssignment'];
      await app.LocalCache.upsertEntityAndMergeEntityMap({
        ...{ entityId: id, queueId: id, entityName, linkEntityName: 'ServiceErrorReport', status: 'CACHED' },
        childFilterParams: { P0: id },
        entityMap: { ServiceAssignment: { PrimaryKey: id, ServiceErrorSymptomText: 'Leak' } },
      });
    },
    /** Leaves a running time report, a status change and the closing of job 2 unsent, which goes to a colleague. */
    async leaveWork(): Promise<void> {
      // The report began two hours ago and has no finish, which makes it a running one; Status 0
      // marks it as a draft.
      await app.LocalCache.upsertEntityAndMergeEntityMap({
        entityId: REPORT,
        queueId: assignment(2),
        entityName: 'ServiceAssignmentReportedTime',
        status: 'CACHED_NEW',
        childFilterParams: { P0: assignment(2) },
        entityMap: {
          ServiceAssignmentReportedTime: {
            PrimaryKey: REPORT,
            ServiceAssignmentID: assignment(2),
            TimeReportLineType: 32,
            Status: 0,
            ActualStartDATE: app.device.now - 2 * HOUR_MS,
            ActualFinishDATE: null,
          },
        },
      });
      await app.change(2, 'ArrivedOnSite');
      const { closingOf } = await import('tavrin-common/services/assignments/closing');
      await app.LocalCache.upsertEntityAndMergeEntityMap(closingOf(assignment(2), {}));
      // The server must name the colleague too: a row in the history does not make the work
      // somebody else's while the element still belongs to the technician.
      app.save('ServiceAssignmentElement', { PrimaryKey: element(2), CRMUserID: jonas });
    },
    show: () =>
      render(
        <AgendaContainer
          menu={{ name: 'My Agenda', filterGroupId: AGENDA }}
          isSelecting={false}
          onActionButtonClick={vi.fn()}
          onSelectingChange={vi.fn()}
          onLoadingChange={vi.fn()}
        />,
      ),
    async open(job: number): Promise<void> {
      await app.until(() => cardOf(job));
      // The name is an order number and an operation number, such as "0004000102 | 10", which
      // tells this button from the others on the card.
      fireEvent.click(within(cardOf(job)).getByRole('button', { name: /^\d+ \| \d+$/ }));
    },
    /** Waits for a dialog with these words, and presses one of its buttons. */
    async answer(words: RegExp, button: string): Promise<void> {
      // getByText throws while the words are absent, and that keeps the wait going until the
      // dialog is there.
      await app.until(() => screen.getByText(words));
      const dialog = screen.getByText(words).closest('dialog') ?? document.body;
      // The selector keeps to the dialog's own buttons, since words such as Cancel or No may stand
      // elsewhere too.
      fireEvent.click(within(dialog).getByText(button, { selector: '.modal-buttonset button' }));
    },
  };
}

// Both kinds of notice are confirmed to the server through the same request, but only the new
// version leads on to the job's detail.
test('a cancelled operation is given up and does not open; a new version is told, and then opens', async () => {
  const app = await onScreen();
  app.show();
  const home = app.path();
  await app.open(11);
  await app.answer(/taken this job back: 0004000110 \| 10 Move pump P-7/, 'Confirm');
  await app.until(() => expect(app.asked('/Transaction/Cancel')).toHaveLength(1));
  // The path is compared after the request has gone out, when an opening of the cancelled job
  // would have had its chance.
  expect(app.path()).toBe(home);

  await app.open(12);
  await app.answer(/planned this job anew.* Planned start: .+ 3:30 PM/, 'Confirm');
  await app.until(() => expect(app.path()).toContain(`/${assignment(12)}/null/${element(12)}/`));
  // The request of job 11 stands at index 0, so that of job 12 is at index 1.
  await app.until(() => expect(app.asked('/Transaction/Cancel')[1]).toContain('NewVersion=true'));
});

test('of two quick taps the second opens its job, once', async () => {
  const app = await onScreen();
  const { RouterAPI } = await import('../../base/navigation/RouterAPI');
  const opened = vi.spyOn(RouterAPI, 'transitionTo');
  app.show();
  await app.open(1);
  // Lets the first tap's handling begin before the second tap comes.
  await Promise.resolve();
  // Clicked directly and not through open, which would first let the device work and so could give
  // the first tap time to finish.
  fireEvent.click(within(cardOf(2)).getByRole('button', { name: '0004000102 | 10' }));
  await app.until(() => expect(app.path()).toContain(assignment(2)));
  // A single transition, and the path of job 2, show together that the first tap was dropped and
  // not merely overtaken.
  expect(opened).toHaveBeenCalledOnce();
});

// With the print prompt on, Yes leads to a further dialog before the rescission. Cancelling that
// one leaves the report unsent but must not hold the rescission back.
test('a closed order is rescinded only after Yes, also when its report is not sent', async () => {
  const app = await onScreen({ settings: { disableprintprompt: false } });
  app.show();
  await app.open(13);
  await app.answer(/closed work order 0004000112/, 'No');
  // The status button asks the same question as opening the job does, so a No does not settle the
  // matter for good.
  fireEvent.click(within(cardOf(13)).getByRole('button', { name: 'Working' }));
  await app.until(() => screen.getByText(/closed work order/));
  // Covers both the answer No and the mere asking of the question a second time.
  expect(app.asked('/Transaction/Cancel')).toEqual([]);

  await app.answer(/closed work order/, 'Yes');
  await app.until(() => expect(app.asked('/Transaction/Cancel')).toHaveLength(1));
  await app.until(() => screen.getByRole('button', { name: 'Cancel' }));
  // The transactions are cancelled at once, whereas the rescission waits until the report's dialog
  // has been closed.
  expect(app.asked('/ServiceAssignment/Update/Rescinded')).toEqual([]);
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  await app.until(() => expect(app.asked('/ServiceAssignment/Update/Rescinded')).toHaveLength(1));
});

test('a refused rescission marks no report of its job, and is given up by itself', async () => {
  const app = await onScreen({ settings: { disableprintprompt: false } });
  const { ViewTransactionAPI } = await import('tavrin-common/api/ViewTransactionAPI');
  const listed = async () => (await ViewTransactionAPI.fetchLocalCacheTransactionData({})).TransactionList;
  const failure = { kind: 'error', status: 400, text: 'No' } as const;
  // Refused each time, so that the request ends among those for resending and not in a later
  // success.
  app.server.failures.order({ on: '/Update/Rescinded', times: 'always', failure });
  app.show();
  await app.open(13);
  await app.answer(/closed work order/, 'Yes');
  await app.until(() => screen.getByRole('button', { name: 'Cancel' }));
  // The report has to be waiting before the rescission is sent, or there would be nothing that the
  // refusal could mark by mistake.
  await app.describe(13);
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  const refused = async () => (await listed()).find(({ RequestStatus }) => RequestStatus === 'For Resending');
  await app.until(async () => expect(await refused()).toMatchObject({ Request: 'Confirm Rescinded Work' }));
  await ViewTransactionAPI.deleteCachedTransaction((await refused()) ?? {});
  // The array has to match in length as well: the rescission is gone, and the report is the one
  // entry left, still queued.
  expect(await listed()).toMatchObject([{ Request: 'Add Service Error Report', RequestStatus: 'Queued' }]);
});

test('where the office does not complete orders, a closed one only has its transactions cancelled', async () => {
  const app = await onScreen({ features: { HandleCompletedWOInK8: false } });
  app.show();
  await app.open(13);
  await app.answer(/closed work order/, 'Yes');
  await app.until(() => expect(app.asked('/Transaction/Cancel')).toHaveLength(1));
  // A minute of the device's time gives a late dialog or request the chance to appear, so that its
  // absence means something.
  await app.device.advance(60_000);
  expect([screen.queryByRole('dialog'), app.asked('/ServiceAssignment/Update/Rescinded')]).toEqual([
    null,
    [],
  ]);
});

test('what was reported on deallocated work is sent, a running time report up to the deallocation; its status change is not', async () => {
  const app = await onScreen();
  // The report began two hours before now and the work was taken an hour before now, so one hour
  // of work is to be reported.
  const takenAt = app.device.now - HOUR_MS;
  await app.leaveWork();
  await app.describe(2);
  app.deallocate(2, app.device.now, 202); // the history names an operation once for each element
  // The same order now has two times, now and an hour ago. The earlier one has to end the report.
  app.deallocate(2, takenAt);
  // Eleven more orders on which nothing was entered. They must not appear in the question about
  // entries, only in the notice that follows.
  for (let job = 101; job <= 111; job++) app.deallocate(job);
  app.show();

  // No leads to the question about deletion, and Cancel there leads back to this one, so no single
  // press loses the entries. The $ demands that no other order follows order-2 in the text.
  await app.answer(/Send what you have entered.*order-2 operation 10: Pump P-7 leaks at the shaft$/, 'No');
  await app.answer(
    /Delete what you have entered.*order-2 operation 10: Pump P-7 leaks at the shaft$/,
    'Cancel',
  );
  await app.answer(/Send what you have entered/, 'Yes');
  await app.answer(/taken this work back.*order-101.*order-111/, 'Confirm');
  await app.until(() => expect(app.asked('/K8DeallocationHistory/Confirm')).not.toEqual([]));

  // Neither the status change nor the closing may reach the server, since the operation is a
  // colleague's by now.
  expect([await app.arrived(2), app.asked('/ServiceAssignment/Update/Complete')]).toEqual([[], []]);
  const report = app.onServer('ServiceAssignmentReportedTime', REPORT);
  // A second of tolerance is enough to tell the two times apart, as they lie an hour from each
  // other.
  expect(Math.abs(Number(report?.ActualFinishDATE) - takenAt)).toBeLessThan(1_000);
  // Status 0 would mean that the report arrived as a draft.
  expect(report?.Status).not.toBe(0);
  expect(app.onServer('ServiceAssignment', assignment(2))?.ServiceErrorSymptomText).toBe('Leak');
  // Sent service reports stay on the device under this status, so they do not count as waiting.
  // Object() lets the field be read from a record of unknown type.
  const isSent = (record: unknown) => Object(record).status === 'CACHED_SERVICE_REPORT';
  expect((await app.waiting(2)).filter((record) => !isSent(record))).toEqual([]);
  expect(app.stillListed()).toEqual([]);
  // Two rows of order-2 and eleven of orders 101 to 111 are confirmed one by one: 2 + 11 = 13.
  expect(app.asked('/K8DeallocationHistory/Confirm')).toHaveLength(13);
});

test('of deallocated work, a time report that lies ahead stays the draft that it is', async () => {
  const app = await onScreen();
  await app.leaveWork();
  const ahead = { ActualStartDATE: app.device.now + HOUR_MS, ActualFinishDATE: app.device.now + 2 * HOUR_MS };
  // Merged into the report that leaveWork has left: only the two times change, and Status stays 0.
  await app.LocalCache.upsertEntityAndMergeEntityMap({
    entityId: REPORT,
    entityMap: { ServiceAssignmentReportedTime: ahead },
  });
  await app.describe(2);
  app.deallocate(2);
  app.show();
  await app.answer(/Send what you have entered/, 'Yes');
  await app.until(() => expect(app.stillListed()).toEqual([]));
  expect(app.onServer('ServiceAssignment', assignment(2))?.ServiceErrorSymptomText).toBe('Leak');
  // The draft is held back, though the answer was Yes and the history has been confirmed. The
  // service report of the same job has gone out.
  expect(app.onServer('ServiceAssignmentReportedTime', REPORT)).toBeUndefined();
  const { entityMap } = (await app.LocalCache.getEntityUpload(REPORT)) ?? {};
  expect(entityMap?.ServiceAssignmentReportedTime).toMatchObject({ Status: 0, ...ahead });
});

test('a refused confirmation of deallocated work marks no report, and is given up by itself', async () => {
  const app = await onScreen();
  const { ViewTransactionAPI } = await import('tavrin-common/api/ViewTransactionAPI');
  const listed = async () => (await ViewTransactionAPI.fetchLocalCacheTransactionData({})).TransactionList;
  await app.leaveWork();
  app.deallocate(2);
  const failure = { kind: 'error', status: 400, text: 'No' } as const;
  app.server.failures.order({ on: '/K8DeallocationHistory/Confirm', times: 'always', failure });
  app.show();
  await app.answer(/Send what you have entered/, 'Yes');
  await app.until(async () =>
    expect(await listed()).toMatchObject([
      {
        Request: 'Confirm Work Taken Away',
        RequestStatus: 'For Resending',
        ServiceAssignmentID: assignment(2),
      },
    ]),
  );
  // The time report arrived although the confirmation was refused, and the refusal belongs to the
  // confirmation's own entry in the list.
  expect(app.onServer('ServiceAssignmentReportedTime', REPORT)?.Status).not.toBe(0);
  await ViewTransactionAPI.deleteCachedTransaction((await listed())[0] ?? {});
  expect(await listed()).toEqual([]);
});

test('the changes of deallocated work stay while the question is open, and go once their deletion is confirmed', async () => {
  const app = await onScreen();
  await app.leaveWork();
  app.deallocate(2);
  const { unmount } = app.show();
  await app.answer(/Send what you have entered/, 'No');
  await app.until(() => screen.getByText(/Delete what you have entered/));
  // Leaving the screen takes the open question away without counting as an answer.
  unmount();
  await app.until(() => expect(screen.queryByRole('alertdialog')).toBeNull());
  // leaveWork leaves several records, and they have to outlast the first No, which alone deletes
  // nothing.
  expect((await app.waiting(2)).length).toBeGreaterThan(1);

  // Shown anew, the agenda asks again, because the history was not confirmed while the question
  // stood open.
  app.show();
  await app.answer(/Send what you have entered/, 'No');
  await app.answer(/Delete what you have entered/, 'Confirm');
  await app.until(() => expect(app.asked('/K8DeallocationHistory/Confirm')).toHaveLength(1));
  expect(await app.waiting(2)).toEqual([]);
  expect(app.onServer('ServiceAssignmentReportedTime', REPORT)).toBeUndefined();
});

test('work that was taken away and given back is not asked about, and its report runs on', async () => {
  const app = await onScreen();
  await app.leaveWork();
  app.deallocate(2);
  // Gives the element back after leaveWork has assigned it to the colleague, while the row in the
  // history still stands.
  app.save('ServiceAssignmentElement', { PrimaryKey: element(2), CRMUserID: mara });
  app.show();
  // The row is settled without a question, as the element's present owner decides and not the
  // history.
  await app.until(() => expect(app.stillListed()).toEqual([]));
  expect(screen.queryByRole('alertdialog')).toBeNull();
  const { entityMap } = (await app.LocalCache.getEntityUpload(REPORT)) ?? {};
  // No finish has been entered: the deallocation ends a running report only if the work is really
  // gone.
  expect(entityMap?.ServiceAssignmentReportedTime).toMatchObject({ Status: 0, ActualFinishDATE: null });
});

test('deallocated work whose report cannot be queued keeps its changes, and is not confirmed', async () => {
  const app = await onScreen();
  await app.leaveWork();
  app.deallocate(2);
  const { ServiceAssignmentEntityUtils } = await import('tavrin-common/api/ServiceAssignmentEntityUtils');
  // Gives back everything it is handed, as if all of it were still pending, so that the report
  // cannot be queued.
  vi.spyOn(ServiceAssignmentEntityUtils, 'fetchPendingCache').mockImplementation(async (all) => [...all]);
  // Counted before the screen is shown, to be compared with what waits after the failure.
  const before = (await app.waiting(2)).length;
  app.show();
  await app.answer(/Send what you have entered/, 'Yes');
  await app.answer(/Could not be sent:.*order-2/, 'Close');
  await app.device.advance(60_000);
  // A confirmation would take the order off the server's list while its entries are still on the
  // device, so both have to stay.
  expect(await app.waiting(2)).toHaveLength(before);
  expect(app.stillListed()).toEqual(['order-2']);
});
