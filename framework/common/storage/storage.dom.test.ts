/*
 * Saves app state through the storage classes' public calls and reads it back, in places from the
 * raw `localStorage` entries as well. The hook empties `localStorage` before each test, so the
 * answers of an untouched store can be asserted too. It does not undo `setEnvironment`, so a test
 * that depends on chance or on the protected store sets up its own.
 */
import { beforeEach, expect, test } from 'vitest';
import { setEnvironment } from '../../core/environment';
import { WarehouseType } from '../constants';
import { CRMUserLocalStorage } from './CRMUserLocalStorage';
import { DialogLocalStorage } from './DialogLocalStorage';
import { FilterSearchLocalStorage } from './FilterSearchLocalStorage';
import { InternalOrderNumberLocalStorage } from './InternalOrderNumberLocalStorage';
import { ParamLocalStorage } from './ParamLocalStorage';
import { ServiceLineInternalNumberLocalStorage } from './ServiceLineInternalNumberLocalStorage';
import { TabLevelLocalStorage } from './TabLevelLocalStorage';
import { TableDescriptionLocalStorage } from './TableDescriptionLocalStorage';
import { UserLocalStorage } from './UserLocalStorage';
import { WarehouseSettingsLocalStorage } from './WarehouseSettingsLocalStorage';

beforeEach(() => localStorage.clear());

test('parameters are laid over those of the level below', () => {
  ParamLocalStorage.addParams({ P0: 'assignment' });
  // With `true` the parameters go on a level of their own: P0 still shows through from below,
  // while the previous level knows nothing of P2. Parameters set nowhere read as null.
  ParamLocalStorage.addParams({ P2: 'equipment' }, true);
  expect(ParamLocalStorage.getAllParams()).toMatchObject({ P0: 'assignment', P1: null, P2: 'equipment' });
  expect(ParamLocalStorage.getAllPrevParams()).toMatchObject({ P0: 'assignment', P2: null });
  ParamLocalStorage.popParamsStackTop();
  ParamLocalStorage.popParamsStackTop();
  // Two levels were added, so this third pop meets an empty stack and must do no harm.
  ParamLocalStorage.popParamsStackTop();
  expect(ParamLocalStorage.getAllParams().P0).toBeNull();
});

test('a form keeps its state until it is cleared', () => {
  DialogLocalStorage.updateState('form', { isEditMode: true });
  DialogLocalStorage.updateState('form', { selectedTabIndex: 3 });
  // Without a form name the update is dropped: the 4 must not reach the form, whose index stays 3.
  DialogLocalStorage.updateState(null, { selectedTabIndex: 4 });
  expect(DialogLocalStorage.getState('FORM')).toMatchObject({
    selectedTabIndex: 3,
    isEditMode: true,
  });
  expect(DialogLocalStorage.getState(null)).toBeNull();
  DialogLocalStorage.clearAllStorage();
  // A cleared form answers with its default state, not with null as a missing name does.
  expect(DialogLocalStorage.getState('form')?.selectedTabIndex).toBe(0);
});

test('clearing one search leaves the others', () => {
  FilterSearchLocalStorage.update('a', { searchString: 'pump' });
  FilterSearchLocalStorage.update('b', { searchBarVisible: true });
  // Saved as "a" and cleared as "A": letter case does not separate searches.
  FilterSearchLocalStorage.clear('A');
  expect(FilterSearchLocalStorage.get('a')).toEqual({ searchString: '', searchBarVisible: false });
  expect(FilterSearchLocalStorage.get('B').searchBarVisible).toBe(true);
});

// A lower number does not replace the stored one: ...07 stays after ...03, while ...10 and
// 9876500001, both higher, take its place.
test.each([
  ['1234500007', '1234500003', '1234500007'],
  ['1234500007', '1234500010', '1234500010'],
  ['1234500007', '9876500001', '9876500001'],
])('after the order number %s, %s leaves %s', (stored, next, last) => {
  InternalOrderNumberLocalStorage.saveLastInternalOrderNumberStorage(stored);
  InternalOrderNumberLocalStorage.saveLastInternalOrderNumberStorage(next);
  expect(InternalOrderNumberLocalStorage.getLastInternalOrderNumber()).toBe(last);
});

