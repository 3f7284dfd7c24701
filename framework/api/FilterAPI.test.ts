/*
 * Checks how list cards are built, read back and changed. The first test feeds a handmade layout
 * straight to the card builder. The other two share a helper that starts a test server's agenda
 * list and reads it through FilterAPI, online or offline; they read online first, since the later
 * steps compare with those cards.
 */
import { expect, test } from 'vitest';
import { TableIDs } from '../common/constants';
import type { FilterColumn, FilterLayoutResponse } from '../common/records/lists';
import { startWork } from '../services/testing/work';
import { toCard } from './filters/listCards';

/**
 * Gives a visible plain column; a test names only its place and what differs, as the spread at the
 * end overrides the defaults.
 */
const column = (
  ColumnName: string,
  CardViewIndex: number,
  more: Partial<FilterColumn> = {},
): FilterColumn => ({
  ColumnName,
  CardViewIndex,
  ColumnOrder: 1,
  Caption: '',
  Hidden: 0,
  Visible: 1,
  FilterFieldType: 1,
  CodeGroupID: null,
  DBDescriptionColumn: null,
  Format: null,
  TableID: '',
  ChildFilterParameter: null,
  ...more,
});
const layout = (
  ColumnList: FilterColumn[],
  MainTableID: string = TableIDs.Account,
): FilterLayoutResponse => ({
  ColumnList,
  MainTableID,
  FilterGroupID: 'LIST',
  RowLink: null,
  RowAction: 0,
});

// Place 0 makes the heading and later places the detail, so Zip at 1 comes before City at 2
// although it is listed after it. The null Name2 adds no separator, and the column at -1 stays out
// of the texts.
test('a card has its texts in the order of their places, without gaps', () => {
  const columns = [
    column('A.City', 2),
    column('A.Zip', 1),
    column('A.Name1', 0),
    column('A.Name2', 0),
    column('A.Key', -1),
    column('A.Secret', 3, { Hidden: 1 }),
    column('A.Type', 4, { CodeGroupID: 'types' }),
  ];
  // "T1" differs in case from the key "t1" of its code group and must still become "Garage".
  const values = {
    'A.City': 'Ulm',
    'A.Zip': '89',
    'A.Name1': 'Ann',
    'A.Name2': null,
    'A.Key': 'K',
    'A.Type': 'T1',
  };
  const codes = { types: [{ PrimaryKey: 't1', Description: 'Garage' }] };
  expect(toCard(layout(columns), values, codes)).toEqual({
    CardHeading: 'Ann',
    CardDetail: '89, Ulm, Garage',
    CardDetailExtraline: '',
    RawContent: values,
  });
});

/**
 * The static data is loaded before the layout is asked for, and FilterAPI is imported only once
 * the work has started.
 */
async function agenda() {
  const work = await startWork();
  await work.zelk.staticData.loadOrUpdate();
  const { agenda } = await import('tavrin-server/data/lists/agenda');
  const { FilterAPI } = await import('./FilterAPI');
  const { layout, subFilter, codeGroups } = await FilterAPI.getFilterLayoutAndMetaData(agenda.id);
  const request = { filterGroupId: agenda.id, filterId: subFilter.SubFilterList[0]?.FilterID ?? null };
  const params = { P8: new Date(work.device.now).toISOString() };
  // Everything but the network flag is fixed, so two reads differ in nothing else that is passed.
  const read = (isOnline: boolean) =>
    FilterAPI.getFilterListContents({ request, params, layout, codeGroups, isOnline });
  return { ...work, FilterAPI, layout, subFilter, read, list: agenda.id };
}

test('a list that was read can be read without a network, but for what was deleted here', async () => {
  const { device, read } = await agenda();
  const { DeletedItemsLocalStorage } = await import('../common/storage/DeletedItemsLocalStorage');
  const cards = await read(true);
  expect(cards.length).toBeGreaterThan(2);
  expect(cards[0]?.CardHeading).not.toBe('');
  // The first card is marked as deleted, so the offline answer has to be the rest in the same
  // order. The check for more than two cards keeps that comparison from passing on empty lists.
  DeletedItemsLocalStorage.add(cards[0]?.PrimaryKey ?? '');
  device.setConnection('none');
  const keys = (await read(false)).map(({ PrimaryKey }) => PrimaryKey);
  expect(keys).toEqual(cards.slice(1).map(({ PrimaryKey }) => PrimaryKey));
});

test('a saved record changes its card and keeps what the record does not tell', async () => {
  const { device, read, FilterAPI, layout, subFilter, list } = await agenda();
  const [card] = await read(true);
  await device.advance();
  // Takes the first column of the ServiceAssignment table and splits its name at the dot, since a
  // saved record has table and field apart.
  const name = layout.ColumnList.find(({ ColumnName }) =>
    ColumnName.startsWith('ServiceAssignment.'),
  )?.ColumnName;
  const [tableName = '', field = ''] = name?.split('.') ?? [];
  // The record holds just its key and one field, so whatever else the stored row contains must
  // come from the card read before.
  const values = { PrimaryKey: card?.PrimaryKey, [field]: 'Changed' };
  await FilterAPI.insertFilterRow(
    { tableName, values },
    { layout, filterIDs: subFilter, filterGroupID: list },
  );

  const { LocalCache } = await import('../common/cache/LocalCache');
  const [stored] = await LocalCache.getFilterItem(card?.PrimaryKey ?? '', { filterGroupID: list });
  expect(stored?.rawContent).toEqual({ ...card?.RawContent, [`${tableName}.${field}`]: 'Changed' });
});
