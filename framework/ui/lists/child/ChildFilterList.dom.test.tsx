/*
 * Runs the child list in jsdom against a demo server whose failures, records and clock the tests
 * control. `show` prepares the work environment, sets the parameters, draws the list and returns
 * the stores, the spied handlers and a switch for edit mode. From there the tests act as a user
 * does, by pressing and typing, and read the result from the page, the edit stores or the events
 * heard. Set the parameters and order a failure before causing the read that they are meant for.
 */
import '../../testing/jsdom';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { assignment, equipment, filterGroup, line } from 'tavrin-server/data/keys';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';
import { type FeatureConstants, StatusType } from '../../../common/constants';
import type { ChildFilterListProps } from './ChildFilterList';

afterEach(cleanup);

const JOB = assignment(3);
/**
 * `Col` names the columns that the list must have for its inputs; a name that its layout lacks is
 * reported above the rows.
 */
const editable = (list: number, Col: string | string[]) => ({
  filterGroupId: filterGroup(list),
  listType: 'EditableFilterControl',
  userDefinedData: { Col },
});
const MATERIAL = editable(3, 'ServiceLine.UsedQty');
const INSPECTION = editable(6, 'ServiceAssignmentElementValue.ReportedValue');

/** A list of the demo's third job, with its first rows shown. */
async function show(list: ChildFilterListProps, enabled: FeatureConstants[] = []) {
  // The parameters have to be in place before the first drawing, because the list reads the rows
  // of the job in `P0`.
  const work = await atWork(enabled, () => undefined);
  work.ParamLocalStorage.addParams({ P0: JOB, P2: equipment(1) });
  const { ChildFilterList } = await import('./ChildFilterList');
  const heard = { onListItemClick: vi.fn(), onAddItemClick: vi.fn(), displayErrorMsg: vi.fn() };
  // Both modes draw the same component, so `edit` changes a prop of the mounted list and keeps its
  // state, as in the app.
  const draw = (isEditMode: boolean) => (
    <ChildFilterList {...list} {...heard} serviceAssignmentID={JOB} isEditMode={isEditMode} />
  );
  const { rerender } = render(draw(false));
  await screen.findAllByRole('list');
  // Reads the store anew at each call, so it gives the entries of that moment.
  const entries = () =>
    Object.values(work.EditableFilterStore.getEditedItems()).map(({ reportValue }) => reportValue);
  return { ...work, ...heard, entries, edit: (isOn: boolean) => rerender(draw(isOn)) };
}
/**
 * The comma ends the label, so "Used" does not match a longer word. No match gives an empty array,
 * which also lets a test read a missing input as undefined.
 */
const inputs = (label: string) => screen.queryAllByLabelText<HTMLInputElement>(new RegExp(`^${label}, `));
/**
 * Gives undefined without an input, otherwise the result of the event, which `isWrong` below
 * relies on.
 */
const type = (input: Element | undefined, value: string) =>
  input && fireEvent.change(input, { target: { value } });
const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));

test('a tap opens a row, and so does one on the reason why it was refused', async () => {
  const { onListItemClick } = await show(MATERIAL);
  press('The van was being counted. Save this once more.');
  press(/^FILTER-3/);
  // The second argument of each call is the row: first that of the refused change, then that of
  // the tapped card.
  const [refused, tapped] = onListItemClick.mock.calls.map(([, row]) => row.PrimaryKey);
  expect([refused, tapped]).toEqual([line(301), line(302)]);
});

test('of the status log only a safety check takes a tap: nothing else opens', async () => {
  await show({ filterGroupId: filterGroup(8), listType: 'FilterListControl' });
  // Whether a row takes a tap is seen by its button: of five rows just one has it.
  const rows = screen.getAllByRole('listitem');
  const taken = rows.filter((row) => row.querySelector('button')).map((row) => row.textContent);
  expect([rows.length, taken]).toEqual([5, [expect.stringContaining(`${StatusType.SafetyCheck} `)]]);
});

