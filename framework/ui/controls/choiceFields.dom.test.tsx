/*
 * Draws the choice controls in a test document and operates them as a user would, against one
 * application that is started once and shared by the tests. A record is put in place by a
 * dispatched action; then the helpers open a list, search it and choose, and wait for the reads
 * that follow. What a control reports for its own column is heard through `shown`, while the
 * further columns that a pick fills are gathered in `linked`. The tests compare both with the text
 * of the field, the options and the announcement.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { account, product, warehouse } from 'tavrin-server/data/keys';
import { languages, referenceWarehouse } from 'tavrin-server/data/people';
import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { atWork } from '../../actions/testing/atWork';
import { HuxTableIDs } from '../../common/constants';
import type { EntityMap } from '../../common/records/uploads';
import type { ColumnUpdate } from '../kit/fields/fieldTypes';
import { field, fieldText, options, shown } from './testing/shown';

/** The controls on the demo's base data and a real cache. */
async function start() {
  const work = await atWork([], () => undefined);
  // The deferred base data is fetched to its end before a control is imported or drawn, so the
  // tests find filled tables.
  const { BaseDataActionCreator } = await import('../../actions/BaseDataActionCreator');
  await work.during(BaseDataActionCreator.fetchDeferredBaseData());
  return {
    ...work,
    ...(await import('./BrowseButtons')),
    ...(await import('./BrowseControl')),
    ...(await import('./ComboBoxControl')),
    ...(await import('./ReminderControl')),
    ...(await import('./SalesPersonResponsibleControl')),
    ...(await import('./SwitchComboBox')),
    ...(await import('../../actions/DetailActionCreator')),
  };
}
let app: Awaited<ReturnType<typeof start>>;
beforeAll(async () => {
  app = await start();
});

/**
 * One object for each call of the callback, from column name to value, so a test sees how often
 * columns were filled as well as with what.
 */
const linked: Record<string, unknown>[] = [];
const onSetValueOfCustomizedComboBox = (updates: readonly ColumnUpdate[]) =>
  linked.push(Object.fromEntries(updates.map(({ ColumnName, Value }) => [ColumnName, Value])));
// The array is emptied in place because the callback pushes into this very one. The loaded record
// and the stored parameters are not reset here, so a test whose result depends on them sets them
// itself.
afterEach(() => {
  cleanup();
  linked.length = 0;
  app.features.list = [];
  vi.restoreAllMocks();
});

/** Lets the reads end that a drawing has begun, and those that their answers begin. */
async function settle(): Promise<void> {
  // One turn is not enough: an answer can cause a new drawing, which begins the next read. Running
  // each turn inside `act` lets React apply the answers before the clock moves on.
  for (let turn = 0; turn < 3; turn++) await act(() => app.device.advance(300));
}
async function tap(element: Element): Promise<void> {
  fireEvent.click(element);
  await settle();
}
/** What is announced; the place for notices stands empty. */
const said = () =>
  screen
    .getAllByRole('status')
    .map(({ textContent }) => textContent)
    .join('');
const open = () => tap(screen.getByRole('combobox'));
/**
 * With a pattern several options may match, and the first is taken. `getAllByRole` throws when
 * there is none, so the cast cannot hide an undefined element.
 */
const choose = (name: string | RegExp) => tap(screen.getAllByRole('option', { name })[0] as Element);
const load = (entityData: EntityMap) => app.dispatch('FETCH_ALL_BASEDATA_ENTITY_DONE', { entityData });
/**
 * Leaving the box only searches, whereas Enter may also pick the row if it is the only match.
 * Tests that want to see the list must therefore leave out `isSubmitted`.
 */
async function search(value: string, isSubmitted = false): Promise<void> {
  fireEvent.change(screen.getByRole('searchbox'), { target: { value } });
  if (isSubmitted) fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Enter' });
  else fireEvent.blur(screen.getByRole('searchbox'));
  await settle();
}

/**
 * The rows are awkward on purpose: a blank one that must not be listed, a key '0' that is easily
 * mistaken for no value, `Inactive` both as number and as text, and an `EventParameter` that is
 * not valid JSON.
 */
