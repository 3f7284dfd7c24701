/*
 * Runs the save rules against tables of records and compares the resulting texts. Refusals go
 * through expectText, which looks for a piece of the message; warnings are compared in full, with
 * their kind and the order of their lines. checkOf builds the check from a table name, the current
 * records and a few given extras, and at turns an hour into a date. The cases take 13 o'clock as
 * lying ahead and 11 as past.
 */
import { setTexts } from 'tavrin-common/common/facts/texts';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { expect, test } from 'vitest';
import { at, checkOf, type Given } from './testing/checkOf';
import { ValidationUtils } from './ValidationUtils';

// Only these two need a text, because their cases look at the figures put into it. Other messages
// appear as their English fallback or, without one, as the bare key.
setTexts([
  { KeyValue: 'MessageBox_Column1DateTimevsColumn2DateTime', Description: '{0} is after {1}' },
  { KeyValue: 'MessageBox_MeterReadingDatevsLastMeterReadingDate', Description: 'Choose {0} or later' },
]);

/** The first piece of text that a case expects, or '' for a record that passes. */
async function expectText(expected: string, table: string, current: EntityMap, given?: Given): Promise<void> {
  const finding = await ValidationUtils.validateVoklEntities(checkOf(table, current, given));
  // A record that passes has no finding, so '' has to become undefined here; stringContaining('')
  // would match whatever text came.
  expect(finding?.text).toEqual(expected ? expect.stringContaining(expected) : undefined);
}
/**
 * The label in front is the bare column name, and the message is its key.
 */
const ahead = (column: string): string => `${column} - MessageBox_FutureDateNotAllowed`;

// A meter without NumberOfDecimals allows none, so 12.5 is refused. Last come the dates: a limit
// one second past 9:00 is shown as 9:01, since 9:00 would still be too early, and a missing
// reading date is refused as well. The previous reading of 95 stops a reading of 90 at usage 0,
// but not at usage 1 or null.
test.each<[EntityRecord, EntityRecord, unknown, string]>([
  [{ LastMeterReadingValue: '12.5.1', MeterValueSinceNew: 100 }, { MeterUsage: 0 }, null, 'OnDecimals'],
  [{ LastMeterReadingValue: '12.50' }, { NumberOfDecimals: '2' }, null, ''],
  [{ LastMeterReadingValue: 12.5 }, {}, null, 'OnDecimals'],
  [{ LastMeterReadingValue: 90, MeterValueSinceNew: 100 }, { MeterUsage: '0' }, null, 'MeterUsage0'],
  [{ LastMeterReadingValue: 90, MeterValueSinceNew: 100 }, { MeterUsage: 1 }, 95, ''],
  [{ LastMeterReadingValue: 90, MeterValueSinceNew: 100 }, { MeterUsage: null }, 95, ''],
  [{ LastMeterReadingValue: 90 }, { MeterUsage: 0 }, '95', 'less than the last'],
  [{ LastMeterReadingValue: 90 }, { MeterUsage: 0 }, null, ''],
  [{ LastMeterReadingDATE: at(13) }, {}, null, ahead('LastMeterReadingDATE')],
  [{ LastMeterReadingDATE: at(8), MeterSinceNewLogDATE: at(9) }, {}, null, '9:00 AM or later'],
  [{ MeterSinceNewLogDATE: at(9) + 1_000 }, {}, null, '9:01 AM or later'],
])(
  'the reading %o of a meter %o after %s: "%s"',
  async (meter, MeterIdentifierExtended, previousReading, text) => {
    // Both meter tables have to answer alike, so each case runs once for either.
    for (const table of ['EquipmentMeter', 'AsBuiltStructureMeters'])
      await expectText(text, table, { [table]: meter, MeterIdentifierExtended }, { previousReading });
  },
);

// The last three cases also fix the order of the tests: the sales price comes before the cost
// price, and that before the quantity. With the limit on, 2.345 has one decimal too many for a
// quantity, and 1.25 one too many for a price.
test.each<[EntityRecord, boolean, string]>([
  [{ UsedQty: 0.4 }, false, 'should not be equal to zero'],
  [{ UsedQty: -1 }, true, ''],
  [{ UsedQty: 2.345 }, false, ''],
  [{ UsedQty: 2.345 }, true, 'Invalid Used quantity'],
  [{ UsedQty: 2.345, CostPrice: 1.25 }, true, 'Invalid Estimated cost'],
  [{ UsedQty: 2, CostPrice: 1.25, SalesPrice: 1.25 }, true, 'Invalid Sales price'],
])('the cost %o, decimals limited %s: "%s"', async (cost, limitsCostDecimals, text) => {
  // The same cost stands under both tables, so one set of records serves the three calls below.
  const current = {
    ServiceLine: cost,
    ServiceMiscCostLine: cost,
    Product: { NumberOfPriceDecimals: 1, NumberOfQuantityDecimals: 2 },
  };
  await expectText(text, 'ServiceLine', current, { limitsCostDecimals, rowLink: 'Expense' });
  await expectText(text, 'ServiceMiscCostLine', current, { limitsCostDecimals, keepsCostsApart: true });
  // Without keepsCostsApart the separate cost table is not checked, so even the faulty costs pass.
  await expectText('', 'ServiceMiscCostLine', current, { limitsCostDecimals });
});

