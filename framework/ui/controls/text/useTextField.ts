import { type ChangeEvent, useEffect, useEffectEvent, useState } from 'react';
import { StringUtils } from '../../../common/utils/StringUtils';
import { type FormatCheck, InputFormatValidation } from '../../../common/validation/InputFormatValidation';
import { rewriteTyped } from '../../kit/fields/textbox/rewriteTyped';
import { keptText } from '../../kit/fields/textbox/textRules';
import { delayUnder, useDelayedChange } from '../../kit/fields/useDelayedChange';
import { useChanged } from '../useChanged';
import { hasPendingChange, useFieldError } from '../useFieldError';
import { countedText, errorOf, formattedText, maxLengthOf, type TextFieldProps, textOf } from './textRules';

/**
 * The life of a text between its input and the owner.
 *
 *   key ─► length, case ─► checked ─► pause ─► reported        left ─► set into its pattern ─► reported at once
 *
 * An error stops the form's Save from the first key on, but shows only once the field was left: half an address is
 * no mistake.
 */
export function useTextField(props: TextFieldProps) {
  const { controlName, userDefinedData, label = '', index } = props;
  const value = textOf(props.value);
  const told = (typed: string): string => formattedText(typed, props);
  const field = useDelayedChange(
    value,
    (typed) => props.onValueChange?.(controlName, told(typed)),
    delayUnder(props.errorMessage),
    told,
  );
  const hasRules = Boolean(userDefinedData || props.overRideUserDefinedObj?.length);
  const [stage, setStage] = useState<'untouched' | 'typing' | 'left'>(() =>
    hasRules && hasPendingChange(controlName) ? 'left' : 'untouched',
  );
  const error = stage === 'untouched' ? undefined : errorOf(field.shown, props);
  useFieldError(props, error);

  function checkFormat(inputValue: string, eventType?: FormatCheck['eventType']): void {
    const shouldErrorDisplay = eventType === 'onBlur';
    InputFormatValidation.validateInputFormat({ ...props, inputValue, eventType, shouldErrorDisplay });
  }
  /** Shows what is reported. A text that changed under the caret could not be typed on, so this waits until it is left. */
  function settle(eventType: 'onBlur' | 'onCodeEventChange'): void {
    const settled = told(field.shown);
    checkFormat(settled, eventType);
    if (settled !== field.shown) field.change(settled);
    field.flush();
  }
  const checkFirstValue = useEffectEvent(() => {
    if (userDefinedData ? userDefinedData.type === '@FormatField' : hasRules) checkFormat(value);
  });
  useEffect(() => checkFirstValue(), []);
  useChanged(props.codeEventValidationShouldUpdate, (before) => {
    const isAskedAgain = ![before, props.codeEventValidationShouldUpdate].some(StringUtils.isNull);
    if (isAskedAgain && value && StringUtils.isEmpty(userDefinedData)) settle('onCodeEventChange');
  });

  function onChange({ currentTarget: box }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>): void {
    const kept = keptText(box.value, { maxLength: maxLengthOf(props) }, field.shown);
    rewriteTyped(box, kept);
    const counted = countedText(kept, props);
    if (userDefinedData?.type === '@ValidateFields')
      InputFormatValidation.validateUserDefined(userDefinedData, counted, label, controlName, index);
    else checkFormat(counted, 'onChange');
    // A message that shows stays until the text is right.
    if (stage !== 'left' || !error) setStage('typing');
    field.change(kept);
  }
  function onBlur(): void {
    if (stage === 'untouched') return;
    setStage('left');
    settle('onBlur');
  }
  return { shown: field.shown, error: stage === 'left' ? error : undefined, onChange, onBlur };
}