const codeGroup = [
  { PrimaryKey: 'blank', GlobalCodeId: '', Description: '', Inactive: 0 },
  {
    PrimaryKey: '3',
    GlobalCodeId: 'W',
    Description: 'Wear',
    Inactive: 0,
    EventParameter: '{',
    Codegroupname: 'Cause',
  },
  { PrimaryKey: '0', GlobalCodeId: 'D', Description: 'Dirt', Inactive: '0' },
  { PrimaryKey: '9', GlobalCodeId: 'S', Description: 'Strike', Inactive: '1' },
];

test('a combo box offers the active codes, its favourites first, and shows a retired one in parentheses', async () => {
  const validateCodeEventDescription = vi.fn();
  const props = { controlName: 'T.Cause', codeGroup, value: 9, validateCodeEventDescription };
  const { heard } = shown(app.ComboBoxControl, { ...props, trigger: { columnToSet: 'T.Other' } });
  // The number 9 finds the key '9'. Its row is inactive, so it appears in parentheses here and is
  // absent from the options below.
  expect(fieldText()).toBe('(S - Strike)');
  await open();
  expect(options()).toEqual(['Nothing chosen', 'D - Dirt', 'W - Wear']);
  await choose('W - Wear');
  // The parameter '{' cannot be parsed, and the callback is expected to get null for it, still
  // with the group name of the row.
  expect(validateCodeEventDescription).toHaveBeenLastCalledWith(null, 'Cause');
  await open();
  // The pick has become a favourite: it moves above even the empty entry and is not repeated in
  // its old place.
  expect(options()).toEqual(['W - Wear', 'Nothing chosen', 'D - Dirt']);
  await choose('Nothing chosen');
  expect(heard).toEqual([
    ['T.Cause', '3'],
    ['T.Cause', null, { isTriggerColumnValueIsSetToNone: true }],
  ]);
});

test('Enter picks the only code that has all words, in any place', async () => {
  const codes = ['Oil leak', 'Oil is old', 'Worn seal', 'Noise', 'Rust', 'Dirt', 'No power', 'Frost'];
  const codeGroup = codes.map((Description, n) => ({
    PrimaryKey: `${n}`,
    GlobalCodeId: `C${n}`,
    Description,
  }));
  const { values } = shown(app.ComboBoxControl, { controlName: 'T.Cause', codeGroup });
  await open();
  // The order of the words and the trailing space don't matter. 'Oil is old' has only one of the
  // two words, which leaves 'Oil leak' with key '0', and that key must be reported like any other.
  await search('leak oil ', true);
  expect(values()).toEqual(['0']);
});

// For an ordinary column 0 means that nothing is chosen, although a row has the key '0'. For the
// status of miscellaneous costs the same 0 is a real code and finds 'Dirt'.
test.each([
  ['T.Cause', 3, 'W - Wear'],
  ['T.Cause', 0, ''],
  ['ServiceMiscCostLine.MiscCostStatus', 0, 'D - Dirt'],
])('%s read-only shows %s as "%s"', (controlName, value, text) => {
  shown(app.ComboBoxControl, { controlName, codeGroup, value, isReadOnly: true });
  expect(fieldText()).toBe(text);
});

// The last two columns are the texts without and with the feature. Under the first feature,
// `FlagField` 1 leaves the code alone and 2 the description. Under the second, the flag gets its
// text even for 0, for which the codes have no row.
test.each([
  ['CodeDisplayOptions', 'T.Cause', 1, 'W - Wear', 'W'],
  ['CodeDisplayOptions', 'T.Cause', 2, 'W - Wear', 'Wear'],
  ['DisplayShutdownFlagInAssignmentDetails', 'ServiceOrderHead.ShutdownFlag', 0, '', '0 - No'],
  ['DisplayShutdownFlagInAssignmentDetails', 'ServiceOrderHead.ShutdownFlag', 1, 'W - Wear', '1 - Yes'],
])('%s turns the text of %s %i from "%s" into "%s"', (FeatureID, controlName, value, ...texts) => {
  const codes = [1, 2].map((n) => ({
    PrimaryKey: `${n}`,
    GlobalCodeId: 'W',
    Description: 'Wear',
    FlagField: n,
  }));
  const textWith = (Enabled: boolean) => {
    // The earlier drawing has to go first, or two fields would stand in the document when the text
    // is read.
    cleanup();
    app.features.list = [{ FeatureID, Enabled }];
    shown(app.ComboBoxControl, { controlName, codeGroup: codes, value, isReadOnly: true });
    return fieldText();
  };
  expect([textWith(false), textWith(true)]).toEqual(texts);
});

