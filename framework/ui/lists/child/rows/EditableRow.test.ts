/*
 * Drives `EditableRow` with rows built in memory: material lines, meter readings and costs.
 * `edited` turns plain column values into a layout, a shown row and a model, and the tests then
 * type into its inputs or begin the edit. The outcome is read partly from the model, as messages,
 * warnings and notes, and partly from `EditableFilterStore`, where the entries lie under the key
 * of the row. Two rows built with the same key therefore share their entries, which some tests use
 * to change a row between two edits. Features and entries are shared by the tests, so they are
 * reset before each one.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { type FeatureConstants, RowLinks, TableIDs } from '../../../../common/constants';
import { dispatch } from '../../../../common/dispatch/CommonDispatcher';
import { features } from '../../../../common/facts/features';
import type { DialogGroup } from '../../../../common/records/dialogs';
import type { CellChange, FilterRow } from '../../../../common/records/lists';
import { EditableFilterStore } from '../../../../stores/EditableFilterStore';
import { NumberOfDecimalsStore } from '../../../../stores/NumberOfDecimalsStore';
import { layoutOf, rowOf } from '../../testing/rows';
import { shownRows } from '../shownRows';
import { EditableRow } from './EditableRow';

/**
 * What a test may change of the row: `key` separates its entries from those of other rows, `more`
 * is laid over the record itself, such as its `CacheStatus`, and `dialogGroups` reaches the model
 * as it is.
 */
interface Setting {
  key?: string;
  more?: Partial<FilterRow>;
  dialogGroups?: DialogGroup[];
}

/** A row with these values, whose first `inputs` columns are typed into. */
function edited(RowLink: string, values: Record<string, unknown>, inputs: number, setting: Setting = {}) {
  // The order of the keys counts: the columns follow it, the cells come from `Object.values` in
  // the same order, and the first `inputs` names become editable.
  const names = Object.keys(values);
  const columns = names.map((ColumnName) => ({
    ColumnName,
    FilterFieldType: /Qty|Price/.test(ColumnName) ? 8 : 2,
  }));
  const layout = layoutOf(columns, { RowLink, MainTableID: TableIDs.ServiceLine });
  const [row] = shownRows({ layout, rows: [rowOf(setting.key ?? 'A', Object.values(values), setting.more)] });
  if (!row) throw new Error('The row is not shown');
  // The setting is spread first, so that the layout and the row built here win over it. With
  // `isEditAllowed` true, a row that is no cost is not refused by `startEdit`, even without
  // inputs.
  const model = new EditableRow({
    ...setting,
    layout,
    row: { ...row, isEditAllowed: true },
    isEditMode: true,
    editableColumns: names.slice(0, inputs).map((columnName) => ({ columnName })),
    userDefinedData: null,
  });
  /** Types into an input, and gives what is wrong with it then. */
  function type(text: string, place = 0): string | undefined {
    // `place` counts the inputs that the model offers, not the columns: a column that the form
    // withholds moves the later ones up.
    const input = model.inputs[place];
    if (!input) throw new Error('There is no such input');
    // The model keeps nothing itself, so the message is asked for after the text has gone through
    // the store. A text equal to the initial one counts as not typed and is judged as such.
    model.type(input, text);
    return model.messageOf(input);
  }
  return { model, type };
}
const switchOn = (...names: FeatureConstants[]): void => {
  // The list is replaced, not added to: a call without names switches all features off, and a
  // second call drops what the first one switched on.
  features.list = names.map((FeatureID) => ({ FeatureID, Enabled: true }));
};
/**
 * Looks at row A alone, the default key. It is undefined both without an entry and for an entry
 * without a value, whereas an emptied number is null.
 */
const reported = () => EditableFilterStore.getEditedItems().A?.reportValue;

beforeEach(() => {
  switchOn();
  EditableFilterStore.clearEditedItems();
});

