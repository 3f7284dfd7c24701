import { type SyntheticEvent, useState } from 'react';
import { DateUtils } from '../../../common/dates/DateUtils';
import { splitColumnName } from '../../../common/entities/entityMaps';
import { appDoes } from '../../../common/facts/application';
import { isNumeric, ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import { writtenIn } from '../../../common/utils/writtenNumber';
import { DetailStore } from '../../../stores/DetailStore';
import { plainNumber, withoutGroups } from '../../kit/fields/textbox/typedNumber';
import { delayUnder, useDelayedChange } from '../../kit/fields/useDelayedChange';
import { text } from '../../kit/text';
import { useChanged } from '../useChanged';
import { hasPendingChange, useFieldError } from '../useFieldError';
import { brokenLimit } from './numberChecks';
import type { NumberBox, NumberFieldProps } from './numberTypes';
import { hoursOf, isTimeColumn, textOfHours } from './timeText';

/**
 * A value as its box shows it. A number, or the loaded value, is decimal hours in a column of hours. Any other text there
 * was typed as hours and minutes, by an earlier version of the app.
 */
export function shownNumber(value: unknown, { controlName }: NumberFieldProps): string {
  if (!value || !isTimeColumn(controlName)) return isNumeric(value) ? writtenIn(controlName, value) : '';
  const isStored =
    typeof value === 'number' || value === DetailStore.getFieldValue(...splitColumnName(controlName));
  return isStored ? textOfHours(value) : String(value);
}

/**
 * The value that a text stands for; undefined when it is none of that kind. A fraction stays a text, so that "12.50" keeps
 * its digits.
 */
function valueOfText(
  typed: string,
  { controlName, fieldDbtype }: NumberFieldProps,
): number | string | undefined {
  if (isTimeColumn(controlName)) return hoursOf(typed);
  const plain = plainNumber(typed);
  if (plain === undefined || !plain.includes('.')) return plain && (Number(plain) || 0);
  if (fieldDbtype !== 'int') return plain;
  return Number.isInteger(Number(plain)) ? Number(plain) : undefined;
}

/** Material that was used is never less than none, unless the definition says otherwise. */
export const allowsNegative = ({ controlName, userDefinedData }: NumberFieldProps): boolean =>
  controlName === 'ServiceLine.UsedQty'
    ? StringUtils.isTrue(userDefinedData?.AllowNegative)
    : String(userDefinedData?.AllowNegative).toLowerCase() !== 'false';

const withOtherSign = (text: string): string => (text.startsWith('-') ? text.slice(1) : `-${text}`);

/** The planned hours of an assignment move its planned finish. */
function movePlannedFinish({ controlName, onValueChange }: NumberFieldProps, hours: unknown): void {
  if (controlName !== 'ServiceAssignment.PlannedCompletionTime') return;
  const finish = Number(DetailStore.getFieldValue('ServiceAssignment', 'AssignmentPlannedFinishDATE'));
  const moved = DateUtils.addHoursInEpochTime(ParseUtils.parseFloat(hours), finish);
  if (finish > 0) onValueChange?.('ServiceAssignment.AssignmentPlannedFinishDATE', Math.round(moved));
}

/**
 * The life of a number between its input and the owner. A number that breaks a limit is reported all the same; a text
 * that is no number is not. Both stop the form's Save.
 */
export function useNumberField(props: NumberFieldProps, box: NumberBox, wasDisabled: boolean) {
  const { controlName, userDefinedData } = props;
  const limits = {
    userDefinedData,
    allowsNegative: allowsNegative(props),
    isInteger: props.fieldDbtype === 'int',
    mostDigits: box.mostDigits,
    zeroMessage: box.zeroMessage,
  };
  const isEmpty = (typed: string): boolean => !typed.trim() || (typed === '-' && box.isMinusEmpty);
  const valueFor = (typed: string) => (isEmpty(typed) ? box.emptyValue : valueOfText(typed, props));

  const given = shownNumber(props.value, props);
  const [isZeroHidden, setIsZeroHidden] = useState(box.hidesFirstZero);
  if (isZeroHidden && given !== '0') setIsZeroHidden(false);

  const [reports, setReports] = useState(0);
  // A new error shows when the typing pauses: "0" may be the beginning of "0.5".
  const [isErrorHeld, setIsErrorHeld] = useState(false);
  function report(typed: string): void {
    setIsErrorHeld(false);
    const value = valueFor(typed) ?? props.refusedValue;
    if (value === undefined) return;
    props.onValueChange?.(controlName, value);
    movePlannedFinish(props, value);
    setReports((count) => count + 1);
  }
  const told = (typed: string): string =>
    shownNumber(valueFor(typed) ?? props.refusedValue ?? props.value, props);
  const field = useDelayedChange(isZeroHidden ? '' : given, report, delayUnder(props.errorMessage), told);

  // The other application checks only what was typed.
  const checksGiven = appDoes('checksStoredNumbers');
  const [isChecked, setIsChecked] = useState(
    () =>
      Boolean(box.isCheckedAtFirst?.()) || (checksGiven && (wasDisabled || hasPendingChange(controlName))),
  );
  useChanged(given, () => checksGiven && setIsChecked(true));

  function errorOf(typed: string): string | undefined {
    const value = valueFor(typed);
    if (value === undefined) {
      const noNumber = text('MessageBox_EnterNumber', 'Please enter a number.');
      return isTimeColumn(controlName) ? text('MessageBox_EnterHours', noNumber) : noNumber;
    }
    return brokenLimit(Number.parseFloat(String(value)), limits);
  }
  const error = isChecked ? errorOf(field.shown) : undefined;
  const message = box.needsEditMode && !DetailStore.isEditMode() ? undefined : error;
  useFieldError(props, message);
  useChanged(reports, () => box.onReported?.());

  function change(typed: string): void {
    setIsChecked(true);
    setIsErrorHeld(isErrorHeld || !error);
    field.change(typed);
  }
  return {
    shown: field.shown,
    hasError: Boolean(error) && !isErrorHeld,
    message: isErrorHeld ? undefined : message,
    onInput: (event: SyntheticEvent<HTMLInputElement>): void => change(event.currentTarget.value),
    onBlur(): void {
      // "1.50" is 1 hour 50 minutes, and whoever leaves the field has to see that.
      const read = isTimeColumn(controlName)
        ? textOfHours(hoursOf(field.shown)) || field.shown
        : withoutGroups(field.shown);
      if (read !== field.shown) field.change(read);
      field.flush();
    },
    toggleSign(): void {
      change(withOtherSign(field.shown));
      field.flush();
    },
  };
}