test.each([
  [false, ''],
  [true, 'English'],
])("the other application asks the server for an account's terms: %s", async (Enabled, text) => {
  const { application } = await import('../../common/facts/application');
  const { DetailControlStore } = await import('../../stores/DetailControlStore');
  application.id = 'HUX';
  // The application's id is shared state that `afterEach` doesn't put back. Registered here, the
  // reset also runs when an expectation fails, and later tests see the usual application.
  onTestFinished(() => {
    application.id = 'VOKL';
  });
  vi.spyOn(DetailControlStore, 'getCurrentEntity').mockReturnValue(HuxTableIDs.KEY_MAINTABLE_ACCOUNT);
  app.features.list = [{ FeatureID: 'IntegrationOfAccountTermsAndAdressToK8', Enabled }];
  // No codes are handed over, so 'English' can only come from what the control looks up itself
  // once the feature is on.
  shown(app.ComboBoxControl, {
    controlName: 'AccountTerms.LanguageID',
    value: languages.english,
    isReadOnly: true,
  });
  await settle();
  expect(fieldText()).toBe(text);
});

// In the first case 'W' is the `GlobalCodeId` of the row with key '3', and the key is reported in
// its place. In the second the value is a key already, but a new record still has to hear of its
// default. The flag tells both from a pick by the user.
test.each([
  ['a language by its short code', { value: 'W', userDefinedData: { ColumnValue: 'CRMUser.LanguageID' } }],
  ['the default of a new record', { value: '3', hasDefaultValueForComboBox: 1, isNewEntity: true }],
])('%s is reported once, as an initial value', async (_, props) => {
  const { heard } = shown(app.ComboBoxControl, { controlName: 'T.Code', codeGroup, ...props });
  await settle();
  expect(heard).toEqual([['T.Code', '3', { isInitialValue: true }]]);
});

test('a reminder is chosen by its distance to the start', async () => {
  const start = Date.UTC(2026, 4, 12, 10);
  // The value is a moment in milliseconds and not a distance: 900,000 before the start reads as 15
  // minutes, and choosing one hour reports the start less 3,600,000.
  const { values } = shown(app.ReminderControl, {
    controlName: 'T.R',
    startDateValue: start,
    value: start - 900_000,
  });
  expect(fieldText()).toBe('15 Minutes');
  await open();
  await choose('1 hour');
  expect([values(), fieldText()]).toEqual([[start - 3_600_000], '1 hour']);
});