test('hours that the office has rejected look different from all others', async () => {
  await show({ filterGroupId: filterGroup(2), listType: 'FilterListControl' });
  const marked = [...document.querySelectorAll('.is-rejected')].map((row) => row.textContent);
  expect(marked).toEqual([expect.stringContaining('The gate log says half an hour.')]);
});

test('a row stands still during an edit, and does not say that it is being sent', async () => {
  const { edit } = await show(MATERIAL);
  const { LocalCache } = await import('../../../common/cache/LocalCache');
  // Puts a change under way into the cache; the list shows it only after the refresh that follows.
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: line(302),
    entityName: 'ServiceLine',
    status: 'QM_SYNC_IN_PROGRESS',
    filterGroupId: filterGroup(3),
    childFilterParams: { P0: JOB },
    entityMap: { ServiceLine: { PrimaryKey: line(302), UsedQty: 1 } },
  });
  press('Refresh');
  await screen.findByText('Being sent');
  edit(true);
  // The mark of a change under way vanishes in edit mode, while that of the refused one stays, as
  // it still needs the user.
  expect(screen.queryByText('Being sent')).toBeNull();
  screen.getByText('The van was being counted. Save this once more.');
});

test('a column that the list lacks is named above its rows', async () => {
  await show(editable(3, 'ServiceLine.Gone'));
  expect(screen.getAllByText('The list has no column ServiceLine.Gone.')).toHaveLength(1);
  // The rows are still drawn: a missing column costs only its own part of the list.
  expect(screen.getAllByRole('button', { name: /^FILTER-3/ })).toHaveLength(1);
});

test('entries outlive a search, which shows and locks them', async () => {
  const { edit, entries, EditableFilterStore } = await show(MATERIAL);
  edit(true);
  // Entering edit mode fills the store with the quantities that the rows already have.
  expect(entries()).toEqual([2, 1]);
  type(inputs('Used')[1], '3.50');

  press('Search');
  type(screen.getByRole('searchbox'), 'filter');
  await waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(1));
  // The row found by the search keeps the text as typed, "3.50", but can't be changed until the
  // search is closed.
  expect(inputs('Used').map(({ value, readOnly }) => [value, readOnly])).toEqual([['3.50', true]]);
  expect(screen.queryByText('Close the search to enter something here.')).not.toBeNull();
  type(screen.getByRole('searchbox'), '');
  await waitFor(() => expect(inputs('Used').map(({ value }) => value)).toEqual(['2', '3.50']));
  expect(inputs('Give back').map(({ value }) => value)).toEqual(['0']);
  // The store holds the number 3.5, not the text, and its error outlives the search as well.
  expect([entries(), EditableFilterStore.isItemsContainsError()]).toEqual([[2, 3.5], true]);
});

test('nothing reads the list during an edit; after the save it is read and, at a sync point, sent', async () => {
  const work = await show(MATERIAL);
  work.edit(true);
  type(inputs('Used')[0], '1');
  // Forgets the events of the first read, so that the check after the save sees only what the edit
  // caused.
  work.heard.length = 0;
  const { eventEmitter } = await import('../../../core/eventEmitter');
  // This event and the save must both leave the list unread, or rows would change under the user's
  // hands.
  act(() => void eventEmitter.emit('CACHED_WITHOUT_STATUS_DISPLAY'));
  await act(() => work.EditableFilterActionCreator.saveEditableFilterItems('ServiceLine', true));
  expect(work.heard).not.toContain('FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_DONE');
  expect(document.querySelector('[data-loading]')).toBeNull();

  const { SyncPointActions } = await import('../../../actions/SyncPointActions');
  SyncPointActions.uploadAtSyncPoint(assignment(3));
  work.edit(false);
  await waitFor(() => expect(work.posts).toHaveLength(1)); // the other line's request was refused, and is corrected at once
  await act(() => work.device.advance(10_000)); // what arrives in a row is shown together
  await waitFor(() => expect(screen.getAllByText('Sent')).toHaveLength(2));
  // One line was changed from 2 to 1 and the other had 1 already, so both now say "Used 1".
  expect([screen.getAllByText(/Used 1 /).length, screen.queryByText('Not sent yet')]).toEqual([2, null]);
});

