/*
 * Checks what the validation helpers say about entered values: missing mandatory fields, doubtful
 * quantities, rows that may be edited, documents to print, and the keys, decimals and formats of
 * text fields. Small builders turn field names into a dialog definition, and column values into a
 * layout with one matching row, so that a case lists just the values it needs. Results are
 * compared as returned, except where a field's format is checked: that shows in callbacks and
 * dispatched actions.
 */
import { expect, test, vi } from 'vitest';
import { base64 } from '../../core/codec/base64';
import { CommonDispatcher } from '../dispatch/CommonDispatcher';
import type { DialogDefinition } from '../records/dialogs';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import { EntityValidation } from './EntityValidation';
import { InputFormatValidation } from './InputFormatValidation';
import { InputKeyFilter } from './InputKeyFilter';
import { TextboxValueHandler } from './TextboxValueHandler';
import { ValueValidation } from './ValueValidation';
import { VoklValidation } from './VoklValidation';

/**
 * The translated name is what follows the dot, so a name without a dot, such as Meters, has none.
 */
const field = (name: string, type = 'ComboBox') => ({
  '@attributes': { name, type, mandatory: '1', translatedname: name.split('.')[1] },
});
const group = (...fields: ReturnType<typeof field>[]) => ({
  '@attributes': { id: 'g', translatedname: '' },
  section: [{ '@attributes': { id: 's', translatedname: '' }, fields: { field: fields } }],
});
/**
 * The hidden group does not count as a tab: index 0 selects the second group, and T.Hidden is not
 * named.
 */
const dialog = {
  groups: {
    group: [
      { ...group(field('T.Hidden')), hidden: true },
      group(
        field('T.Text'),
        field('T.Absent'),
        field('ServiceLine.LineType'),
        field('T.Agreed', 'CheckBox'),
        field('None.Text'),
        field('T.Unseen'),
        field('T.Notes', 'NotebookControl'),
        field('Meters'),
      ),
    ],
  },
} as unknown as DialogDefinition;

test('empty mandatory fields of the selected tab are named, as far as they can be seen', () => {
  const unseen = { name: 'T.Unseen', visible: false, enable: true, mandatory: true };
  const form = {
    dialog,
    selectedTabIndex: 0,
    dialogTriggeredMap: { group: [], section: [], column: [unseen] },
    entities: {
      T: { Text: 'x', Agreed: 0, Unseen: null, Notes: base64.encode(' ') },
      ServiceLine: { LineType: '0' },
    },
  };
  const validate = (deltaEntityValueMap: Record<string, unknown>) =>
    EntityValidation.validateMandatory({ ...form, deltaEntityValueMap });
  // The blank draft outweighs the stored 'x'. A '0' in a combo box, a 0 in a check box and notes
  // that decode to a blank count as empty too. T.Absent is passed over because the loaded T has no
  // such column, while None.Text is named although no entity None is loaded.
  expect(validate({ 'T.Text': ' ' })).toBe('Text, LineType, Agreed, Text, Notes');
  // T.Text has no draft here, so its stored 'x' counts again.
  const filled = { 'ServiceLine.LineType': 10, 'T.Agreed': true, 'None.Text': 'y' };
  expect(validate({ ...filled, 'T.Notes': base64.encode('z') })).toBeNull();
});

/** A row of a list whose columns are those of the service line. */
function line(RowLink: string, values: Record<string, unknown>, more: Partial<FilterRow> = {}) {
  const names = Object.keys(values).map((name) => (name.includes('.') ? name : `ServiceLine.${name}`));
  const layout = {
    RowLink,
    ColumnList: names.map((ColumnName, ColumnOrder) => ({ ColumnName, ColumnOrder })),
  } as unknown as FilterLayoutResponse;
  // ColumnOrder ties a value to its column. Keys and values come from the same object, so their
  // positions agree.
  const Row = Object.values(values).map((Value, ColumnOrder) => ({ ColumnOrder, PrimaryKey: null, Value }));
  return { layout, row: { PrimaryKey: 'k', Row, ...more } as FilterRow };
}

