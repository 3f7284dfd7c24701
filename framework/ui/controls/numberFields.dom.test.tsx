/*
 * Mounts the number controls over the real DetailStore and compares what the box shows, what the
 * owner was told and which errors the form holds. Typing alone leaves a number box's report
 * waiting; `leave` or `flushChanges` sends it, and leaving may also rewrite the text. Culture and
 * edit mode are shared state that is set again before each test.
 */
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { regional } from '../../common/facts/regional';
import { DetailStore } from '../../stores/DetailStore';
import { flushChanges } from '../kit/fields/useDelayedChange';
import { NumericTextBox } from './NumericTextBox';
import { NumericTextBoxV2 } from './NumericTextBoxV2';
import { QuantityControl } from './QuantityControl';
import { field, fieldText, leave, message, paste, shown, type } from './testing/shown';

/**
 * Changes the shared `regional` object in place, so a culture lasts until the next call. Without
 * the reset in `beforeEach`, "de-DE" would leak into later tests.
 */
const speak = (serverLocale: string) => Object.assign(regional, { useDeviceLocale: false, serverLocale });
beforeEach(() => {
  speak('en-US');
  // A box with `needsEditMode` withholds its message while the form is not edited.
  DetailStore.setIsEditMode(true);
});
// The store is cleared as well as the screen, since an error can outlive its box, as the last test
// shows.
afterEach(() => {
  cleanup();
  DetailStore.clearAll();
});
const controlName = 'ServiceLine.Qty';
const HOURS = 'ServiceAssignmentReportedTime.LaborRunTimeHrs';
const PRICE = 'ServiceLine.SalesPrice';
/**
 * The form's own list of errors. It has an error as soon as the text is wrong, while the box holds
 * its message back until typing pauses.
 */
const errors = () => DetailStore.getFieldErrors().map(({ errorMessage }) => errorMessage);
const NO_NUMBER = 'Please enter a number.';

// A fraction is reported as text to keep its digits, a whole number as a number. Hours are
// converted: "1:30" is 1 + 30/60 = 1.5, and ":45" is 0.75. A lone "-" counts as an empty box,
// which reports NaN and no error.
test.each([
  ['12.50', {}, '12.50'],
  ['12', {}, 12],
  ['.5', {}, '0.5'],
  ['4.5', { controlName: PRICE }, '4.5'],
  ['-', {}, Number.NaN],
  ['1.30', { controlName: HOURS }, 1.5],
  ['1:30', { controlName: HOURS }, 1.5],
  ['1,30', { controlName: HOURS }, 1.5],
  [':45', { controlName: HOURS }, 0.75],
  ['2', { controlName: HOURS }, 2],
])('typed %s %o stays as it is, also after the echo of its report', (keys, props, value) => {
  const { values } = shown(NumericTextBox, { controlName, ...props });
  type(keys);
  // Sends the waiting report without a blur, which would rewrite "1.30" as "1:30".
  act(flushChanges);
  expect([field().value, values(), errors()]).toEqual([keys, [value], []]);
});

// Hours need two digits of minutes up to 59, at most six digits of hours and no sign, so "1.75",
// "1:7" and "1234567" all fail. "1.5" fails too, as it could mean 1:50 or one and a half.
test.each([
  ['1x..2-', {}, NO_NUMBER],
  ['1e5', {}, NO_NUMBER],
  ['1.75', { controlName: HOURS }, NO_NUMBER],
  ['1:7', { controlName: HOURS }, NO_NUMBER],
  ['1.5', { controlName: HOURS }, NO_NUMBER],
  ['-1.5', { controlName: HOURS }, NO_NUMBER],
  ['1234567', { controlName: HOURS }, NO_NUMBER],
  ['-3', { controlName: 'ServiceLine.UsedQty' }, 'Negative numbers are not allowed'],
  ['9999999999', { fieldDbtype: 'int' }, 'At most 9 digits are allowed'],
  ['-9999999999', { fieldDbtype: 'int' }, 'At most 9 digits are allowed'],
  ['12345678901234567', {}, 'At most 15 digits are allowed'],
])('typed or pasted %s %o stays as it is, and is refused', (keys, props, said) => {
  for (const enter of [type, paste]) {
    const { unmount } = shown(NumericTextBox, { controlName, ...props });
    enter(keys);
    leave();
    expect([field().value, message(), errors()]).toEqual([keys, said, [said]]);
    // ServiceLine.Qty may be negative, so -9999999999 could also get the note on returned
    // quantities. The error has to stand alone.
    expect(screen.queryByText(/returned/)).toBeNull();
    unmount();
  }
});