test('a list that could not be read says so, takes new records, and is read again by its button', async () => {
  const { server, DetailStore, ParamLocalStorage, EntityActionCreator } = await show(MATERIAL, [
    'NewUiAndEnhancedUxForMobile',
  ]);
  server.failures.order({
    on: '/Filter/GetFilterContent',
    failure: { kind: 'error', status: 400, text: 'No' },
  });
  // Another job is chosen, so no rows read earlier can stand in for the refused ones.
  ParamLocalStorage.addParams({ P0: assignment(2) });
  act(() => {
    DetailStore.clearEntities();
    EntityActionCreator.fetchAllEntityDone({});
  });
  await screen.findByText('This could not be loaded');
  // `getByRole` throws when there is no such button, so this line is itself the check that records
  // can still be added.
  screen.getByRole('button', { name: 'Add' });
  ParamLocalStorage.addParams({ P0: JOB, P2: equipment(1) });
  press('Refresh');
  await screen.findByText('SEAL-12');
});

test('a refresh that the server refuses takes no rows away, and shows what was saved since', async () => {
  const { server } = await show(MATERIAL);
  const { LocalCache } = await import('../../../common/cache/LocalCache');
  // Saves 1.5 on the device only. The refused refresh must still read the cache, or this quantity
  // would not appear.
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: line(301),
    entityName: 'ServiceLine',
    status: 'CACHED',
    filterGroupId: filterGroup(3),
    childFilterParams: { P0: JOB },
    entityMap: { ServiceLine: { PrimaryKey: line(301), UsedQty: 1.5 } },
  });
  const shown = screen.getAllByRole('listitem').length;
  const failure = { kind: 'error', status: 500, text: 'No' } as const;
  server.failures.order({ on: '/Filter/GetFilterContent', failure });
  press('Refresh');
  await screen.findByText('This list may be old or incomplete.');
  await screen.findByText(/Used 1\.5 pcs/);
  expect(screen.getAllByRole('listitem')).toHaveLength(shown);
  press('Reload');
  await waitFor(() => expect(screen.queryByText('This list may be old or incomplete.')).toBeNull());
});

test('a search and a refresh draw only the rows that are new', async () => {
  const drawn: string[] = [];
  // `vi.doMock` is not hoisted and affects only later imports, so it must come before `show`,
  // which imports the list.
  vi.doMock(import('../cards/cardOf'), async (original) => {
    const real = await original();
    // Notes the key of each card and then makes it as usual. Calls of `cardFrom` inside its own
    // module, as in `cardOf`, are not counted.
    const cardFrom: typeof real.cardFrom = (key, lines) => {
      drawn.push(key);
      return real.cardFrom(key, lines);
    };
    return { ...real, cardFrom };
  });
  onTestFinished(() => vi.doUnmock('../cards/cardOf'));
  const { server } = await show(MATERIAL);
  // A read still running could draw rows late and blur the count, so the test waits for it before
  // it clears or compares `drawn`.
  const isQuiet = () => waitFor(() => expect(document.querySelector('[data-loading]')).toBeNull());
  await isQuiet();
  drawn.length = 0;
  press('Search');
  type(screen.getByRole('searchbox'), 'seal');
  await waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(1));
  // The row that remains was drawn before, so narrowing the list makes no card.
  expect(drawn).toEqual([]);
  type(screen.getByRole('searchbox'), 'no such part');
  await screen.findByText('No matches found');
  type(screen.getByRole('searchbox'), '');
  await waitFor(() => expect(screen.getAllByRole('listitem').length).toBeGreaterThan(1));

  // Rows that come back after an empty result may be drawn again; they are left out of the count.
  drawn.length = 0;
  server.store.table('ServiceLine').save({ PrimaryKey: line(301), UsedQty: 7 });
  press('Refresh');
  await screen.findByText(/Used 7 /);
  await isQuiet();
  expect(drawn).toEqual([line(301)]);
});

test('without a network, a list that was never read is not called empty', async () => {
  const { device, DetailStore, ParamLocalStorage, EntityActionCreator } = await show(MATERIAL);
  // The connection goes before the job changes, so the rows of the new job can't be fetched.
  device.setConnection('none');
  ParamLocalStorage.addParams({ P0: assignment(2) });
  act(() => {
    DetailStore.clearEntities();
    EntityActionCreator.fetchAllEntityDone({});
  });
  await screen.findByText(/not on the device/);
});