// Equal times pass. At 11, 10 and 9 both later dates are wrong, and the one for use is reported;
// at 8, 13 and 14 two dates lie ahead, and the ready date is named.
test.each<[number | null, number | null, number | null, string]>([
  [8, null, 10, 'Service report is required'],
  [9, 9, 9, ''],
  [null, 9, null, ''],
  [8, 13, 14, ahead('EquipmentReadyDATE')],
  [11, 10, 9, 'OperationalDateInvalid'],
  [10, 9, null, 'ReadyDateInvalid'],
])('broken down at %s, ready at %s, in use at %s: "%s"', async (...row) => {
  // An empty hour stays null instead of being turned into a date.
  const [EquipmentBreakdownDATE, EquipmentReadyDATE, EquipmentOperationalDATE] = [row[0], row[1], row[2]].map(
    (hour) => hour && at(hour),
  );
  const current = {
    ServiceAssignment: { EquipmentBreakdownDATE, EquipmentReadyDATE, EquipmentOperationalDATE },
  };
  await expectText(row[3], 'ServiceAssignment', current, { hasNotebookField: true });
  // The same dates pass when the open tab does not show the repair notes.
  await expectText('', 'ServiceAssignment', current);
});

// The last two cases make sure that an empty record and a table without such dates pass.
test.each<[string, EntityMap, string]>([
  [
    'ServiceAssignment',
    { ServiceAssignment: { RequestedStartDATE: at(10), RequestedFinishDATE: at(9) } },
    'RequestedStartDATE is after RequestedFinishDATE',
  ],
  [
    'ServiceAssignment',
    { ServiceAssignment: { AssignmentPlannedStartDATE: at(10), AssignmentPlannedFinishDATE: at(9) } },
    'FinishDateTimevsStart',
  ],
  [
    'ServiceAssignment',
    { ServiceAssignment: { RequestedStartDATE: at(10) }, ServiceOrderHead: { ErrorReportDATE: at(13) } },
    ahead('ErrorReportDATE'),
  ],
  [
    'ServiceAssignmentElementValue',
    { ServiceAssignmentElementValue: { ReportingDATE: at(13) } },
    ahead('ReportingDATE'),
  ],
  ['AsBuiltRemoveInstall', { AsBuiltRemoveInstall: { TransactionDATE: at(13) } }, ahead('TransactionDATE')],
  ['AsBuiltRemoveInstall', {}, ''],
  ['Account', {}, ''],
])('dates of a %s, %j: "%s"', (table, current, text) =>
  expectText(text, table, current, { rowLink: 'CreateWorkOrder' }),
);

/**
 * Unchanged, this is a line that orders 2 with 3 in stock and raises no warning; each case
 * overrides only what it is about.
 */
const material = (line: EntityRecord, product: EntityRecord = {}, StockQuantity = 3): EntityMap => ({
  ServiceLine: { LineType: 10, LineStatus: 20, Qty: 2, ...line },
  Product: { InventoryAccounting: '1', ...product },
  ProductWarehouse: { StockQuantity },
});
/**
 * Goes into a line by spreading, with later keys overriding it. PickingStatus 60 brings no warning
 * about confirmation, while 50 does.
 */
const picked = { IssueMethod: 1, LineStatus: 80, PickingStatus: 60, ReportedPickQty: 1 };
const [STOCK, TOO_MUCH, GO_ON] = [
  'Ordered quantity is greater than the stock quantity.',
  'MessageBox_UsedQtyTooLarge',
  'MessageBox_Continue',
];
const UNCONFIRMED = 'Picking list status is not yet confirmed.';
const ZERO = 'You are about to report a zero used quantity for this line.';

