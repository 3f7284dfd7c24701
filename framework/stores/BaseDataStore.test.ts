/*
 * Tests the store of the browse screens through its actions and getters, and the list queries
 * against a real database. The store tests dispatch what a fetch or a reload would report and look
 * at the events and the state that follow. The query test fills small tables whose rows each stand
 * for a special case, and compares the keys found, order included.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { setTexts } from '../common/facts/texts';
import type { StartMenuEntry } from '../common/records/session';
import { createDevice } from '../core/testing/device';
import { BaseDataStore } from './BaseDataStore';
import { listQuery } from './basedata/listQueries';
import { NavigationStore } from './NavigationStore';

/**
 * Opens a browse screen as the start menu would; the store derives its current type from this
 * entry.
 */
const open = (description: string) =>
  NavigationStore.setSelectedStartMenu({
    '@attributes': { type: 'basedata', name: '', description },
    filter: { '@attributes': {} },
  } as StartMenuEntry);

// The stores are single instances shared by the tests, so state and open screen are set back
// before each one.
beforeEach(() => {
  BaseDataStore.clearAll();
  open('CUSTOMER');
});

it('rows that arrive after the user has gone on are not shown as those of the new screen', () => {
  const shown = vi.fn();
  BaseDataStore.addListener('SELECTQUERY_FETCHED', shown);
  open('EQUIPMENT');
  // CUSTOMER is no longer open, so its row must not reach the listener. The EQUIPMENT answer below
  // does, even with no rows.
  dispatch('FETCH_SELECTQUERY_DONE', { baseDataType: 'CUSTOMER', pageNumber: 1, queryData: [{}] });
  expect(shown).not.toHaveBeenCalled();
  dispatch('FETCH_SELECTQUERY_DONE', { baseDataType: 'EQUIPMENT', pageNumber: 1, queryData: [] });
  expect(shown).toHaveBeenCalledWith({ pageNumber: 1, queryData: [] });
});

it('a reload is named while it runs, and done until the list is read again', () => {
  const failed = vi.fn();
  BaseDataStore.addListener('RELOAD_BASEDATA_FAILED', failed);
  dispatch('RELOAD_TABLEDATA', { baseDataType: 'CUSTOMER', tableIDs: [] });
  expect(BaseDataStore.getDLInProgressBaseDataStringKey()).toBe('Navigation_Customers');
  expect(BaseDataStore.isDownloadingTable()).toBe(true);
  dispatch('RELOAD_TABLEDATA_DONE', { baseDataType: 'CUSTOMER' });
  expect(BaseDataStore.isDownloadingTable()).toBe(false);
  expect(BaseDataStore.getReloadStatus('CUSTOMER')).toBe('DONE');
  // Reading the list ends the DONE status. This works because CUSTOMER is the open screen; an
  // answer for another one would be dropped before that.
  dispatch('FETCH_SELECTQUERY_DONE', { baseDataType: 'CUSTOMER', pageNumber: 1, queryData: [] });
  expect(BaseDataStore.getReloadStatus('CUSTOMER')).toBe('NONE');

  dispatch('RELOAD_TABLEDATA_FAILED', { baseDataType: 'CUSTOMER', error: new Error('Offline') });
  // Without an error the message falls back to the name of the action.
  dispatch('RELOAD_TABLEDATA_FAILED', { baseDataType: 'CUSTOMER' });
  expect(failed.mock.calls).toEqual([
    [{ message: 'Offline', baseDataType: 'CUSTOMER' }],
    [{ message: 'RELOAD_TABLEDATA_FAILED', baseDataType: 'CUSTOMER' }],
  ]);
});

it('only lists of deferred tables wait for them', () => {
  // This is the Product table, which VAN_INVENTORY needs and CUSTOMER does not. It is sent in
  // lower case to show that the ids are compared without regard to case.
  const product = BaseDataStore.getRelatedEntityTableIDs('VAN_INVENTORY')[0] ?? '';
  dispatch('FETCH_DEFERRED_BASEDATA', { tableIDs: [product.toLowerCase()] });
  expect(BaseDataStore.isFetchingDeferredBaseData('VAN_INVENTORY')).toBe(true);
  expect(BaseDataStore.isFetchingDeferredBaseData('CUSTOMER')).toBe(false);
});

