/*
 * Checks the agenda's stored grouping, the days marked as having work, and how long the store
 * keeps a loaded list. Small layouts and rows are built by hand, and loads are played by
 * dispatching their actions. The store test is one sequence: each step builds on the state left by
 * the one before.
 */
import type { FilterColumn, FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { expect, it, vi } from 'vitest';
import { Dispatcher } from '../dispatch/Dispatcher';
import { daysWithWork } from './agendaColumns';
import { CalendarFilterStore } from './CalendarFilterStore';
import { calendarFilterSetting } from './calendarFilterSetting';

const START = 'ServiceAssignment.AssignmentPlannedStartDATE';
/**
 * Each key becomes a column, numbered from 1 in the order written, with its value as
 * `CardViewIndex`. Only the fields needed here are filled, hence the cast.
 */
const layoutOf = (columns: Readonly<Record<string, number>>): FilterLayoutResponse => ({
  FilterGroupID: 'f',
  MainTableID: 't',
  RowLink: null,
  RowAction: 0,
  ColumnList: Object.entries(columns).map(
    ([ColumnName, CardViewIndex], index) =>
      ({ ColumnName, CardViewIndex, ColumnOrder: index + 1, Caption: ColumnName }) as FilterColumn,
  ),
});
/**
 * Values take the same numbering, so the first value belongs to the first column of `layoutOf`.
 */
const row = (PrimaryKey: string, ...values: unknown[]) => ({
  PrimaryKey,
  Row: values.map((Value, index) => ({ ColumnOrder: index + 1, PrimaryKey: null, Value })),
});

it('the agenda is grouped by its planned start until the technician chooses; the choice stays', () => {
  const names = () => calendarFilterSetting.get().filterGroupList?.map(({ ColumnName }) => ColumnName);
  const chosen = () => calendarFilterSetting.get().selectedGroupByColumn?.ColumnName;
  const number = 'ServiceAssignment.ServiceAssignmentNumber';
  // The planned start comes first despite its index 3, then a (1) and b (2). The column at -1 and
  // the assignment number at 0 are not offered.
  calendarFilterSetting.keepGroupByChoices(layoutOf({ b: 2, hidden: -1, [number]: 0, a: 1, [START]: 3 }));
  expect([names(), chosen()]).toEqual([[START, 'a', 'b'], START]);
  // The new layout lacks the planned start: it leaves the choices but remains the chosen column.
  calendarFilterSetting.keepGroupByChoices(layoutOf({ a: 1 }));
  expect([names(), chosen()]).toEqual([['a'], START]);
});

it('each day with work is marked once', () => {
  // Two texts fall on the 12th and give one day, in the place of the first; null and "soon" give
  // none.
  const texts = ['2026-05-12T09:00:00', '2026-05-11T09:00:00Z', '2026-05-12T15:00:00', null, 'soon'];
  const rows = texts.map((text, index) => row(String(index), text));
  const days = daysWithWork(layoutOf({ [START]: 1 }), rows);
  expect(days.map((day) => day.getDate())).toEqual([12, 11]);
  expect(daysWithWork(layoutOf({ a: 1 }), rows)).toEqual([]);
});

it('an open record still finds the list it came from, until the next load begins', async () => {
  vi.useFakeTimers();
  const layout = layoutOf({ 'ServiceAssignmentElement.Status': 1 });
  const found = () => [
    CalendarFilterStore.getSelectedFilterRow('A')?.PrimaryKey,
    CalendarFilterStore.getSelectedFilterRowForTimeLogSummary('A')?.PrimaryKey,
    CalendarFilterStore.isFetchingData(),
  ];
  // Raised before the list loads, to show below that neither a load nor `initializeStore` takes it
  // back.
  Dispatcher.dispatch('QM_SYNC_ERROR', true);
  Dispatcher.dispatch('FETCH_CALENDAR_FILTER_LIST_DONE', {
    layout,
    filter: { MainTableID: 't', FilterRow: [row('A', '145')] },
    maxChangeStatusList: [],
    isFromManualRefresh: false,
    withIncompleteAndPendingTransactions: [],
  });
  vi.runAllTimers();
  expect(CalendarFilterStore.getStatusInNumeric('A')).toBe('145');
  expect(found()).toEqual(['A', 'A', false]);
  // Puts away the shown list only; the last one still answers for the open record, and loading
  // counts as begun.
  CalendarFilterStore.clearTemporaryDataInStore();
  expect(found()).toEqual([undefined, 'A', true]);
  CalendarFilterStore.initializeStore();
  expect(found()).toEqual([undefined, undefined, true]);
  expect(CalendarFilterStore.isQMSyncErrorEncounterred()).toBe(true);
  // Only with true does this also drop the sync error.
  CalendarFilterStore.clearTemporaryDataInStore(true);
  expect(CalendarFilterStore.isQMSyncErrorEncounterred()).toBe(false);
  vi.useRealTimers();
});
