/*
 * Drives the time log in a simulated browser against a test server, with list, form and dialogs
 * rendered together. showTimeLog sets up the features and the tablet, renders the container and
 * hands back stores, device and server, plus a function that opens a report by its key. The tests
 * then press buttons by their label and compare the form, the row text, the stored upload or the
 * server's tables. The jsdom import stays first, because Testing Library's screen looks for a
 * document body when it is loaded.
 */
import 'tavrin-common/ui/testing/jsdom';
import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import type { ReactNode } from 'react';
import { atWork } from 'tavrin-common/actions/testing/atWork';
import { TableIDs } from 'tavrin-common/common/constants';
import { currentSubFilterId } from 'tavrin-common/ui/lists/filter/subFilters';
import { layoutOf, rowOf } from 'tavrin-common/ui/lists/testing/rows';
import { assignment, other, timeReport } from 'tavrin-server/data/keys';
import { timeLog } from 'tavrin-server/data/lists/ofAssignment';
import { afterEach, expect, test, vi } from 'vitest';
import type { StatusChangeRequest } from '../../status/StatusChange';

afterEach(cleanup);
// Both panes are rendered plainly one after the other, so a test can find the row and the form in
// the document at the same time.
vi.mock('tavrin-common/ui/kit/layout/SplitPane', () => ({
  SplitPane: ({ left, right }: Record<string, ReactNode>) => (
    <>
      {left}
      {right}
    </>
  ),
}));

const [TRAVEL, LABOUR] = [timeReport(1), timeReport(6)];
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }));
/**
 * Looks inside the dialog only, since the form can have a button of the same name: a deletion
 * presses Delete in the form and then Delete in the dialog.
 */
const answer = async (name: string) =>
  fireEvent.click(within(await screen.findByRole('alertdialog')).getByRole('button', { name }));
const travelTime = () => screen.getByLabelText<HTMLInputElement>('Travel time');

/** The time log on a tablet. */
async function showTimeLog() {
  const work = await atWork(
    [
      'TimeLogSummaryScreen',
      'EditEditableTimeSummaryScreen',
      'CacheAndDraftsInTimeLogSummaryScreen',
      'EnhancedTimeReporting',
      'RetainCompletedWOWithPendingTimeReportsInAgendaList',
    ],
    () => undefined,
  );
  const { ScreenUtils } = await import('tavrin-common/common/device/ScreenUtils');
  const { DialogHost } = await import('tavrin-common/ui/kit/dialogs/DialogHost');
  const { GenericListContainer } = await import('./GenericListContainer');
  // Has to be in place before the render below, which is the first to draw the screen.
  vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(true);
  const mainTableId = TableIDs.ServiceAssignmentReportedTime;
  const menu = { name: 'Time Log', type: 'filter', filterGroupId: timeLog.id, mainTableId };
  const openMenu = vi.fn();
  const unheard = { onSelectingChange() {}, onLoadingChange() {}, onSyncNotify() {} };
  render(
    <>
      <GenericListContainer
        {...unheard}
        menu={menu as never}
        onActionButtonClick={openMenu}
        isSelecting={false}
        syncStatus=""
      />
      <DialogHost />
    </>,
  );
  const openRecord = () => work.DetailStore.getEntities().ServiceAssignmentReportedTime;
  async function open(key: string): Promise<void> {
    // Looked up anew at each call, so that the click goes to the element that is in the document
    // now and not to one that a redraw has replaced.
    const row = () => document.querySelector(`[data-row="${key}"] button`);
    await waitFor(() => expect(row()).not.toBeNull());
    fireEvent.click(row() as Element);
    // The key is awaited before the button: with a second report, the Edit button of the first may
    // still be on the screen. Because of the wait for Edit, this helper suits only reports that
    // open for reading.
    await waitFor(() => expect(openRecord()?.PrimaryKey).toBe(key));
    await screen.findByRole('button', { name: 'Edit' });
  }
  return { ...work, openMenu, open, openRecord };
}