it('the lists find what their rows show', async () => {
  const device = await createDevice();
  const { select, database } = await device.start(async () => ({
    ...(await import('../core/staticData/selectStatement')),
    ...(await import('../core/database/database')),
  }));
  // Gives the statements for one table: its creation, then one insert for each row. The first
  // value of a row is its PrimaryKey.
  const table = (name: string, columns: string, ...rows: string[]) => [
    { sql: `CREATE TABLE NewBasedata_${name}(PrimaryKey PRIMARY KEY, ${columns})` },
    ...rows.map((row) => ({ sql: `INSERT INTO NewBasedata_${name} VALUES(${row})` })),
  ];
  // The rows carry the edge cases: p1 lies in warehouse VAN twice, e2 has no product, e3 names one
  // that does not exist, and e4 writes p1 in upper case.
  await database().batch([
    ...table(
      'Account',
      'AccountNumber, Name1, City, ZipCode',
      "'a1', '100', 'north 100%', 'Oslo', '0150'",
      "'a2', '200', 'East_1', NULL, '0001'",
      "'a3', '300', 'West', 'Oslo', NULL",
      "'a4', '400', 'MÜLLER AG', 'Köln', NULL",
    ),
    ...table('Product', 'ProductNo, ProductGroupID', "'p1', 'SEAL', 'g1'", "'p2', 'PUMP', NULL"),
    ...table(
      'ProductDescription',
      'ProductID, LanguageID, ProductName, ProductDescription',
      "'d1', 'p1', 'en', 'Seal', '12 mm'",
      "'d2', 'p1', 'de', 'Dichtung', '12 mm'",
    ),
    ...table('ProductGroup', 'ProductGroupNo, ItemCategory', "'g1', 'PARTS', 'Spare'"),
    ...table(
      'ProductWarehouse',
      'ProductID, WarehouseID',
      "1, 'p1', 'VAN'",
      "2, 'p1', 'VAN'",
      "3, 'p2', 'MAIN'",
    ),
    ...table(
      'Equipment',
      'ProductID, SerialNumber, ModelDescription, City, Status',
      "'e1', 'p2', '7', 'P', 'Oslo', 20",
      "'e2', NULL, '1', 'PU', 'Oslo', 20",
      "'e3', 'gone', '2', 'P', 'Oslo', 20",
      "'e4', 'P1', '3', 'P', 'Oslo', 20",
    ),
  ]);
  const found = async (...list: Parameters<typeof listQuery>) => {
    const { sql, values } = listQuery(...list);
    return (await select(sql, values)).map((row) => row.PrimaryKey);
  };

  // Ordered by Name1 without regard to case: by character codes "north" would come after "West".
  expect(await found('CUSTOMER', '')).toEqual(['a2', 'a4', 'a1', 'a3']);
  // Case is ignored beyond ASCII too, which SQLite's own LIKE does not do by default.
  expect(await found('CUSTOMER', 'müller')).toEqual(['a4']);
  // The words may stand in any order and in different columns: AG in the name, 400 in the number,
  // KÖ in the city.
  expect(await found('CUSTOMER', 'ag 400 KÖ')).toEqual(['a4']);
  expect(await found('CUSTOMER', ' oslo')).toEqual(['a1', 'a3']);
  expect(await found('CUSTOMER', 'oslo 0')).toEqual(['a1', 'a3']); // the words as they stand, and then in any place
  // The percent sign is taken literally. As a wildcard it would find all four accounts, since each
  // number contains a 0.
  expect(await found('CUSTOMER', '0%')).toEqual(['a1']);
  // "East_1" contains t_1 but no quote, so nothing is found, and the quote does not break the
  // statement.
  expect(await found('CUSTOMER', "t_1'")).toEqual([]);
  expect(await found('EQUIPMENT', 'pump 7')).toEqual(['e1']);
  // e2 matches by its own ModelDescription, e1 by the product number PUMP.
  expect(await found('EQUIPMENT', 'pu')).toEqual(['e2', 'e1']);
  // Equipment whose product is found comes first, PUMP before SEAL; e2 and e3 follow but are not
  // lost.
  expect(await found('EQUIPMENT', '')).toEqual(['e1', 'e4', 'e2', 'e3']);
  // The rows hold just the number 20; the search finds them by the text that the user sees for it.
  setTexts([{ KeyValue: 'EquipmentStatus_20', Description: 'Ready' }]);
  expect(await found('EQUIPMENT', 'ready')).toEqual(['e1', 'e4', 'e2', 'e3']);
  expect(await found('EQUIPMENT', '7 ready')).toEqual(['e1']);
  // p1 is listed once despite its two warehouse rows, and "van" matches "VAN".
  expect(await found('VAN_INVENTORY', '', { WarehouseID: 'van' })).toEqual(['p1']);
  // The German name is found only when the user's language is German.
  expect(await found('VAN_INVENTORY', 'dicht', { WarehouseID: 'van', LanguageID: 'de' })).toEqual(['p1']);
  expect(await found('VAN_INVENTORY', 'dicht', { WarehouseID: 'van', LanguageID: 'en' })).toEqual([]);
  // Without a user there is no warehouse, and so the list is empty rather than showing all stock.
  expect(await found('VAN_INVENTORY', '')).toEqual([]);
});

it('a page that has rows gets one bookmark, and a new search forgets them', () => {
  const answer = (pageNumber: number, ...names: string[]) =>
    dispatch('FETCH_SELECTQUERY_DONE', {
      baseDataType: 'CUSTOMER',
      pageNumber,
      queryData: names.map((Name1) => ({ Name1 })),
    });
  // Page 1 keeps the bookmark of its first answer, Abel to Cole; the shorter second answer does
  // not change it, and page 2 has no rows to mark.
  answer(1, 'Abel', 'Berg', 'Cole');
  answer(1, 'Abel');
  answer(2);
  expect(BaseDataStore.getPageBookmarks('CUSTOMER')).toEqual([
    { startString: 'Abel', endString: 'Cole', pageNumber: 1 },
  ]);
  dispatch('FILTER_BASEDATA_LIST_CONTENT', { filterString: 'b' });
  expect(BaseDataStore.getPageBookmarks('CUSTOMER')).toEqual([]);
});