describe('material', () => {
  function line(values: Record<string, unknown>, setting?: Setting) {
    // Unless overridden, 5 are needed and 2 reported, so 3 are open. An override keeps the place
    // of its key, so `UsedQty` stays first and is the one input.
    const all = Object.entries({
      UsedQty: 0,
      Qty: 5,
      ReportedQty: 2,
      LineStatus: 20,
      LineType: 10,
      ...values,
    });
    return edited(
      RowLinks.material,
      Object.fromEntries(all.map(([name, is]) => [`ServiceLine.${name}`, is])),
      1,
      setting,
    );
  }

  // Each case gives the overrides, the `CacheStatus`, the expected proposal and, where needed, the
  // kind of change. In binary, 0.3 - 0.1 is slightly less than 0.2, hence the case for rounding.
  // For the refused report 9 - 2 would leave 7 open, so a result of 3 can only be the refused
  // quantity.
  test.each([
    ['what is open', {}, undefined, 3],
    ['a fraction without rounding noise', { Qty: 0.3, ReportedQty: 0.1 }, undefined, 0.2],
    ['nothing when all was reported', { ReportedQty: 7 }, undefined, undefined],
    ['nothing over a draft, which stays as it is', { UsedQty: 1 }, 'CACHED', undefined, 'DRAFT'],
    ['what is open when its draft is of something else', { UsedQty: 2 }, 'CACHED', 3],
    ['nothing when its draft follows a report', { UsedQty: 1 }, 'CACHED', undefined, 'SENT'],
    ['nothing while a report is on its way', { UsedQty: 1 }, 'QM_SYNC_IN_PROGRESS', undefined],
    ['nothing when a report has arrived since', { UsedQty: 1 }, 'QM_SYNC_WITH_SUCCESS', undefined],
    ['nothing while a report is not booked', { UsedQty: 3 }, undefined, undefined],
    ['what was refused', { Qty: 9, UsedQty: 3 }, 'QM_SYNC_STOPPED_SINCE_ERROR', 3],
    ['nothing when it is closed', { LineStatus: 90 }, undefined, undefined],
    ['nothing while it is being ordered', { LineStatus: 60 }, undefined, undefined],
    ['nothing while it is being picked', { LineStatus: 80, IssueMethod: 1 }, undefined, undefined],
    ['nothing while its purchase is not sent', { LineType: 11 }, 'CACHED_NEW', undefined],
    ['what was bought for it', { LineType: 11, ServiceLineNumber: 4 }, undefined, 3],
    ['nothing over a draft that gives back', { UsedQty: -3 }, 'CACHED', undefined, 'DRAFT'],
    ['nothing over a refused one that gives back', { UsedQty: -3 }, 'QM_SYNC_STOPPED_SINCE_ERROR', undefined],
    ['nothing over a booked one that gives back', { UsedQty: -3, ReportedQty: -3 }, undefined, undefined],
  ] as const)('a line proposes %s', (_, values, CacheStatus, quantity, change?: CellChange) => {
    const Changes = change && { 'ServiceLine.UsedQty': change };
    // Nothing is typed: what is reported afterwards can only be the proposal, which `startEdit`
    // reports if it is above zero and the row has no entry yet.
    line(values, { more: { CacheStatus, Changes } }).model.startEdit();
    expect(reported()).toBe(quantity);
  });

  test.each([-3, -1])('a quantity that was given back stands in its row as such: %d', (UsedQty) => {
    const more = { CacheStatus: 'CACHED', Changes: { 'ServiceLine.UsedQty': 'DRAFT' } } as const;
    const { model } = line({ UsedQty }, { more });
    // The store is empty here, so `textOf` falls back on the initial text, which has to keep the
    // minus sign.
    expect(model.inputs.map((input) => model.textOf(input))).toEqual([String(UsedQty)]);
  });

  test('a proposal says that it counts, until another quantity is typed over it', () => {
    const { model, type } = line({});
    const counts = () => model.inputs.map((input) => /^Saving reports/.test(model.noteOf(input) ?? ''));
    expect(counts()).toEqual([true]);
    type('1');
    expect(counts()).toEqual([false]);
    // 3 is the initial text, 5 - 2. Typing it again removes the typed text but keeps the entry, so
    // the row counts as a proposal once more.
    type('3');
    expect(counts()).toEqual([true]);
  });

  test.each([
    [
      'what was reported and not booked is to be entered with one more',
      { UsedQty: 1.5 },
      '1.5 is entered already. Used 1 more? Enter 2.5.',
    ],
    [
      'another number takes the place of all that was needed',
      { UsedQty: 5 },
      '5 is entered already. Another number takes its place.',
    ],
    [
      'what was booked is not entered again',
      { ReportedQty: 5, UsedQty: 5 },
      '5 is booked already. Enter only what was used since.',
    ],
    ['a closed line only takes back', { LineStatus: 90 }, 'Done: what you enter goes back to the stock.'],
    ['nothing was used', { Qty: 0 }, undefined],
  ])('a row says that %s', (_, values, note) => {
    // The zero stands before the overrides, so that the case of booked material can still set
    // `ReportedQty` to 5.
    const { model } = line({ ReportedQty: 0, ...values });
    expect(model.inputs.map((input) => model.noteOf(input))).toEqual([note]);
  });

  test('what is typed into a closed line is given back, which is said once', () => {
    // The sign comes from the line, not from the typed text: `#numberOf` takes the absolute
    // amount, and `signedUse` makes it 2 on an open line and -2 on a closed one.
    line({}).type('-2');
    expect(reported()).toBe(2);
    const { model, type } = line({ LineStatus: 90 });
    expect([type('2'), reported()]).toEqual([undefined, -2]);
    // The note already says that the quantity goes back, so `warningOf` stays silent.
    expect(model.inputs.flatMap((input) => [model.noteOf(input), model.warningOf(input)])).toEqual([
      'Done: what you enter goes back to the stock.',
      undefined,
    ]);
  });

  test('a mark lasts as long as its value, whatever other rows do', () => {
    const picked = line({ IssueMethod: 1, LineStatus: 80, ReportedPickQty: 1 });
    // For material the fault of the number goes before the rule of the list: -2 is not compared
    // with the 1 that was picked, while 2 is.
    expect(picked.type('-2')).toBe('Negative numbers are not allowed');
    expect(picked.type('2')).toBe('MessageBox_UsedQtyGreaterThanReportedPickQty');
    const other = line({}, { key: 'B' });
    other.model.startEdit();
    other.type('1');
    // Row B is right and clears only its own mark. Beginning the edit of A again reports its
    // stored 2 again, and with it the mark.
    picked.model.startEdit();
    expect([EditableFilterStore.isItemsContainsError(), reported()]).toEqual([true, 2]);
    picked.type('1');
    expect(EditableFilterStore.isItemsContainsError()).toBe(false);
  });
});