const boxes = [
  ['first', NumericTextBox],
  ['second', NumericTextBoxV2],
] as const;

// Only a value from the owner gets its second digit; a typed "4.5" stays as typed, as the first
// table shows.
test.each(boxes)('the %s box shows a price with both digits of its cents', (_, Box) => {
  shown(Box, { controlName: PRICE, value: 4.5 });
  expect(field().value).toBe('4.50');
});

// In German the point groups thousands, so "1.250" is 1250. Leaving the box drops the group signs:
// "1.250,5" becomes "1250,5", and the read-only text has to match it.
test.each(boxes)('the %s box reads and shows the signs of the culture', (_, Box) => {
  speak('de-DE');
  for (const [typed, value] of [
    ['1,5', '1.5'],
    ['1.250,5', '1250.5'],
    ['1.250', 1250],
  ]) {
    const { values, give, unmount } = shown(Box, { controlName });
    type(String(typed));
    leave();
    const written = String(value).replace('.', ',');
    expect([values(), field().value]).toEqual([[value], written]);
    give({ isReadOnly: true });
    expect(fieldText()).toBe(written);
    unmount();
  }
});

test.each(boxes.flatMap((box) => [type, paste].map((enter) => [box[0], enter.name, box[1], enter] as const)))(
  'the %s box never makes 15 of "1,5", or of 1.5 whole ones (%s)',
  (_, __, Box, enter) => {
    const first = shown(Box, { controlName, fieldDbtype: 'float' });
    enter('1,5');
    leave();
    expect([field().value, first.values()]).toEqual(['1,5', ['1.5']]);
    first.unmount();

    const { values } = shown(Box, { controlName, fieldDbtype: 'int' });
    enter('1.5');
    // The error reaches the form before the box is left, so Save is stopped while the message is
    // still held back.
    expect(errors()).toEqual([NO_NUMBER]);
    leave();
    expect([field().value, message()]).toEqual(['1.5', NO_NUMBER]);
    expect(values()).toEqual([]);
    paste('2');
    leave();
    expect([message(), errors(), values()]).toEqual([undefined, [], [2]]);
  },
);

// This control reports key by key: "12 pcs" gives 1, then 12. Only the first two reports are
// compared.
test.each([
  ['.5', [0.5], undefined],
  ['1.0', [1, 1], undefined],
  ['12 pcs', [1, 12], 'Please specify a valid number'],
])('a quantity typed as "%s" is reported as %j, and refused with: %s', (keys, reported, said) => {
  const { values } = shown(QuantityControl, { controlName });
  type(keys);
  leave();
  expect([values().slice(0, 2), field().value, message(), errors()[0]]).toEqual([reported, keys, said, said]);
});

// A broken limit is still reported to the owner. "1.230" passes because parsing drops its last
// zero, and "-1.234" because MaxDec binds positive numbers only. 1234.567 breaks both limits, and
// the last finding, that of the digits, is the one said.
test.each([
  ['0', { AllowZero: 'FALSE' }, 'Zero is not allowed'],
  ['-1', { AllowNegative: false }, 'Negative numbers are not allowed'],
  ['1.234', { MaxDec: 2 }, 'At most 2 decimals are allowed'],
  ['1.230', { MaxDec: 2 }, undefined],
  ['-1.234', { MaxDec: 2 }, undefined],
  ['1234.567', { MaxDec: 2, MaxWholeNum: 3 }, 'At most 3 digits are allowed'],
])('%s under %o is reported, with the message %s', (text, userDefinedData, said) => {
  const { values } = shown(NumericTextBox, { controlName, userDefinedData });
  type(text);
  // The new error is held until the box is left, since "0" may become "0.5".
  expect(message()).toBeUndefined();
  leave();
  expect([values().map(String), message(), errors()[0]]).toEqual([[text], said, said]);
});

// A loaded zero shows only in a required field that allows zero; a box of hours starts empty even
// then.
test.each([
  [controlName, { isRequired: true }, '0'],
  [controlName, { isRequired: true, userDefinedData: { AllowZero: 'false' } }, ''],
  [controlName, {}, ''],
  [HOURS, { isRequired: true }, ''],
])('a loaded 0 in %s with %o shows as "%s"', (name, props, text) => {
  shown(NumericTextBox, { controlName: name, ...props, value: 0 });
  expect(field().value).toBe(text);
});

