import { type ChangeEvent, useState } from 'react';
import { convertTimeValueInHrsMins } from '../../../api/time/timeValues';
import { DateUtils } from '../../../common/dates/DateUtils';
import { splitColumnName } from '../../../common/entities/entityMaps';
import { application } from '../../../common/facts/application';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { DetailStore } from '../../../stores/DetailStore';
import { isCommaDecimalSign } from '../../kit/fields/textbox/decimalSign';
import { rewriteTyped } from '../../kit/fields/textbox/rewriteTyped';
import { useDelayedChange } from '../../kit/fields/useDelayedChange';
import { text } from '../../kit/text';
import { useChanged } from '../useChanged';
import { hasPendingChange, useFieldError } from '../useFieldError';
import { brokenLimit } from './numberChecks';
import { keptNumberText, type NumberShape, numberOfText, textOfNumber, withOtherSign } from './numberText';
import type { NumberBox, NumberFieldProps } from './numberTypes';
import { isTimeColumn } from './timeText';

/**
 * A value as its box shows it. Typed hours and minutes come back as a text, so a number, or the loaded value, is
 * decimal hours.
 */
export function shownNumber(value: unknown, { controlName, isNewEntity }: NumberFieldProps): string {
  if (!value || isNewEntity || !isTimeColumn(controlName)) return textOfNumber(value);
  const isStored =
    typeof value === 'number' || value === DetailStore.getFieldValue(...splitColumnName(controlName));
  return isStored ? convertTimeValueInHrsMins(value) : textOfNumber(value);
}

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
  const isTime = isTimeColumn(controlName);
  const shape: NumberShape = {
    isTime,
    isInteger: props.fieldDbtype === 'int' && !isTime,
    allowsMinus: controlName !== 'ServiceLine.UsedQty',
    takesComma: isCommaDecimalSign(),
    maxLength: box.maxLength,
    mask: box.mask,
  };
  const isEmpty = (typed: string): boolean => typed === '' || (typed === '-' && box.isMinusEmpty);
  const valueFor = (typed: string) => (isEmpty(typed) ? box.emptyValue : numberOfText(typed, shape));

  const given = shownNumber(props.value, props);
  const [isZeroHidden, setIsZeroHidden] = useState(box.hidesFirstZero);
  if (isZeroHidden && given !== '0') setIsZeroHidden(false);

  const [reports, setReports] = useState(0);
  // A new error shows when the typing pauses: "0" may be the beginning of "0.5".
  const [isErrorHeld, setIsErrorHeld] = useState(false);
  function report(typed: string): void {
    setIsErrorHeld(false);
    const value = valueFor(typed);
    if (value === undefined) return;
    props.onValueChange?.(controlName, value);
    movePlannedFinish(props, value);
    setReports((count) => count + 1);
  }
  const told = (typed: string): string => shownNumber(valueFor(typed) ?? props.value, props);
  const field = useDelayedChange(isZeroHidden ? '' : given, report, box.mask ? 0 : undefined, told);

  // The other application checks only what was typed.
  const checksGiven = application.id !== 'HUX';
  const [isChecked, setIsChecked] = useState(
    () =>
      Boolean(box.isCheckedAtFirst?.()) || (checksGiven && (wasDisabled || hasPendingChange(controlName))),
  );
  useChanged(given, () => checksGiven && setIsChecked(true));

  function errorOf(typed: string): string | undefined {
    const value = valueFor(typed);
    if (value === undefined) return text('MessageBox_EnterNumber', 'Please enter a number.');
    return brokenLimit(Number.parseFloat(String(value)), userDefinedData, box.zeroMessage);
  }
  const error = isChecked ? errorOf(field.shown) : undefined;
  const message = box.needsEditMode && !DetailStore.isEditMode() ? undefined : error;
  useFieldError(controlName, message);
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
    onChange({ currentTarget: input, nativeEvent }: ChangeEvent<HTMLInputElement>): void {
      const isKey = nativeEvent instanceof InputEvent && nativeEvent.data?.length === 1;
      const kept = keptNumberText(input.value, field.shown, isKey, shape);
      rewriteTyped(input, kept);
      if (kept !== field.shown) change(kept);
    },
    onBlur: field.flush,
    toggleSign(): void {
      change(withOtherSign(field.shown));
      field.flush();
    },
  };
}