// The column named `Product.InventoryAccounting` decides wherever it exists, even with null: in
// the last case the 1 at index 21 then counts for nothing. Without that name, the column at index
// 21 decides, whatever it is called.
test.each<[Readonly<Record<number, readonly [string, number | null]>>, boolean]>([
  [{ 5: ['Product.InventoryAccounting', 1] }, true],
  [{ 21: ['A name of its own', 1] }, true],
  [{ 5: ['Product.InventoryAccounting', null], 21: ['Another column', 1] }, false],
])('a list with the columns %j takes no more than is needed: %s', (marks, isLimited) => {
  const names = ['UsedQty', 'Qty', 'ReportedQty', 'LineStatus', 'LineType'];
  // There are 22 columns so that index 21 exists. Those without a name of their own are named
  // after their place and have no value.
  const columns = Array.from(
    { length: 22 },
    (_, place) => marks[place] ?? [`ServiceLine.${names[place] ?? place}`, [0, 5, 0, 20, 10][place]],
  );
  // 9 is more than the 5 needed, so a message appears only where the list is limited.
  const message = edited(RowLinks.material, Object.fromEntries(columns), 1).type('9');
  expect(message !== undefined).toBe(isLimited);
});

// With usage 0, 99.99 is refused after 100, and with usage 1 it passes. The 100 passes although
// `MeterValueSinceNew` is 100.004. A zero is refused until `MandatoryMeterReading` is on.
test.each([
  ['12.345', 1, [], 'MessageBox_QuantityInvalidOnDecimals'],
  ['1.2.3', 1, [], 'MessageBox_QuantityInvalidOnDecimals'],
  ['', 1, [], undefined],
  ['0.00', 1, [], 'Label_CannotBeNullOrZero'],
  ['0', 1, ['MandatoryMeterReading'], undefined],
  ['100', 0, [], undefined],
  ['99.99', 0, [], 'Label_MeterReadingInvalidMeterUsage0'],
  ['53a', 0, [], 'MessageBox_QuantityInvalidOnDecimals'],
  ['99.99', 1, [], undefined],
] as const)('the reading "%s" of a meter of usage %i with %j: %s', (typed, usage, on, message) => {
  switchOn(...on);
  const values = {
    'EquipmentMeter.LastMeterReadingValue': 100,
    'EquipmentMeter.MeterValueSinceNew': 100.004,
    'MeterIdentifierExtended.MeterUsage': usage,
    'MeterIdentifierExtended.NumberOfDecimals': 2,
  };
  expect(edited(RowLinks.assignmentMeterReading, values, 1).type(typed)).toBe(message);
  // Message and mark must agree, since the mark is what keeps the list from being saved.
  expect(EditableFilterStore.isItemsContainsError()).toBe(Boolean(message));
});

test.each([
  ['5309', 'Less than the last reading'],
  ['5310', undefined],
  ['53200', 'Is 53200 right?'],
] as const)('the reading %s after 5310 is saved with the warning "%s"', (typed, words) => {
  // Without `MeterValueSinceNew` a lower reading only warns, although the usage is 0 as in the
  // refused case above. 53200 is about ten times 5310, as when a digit too many is typed.
  const values = { 'EquipmentMeter.LastMeterReadingValue': 5310, 'MeterIdentifierExtended.MeterUsage': 0 };
  const { model, type } = edited(RowLinks.assignmentMeterReading, values, 1);
  // A value with a message has no warning, so this has to hold before the warning means anything.
  expect(type(typed)).toBeUndefined();
  const [warning] = model.inputs.map((input) => model.warningOf(input));
  expect(warning).toEqual(words && expect.stringContaining(words));
});

