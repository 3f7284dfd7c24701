/*
 * Checks how server-defined lists turn rows into values, card texts, states, an order and map
 * addresses. `list` builds a layout and a matching row from one object of values, and most tests
 * hand that pair to `FilterUtils` or `MapUtils`. No string table is loaded, so the expected labels
 * are English fallbacks or bare keys. The user names and the clock that are set here are shared
 * state and stay set for the tests that run later.
 */
import { expect, test } from 'vitest';
import { setEnvironment } from '../../core/environment';
import { names } from '../facts/names';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import { FilterUtils } from './FilterUtils';
import { MapUtils } from './MapUtils';
import { sortByConvertedColumn } from './sortKeys';

/** A list with these columns, and a row with these values. */
function list(values: Record<string, unknown>, more: Partial<FilterLayoutResponse> = {}) {
  // The order of the keys decides everything: the first column gets `ColumnOrder` 1,
  // `CardViewIndex` 0 and the parameter P0, the later ones get no parameter. The caption is what
  // follows the dot, so 'ServiceLine.Qty' is captioned 'Qty'.
  const columns = Object.keys(values).map((ColumnName, i) => ({
    ColumnName,
    ColumnOrder: i + 1,
    CardViewIndex: i,
    Caption: ColumnName.split('.')[1],
    ChildFilterParameter: i ? null : 'P0',
  }));
  const layout = {
    MainTableID: '',
    RowLink: null,
    ColumnList: columns,
    ...more,
  } as unknown as FilterLayoutResponse;
  // The cells get the same numbers as the columns and are then reversed, so code that paired cells
  // with columns by their position would fail these tests.
  const cells = Object.values(values).map((Value, i) => ({ ColumnOrder: i + 1, PrimaryKey: null, Value }));
  return { layout, row: { PrimaryKey: 'k', Row: cells.reverse() } as FilterRow };
}

test('values are found by the column order, whatever the order of the cells', () => {
  const { layout, row } = list({ 'ServiceOrderHead.OrderNumber': 'W1', 'ServiceLine.Qty': 0 });
  // A stored 0 has to come back as 0, while a column that the layout lacks gives null.
  expect(FilterUtils.getValueFromFilterRow(layout, row, 'ServiceLine.Qty')).toBe(0);
  expect(FilterUtils.getValueFromFilterRow(layout, row, 'ServiceLine.Remark')).toBeNull();
  expect(FilterUtils.convertFilterToJsonData(layout, row)).toEqual({
    ServiceOrderHead_OrderNumber: 'W1',
    ServiceLine_Qty: 0,
  });
  // Months count from 0, so this is noon UTC on 1 July 2026. The pattern for P8 takes days of June
  // and July, which leaves room for a value that lies before that moment.
  setEnvironment({ now: () => Date.UTC(2026, 6, 1, 12) });
  const params = { P0: 'W1', P8: expect.stringMatching(/^2026-0[67]-\d\dT/) };
  expect(FilterUtils.getChildFilterParameters(layout, row)).toEqual(params);
  // A row may also carry its values by names such as `ColumnOrder1`, without cells; the parameters
  // must come out the same.
  expect(FilterUtils.getChildFilterParameters(layout, { ColumnOrder1: 'W1' })).toEqual(params);
  // Two captions are within the limit of four, so they are named themselves; without a layout only
  // the list's name is left.
  expect(FilterUtils.getPlaceholderFromLayout(layout, 'Lines')).toBe('Search For OrderNumber And Qty');
  expect(FilterUtils.getPlaceholderFromLayout(null, 'Lines')).toBe('Search For Lines');
});

// The key is in upper case, as the lookup expects; the case below asks for 'u1' and still finds
// the name.
names.users = new Map([['U1', { FirstName: 'Mara', Surname: 'Lind' }]]);
/**
 * The first code is found by 'A' though its key is 'a', and shows its `GlobalCodeId` before the
 * description. The second has no such id and is inactive, so only its description appears, in
 * brackets.
 */
const codes = [
  { PrimaryKey: 'a', Description: 'Part missing', GlobalCodeId: 'R1' },
  { PrimaryKey: '2', Description: 'Old', Inactive: 1 },
];
// Each case holds the arguments of `cardViewTextConversion` in their order, then the expected
// text. The user's case passes codes as well, to show that the code group of users goes first.
// With 1.5 hours, 90 minutes are split into 1 hour and 30 minutes.
test.each<[string, unknown[], string]>([
  ['a code', ['T.ReasonCODE', 2, 'A', null, codes], 'R1 - Part missing'],
  ['an inactive code', ['T.ReasonCODE', 2, 2, null, codes], '(Old)'],
  ['a value without a code', ['T.ReasonCODE', 2, 'x', null, codes], 'x'],
  ['a code of an empty group', ['T.ReasonCODE', 2, 'x', null, []], ''],
  ['a user', ['T.UserID', 6, 'u1', null, codes, '', '58C0D341-131D-4DA7-9AD5-1D4E98DC6D62'], 'Mara Lind'],
  ['a status', ['AssignmentStatus', 2, 145, { 145: 'WorkStarted' }], 'WorkStarted'],
  ['hours', ['ServiceAssignmentReportedTime.LaborRunTimeHrs', 8, 1.5], '1 Label_hours 30 Label_minutes'],
  ['no hours', ['ServiceAssignmentReportedTime.LaborRunTimeHrs', 8, 0], ''],
  ['a quantity', ['Quantity', 2, 3, null, null, 'Ordered'], 'Ordered : 3'],
  ['no line number', ['ServiceLine.ServiceLineNumber', 2, null], '0'],
  ['no', ['T.Flag', 7, 0], 'No'],
  ['no number', ['T.Price', 8, 'abc'], '0'],
  ['no date', ['T.StartDATE', 4, null], ''],
  ['nothing', ['T.Text', 2, undefined], ''],
])('the card text of %s', (_, args, text) => {
  expect(
    FilterUtils.cardViewTextConversion(...(args as Parameters<typeof FilterUtils.cardViewTextConversion>)),
  ).toBe(text);
});

