/*
 * Runs the navigation modules together with the dialog, parameter and panel storage they change.
 * The tests first write a route as a path and read it back. They then step forward and back with
 * `goToDetail` and `RouterAPI`, and compare what is still stored. Storage and history are shared
 * by all tests here, so each starts from the state set in `beforeEach`.
 */
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { LeftPanelLocalStorage } from 'tavrin-common/common/storage/LeftPanelLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { beforeEach, expect, it } from 'vitest';
import { type DetailRoute, detailPath, readDetailPath } from './detailRoute';
import { goToDetail } from './goToDetail';
import { RouterAPI } from './RouterAPI';

beforeEach(() => {
  RouterAPI.transitionTo('/home');
  DialogLocalStorage.clearAllStorage();
  ParamLocalStorage.clearStorage();
});

// Four segments are the least: with only the table given, three "null" follow. Otherwise the path
// ends at the last value given, so the third route fills gaps with "null" up to its eleventh
// segment.
it.each<[DetailRoute, string]>([
  [{ mainTableId: 'T' }, '/childdetail/T/null/null/null'],
  [
    { mainTableId: 'T', filterGroupId: 'F', rowLink: 'Inspection Tasks', primaryKey: 'K', elementId: 'E' },
    '/childdetail/T/F/Inspection%20Tasks/K/null/E',
  ],
  [
    {
      mainTableId: 'T',
      primaryKey: 'K',
      isFromTransaction: true,
      transactionType: 1,
      parentSecurityCode: '127',
    },
    '/childdetail/T/null/null/K/null/null/null/true/null/1/127',
  ],
])('%o is found again in its path', (route, path) => {
  expect(detailPath(route)).toBe(path);
  // Reading also fills in absent fields, such as 0 for `transactionType`, so the result may hold
  // more than the route. The table id is in upper case because reading makes it so.
  expect(readDetailPath(path)).toMatchObject(route);
});

// `keeps` holds the forms and then the parameter levels left after going back. A new record
// ("null" as key) gives up its form but no level; an assignment alone in the stack gives up
// neither.
it.each([
  { left: '/childdetail/T/F/R/null', forms: ['A'], levels: 1, keeps: [0, 1] },
  { left: '/childdetail/T/F/R/K/Q/E/M', forms: ['A', 'B', 'C'], levels: 2, keeps: [2, 1] },
  { left: '/childdetail/T/F/ServiceAssignment/K', forms: ['A'], levels: 1, keeps: [1, 1] },
  { left: '/childdetail/T/F/ServiceAssignment/K', forms: ['A', 'B'], levels: 2, keeps: [1, 1] },
  { left: '/EquipmentServiceHistory/K', forms: ['A'], levels: 1, keeps: [1, 1] },
])('leaving $left with $forms', ({ left, forms, levels, keeps }) => {
  for (const form of forms) DialogLocalStorage.addDialogIdToStack(form);
  for (let level = 0; level < levels; level++) ParamLocalStorage.addParams({ P0: `${level}` }, true);
  RouterAPI.transitionTo(left);
  RouterAPI.goBackFromDetail();
  expect(RouterAPI.history.location.pathname).toBe('/home');
  let kept = 0;
  // Levels are counted by taking them off until P0 reads null, which empties the stack.
  for (; ParamLocalStorage.getAllParams().P0 !== null; kept++) ParamLocalStorage.popParamsStackTop();
  expect([DialogLocalStorage.countDialogsInStack(), kept]).toEqual(keeps);
});

it('a record within another one of its kind opens on its first tab, and the way back leads to the tab of the first', () => {
  const tab = () => DialogLocalStorage.getState('MACHINE')?.selectedTabIndex;
  const open = (primaryKey: string, from: 'list' | 'record') => {
    goToDetail({ mainTableId: 'T', primaryKey }, from, { parameters: { P2: primaryKey } });
    if (!DialogLocalStorage.isDialogIdInStack('MACHINE')) DialogLocalStorage.addDialogIdToStack('MACHINE');
  };
  open('A', 'list');
  DialogLocalStorage.updateState('MACHINE', { selectedTabIndex: 5 });
  open('B', 'record');
  expect(tab()).toBe(0);
  // Both records use the id MACHINE, so B's tab 2 must not replace A's tab 5.
  DialogLocalStorage.updateState('MACHINE', { selectedTabIndex: 2 });
  RouterAPI.goBackFromDetail();
  expect(tab()).toBe(5);
  open('C', 'record');
  expect(tab()).toBe(0);
});

it('a record within an assignment keeps its panel, and the way back leads to the same parameters', () => {
  const { serviceAssignmentData: summary } = LeftPanelLocalStorage;
  summary.set({ serviceAssignmentID: 'opened before' });
  goToDetail({ mainTableId: 'T', primaryKey: 'A' }, 'list', { parameters: { P0: 'A' } });
  expect(summary.get()).toBeNull();

  // The path now shows record A, so a step from 'record' leaves this summary alone, where the step
  // from 'list' cleared it.
  summary.set({ serviceAssignmentID: 'A' });
  goToDetail({ mainTableId: 'T', primaryKey: 'B' }, 'record', { parameters: { P2: 'B' } });
  expect(summary.get()).toEqual({ serviceAssignmentID: 'A' });
  // B's parameters lie on a level above A's, so P0 still shows through until going back removes
  // P2.
  expect(ParamLocalStorage.getAllParams()).toMatchObject({ P0: 'A', P2: 'B' });
  RouterAPI.goBackFromDetail();
  expect(ParamLocalStorage.getAllParams()).toMatchObject({ P0: 'A', P2: null });
});