test('a switch combo box reads the table of the compared value, and fills or empties the linked columns', async () => {
  // The sources belong to `SetVal` by position: '!=' leaves Name alone, '=' takes City from the
  // column of the same name, and 'Address|City' joins two columns for Line.
  const userDefinedData = {
    Cmp: 'To.Source',
    Col: ['Address', 'City'],
    SetTbl: 'To',
    SetVal: ['Name', 'City', 'Line'],
    Switch: { 1: ['AccountAddress', 'AccountID=ServiceOrderHead.AccountID', '!=,=,Address|City'] },
  };
  // The record holds no `ServiceOrderHead`, so the filter on the account takes its value from
  // parameter P1.
  app.ParamLocalStorage.addParams({ P1: account(1) });
  // `Switch` has no entry for source 2. No table is selected, and the list is empty with a message
  // instead of failing.
  load({ To: { Source: 2, Name: 'x', City: 'y' } });
  const props = { controlName: 'To.Place', userDefinedData, onSetValueOfCustomizedComboBox };
  const { values } = shown(app.SwitchComboBox, props);
  await open();
  expect([options(), said()]).toEqual([[], 'There is nothing to choose here. Ask the office.']);
  fireEvent(screen.getByRole('dialog'), new Event('cancel'));
  load({ To: { Source: 1, Name: 'x', City: 'y' } });
  await open();
  // Descriptions are compared as text, which puts '12 Creamery Lane' before '2 Depot Road'.
  expect(options()).toEqual(['Nothing chosen', '12 Creamery Lane - Northgate', '2 Depot Road - Northgate']);
  await choose(/Depot/);
  // Line now differs from what the row gave. Picking the same place again changes nothing, and
  // choosing nothing empties only City, which still holds the row's value. The second time there
  // is nothing left to empty.
  load({ To: { Source: 1, Name: 'x', City: 'Northgate', Line: 'Typed since' } });
  for (const entry of [/Depot/, 'Nothing chosen', 'Nothing chosen']) {
    await open();
    await choose(entry);
  }
  expect(linked).toEqual([
    { 'To.City': 'Northgate', 'To.Line': '2 Depot Road Northgate' },
    { 'To.City': null },
  ]);

  cleanup();
  // A read-only field looks up the row for its text but must not fill columns, so the count stays
  // at two.
  shown(app.SwitchComboBox, { ...props, value: values()[0], isReadOnly: true });
  await settle();
  expect([fieldText(), linked.length]).toEqual(['2 Depot Road - Northgate', 2]);

  cleanup();
  load({ To: { Source: 1, Name: 'x', City: 'Typed here', Line: null } });
  // Nobody has picked this value of a new record, so its row fills the empty Line and leaves the
  // City that was typed.
  const { give } = shown(app.SwitchComboBox, { ...props, value: values()[0], isNewEntity: true });
  await settle();
  expect(linked.slice(2)).toEqual([{ 'To.Line': '2 Depot Road Northgate' }]);
  // With the value among the changes made here, the row counts as picked: when the value comes
  // back after null, City is overwritten too.
  app.DetailStore.updateDeltaEntityValueMap('To.Place', values()[0]);
  give({ value: null });
  give({ value: values()[0] });
  await settle();
  expect(linked.at(-1)).toEqual({ 'To.City': 'Northgate', 'To.Line': '2 Depot Road Northgate' });
});

test('a choice says that its table is still arriving, and has its entries once it is there', async () => {
  const { BaseDataDbService } = await import('../../services/basedata/BaseDataDbService');
  // The first read fails as for a table that does not exist yet. Together with the fetch announced
  // below, this must read as waiting and not as an empty list.
  const read = vi
    .spyOn(BaseDataDbService, 'fetchTableFromDb')
    .mockRejectedValueOnce(new Error('no such table'));
  app.dispatch('FETCH_DEFERRED_BASEDATA', { tableIDs: ['Place'] });
  load({ To: { Source: 1 } });
  const userDefinedData = { Cmp: 'To.Source', Col: 'Name', SetTbl: 'To', Switch: { 1: ['Place'] } };
  shown(app.SwitchComboBox, { controlName: 'To.Place', userDefinedData });
  await open();
  expect(said()).toBe('Fetching your data');
  // The answer has to be in place before the fetch is reported as done, since that report makes
  // the control read again.
  read.mockResolvedValue([{ PrimaryKey: 'p', Name: 'Depot' }]);
  act(() => app.dispatch('FETCH_DEFERRED_BASEDATA_DONE', undefined));
  await settle();
  expect(options()).toEqual(['Nothing chosen', 'Depot']);
});

/**
 * Products joined to their descriptions by `Product.PrimaryKey` and
 * `ProductDescription.ProductID`. Entries of `SetVal` name the column of the row first and the
 * column of the record to fill second. Tests spread this object and override single settings.
 */