test('typed hours outlive the menu button and a failed save, and are stored once, under their own job', async () => {
  const { open, openMenu, EntityActionCreator, LocalCache } = await showTimeLog();
  const { keepWaitingChange, waitingChange } = await import('../../status/waitingChange');
  // A status change of another job, assignment(4), is left waiting. The report belongs to
  // assignment(3), so a save that took its job from the waiting change would show in the upload,
  // and the last check wants the very same object still waiting.
  const abandoned = { assignmentID: assignment(4) } as StatusChangeRequest;
  keepWaitingChange(abandoned);
  await open(TRAVEL);
  await press('Edit');
  // The field takes hours and minutes: 1.30 is one hour and thirty minutes, which is stored as 1.5
  // hours.
  fireEvent.input(travelTime(), { target: { value: '1.30' } });

  await press('Menu');
  await answer('Keep editing');
  // Only the first call fails. The second save reaches the real cacheEntity, so the upload read
  // further down is a real one.
  vi.spyOn(EntityActionCreator, 'cacheEntity').mockResolvedValueOnce({ ok: false, error: new Error('full') });
  await press('Save');
  await screen.findByText('full');
  await press('OK');
  expect([travelTime().value, openMenu.mock.calls]).toEqual(['1.30', []]);

  // A click on a disabled button does nothing, so the second save has to wait until the button can
  // be pressed again.
  await waitFor(() =>
    expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Save' }).disabled).toBe(false),
  );
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Save' })).toBeNull());
  const change = await LocalCache.getEntityUpload(TRAVEL);
  expect(change?.entityMap?.ServiceAssignmentReportedTime).toMatchObject({
    TravelTimeHrs: 1.5,
    ServiceAssignmentID: assignment(3),
  });
  expect(waitingChange()).toBe(abandoned);
});

test('deleting a report never deletes the failed request of the one that was open before', async () => {
  const { open, server } = await showTimeLog();
  const { ViewTransactionAPI } = await import('tavrin-common/api/ViewTransactionAPI');
  const { ServiceAssignmentReportedTimeActionCreator: reports } = await import(
    'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator'
  );
  // The request is tied to TRAVEL by its Key. LABOUR, which is opened after it and deleted, has no
  // request of its own here.
  server.store.table('ORREXRequestTable').save({ PrimaryKey: other(9999), Key: TRAVEL, RequestStatus: 4 });
  const deleteRequest = vi
    .spyOn(ViewTransactionAPI, 'deleteTransaction')
    .mockResolvedValue(undefined as never);
  const remove = vi.spyOn(reports, 'entityRemove');
  await open(TRAVEL);
  await open(LABOUR);
  await press('Edit');
  await press('Delete');
  await answer('Delete');
  // The removal is awaited first; before it has run, the check that no request was deleted would
  // pass without proving anything.
  await waitFor(() => expect(remove).toHaveBeenCalledWith(expect.objectContaining({ entityId: LABOUR })));
  expect(deleteRequest).not.toHaveBeenCalled();
});

test('a report that is corrected for an approved job reaches the office', async () => {
  const { open, server, device, dispatch } = await showTimeLog();
  const { fieldServiceSettings } = await import('tavrin-server/data/settings');
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', { ...fieldServiceSettings, timereportstravellabor: 'false' });
  const reports = server.store.table('ServiceAssignmentReportedTime');
  const { CalendarFilterStore: agenda } = await import('../../base/state/CalendarFilterStore');
  // The row's values pair with the layout's columns by position. The one column is the job's
  // status, so 190 is read as the status of assignment(3), the job of TRAVEL.
  const approved = rowOf(assignment(3), [190]);
  vi.spyOn(agenda, 'getFilterLayoutForTimeLogSummary').mockReturnValue(
    layoutOf(['ServiceAssignmentElement.Status']),
  );
  vi.spyOn(agenda, 'getFilterListForReportingSetting').mockReturnValue([approved]);
  await open(TRAVEL);
  await press('Edit');
  fireEvent.input(travelTime(), { target: { value: '1.30' } });
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Save' })).toBeNull());
  // Lets the device run on before the server's table is read, inside act so that React applies the
  // updates that this sets off.
  await act(() => device.advance(120_000));
  expect(reports.get(TRAVEL)).toMatchObject({ TravelTimeHrs: 1.5 });
});