test.each([false, true])(
  'the inputs of a cost are checked by its own form, and the open form keeps its triggers; list refused: %s',
  async (isRefused) => {
    const costs = editable(4, ['ServiceLine.UsedQty', 'ServiceLine.SalesPrice']);
    const { edit, server, DetailStore, EntityActionCreator } = await show(costs, ['MiscCostReporting']);
    // In the second run the list shows rows beside a notice of the failed read, and the checks
    // below must hold there too.
    if (isRefused) {
      const failure = { kind: 'error', status: 500, text: 'No' } as const;
      server.failures.order({ on: '/Filter/GetFilterContent', failure });
      act(() => {
        DetailStore.clearEntities();
        EntityActionCreator.fetchAllEntityDone({});
      });
      await screen.findByText('This list may be old or incomplete.');
    }
    edit(true);
    type(inputs('Quantity')[0], '1.5');
    type(inputs('Price per unit in EUR')[0], '6.255');
    // The price stays as typed, neither rounded nor cut; together with the quantity 1.5 it gives
    // the two messages about decimals.
    expect(inputs('Price per unit in EUR')[0]?.value).toBe('6.255');
    expect(screen.getAllByText(/Decimals allowed/)).toHaveLength(2);
    // Checking these inputs must not write into the triggers of a form that is open elsewhere.
    expect(DetailStore.getDialogTriggeredMap()).toBeNull();
  },
);

test('a reading is judged once its field is left, and then at each key until it is right', async () => {
  const { edit } = await show(editable(5, 'EquipmentMeter.LastMeterReadingValue'));
  edit(true);
  // The default only satisfies the type of a possibly missing input.
  const [reading = document.body] = inputs('Reading now');
  const isWrong = (digits: string) => type(reading, digits) && reading.ariaInvalid;
  expect(isWrong('5')).toBeNull();
  fireEvent.blur(reading);
  // After the field is left, "52" is marked at once and "5300" clears the mark. The last "5" is as
  // wrong as the first but unmarked, since judging waits for the next blur.
  expect(['52', '5300', '5'].map(isWrong)).toEqual(['true', null, null]);
});

test('notices are confirmed once; results are typed and chosen, and any wrong one stops the save', async () => {
  // The two notices come one after the other, so the second can be read only once the first is
  // confirmed.
  const { edit, heard } = await show(INSPECTION, ['HandleCreateEventsWithExistingEntities']);
  screen.getByText(/"Valve check" was called off/);
  press('Confirm');
  screen.getByText(/- Inspection 4/);
  press('Confirm');
  // Accepts the two events in any order and among others.
  await waitFor(() =>
    expect(heard).toEqual(expect.arrayContaining(['CANCEL_ENTITY_SUCCESS', 'REVERT_ENTITY_SUCCESS'])),
  );
  await waitFor(() => expect(document.querySelector('[data-loading]')).toBeNull());
  expect(screen.queryByRole('alertdialog')).toBeNull();

  const { InspectionTaskStore } = await import('../../../stores/InspectionTaskStore');
  edit(true);
  const [first, second, last] = screen.getAllByRole('textbox');
  // Leaving a result empty is no error.
  fireEvent.blur(second as Element);
  expect(second?.getAttribute('aria-invalid')).toBeNull();
  type(first, '4.555');
  type(last, '5.555');
  type(last, '5');
  // The last result has been corrected, but the first is still wrong, and one is enough to keep
  // the error.
  expect(InspectionTaskStore.getError()).not.toBeNull();
  type(first, '4');
  press(/^Result/);
  fireEvent.click(await screen.findByRole('button', { name: 'Worn - Still usable' }));
  // The chosen result is kept as its code, "Worn", without the description shown beside it.
  expect(Object.values(InspectionTaskStore.getChangedInspectionItems())).toEqual(['4', '5', 'Worn']);
  expect(InspectionTaskStore.getError()).toBeNull();
});
