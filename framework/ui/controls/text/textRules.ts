import { splitColumnName } from '../../../common/entities/entityMaps';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import { type FormatCheck, InputFormatValidation } from '../../../common/validation/InputFormatValidation';
import { text } from '../../kit/text';
import type { ControlProps } from '../controlTypes';

const USUAL_MAX_LENGTH = 255;

export interface TextFieldProps extends ControlProps {
  /** The field's place in the list of errors. */
  index?: number;
  isMultiline?: boolean;
  /** True or "TRUE". */
  upperCaseOnly?: boolean | string;
  /** Hears the result of each format check. Without it no format is checked or applied. */
  handleFieldFormatError?: FormatCheck['handleFieldFormatError'];
  /** Formats for fields that have none of their own. */
  overRideUserDefinedObj?: FormatCheck['overRideUserDefinedObj'];
  /** A change of this value has the format checked again. */
  codeEventValidationShouldUpdate?: unknown;
}

export const textOf = (value: unknown): string => (StringUtils.isEmpty(value) ? '' : String(value));

/** A field with rules of its own takes its length from them, not from the layout. Only a single line has a usual one. */
export function maxLengthOf({
  userDefinedData: data,
  maxLength,
  isMultiline,
}: TextFieldProps): number | undefined {
  if (!data) return maxLength;
  return (
    ParseUtils.parseInt(data.MaxLength ?? data['Max Length']) || (isMultiline ? maxLength : USUAL_MAX_LENGTH)
  );
}

/** A single pattern is shown in the empty field; of several, none. */
export function patternHint({ userDefinedData, overRideUserDefinedObj, controlName }: TextFieldProps) {
  const [, column] = splitColumnName(controlName);
  const patterns = userDefinedData
    ? userDefinedData.Format
    : InputFormatValidation.getFormatFromOverRideUserDefinedObj(overRideUserDefinedObj, column);
  return Array.isArray(patterns) && patterns.length === 1 ? String(patterns[0]).toLowerCase() : undefined;
}

/** How a text fits the field's patterns; undefined where it has none, or nobody listens. Tells nobody. */
function fitOf(inputValue: string, field: TextFieldProps) {
  const handleFieldFormatError = field.handleFieldFormatError && (() => undefined);
  return InputFormatValidation.validateInputFormat({ ...field, inputValue, handleFieldFormatError });
}

/**
 * What counts of a typed text: of a single line not the blanks around it, such as the one that a phone adds to a suggestion.
 * Capitals are made here, and shown by style: a keyboard that is at work on a word repeats it when the word changes under it.
 */
export function countedText(typed: string, { isMultiline, upperCaseOnly }: TextFieldProps): string {
  const counted = isMultiline ? typed : typed.trim();
  return StringUtils.isTrue(upperCaseOnly) ? counted.toUpperCase() : counted;
}

/** The text in the first pattern that it fills, else as it counts. */
export function formattedText(typed: string, field: TextFieldProps): string {
  const counted = countedText(typed, field);
  const fit = fitOf(counted, field);
  return fit?.isValid ? fit.formattedValue : counted;
}

/** A text that fills the pattern: "+1 234 5678" for "+n nnn nnnn". */
function exampleOf(pattern: string): string {
  let digit = 0;
  return pattern.replace(/n/g, () => String(++digit % 10));
}

/** What is wrong with a text: it fails one of the field's expressions, or fills none of its patterns. */
export function errorOf(typed: string, field: TextFieldProps): string | undefined {
  const data = field.userDefinedData;
  const counted = countedText(typed, field);
  if (InputFormatValidation.failsExpression(data, counted))
    return textOf(data?.ErrorMessage) || text('MessageBox_ValueNotValid', 'This value is not valid.');
  const fit = fitOf(counted, field);
  if (!fit || fit.isValid) return undefined;
  return text('MessageBox_EnterInFormat', 'Enter it like this: {0}', exampleOf(fit.format ?? ''));
}