test('a report that is saved without a network shows so in its row', async () => {
  const { open, device } = await showTimeLog();
  await open(TRAVEL);
  // The connection goes only after the report is open, so that loading it does not depend on the
  // network being away.
  device.setConnection('none');
  await press('Edit');
  fireEvent.input(travelTime(), { target: { value: '1.45' } });
  await press('Save');
  // The typed 1.45 must appear as 1 and 45, each followed by a unit; the pattern leaves the
  // wording of the first unit open.
  await waitFor(() =>
    expect(document.querySelector(`[data-row="${TRAVEL}"]`)?.textContent).toMatch(/1 \S+ 45 /),
  );
});

test('what was typed before the app ended opens for editing, also when the row is read anew meanwhile', async () => {
  const { open, server, device, DetailStore, FilterListActionCreator } = await showTimeLog();
  const { typedEntries } = await import('tavrin-common/common/cache/typedEntries');
  const { ViewTransactionService } = await import('tavrin-common/services/ViewTransactionService');
  const rowText = () => document.querySelector(`[data-row="${TRAVEL}"]`)?.textContent;
  // Another report is opened first, so that the store knows the dialog whose id goes into the key
  // of the typed entries, while TRAVEL itself is still unopened.
  await open(LABOUR);
  const typed = { 'ServiceAssignmentReportedTime.TravelTimeHrs': '3.30' };
  typedEntries.write([`${DetailStore.getDialogId()}_${TRAVEL}`.toUpperCase()], typed);
  let answerAsked = (): void => undefined;
  // This answer is held back by hand. Until answerAsked is called, TRAVEL stays open for reading,
  // which gives the row time to change in between.
  const promise = new Promise<never>((resolve) => {
    answerAsked = () => resolve({ TransactionList: [] } as never);
  });
  vi.spyOn(ViewTransactionService, 'getViewTransactionData').mockReturnValue(promise);
  await open(TRAVEL);

  const before = rowText();
  server.store.table('ServiceAssignmentReportedTime').save({ PrimaryKey: TRAVEL, TravelTimeHrs: 2.25 });
  const request = { filterGroupId: timeLog.id, filterId: currentSubFilterId(timeLog.id), standsAlone: true };
  await act(async () => {
    await FilterListActionCreator.fetchFilterContent(
      { ...request, mode: 'WAIT_FOR_NETWORK_FALLBACK_TO_CACHE' },
      {},
    );
    await device.advance();
  });
  // The changed text proves that the row was read anew while the answer was still outstanding;
  // only then is the answer let go.
  await waitFor(() => expect(rowText()).not.toBe(before));
  answerAsked();
  // Nobody has pressed Edit for TRAVEL, so a Save button means that the typed entries opened the
  // form for editing.
  await screen.findByRole('button', { name: 'Save' });
});

test('a job that has left the agenda sets no earliest start', async () => {
  const { open } = await showTimeLog();
  const { prepareReport } = await import('./timeLog');
  await open(TRAVEL);
  expect(await prepareReport().earliestStart).toBeUndefined();
});

test('a refresh also reads the record beside the list', async () => {
  const { open, openRecord, FilterListActionCreator } = await showTimeLog();
  await open(TRAVEL);
  const before = openRecord();
  act(FilterListActionCreator.refreshFilterFromEmptyMessage);
  // Compares identity, not content: a new object shows that the record was read again, even though
  // its values are the same.
  await waitFor(() => expect(openRecord()).not.toBe(before));
  expect(openRecord()?.PrimaryKey).toBe(TRAVEL);
});

test('a report that the back office has finished with shows so in its row and in its form', async () => {
  const { open, openRecord, server, device, FilterListActionCreator } = await showTimeLog();
  const rowText = () => document.querySelector(`[data-row="${TRAVEL}"]`)?.textContent;
  const request = { PrimaryKey: other(9999), Key: TRAVEL };
  await open(TRAVEL);
  server.store.table('ORREXRequestTable').save({ ...request, RequestStatus: 2 });
  act(FilterListActionCreator.refreshFilterFromEmptyMessage);
  await waitFor(() => expect(rowText()).toContain('Being sent'));
  await act(() => device.advance());

  server.store.table('ORREXRequestTable').save({ ...request, RequestStatus: 3 });
  // The new TimeSuffix exists only on the server, so the form can show 77 only by reading the
  // record again.
  server.store.table('ServiceAssignmentReportedTime').save({ PrimaryKey: TRAVEL, TimeSuffix: 77 });
  await act(() => device.advance(5_000));
  // The match is case-sensitive, so the earlier text "Being sent" does not satisfy it.
  await waitFor(() => expect(rowText()).toContain('Sent'));
  await waitFor(() => expect(Number(openRecord()?.TimeSuffix)).toBe(77));
});

