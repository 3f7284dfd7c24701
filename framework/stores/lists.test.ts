/*
 * Drives the stores of lists, details, edits and validation by dispatching actions, then reads the
 * outcome through their getters. Nothing is awaited, so an action has to take effect before
 * dispatch returns. The stores are shared modules that are not reset between the tests, so what
 * one test dispatches is still there for the next.
 */
import { expect, test } from 'vitest';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { FilterGroupMetadata, FilterLayoutResponse, LayoutAndContent } from '../common/records/lists';
import { DetailDataStore } from './DetailDataStore';
import { EditableFilterStore } from './EditableFilterStore';
import { FieldValidationStore } from './FieldValidationStore';
import type { ListCard } from './FilterListState';
import { FilterListStoreV2 } from './FilterListStoreV2';

// The number shown does not tell whether the end is reached: 45 and 60 paged rows both show 30,
// but only 45 count as the end. Without paging, the same 45 rows do not.
test.each([
  [20, 1, { shown: 20, isEndOfContent: false }],
  [45, 1, { shown: 30, isEndOfContent: true }],
  [60, 1, { shown: 30, isEndOfContent: false }],
  [45, 0, { shown: 30, isEndOfContent: false }],
] as const)('%i rows with paging %i', (count, UsePaging, expected) => {
  const subFilter: FilterGroupMetadata = {
    FilterGroupID: 'list',
    MainTableID: '',
    UsePaging,
    SubFilterList: [],
  };
  const layout = {} as FilterLayoutResponse;
  // The group is spelled "LIST" here, "List" in the fetch and "list" in the query, so the case
  // passes only if the spelling of the ID does not matter.
  dispatch('SUBFILTER_METADATA_FETCH_SUCCESSFUL', {
    filterGroupId: 'LIST',
    layout,
    subFilter,
    codeGroup: {},
  });
  const Content = Array.from({ length: count }, (_, index) => ({ PrimaryKey: `${index}` }) as ListCard);
  dispatch('FILTER_FETCH_SUCCESSFUL', { FilterGroupID: 'List', ParentID: null, Content });
  const { displayedContent, isEndOfContent } = FilterListStoreV2.currentState('list');
  expect({ shown: displayedContent.length, isEndOfContent }).toEqual(expected);
});

test('a late answer reaches the record that it is about', () => {
  const row = (PrimaryKey: string, RowLink = 'old') =>
    ({
      Layout: { RowLink },
      Content: { FilterRow: [{ PrimaryKey, Row: [] }] },
    }) as unknown as LayoutAndContent;
  for (const primaryKey of ['a', 'b'])
    dispatch('OPEN_AGENDA_DETAIL', { primaryKey, mergedFilter: row(primaryKey), codeIds: [] });
  // Record b was opened last and lies on top, so this answer is for the covered record a, whose
  // key must match in spite of its capital.
  dispatch('UPDATE_FILTER_DONE', row('A', 'new'));
  dispatch('UPDATE_FILTER_DONE', row('closed', 'new'));
  // An answer without content must leave b as it was.
  dispatch('UPDATE_FILTER_DONE', { ...row('b'), Content: null });
  expect(DetailDataStore.getData().mergedFilter).toEqual(row('b'));
  dispatch('CLOSE_AGENDA_DETAIL');
  expect(DetailDataStore.getData().mergedFilter).toEqual(row('A', 'new'));
  dispatch('CLOSE_AGENDA_DETAIL');
  expect(DetailDataStore.getData().isTempData).toBe(true);
});

test('two inputs of one row are both kept, until they are saved', () => {
  const report = { primaryKey: 'row', rowLink: 'Expense' };
  dispatch('ON_LIST_ITEM_CHANGED', { ...report, editableColumn: 'ServiceLine.UsedQty', reportValue: 2 });
  dispatch('ON_LIST_ITEM_CHANGED', { ...report, editableColumn: 'ServiceLine.SalesPrice', reportValue: 9 });
  expect(EditableFilterStore.getEditedItems().row?.reportValues).toEqual({
    'ServiceLine.UsedQty': 2,
    'ServiceLine.SalesPrice': 9,
  });
  dispatch('UPDATING_ITEMS_DONE');
  expect(EditableFilterStore.getEditedItems()).toEqual({});
});

test('errors are listed in the order of the form, one for each column', () => {
  const add = (columnName: string, index?: number) =>
    dispatch('ADD_FIELD_WITH_ERROR', { label: '', errorMessage: '', columnName, index });
  // Column c comes twice, and its later index 0 must replace 3, which moves it ahead of a and b.
  // The entry without an index goes last.
  for (const [name, index] of [['last'], ['c', 3], ['a', 1], ['b', 2], ['c', 0]] as [string, number?][])
    add(name, index);
  expect(FieldValidationStore.getFieldWithErrors().map(({ columnName }) => columnName)).toEqual([
    'c',
    'a',
    'b',
    'last',
  ]);
});