const items = {
  controlName: 'Line.ProductID',
  onSetValueOfCustomizedComboBox,
  userDefinedData: {
    Tbl: ['Product', 'ProductDescription'],
    LeftJoin: [['PrimaryKey', 'ProductID']],
    Pk: 'Product.ProductID',
    Col: ['Product.ProductNo', 'ProductDescription.ProductName'],
    SetVal: ['Product.SalesPrice=Line.Price', 'Product.ProductNo=Line.No'],
    hasPrompt: 'true',
  },
};

test('a browse field pages, searches, picks the only row at Enter and offers it first from then on', async () => {
  load({ Line: { Price: 1, No: '' } });
  const { values } = shown(app.BrowseControl, items);
  await open();
  // The first page has ten options, counting the empty one.
  expect([options().length, options()[0]]).toEqual([10, 'Nothing chosen']);
  // Quotes, percent sign and dashes are looked for as plain characters. If they became part of the
  // query, this text would match all rows instead of none.
  await search("%' OR 1=1 --");
  expect([options(), said()]).toEqual([[], 'No matches found']);
  await search('seal shaft', true);
  expect([values(), fieldText()]).toEqual([[product(1)], 'SEAL-12 - Shaft seal']);
  expect(linked).toEqual([{ 'Line.Price': 18.5, 'Line.No': 'SEAL-12' }]);
  await open();
  expect(options().slice(0, 2)).toEqual(['SEAL-12 - Shaft seal', 'Nothing chosen']);
});

// Twenty rows don't fit on the first page, so the search must hold for the later ones as well. The
// five of the other case must not grow by scrolling.
test.each([
  ['washer 2', 5],
  ['washer spring', 20],
])(
  'on all its pages a browse field looks for "%s" in the same way, and finds %i rows',
  async (wanted, count) => {
    shown(app.BrowseControl, items);
    await open();
    await search(wanted);
    const list = document.querySelector('.tc-dropdown-menu') as Element;
    // The position is set by hand, and to a new value each time, before the scroll event is fired;
    // the reads it begins must end before the next one.
    for (const scrollTop of [1, 2, 3]) {
      list.scrollTop = scrollTop;
      fireEvent.scroll(list);
      await settle();
    }
    expect(options()).toHaveLength(count);
  },
);

test.each([
  ['changes nothing', false, []],
  ['takes over what a new record has proposed', true, [product(1)]],
])(
  'an item that is picked again %s, and leaves the price that was typed',
  async (_, isNewEntity, reported) => {
    // The row would set a price of 18.5. The typed 99 has to survive, whether the key is reported
    // again for a new record or not.
    load({ Line: { Price: 99, No: 'SEAL-12' } });
    const { values } = shown(app.BrowseControl, { ...items, value: product(1), isNewEntity });
    await settle();
    await open();
    await search('shaft seal', true);
    expect([values(), linked]).toEqual([reported, []]);
  },
);

test('a browse field finds rows by all that it shows of them, also those without the column that orders it', async () => {
  const Col = ['Equipment.AssetTag', 'Equipment.ModelDescription'];
  const userDefinedData = { Tbl: 'Equipment', Col, OrderBy: Col[0] };
  shown(app.BrowseControl, { ...items, userDefinedData });
  await open();
  await search('entrance');
  // The first row has no asset tag. It is still found by its description, shown without a
  // separator, and sorted to the front.
  expect(options()).toEqual(['Main entrance', 'TAG-0109 - Entrance of the emergency ward']);
});

// A scan picks by equality without regard to case, so 'seal-12' finds SEAL-12. 'SEAL-1' is only
// part of a number: nothing is picked, and the list opens with the rows that contain it.
test.each([
  ['the row that has it, though others contain it', 'seal-12', [product(1)], []],
  ['no row that only contains it', 'SEAL-1', [], ['SEAL-12 - Shaft seal']],
])('a scanned code picks %s', async (_, code, picked, offered) => {
  const scan = { text: code, format: 'Code128', cancelled: false } as const;
  vi.spyOn(await import('../kit/device'), 'scanCode').mockResolvedValue(scan);
  load({ Line: { Price: 1, No: '' } });
  const userDefinedData = { ...items.userDefinedData, barcodeEnabled: true };
  const { values } = shown(app.BrowseControl, { ...items, userDefinedData });
  await tap(screen.getByRole('button', { name: 'Scan barcode' }));
  expect([values(), options()]).toEqual([picked, offered]);
});