test('a search finds what the cards show, and no hidden key', async () => {
  await showTimeLog();
  const cards = () => document.querySelectorAll('[data-row]').length;
  await waitFor(() => expect(cards()).toBeGreaterThan(0));
  await press('Search');
  const found: boolean[] = [];
  for (const wanted of ['Still to be', 'approval travel', TRAVEL.slice(0, 8)]) {
    fireEvent.input(screen.getByRole('searchbox'), { target: { value: wanted } });
    fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Enter' });
    // A fixed pause in real time, since a search without a result gives no single event to wait
    // for on all three rounds.
    await act(async () => void (await new Promise((resolve) => setTimeout(resolve, 500))));
    found.push(cards() > 0);
  }
  // The last term is the start of the report's key, which no card shows, so it must find nothing.
  expect(found).toEqual([true, true, false]);
});

test('beside a list without rows nothing tells to tap one', async () => {
  await showTimeLog();
  await screen.findByText('Tap a row to open it.');
  const waiting = screen.getByRole<HTMLOptionElement>('option', { name: 'Waiting for approval' });
  fireEvent.change(screen.getByRole('combobox'), { target: { value: waiting.value } });
  // The empty list is awaited first; otherwise the hint could be checked before the filter has
  // switched.
  await screen.findByText('Nothing here.');
  await waitFor(() => expect(screen.queryByText('Tap a row to open it.')).toBeNull());
});

test('the reports of other jobs are asked for when one by start and stop is edited, and not otherwise', async () => {
  const { open, device, server, features } = await showTimeLog();
  const requests: string[] = [];
  // Notes each address and passes the request on, so the app still gets the server's answers.
  device.fetch = async (request) => {
    requests.push(request.url);
    return server.fetch(request);
  };
  const { CalendarFilterStore: agenda } = await import('../../base/state/CalendarFilterStore');
  const others = [assignment(5), assignment(6)];
  vi.spyOn(agenda, 'getFilterListForReportingSetting').mockReturnValue(others.map((id) => rowOf(id, [])));
  features.list = [
    ...features.list,
    { FeatureID: 'ControlToStartOrReportTimeForMultipleOperations', Enabled: true },
  ];
  // Filters the expected jobs and not the requests, so the result keeps their order and holds each
  // job once, however the requests arrive.
  const asked = () =>
    others.filter((id) => requests.some((url) => url.includes('ReportedTime/GetList') && url.includes(id)));
  await open(TRAVEL);
  await press('Edit');
  await press('Cancel');
  await open(timeReport(2));
  // Editing TRAVEL and merely opening the second report must both have asked for nothing; the
  // requests may start only with the next Edit.
  expect(asked()).toEqual([]);
  await press('Edit');
  await waitFor(() => expect(asked()).toEqual(others));
});

test('a report that was made here stays open when the row of the office takes its place, with the key in upper case', async () => {
  const { open, openRecord, DetailStore } = await showTimeLog();
  const { FilterSelectedItemLocalStorage: selected } = await import(
    'tavrin-common/common/storage/FilterSelectedItemLocalStorage'
  );
  await open(TRAVEL);
  // Watched only from here on, so that clearing the store while the report opens does not count.
  const clear = vi.spyOn(DetailStore, 'clear');
  // The stored key differs from the open record's only in case. readSelection turns it into upper
  // case, so the redraw must see the same record and not clear it.
  selected.primaryKey(timeLog.id).set(TRAVEL.toLowerCase());
  act(() => DetailStore.setIsEditMode(false)); // draws the screen anew
  expect([openRecord()?.PrimaryKey, clear.mock.calls]).toEqual([TRAVEL, []]);
});