const picked = { LineType: 10, IssueMethod: 1, LineStatus: 80, Qty: 5, ReportedPickQty: 3 };
// With issue method 1 the size of the number is held against the 3 picked, so -4 is too much. With
// method 2 what is reported counts as well: 3 + 3 exceeds the 5 of the line, while 5 alone fits.
// 1.1 + 2.2 is slightly more than 3.3 in floating point and must still pass.
test.each<[Record<string, unknown>, string, string | null]>([
  [picked, '3', null],
  [picked, '-4', 'MessageBox_UsedQtyGreaterThanReportedPickQty'],
  [{ ...picked, LineStatus: 90 }, '1', 'Quantity specified will be returned.'],
  [
    { ...picked, IssueMethod: 2, LineStatus: 20, ReportedQty: 3 },
    '3',
    'MessageBox_UsedQtyTooLarge If it is right, press "Cancel", open the part and enter it there.',
  ],
  [{ ...picked, IssueMethod: 2, LineStatus: 20 }, '5', null],
  [{ ...picked, IssueMethod: 2, LineStatus: 20, Qty: 3.3, ReportedQty: 1.1 }, '2.2', null],
  [{ ...picked, LineType: 2 }, '99', null],
])('the used quantity %o %s', (values, usedQty, warning) => {
  const { layout, row } = line('Material', values);
  expect(VoklValidation.checkServiceLineWarningUsingFilter(layout, row, usedQty)).toBe(warning);
});

// Some cases differ in one fact: an expense at status 20 is open while its row is CACHED, and
// material at status 70 is open with issue method 2 but not with 1.
test.each<[string, Record<string, unknown>, Partial<FilterRow>, boolean]>([
  ['Expense', { LineStatus: 20 }, { CacheStatus: 'CACHED' }, true],
  ['Expense', { LineStatus: 20 }, {}, false],
  ['Material', { LineStatus: 94, ServiceLineNumber: 0 }, {}, false],
  ['Material', { LineStatus: 10, ServiceLineNumber: 0 }, {}, true],
  ['Material', { LineStatus: 10, ServiceLineNumber: 4, 'ORREXRequestTable.RequestStatus': 4 }, {}, true],
  ['Material', { LineStatus: 70, ServiceLineNumber: 4, IssueMethod: 1 }, {}, false],
  ['Material', { LineStatus: 80, ServiceLineNumber: 4, IssueMethod: 1, PickingStatus: 60 }, {}, true],
  ['Material', { LineStatus: 70, ServiceLineNumber: 4, IssueMethod: 2 }, {}, true],
  ['AssignmentMeterReading', {}, {}, true],
])('%s row %o %o can be edited: %s', (rowLink, values, more, isEditAllowed) => {
  const { layout, row } = line(rowLink, values, more);
  const content = { MainTableID: '', FilterRow: [row] };
  expect(VoklValidation.checkListContentEditAllowable(layout, content)).toEqual([
    { PrimaryKey: 'k', isEditAllowed },
  ]);
});

test('a material line of a form: the first thing that is wrong', () => {
  const good = { issueMethod: 1, lineType: 10, lineStatus: 80, usedQty: 4, reportedPickQty: 3 };
  expect(VoklValidation.validateMaterial(good)).toBeNull();
  // Using 4 where 3 were picked is an error only when the picked quantity is marked for checking;
  // the same line passed above.
  expect(VoklValidation.validateMaterial({ ...good, reportedPickQtyisForChecking: true })).toContain(
    'Used quantity',
  );
  // A line of type 13 needs two different warehouses. Their ids are compared without regard to
  // case, so 'w1' and 'W1' are the same one.
  const moved = { ...good, lineType: 13, serviceLineWarehouseId: 'w1' };
  expect(VoklValidation.validateMaterial({ ...moved, serviceLineAddressFromWarehouseId: 'W1' })).toBe(
    'MessageBox_DOWarehouseCheck',
  );
  expect(VoklValidation.validateMaterial({ ...moved, serviceLineAddressFromWarehouseId: 'w2' })).toBeNull();
});

test('documents that can be printed', () => {
  // Keeps the names of the flags that are on, so a flag that is on unexpectedly fails the test
  // too.
  const shown = (...args: Parameters<typeof VoklValidation.checkPrintableDocuments>) =>
    Object.entries(VoklValidation.checkPrintableDocuments(...args)).flatMap(([name, isShown]) =>
      isShown ? name : [],
    );
  expect(shown('WorkStarted', false, 10)).toEqual(['showWorkOrder', 'showErrorReport']);
  for (const status of ['ArrivedOnDepot', 'WorkApprovedByCustomer'])
    expect(shown(status, true, 5)).toEqual(['showOrderConfirmation', 'showQuotation', 'showInvoiceProposal']);
  expect(shown('', true, 30)).toEqual([]);
});

// An undefined limit allows any number of decimals, and an empty text has none to count. Trailing
// zeros would count: '1.50' passes for want of a limit.
test.each([
  ['1.5', 1, false],
  [1.25, 1, true],
  ['1.50', undefined, false],
  ['', 0, false],
])('%s with %s decimals allowed has too many: %s', (value, allowed, isTooMany) => {
  expect(VoklValidation.validateDecimalPlace(value, allowed)).toBe(isTooMany);
});