// Several warnings merge into one text, and a stock warning makes the kind 'question' even where
// the pick list is unconfirmed too. In 'exactly what was ordered', 0.3 - 0.2 comes out slightly
// below 0.1 in floating point, yet using 0.1 must not count as too much. Returns name the quantity
// without its sign: -2.5 is asked about as 2.5.
test.each<[string, EntityMap, string[]]>([
  ['no stock item', material({ Qty: 5 }, { InventoryAccounting: '0' }), []],
  ['no stock item, as a number', material({ Qty: 5 }, { InventoryAccounting: 0 }), []],
  ['more than is in stock', material({ Qty: 5 }), ['question', STOCK, GO_ON]],
  [
    'that, and more used',
    material({ Qty: 8, UsedQty: 5, ReportedQty: 4 }),
    ['question', STOCK, TOO_MUCH, GO_ON],
  ],
  ['more used than is in stock', material({ UsedQty: 5 }), ['question', STOCK, TOO_MUCH, GO_ON]],
  ['what the stock just has', material({ Qty: 3.5, UsedQty: 3.5 }, {}, 3.5), []],
  ['what was taken out of the stock already', material({ UsedQty: 0, ReportedQty: 2 }, {}, -1), []],
  ['a part of which no more is needed', material({ Qty: 5, UsedQty: 2, IsComplete: 1 }), []],
  ['that, when closed', material({ Qty: 5, LineStatus: 90 }), ['question', STOCK]],
  ['exactly what was ordered', material({ Qty: 0.3, UsedQty: 0.1, ReportedQty: 0.2 }), []],
  ['a serial item that is out', material({ LineType: 11 }, { LotControl: 2 }, 0), ['question', STOCK, GO_ON]],
  [
    'a negative order',
    material({ Qty: -2.5 }),
    ['return', 'Do you intend to return the item with quantity 2.5?'],
  ],
  [
    'use of a closed line',
    material({ Qty: 5, LineStatus: 90, UsedQty: 1 }),
    ['return', 'Do you intend to return the item with quantity 1?'],
  ],
  ['not yet picked', material({ ...picked, PickingStatus: 50 }), ['pickList', UNCONFIRMED]],
  [
    'that, and out of stock',
    material({ ...picked, PickingStatus: 50, Qty: 5 }),
    ['question', STOCK, UNCONFIRMED],
  ],
  [
    'more used than picked',
    material({ ...picked, UsedQty: 2 }),
    ['pickList', 'MessageBox_UsedQtyGreaterThanReportedPickQty'],
  ],
  ['the last one, once it is picked', material({ ...picked, Qty: 1, UsedQty: 1 }, {}, 0), []],
  ['picked and completed unused', material({ ...picked, IsComplete: 1 }), ['question', ZERO]],
  ['issued and completed unused', material({ IssueMethod: 4, IsComplete: 1 }), ['question', ZERO, GO_ON]],
])('the warning for %s', (_, current, expected) => {
  const warning = ValidationUtils.warningCheckVoklEntities(
    checkOf('ServiceLine', current, { rowLink: 'Material' }),
  );
  // Puts the kind in front of the lines of the text, so one comparison covers kind, wording and
  // order; no warning becomes an empty list.
  expect(warning ? [warning.kind, ...warning.text.split('\r\n')] : []).toEqual(expected);
  // The same records under a labour row give no warning, whatever their quantities.
  expect(
    ValidationUtils.warningCheckVoklEntities(checkOf('ServiceLine', current, { rowLink: 'Labor' })),
  ).toBeUndefined();
});

test('a remark takes nothing out of the stock', () => {
  const changes = { 'ServiceLine.Remark': 'Wrong size' };
  // The edits name only the remark, so using 2 with 1 in stock goes unmentioned.
  const check = checkOf('ServiceLine', material({ UsedQty: 2 }, {}, 1), { rowLink: 'Material', changes });
  expect(ValidationUtils.warningCheckVoklEntities(check)).toBeUndefined();
});

test.each([1, null])('a line that was loaded as complete: %s reports no zero', (IsComplete) => {
  // The line below is the one from 'issued and completed unused', which does get a question. Here
  // the loaded record carries IsComplete, and neither 1 nor null there leads to a warning.
  const given = { rowLink: 'Material', loaded: { ServiceLine: { IsComplete } } };
  const check = checkOf('ServiceLine', material({ IssueMethod: 4, IsComplete: 1 }), given);
  expect(ValidationUtils.warningCheckVoklEntities(check)).toBeUndefined();
});

// These are refusals, not questions. For a lot-controlled product, an order of 2 with 1 in stock
// is refused, whereas 2.9 with 2 in stock passes, as does line type 11. Warehouse IDs match
// regardless of case, so 'w' and 'W' are the same warehouse. A used quantity given as the text '2'
// is still compared as a number with the 1 that was picked, but not for line type 12.
test.each<[EntityMap, string]>([
  [material({}, { LotControl: 2 }, 1), 'OnlyOneForLotControlled'],
  [material({ Qty: 2.9 }, { LotControl: 2 }, 2), ''],
  [material({ LineType: 11 }, { LotControl: 2 }, 1), ''],
  [
    { ...material({ LineType: 13, WarehouseID: 'w' }), ServiceLineAddress: { FromWarehouseID: 'W' } },
    'DOWarehouseCheck',
  ],
  [{ ...material({ LineType: 13, WarehouseID: 'W' }), ServiceLineAddress: { FromWarehouseID: 'X' } }, ''],
  [material({ ...picked, PickingStatus: 50, UsedQty: '2' }), 'can not be greater than the reported pick'],
  [material({ ...picked, PickingStatus: 50, UsedQty: '2', LineType: 12 }), ''],
])('the material line %j: "%s"', (current, text) =>
  expectText(text, 'ServiceLine', current, { rowLink: 'Material' }),
);