describe('costs', () => {
  const values = {
    'ServiceLine.UsedQty': 1,
    'ServiceLine.Remark': '',
    'ServiceLine.SalesPrice': 6,
    'ServiceLine.ProductNo': 'TOLL',
  };
  // Runs after the outer reset. With 0 decimals for TOLL, the product of these rows, 1.5 has too
  // many.
  beforeEach(() => dispatch('FETCH_NUMBER_OF_DECIMALS_DONE', { productNo: 'TOLL', result: 0 }));
  function cost(quantity: Record<string, string>) {
    switchOn('MiscCostReporting');
    const field = [
      { name: 'ServiceLine.UsedQty', ...quantity },
      { name: 'ServiceLine.Remark' },
      { name: 'ServiceLine.SalesPrice', readonly: '1' },
    ].map((attributes) => ({ '@attributes': { type: '', ...attributes } }));
    const named = { '@attributes': { id: 'G', translatedname: '' } };
    // Three columns are editable, but the form marks the price as readonly, so two inputs are
    // left.
    return edited(RowLinks.expense, values, 3, {
      dialogGroups: [{ ...named, section: [{ ...named, fields: { field } }] }],
    });
  }

  // For costs the rule of the list goes before that of the number. An empty quantity is called
  // blank only where the field is mandatory, and otherwise counts as zero.
  test.each([
    ['', { mandatory: '1' }, "Can't be blank."],
    ['', {}, 'Reported value should not be equal to zero.'],
    ['0.5', { mandatory: '1' }, 'Reported value should not be equal to zero.'],
    [
      '0',
      { mandatory: '1', userdefineddata: '{"AllowZero":true}' },
      'Reported value should not be equal to zero.',
    ],
    ['2', { mandatory: '1' }, undefined],
    ['0', { mandatory: '1', userdefineddata: '{"allowzero":"no"}' }, 'Zero is not allowed'],
    ['1.5', {}, 'Invalid input value. Too many decimals.'],
  ])('the quantity "%s" in a field with %j: %s', (typed, field, message) => {
    expect(cost(field).type(typed)).toBe(message);
  });
  // The same status can differ by column: 15 leaves the inputs open in `ServiceMiscCostLine` and
  // closes them in `ServiceLine`.
  test.each([
    ['ServiceLine.MiscCostStatus', 10, 3],
    ['ServiceMiscCostLine.MiscCostStatus', 15, 3],
    ['ServiceLine.MiscCostStatus', 15, 0],
    ['ServiceLine.MiscCostStatus', 20, 0],
    ['ServiceLine.MiscCostStatus', 90, 0],
    ['ServiceMiscCostLine.MiscCostStatus', 90, 0],
    ['ServiceLine.LineStatus', 94, 0],
  ])(
    'a cost whose %s is %d has %d inputs, and without any it says what was typed into it',
    (column, status, inputs) => {
      switchOn('MiscCostReporting');
      // Leaves a typed 2 under key A. The next row has the same key and stands for the same cost
      // after its status has changed.
      edited(RowLinks.expense, values, 3).type('2');
      const { model } = edited(RowLinks.expense, { ...values, [column]: status }, 3);
      model.startEdit();
      expect(model.inputs).toHaveLength(inputs);
      // An open cost reports the 2 again. A closed one has it moved from the entries to the
      // refused texts, so that it can be shown but not saved.
      expect([EditableFilterStore.getRefusedText('A'), reported()]).toEqual(
        inputs ? [undefined, 2] : ['2', undefined],
      );
    },
  );
  test('decimals that are not known, as offline, limit nothing', () => {
    // Undoes what the `beforeEach` above has dispatched, so the 1.5 that was refused with 0
    // decimals passes.
    NumberOfDecimalsStore.clearNumberOfDecimalsList();
    expect(cost({}).type('1.5')).toBeUndefined();
  });

  test('each column that the form offers is reported, and a right one does not clear the mark of another', () => {
    const { model, type } = cost({});
    expect(model.inputs).toHaveLength(2);
    // Wrong, yet still reported as 1.5: the mark, not a missing value, holds back the save.
    type('1.5');
    type('Toll', 1);
    expect(EditableFilterStore.getEditedItems().A?.reportValues).toEqual({
      'ServiceLine.UsedQty': 1.5,
      'ServiceLine.Remark': 'Toll',
    });
    // Each report checks all inputs of the row, so the valid remark leaves the mark that the
    // quantity has caused.
    expect(EditableFilterStore.isItemsContainsError()).toBe(true);
  });
});