test('keys and texts of a number field', () => {
  // The caret stands behind the text unless a case places it elsewhere.
  const press = (key: string, value: string, selectionStart = value.length, ...allowed: boolean[]) =>
    InputKeyFilter.numericOnly({ key, currentTarget: { value, selectionStart } as never }, ...allowed);
  // A second point is refused, and so is the first one where the flag forbids decimals.
  expect([
    press('5', ''),
    press('a', ''),
    press('.', '1'),
    press('.', '1.2'),
    press('.', '1', 1, false),
  ]).toEqual([true, false, true, false, false]);
  // A minus is taken only at the very start and only once. Backspace has to pass, or nothing could
  // be deleted.
  expect([press('-', '5', 0), press('-', '5'), press('-', '-5', 0), press('Backspace', '5')]).toEqual([
    true,
    false,
    false,
    true,
  ]);
  expect([ValueValidation.numericOnly(''), ValueValidation.numericOnly('-1', true, false)]).toEqual([
    true,
    false,
  ]);
  // A comma separates decimals as a point does. The text '0' forbids decimals, whereas the number
  // 0 sets no limit.
  const decimals = (text: string, noOfDecimals: string | number) =>
    TextboxValueHandler.validateMaxNoDecimalValue(text, { noOfDecimals })?.type;
  expect([decimals('1,25', 1), decimals('1.2', '0'), decimals('1.2', 0)]).toEqual([
    'Error',
    'Error',
    undefined,
  ]);
});

test('a typed number takes the first format that it fills', () => {
  const check = (text: string) =>
    InputFormatValidation.validateFormatFromUserDefined(['nn-nn', '+1 nnn'], text);
  // Blanks in the typed text do not matter: the digits are dealt out anew over the places marked
  // n.
  expect(check('12 34')).toEqual({ format: 'nn-nn', formattedValue: '12-34', isValid: true });
  expect(check('1 234')).toEqual({ format: 'nn-nn', formattedValue: '12-34', isValid: true });
  // Too few digits, too many, or a letter: the text stays as typed, and the first format is given
  // back with it.
  for (const text of ['123', '12345', '12 34 x', 'two'])
    expect(check(text)).toEqual({ format: 'nn-nn', formattedValue: text, isValid: false });
  const american = (text: string) =>
    InputFormatValidation.validateFormatFromUserDefined(['+1 nnn', '+n nn nn', 'nnn nn'], text);
  // A plus must be typed to match a format that has one, and the count of digits must fit exactly.
  // '+12345' is too long for '+1 nnn' and goes on to '+n nn nn'; '1234' fits none and is left
  // alone.
  expect(['+1234', '1234', '+12345', '12345', '123 4'].map((text) => american(text).formattedValue)).toEqual([
    '+1 234',
    '1234',
    '+1 23 45',
    '123 45',
    '123 4',
  ]);
  const setValue = vi.fn();
  const handleFieldFormatError = vi.fn();
  const overRideUserDefinedObj = [{ Phone: ['nn-nn'] }];
  const field = { setValue, handleFieldFormatError, overRideUserDefinedObj, controlName: 'Account.Phone' };
  // While the user is still typing, the text must not be replaced.
  InputFormatValidation.validateInputFormat({ ...field, inputValue: '1x2', eventType: 'onChange' });
  expect(setValue).not.toHaveBeenCalled();
  InputFormatValidation.validateInputFormat({ ...field, inputValue: '1x2', eventType: 'onBlur' });
  expect(setValue).toHaveBeenCalledWith('1x2');
  // The formats are found under Phone, the column part of the control's name, and are handed on
  // with the failed result.
  expect(handleFieldFormatError).toHaveBeenLastCalledWith(['nn-nn'], false, undefined, undefined);
});

test('a broken rule of the server blocks no field', () => {
  const types: string[] = [];
  CommonDispatcher.register(({ type }) => types.push(type));
  const validate = (RegEx: unknown, text: string) =>
    InputFormatValidation.validateUserDefined(
      { type: '@ValidateFields', RegEx },
      text,
      'Tag',
      'Equipment.Tag',
    );
  // Each call dispatches one action, so the four types below stand in the order of these calls.
  // Every rule has to match: 'Ax' fulfils the first but does not end in a digit.
  validate(['^A', '\\d$'], 'Ax');
  validate(['^A', '\\d$'], 'A1');
  // '(' is no valid pattern. It lifts the error even though '^B' does not match 'A1' either.
  validate(['(', '^B'], 'A1');
  // A blank text is not held against the rules; whether it may be blank is for the mandatory
  // check.
  validate(['^B'], ' ');
  const removed = 'REMOVE_FIELD_WITH_ERROR';
  expect(types).toEqual(['ADD_FIELD_WITH_ERROR', removed, removed, removed]);
});