test('a loaded 0 is an empty box and no error until a rule enables the field; a cancelled edit leaves nothing', () => {
  const { give } = shown(NumericTextBox, {
    controlName,
    value: 0,
    userDefinedData: { AllowZero: false },
    fieldDbtype: 'int',
  });
  expect([field().value, errors()]).toEqual(['', []]);
  paste('x');
  give({ isReadOnly: true });
  expect([fieldText(), errors()]).toEqual(['0', []]);
  // A box that comes back from being disabled is checked at once, so the same 0 that raised no
  // error at first now does.
  give({ isDisabled: true });
  give({});
  expect([field().value, errors()]).toEqual(['', ['Zero is not allowed']]);
});

// "2.15" is read as 2 hours 15 minutes, reported as 2.25 and shown as "2:15". Above 12 whole hours
// the note asks whether minutes were meant: 30 minutes are 0.5 hours, written 0.30. A read-only
// box states the length without that doubt.
test('stored hours are shown as hours and minutes, typed ones are not converted again', () => {
  const { give } = shown(NumericTextBox, { controlName: HOURS, value: 1.5 });
  expect([field().value, screen.getByText(/hour/).textContent]).toEqual(['1:30', '1 hour(s) 30 minute(s)']);
  paste('2.15');
  leave();
  expect(field().value).toBe('2:15');
  paste('30:00');
  expect(screen.getByText(/hour/).textContent).toBe(
    '30 hour(s) 00 minute(s) in one day? Enter 30 minutes as 0.30.',
  );
  paste('2:15');
  leave();
  give({ isDisabled: true });
  expect(fieldText()).toBe('2:15');
  give({ isReadOnly: true, value: 2.25 });
  expect(fieldText()).toBe('2:15');
  give({ isReadOnly: true, value: 30 });
  expect(screen.getByText(/hour/).textContent).toBe('30 hour(s) 00 minute(s)');
});

test('a number that is typed takes the place of the one that stood in the box', () => {
  shown(NumericTextBox, { controlName: HOURS, value: 1.5 });
  const box = field() as HTMLInputElement;
  act(() => box.focus());
  expect([box.selectionStart, box.selectionEnd]).toEqual([0, '1:30'.length]);
});

// The "2" is added to the loaded 1. The button replaces the waiting 12 with -12 and sends it at
// once, so the owner hears of one value only.
test('the sign button turns what was just typed', () => {
  const { values } = shown(NumericTextBox, {
    controlName: 'ServiceLine.UsedQty',
    value: 1,
    userDefinedData: { AllowNegative: 'true' },
  });
  type('2');
  fireEvent.click(screen.getByRole('button', { name: 'Change the sign' }));
  expect([field().value, values()]).toEqual(['-12', [-12]]);
  expect(screen.getByText('Quantity specified will be returned.')).toBeTruthy();
});

// 1.5 hours are 5,400,000 ms, added to the stored finish of 1,000. The finish must be above 0 to
// be moved, and it is reported after the hours.
test('planned hours move the planned finish', () => {
  const entityData = { ServiceAssignment: { AssignmentPlannedFinishDATE: 1_000 } };
  dispatch('FETCH_ALL_BASEDATA_ENTITY_DONE', { entityData });
  const { heard } = shown(NumericTextBox, { controlName: 'ServiceAssignment.PlannedCompletionTime' });
  type('1.5');
  leave();
  expect(heard.at(-1)).toEqual(['ServiceAssignment.AssignmentPlannedFinishDATE', 5_401_000]);
});

// `maxLength` cuts nothing off: all ten digits stay and are refused. MaxWholeNum counts digits
// before the point, so 123.45 passes a limit of 3. The placeholder appears when both limits are
// given.
test.each([
  [{ fieldDbtype: 'int', maxLength: 3 }, '1234567890', 'At most 9 digits are allowed', ''],
  [{ userDefinedData: { MaxWholeNum: 3 } }, '1234', 'At most 3 digits are allowed', ''],
  [{ userDefinedData: { MaxWholeNum: 3 } }, '123.45', undefined, ''],
  [{ userDefinedData: { MaxWholeNum: 3, MaxDec: 2 } }, '1.678', 'At most 2 decimals are allowed', '###.00'],
])('the second box with %o says of %s: %s', (props, keys, said, placeholder) => {
  shown(NumericTextBoxV2, { controlName, ...props });
  type(keys);
  leave();
  expect([field().value, message(), field().placeholder]).toEqual([keys, said, placeholder]);
});

test('the second box files its error under the table, where it outlives the box', () => {
  const { unmount } = shown(NumericTextBoxV2, { controlName, userDefinedData: { AllowZero: false } });
  type('0');
  leave();
  unmount();
  expect([errors(), DetailStore.getParentEntityFieldErrorsByCurrentTable()]).toEqual([
    [],
    [{ controlName, label: 'Field', errorMessage: 'Value must be greater than or less than zero' }],
  ]);
});