const material = { RowLink: 'Material' };
/**
 * Puts the status of a request into the row as a column. A null status still leaves the column in
 * the layout, which the last cases tell apart from a list without it.
 */
const request = (RequestStatus: unknown, more: object = {}) => ({
  'ORREXRequestTable.RequestStatus': RequestStatus,
  ...more,
});
// Each case gives the row's values, what the row has besides, what the layout has besides, and the
// part of the state that must match. Among the material lines, the same request status 3 gives
// 'notsync' with line number 0 and 'success' with number 4 and line status 20. After a successful
// sync, 'processing' is expected only where the request column exists.
test.each<[Record<string, unknown>, Partial<FilterRow>, Partial<FilterLayoutResponse>, object]>([
  [{}, { CacheStatus: 'CACHED_NEW' }, {}, { status: 'cached-new', updateStatusMessage: 'New draft' }],
  [
    {},
    { CacheStatus: 'CACHED_NEW', IsToBeHandedIn: true },
    {},
    { status: 'cached', updateStatusMessage: 'To be handed in once it is sent' },
  ],
  [
    {},
    { CacheStatus: 'CACHED_NEW', AutomaticTime: 'RUNNING' },
    {},
    { updateStatusMessage: 'Time is running' },
  ],
  [
    {},
    { CacheStatus: 'CACHED_NEW', AutomaticTime: 'ENDED', IsToBeHandedIn: true },
    {},
    { updateStatusMessage: 'Handed in when the work ends' },
  ],
  [
    {},
    { CacheStatus: 'QM_SYNC_STOPPED_SINCE_ERROR', ErrorMsg: 'No stock' },
    {},
    { updateStatusMessage: 'No stock' },
  ],
  [
    {},
    { CacheStatus: 'QM_SYNC_STOPPED_SINCE_TIMEOUT', ErrorMsg: 'poll' },
    {},
    { status: 'error', submessage: 'poll', updateStatusMessage: expect.stringContaining('Encountered') },
  ],
  [request(1), {}, {}, { status: 'sending' }],
  [request('3', { 'ServiceLine.ServiceLineNumber': 0 }), {}, material, { status: 'notsync' }],
  [
    request(3, { 'ServiceLine.ServiceLineNumber': 4, 'ServiceLine.LineStatus': 20 }),
    {},
    material,
    { status: 'success' },
  ],
  [request(3, { 'PurchaseOrderLine.InternalStatus': 10 }), {}, {}, { status: 'notsync' }],
  [request(null), {}, {}, { status: 'none' }],
  [request(null), { CacheStatus: 'QM_SYNC_WITH_SUCCESS' }, {}, { status: 'processing' }],
  [{}, { CacheStatus: 'QM_SYNC_WITH_SUCCESS' }, {}, { status: 'none' }],
])('the state of a row: %o %o', (values, ofRow, ofLayout, expected) => {
  const { layout, row } = list(values, ofLayout);
  // Only the fields that a case names are compared, so a case may leave out the status or the
  // message.
  expect(FilterUtils.getTransactionStatusInfo(layout, { ...row, ...ofRow })).toMatchObject(expected);
});

test('amounts are sorted by their size, and rows without one come last in either order', () => {
  // Sorted as text, 10.25 and 10.5 would come before 9. By size the order is 9, 10.25, 10.5, which
  // are the ids 4, 0, 2. The ids 1 and 3 have no amount and keep their own order at the end both
  // ways.
  const cards = [10.25, undefined, 10.5, null, 9].map((Qty, id) => ({ id, RawContent: { 'T.Qty': Qty } }));
  const keyed = FilterUtils.getFilterByConvertedColumnV2(cards, 'T.Qty', 2);
  const ids = (isDescending: boolean) => sortByConvertedColumn(keyed, isDescending).map(({ id }) => id);
  expect(ids(false)).toEqual([4, 0, 2, 1, 3]);
  expect(ids(true)).toEqual([2, 0, 4, 1, 3]);
});

test("an equipment without a place of its own stands at its account's", () => {
  // The blank address of the equipment makes the account's count. The city is trimmed, the text
  // 'null' is dropped as a state, the zip code has no column, and 'de' finds the country 'DE'.
  const { layout, row } = list({
    'EquipmentLocation.Address': ' ',
    'AccountAddress.Address': 'Kai 3',
    'AccountAddress.City': ' Ulm ',
    'AccountAddress.State': 'null',
    'AccountAddress.CountryCODE': 'de',
  });
  const countries = [{ PrimaryKey: 'DE', Description: 'Germany' }];
  expect(MapUtils.setMapAddressFilterList('EquipmentLocation', layout, row, countries)).toBe(
    'Kai 3, Ulm, Germany',
  );
  // The group is taken as the table's name, and no column here begins with 'Account.', so there is
  // no address to give.
  expect(MapUtils.setMapAddressFilterList('Account', layout, row, countries)).toBeNull();
});