test('numbers of service lines count on, and start anew at the end', () => {
  // Fixes the random part of the starting number, so that the first one is exactly 1000.
  setEnvironment({ random: () => 0 });
  const next = ServiceLineInternalNumberLocalStorage.generateNewInternalNumberForServiceLineStorage;
  expect([next(), next()]).toEqual(['1000', '1001']);
  // Close to the upper end the count does not go on to 99991 but takes a new start, again 1000
  // with this `random`.
  localStorage.setItem('KEY_INTERNAL_NUMBER_FOR_SERVICE_LINE_STORAGE', '99990');
  expect(next()).toBe('1000');
});

test('table descriptions come in the order asked, and the first one stays', () => {
  const { saveTableDescriptionsStorage, retrieveTableDescriptions } = TableDescriptionLocalStorage;
  saveTableDescriptionsStorage([{ PrimaryKey: 'A', Name: 'first' }, { PrimaryKey: 'B' }, { PrimaryKey: '' }]);
  saveTableDescriptionsStorage([{ PrimaryKey: 'a', Name: 'second' }]);
  // "c" is unknown and left out without a gap. "a" finds the entry saved as "A", and the later
  // save under the other letter case has not replaced its name.
  expect(retrieveTableDescriptions(['b', 'c', 'a'])).toEqual([
    { PrimaryKey: 'B' },
    { PrimaryKey: 'A', Name: 'first' },
  ]);
});

test('tabs are kept for each level', () => {
  expect(TabLevelLocalStorage.getPrevTabValue()).toBe('');
  TabLevelLocalStorage.addTabLevel();
  TabLevelLocalStorage.addTabLevel();
  TabLevelLocalStorage.setTabValue('material');
  expect([TabLevelLocalStorage.getTabLevel(), TabLevelLocalStorage.getPrevTabValue()]).toEqual([
    2,
    'material',
  ]);
});

test('the hidden warning is stored bare', () => {
  CRMUserLocalStorage.hideZeroWarning(true);
  // The raw entry is pinned too: a plain 1, neither `true` nor a quoted text.
  expect(localStorage.getItem('hideAllowZeroWarning')).toBe('1');
  expect(CRMUserLocalStorage.isZeroWarningHidden()).toBe(true);
});

test('the own warehouses are chosen from the start, and ticking twice changes nothing', () => {
  const { VanWarehouse, ReferenceWarehouse, ItemMaster } = WarehouseType;
  const { updateWarehousesChecked, getFilteredWarehousesChecked } = WarehouseSettingsLocalStorage;
  updateWarehousesChecked(ItemMaster, true);
  // The second tick must not add a duplicate, or the list below would hold `ItemMaster` twice.
  updateWarehousesChecked(ItemMaster, true);
  expect(getFilteredWarehousesChecked()).toEqual([VanWarehouse, ReferenceWarehouse, ItemMaster]);
  updateWarehousesChecked(ItemMaster, false);
  expect(getFilteredWarehousesChecked()).toEqual([VanWarehouse, ReferenceWarehouse]);
});

test('credentials lie in the protected store only', async () => {
  const secrets = new Map<string, string>();
  setEnvironment({
    secrets: {
      // A `Map` gives undefined for an unknown key, whereas this store answers null.
      get: (key) => secrets.get(key) ?? null,
      set: async (key, value) => void secrets.set(key, value),
      remove: async (key) => void secrets.delete(key),
    },
  });
  await UserLocalStorage.authToken.set('Basic abc');
  UserLocalStorage.setImpersonatedUser('tina@example.com');
  expect(UserLocalStorage.authToken.get()).toBe('Basic abc');
  // Compares the whole of `localStorage`, so a token written there under whatever key would fail
  // the test. The impersonated user is kept only up to the "@".
  expect({ ...localStorage }).toEqual({ KEY_IMPERSONATED_USER: 'tina' });
  // Setting null removes the entry instead of storing an empty one, hence the size of 0.
  await UserLocalStorage.authToken.set(null);
  expect(secrets.size).toBe(0);
});