test('a browse field does without a column that its table lacks, and says so once', async () => {
  load({ Line: { Price: 1, No: '' } });
  const onFault = vi.fn();
  const Col = ['Product.Gone', 'Product.ProductNo'];
  // The missing column is named three times, for display, order and search, yet a single fault is
  // expected, and the field goes on with the product number.
  const userDefinedData = { ...items.userDefinedData, Col, OrderBy: 'Product.Gone', SearchCol: Col };
  const { values } = shown(app.BrowseControl, { ...items, userDefinedData, onFault, value: product(1) });
  await settle();
  expect(fieldText()).toBe('SEAL-12');
  await open();
  await search('BELT-40', true);
  expect([values().length, fieldText()]).toEqual([1, 'BELT-40']);
  expect(onFault.mock.calls).toEqual([['The field Line.ProductID names the missing column Product.Gone.']]);
});

test('a browse field names the missing column of a join', async () => {
  load({ Line: { Price: 1, No: '' } });
  const onFault = vi.fn();
  // The second name of a join pair belongs to the joined table, so the fault must name
  // `ProductDescription.Gone` and not a column of Product.
  const userDefinedData = { ...items.userDefinedData, LeftJoin: [['PrimaryKey', 'Gone']] };
  shown(app.BrowseControl, { ...items, userDefinedData, onFault });
  await settle();
  expect(onFault).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('ProductDescription.Gone'));
});

test('the row of an answered value fills only empty columns of a new record; one of a change here all; a declined item none', async () => {
  load({ Line: { Price: 0, No: '' } });
  shown(app.BrowseControl, { ...items, value: product(1) });
  await settle();
  expect(linked).toEqual([]); // somebody may have emptied them
  cleanup();
  // The key is matched without regard to case. Of the two columns only No is filled, because a
  // price of 0 counts as a value and not as empty.
  const { give } = shown(app.BrowseControl, {
    ...items,
    value: product(1).toLowerCase(),
    isNewEntity: true,
  });
  await settle();
  expect([fieldText(), linked]).toEqual(['SEAL-12 - Shaft seal', [{ 'Line.No': 'SEAL-12' }]]);
  give({ value: product(2) }); // the office has changed it
  await settle();
  // A value changed from outside is treated like the first one. The entry is taken off again so
  // that the positions checked below stay the same.
  expect(Object.keys(linked.pop() ?? {})).toEqual(['Line.No']);
  // Now the change counts as made here, and the row fills both columns, the price included.
  app.DetailStore.updateDeltaEntityValueMap('Line.ProductID', product(1));
  give({ value: product(1) });
  await settle();
  expect(linked[1]).toEqual({ 'Line.Price': 18.5, 'Line.No': 'SEAL-12' });
  // Declining the item gives the columns back what the record held before: the price 0, and null
  // for the empty text.
  app.DetailActionCreator.discardValuesAndNotProceed();
  expect(linked[2]).toEqual({ 'Line.Price': 0, 'Line.No': null });
});

test('of the rows of an item, a field shows the one that its list offers', async () => {
  load({ Line: { WarehouseID: referenceWarehouse } });
  // The join alone can give a product several rows, one for each warehouse. The filter has to
  // apply to the shown value as it does to the list, so that the stock is that of the line's own
  // warehouse.
  const userDefinedData = {
    Tbl: ['Product', 'ProductWarehouse'],
    LeftJoin: [['PrimaryKey', 'ProductID']],
    Ftr: 'ProductWarehouse.WarehouseID=Line.WarehouseID',
    Col: ['Product.ProductNo', 'ProductWarehouse.StockQuantity'],
  };
  shown(app.BrowseControl, { controlName: 'Line.ProductID', value: product(1), userDefinedData });
  await settle();
  expect(fieldText()).toBe('SEAL-12 - 9');
});

