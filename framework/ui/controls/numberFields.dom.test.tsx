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

const speak = (serverLocale: string) => Object.assign(regional, { useDeviceLocale: false, serverLocale });
beforeEach(() => {
  speak('en-US');
  DetailStore.setIsEditMode(true);
});
afterEach(() => {
  cleanup();
  DetailStore.clearAll();
});
const controlName = 'ServiceLine.Qty';
const HOURS = 'ServiceAssignmentReportedTime.LaborRunTimeHrs';
const errors = () => DetailStore.getFieldErrors().map(({ errorMessage }) => errorMessage);
const NO_NUMBER = 'Please enter a number.';

test.each([
  ['12.50', {}, '12.50', '12.50'],
  ['12', {}, '12', 12],
  ['.5', {}, '.5', 0.5],
  ['-.5', {}, '-.5', '-.5'],
  ['1x..2-', {}, '1.2', '1.2'],
  ['-', {}, '-', Number.NaN],
  ['-3', { controlName: 'ServiceLine.UsedQty' }, '3', 3],
  ['9999999999', { fieldDbtype: 'int' }, '999999999', 999_999_999],
  ['-9999999999', { fieldDbtype: 'int' }, '-99999999', -99_999_999],
  ['1.30', { controlName: HOURS }, '1.30', '1.30'],
  ['.3', { controlName: HOURS }, '.3', '0.3'],
  ['1.7', { controlName: HOURS }, '1.', '1.'],
  ['2', { controlName: HOURS }, '2', 2],
])('typed %s %o shows %s, also after the echo of its report', (keys, props, text, value) => {
  const { values } = shown(NumericTextBox, { controlName, ...props });
  type(keys);
  act(flushChanges);
  expect([field().value, values()]).toEqual([text, [value]]);
});

test.each([
  ['1.75', '1'],
  ['1.555', '1.55'],
  ['-1.5', '1.5'],
  ['1234567', '123456'],
])('pasted hours %s become %s', (pasted, kept) => {
  shown(NumericTextBox, { controlName: HOURS });
  paste(pasted);
  expect(field().value).toBe(kept);
});

const boxes = [
  ['first', NumericTextBox],
  ['second', NumericTextBoxV2],
] as const;

test.each(boxes)('the %s box takes a comma for the point where the locale writes one', (_, Box) => {
  speak('de-DE');
  const { values } = shown(Box, { controlName });
  type('1,5');
  leave();
  expect(values()).toEqual(['1.5']);
});

test.each(boxes.flatMap((box) => [type, paste].map((enter) => [box[0], enter.name, box[1], enter] as const)))(
  'the %s box never makes 15 of "1,5", or of 1.5 whole ones (%s)',
  (_, __, Box, enter) => {
    for (const [text, fieldDbtype] of [
      ['1,5', 'float'],
      ['1.5', 'int'],
    ] as const) {
      const { values, unmount } = shown(Box, { controlName, fieldDbtype });
      enter(text);
      expect(errors()).toEqual([NO_NUMBER]);
      leave();
      expect([field().value, message(), values()]).toEqual([text, NO_NUMBER, []]);
      paste('2');
      leave();
      expect([message(), errors(), values()]).toEqual([undefined, [], [2]]);
      unmount();
    }
  },
);

test.each([
  ['.', 0],
  ['.5', 0.5],
  ['1.0', 1],
])('a quantity typed as "%s" is %s', (keys, value) => {
  const { values } = shown(QuantityControl, { controlName });
  type(keys);
  expect(values().at(-1)).toBe(value);
  expect([values().some(Number.isNaN), field().value.endsWith(keys)]).toEqual([false, true]);
});

test.each([
  ['0', { AllowZero: 'FALSE' }, 'Zero is not allowed'],
  ['-1', { AllowNegative: false }, 'Negative numbers are not allowed'],
  ['1.234', { MaxDec: 2 }, 'At most 2 decimals are allowed'],
  ['1.230', { MaxDec: 2 }, undefined],
  ['-1.234', { MaxDec: 2 }, undefined],
  ['1234.567', { MaxDec: 2, MaxWholeNum: 3 }, 'At most 3 decimals are allowed'],
])('%s under %o is reported, with the message %s', (text, userDefinedData, said) => {
  const { values } = shown(NumericTextBox, { controlName, userDefinedData });
  type(text);
  expect(message()).toBeUndefined();
  leave();
  expect([values().map(String), message(), errors()[0]]).toEqual([[text], said, said]);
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
  give({ isDisabled: true });
  give({});
  expect([field().value, errors()]).toEqual(['', ['Zero is not allowed']]);
});

test('stored hours are shown as hours and minutes, typed ones are not converted again', () => {
  const { give } = shown(NumericTextBox, { controlName: HOURS, value: 1.5 });
  expect([field().value, screen.getByText(/hours/).textContent]).toEqual(['1.30', '1 hours 30 minutes']);
  paste('2.15');
  leave();
  give({ isDisabled: true });
  expect(fieldText()).toBe('2.15');
  give({ isReadOnly: true, value: 2.25 });
  expect(fieldText()).toBe('2.15');
});

test('the sign button turns what was just typed', () => {
  const { values } = shown(NumericTextBox, {
    controlName,
    value: 1,
    userDefinedData: { AllowNegative: 'true' },
  });
  type('2');
  fireEvent.click(screen.getByRole('button', { name: 'Change the sign' }));
  expect([field().value, values()]).toEqual(['-12', [-12]]);
});

test('planned hours move the planned finish', () => {
  const entityData = { ServiceAssignment: { AssignmentPlannedFinishDATE: 1_000 } };
  dispatch('FETCH_ALL_BASEDATA_ENTITY_DONE', { entityData });
  const { heard } = shown(NumericTextBox, { controlName: 'ServiceAssignment.PlannedCompletionTime' });
  type('1.5');
  leave();
  expect(heard.at(-1)).toEqual(['ServiceAssignment.AssignmentPlannedFinishDATE', 5_401_000]);
});

test.each([
  [{ fieldDbtype: 'int', maxLength: 3 }, '12345678901', '123456789', ''],
  [{ userDefinedData: { MaxWholeNum: 3 } }, '12345', '123', ''],
  [{ userDefinedData: { MaxWholeNum: 3, MaxDec: 2 } }, '12345.678', '123.67', '###.00'],
])('the second box with %o keeps of %s only %s', (props, keys, kept, placeholder) => {
  shown(NumericTextBoxV2, { controlName, ...props });
  type(keys);
  expect([field().value, field().placeholder]).toEqual([kept, placeholder]);
});

test('the second box files its error under the table, where it outlives the box', () => {
  const { unmount } = shown(NumericTextBoxV2, { controlName, userDefinedData: { AllowZero: false } });
  type('0');
  leave();
  unmount();
  expect([errors(), DetailStore.getParentEntityFieldErrorsByCurrentTable()]).toEqual([
    [],
    [{ controlName, errorMessage: 'Value must be greater than or less than zero' }],
  ]);
});