// Where the table is missing the raw value is shown, but where only the row is missing the field
// stays blank. In the last case the pattern's back reference demands the same text on both sides,
// as the second copy is joined to the same row.
test.each([
  [
    'a key that the table holds as text',
    6,
    { Tbl: 'AddressSource', Col: 'AddressSource.Name' },
    'Another address',
  ],
  ['a table that is not there', 'X-1', { Tbl: 'Nothing', Col: 'Nothing.Name' }, 'X-1'],
  ['a row that is not there', product(9999), { Tbl: 'Product', Col: 'Product.ProductNo' }, ''],
  [
    'a column of a second copy of its table',
    warehouse(1),
    {
      Tbl: 'Warehouse',
      Col: ['Twin.WarehouseIdentifier', 'Warehouse.WarehouseIdentifier'],
      SelfJoin: { LeftJoin: 'Warehouse', Alias: 'Twin', On: 'Twin.PrimaryKey=Warehouse.PrimaryKey' },
    },
    /^(\S+) - \1$/,
  ],
])('a read-only browse field with %s', async (_, value, userDefinedData, text) => {
  shown(app.BrowseControl, { controlName: 'T.C', value, userDefinedData, isReadOnly: true });
  await settle();
  expect(fieldText()).toEqual(typeof text === 'string' ? text : expect.stringMatching(text));
});

// The star depends on the value and not on the text: a key whose row cannot be found shows
// nothing, but the field is filled.
test.each([
  ['has a star while it is empty', null, true],
  ['has none when its row is not on the device', product(9999), false],
])('a required field that is only read %s', async (_, value, hasStar) => {
  const userDefinedData = { Tbl: 'Product', Col: 'Product.ProductNo' };
  shown(app.BrowseControl, {
    controlName: 'T.C',
    value,
    userDefinedData,
    isDisabled: true,
    isRequired: true,
  });
  await settle();
  expect(document.querySelector('label.required') !== null).toBe(hasStar);
});

test('a salesperson is shown by name, searched for, picked and cleared', async () => {
  // This observer does not call back, so nothing counts as scrolled into view and the list stays
  // at its first ten people.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe = vi.fn();
      disconnect = vi.fn();
    },
  );
  const props = {
    controlName: 'T.Seller',
    controlType: 0,
    value: 'awe',
    onSetValueOfCustomizedComboBox,
  } as const;
  shown(app.SalesPersonResponsibleControl, props);
  await settle();
  expect(field().textContent).toBe('awe - Anna Weiss');
  await open();
  expect(screen.getAllByRole('listitem')).toHaveLength(10);
  await search('carter');
  expect(screen.getAllByRole('listitem')).toHaveLength(1);
  await tap(screen.getByRole('button', { name: /Ben Carter/ }));
  await tap(screen.getByRole('button', { name: 'Clear Field' }));
  // The pick has closed the dialog and reports the key in capitals. Clearing reports an empty
  // text, not null as the combo boxes do.
  expect([screen.queryByRole('dialog'), linked]).toEqual([null, [{ 'T.Seller': 'BCA' }, { 'T.Seller': '' }]]);
});

// Without known rights no button is drawn and the callback is asked once. Known rights need no
// question, and a right that is left out, such as `canDelete` in the second case, hides its
// button.
test.each([
  [{ canBrowse: true, canDelete: true }, ['Open', 'Remove', 'Browse'], 0],
  [{ canBrowse: true }, ['Open', 'Browse'], 0],
  [undefined, [], 1],
])('a relation with the rights %o has the buttons %o', (rights, buttons, questions) => {
  const callback = vi.fn();
  const contact = { tableName: 'Contact', relEntityObject: { FirstName: 'Ines', Surname: 'Okafor' } };
  render(
    <app.BrowseButtons
      columnId="c"
      permission={{ c: rights }}
      overrideValue={{ c: contact }}
      callback={callback}
    />,
  );
  expect(said()).toBe('Ines Okafor');
  expect(screen.queryAllByRole('button').map(({ title }) => title)).toEqual(buttons);
  expect(callback).toHaveBeenCalledTimes(questions);
});
