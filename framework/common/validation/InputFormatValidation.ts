import { dispatch } from '../dispatch/CommonDispatcher';
import { splitColumnName } from '../entities/entityMaps';
import { StringUtils } from '../utils/StringUtils';

type UserDefinedData = Readonly<Record<string, unknown>> | null | undefined;
/** Column → its patterns. */
type Overrides = readonly Readonly<Record<string, unknown>>[] | null | undefined;

export interface FormatResult {
  format: string | null;
  formattedValue: string;
  isValid: boolean;
}
export interface FormatCheck {
  inputValue: string | null | undefined;
  shouldErrorDisplay?: boolean;
  eventType?: 'onChange' | 'onBlur' | 'onCodeEventChange';
  setValue?(text: string): void;
  userDefinedData?: UserDefinedData;
  label?: string;
  handleFieldFormatError?: (
    patterns: readonly string[] | null,
    isValid: boolean,
    label: string | undefined,
    shouldErrorDisplay: boolean | undefined,
    isReset?: boolean,
  ) => void;
  overRideUserDefinedObj?: Overrides;
  controlName?: string;
}

const isPatternList = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.length > 0;

const lettersIn = (text: string): string => text.replace(/[^\p{L}]/gu, '');

/** A "+" that was not typed would make a number at home one of another country. */
const lacksPlus = (typed: string, format: string): boolean => format.includes('+') && !typed.includes('+');

/**
 * Sets the digits of a text into a pattern. In it "n" stands for any digit, a digit for itself, all else is set in between.
 * The text fits when no digit or letter of it is lost or becomes another. One that does not fit stays as it is, and so does
 * one that lacks the pattern's "+".
 */
function fill(format: string, typed: string): FormatResult {
  const unfit = { format, formattedValue: typed, isValid: false };
  const digits = [...typed.replace(/\D/g, '')];
  let text = '';
  for (const char of format) {
    const isDigit = /[n\d]/.test(char);
    const next = isDigit ? digits.shift() : char;
    if (!next || (char !== 'n' && char !== next)) return unfit;
    text += next;
  }
  const isWhole = !digits.length && ['', lettersIn(text)].includes(lettersIn(typed));
  return isWhole ? { format, formattedValue: lacksPlus(typed, format) ? typed : text, isValid: true } : unfit;
}

function validateFormatFromUserDefined(patterns: unknown, text: string): FormatResult {
  if (!isPatternList(patterns)) return { format: null, formattedValue: text, isValid: true };
  const results = patterns.map((pattern) => fill(pattern, text));
  const fits = results.filter(({ isValid }) => isValid);
  return (
    fits.find(({ format }) => !lacksPlus(text, format ?? '')) ??
    fits[0] ??
    results[0] ?? { format: null, formattedValue: text, isValid: true }
  );
}

const getFormatFromOverRideUserDefinedObj = (overrides: Overrides, column: string): unknown =>
  overrides?.find((override) => Object.hasOwn(override, column))?.[column] ?? null;

function patternsOf({ userDefinedData, overRideUserDefinedObj, controlName = '' }: FormatCheck): unknown {
  const ofField = userDefinedData?.type === '@FormatField' ? userDefinedData.Format : undefined;
  return (
    ofField ?? getFormatFromOverRideUserDefinedObj(overRideUserDefinedObj, splitColumnName(controlName)[1])
  );
}

/**
 * Gives a field's regular expressions; undefined when the data holds something that is no expression: a broken rule
 * must not block a field.
 */
function expressionsOf(data: UserDefinedData): RegExp[] | undefined {
  if (!Array.isArray(data?.RegEx)) return undefined;
  try {
    return data.RegEx.map((source) => new RegExp(String(source)));
  } catch {
    return undefined;
  }
}

/** Says whether a text fails one of its field's expressions. An empty text fails none. */
function failsExpression(data: UserDefinedData, text: string | null | undefined): boolean {
  if (data?.type !== '@ValidateFields' || StringUtils.isNullOrEmptyOrNULLStringWithTrim(text)) return false;
  return expressionsOf(data)?.some((expression) => !expression.test(text)) ?? false;
}

/** Formats and rules that the server gives a field with its user-defined data. */
export const InputFormatValidation = {
  failsExpression,
  getFormatFromOverRideUserDefinedObj,

  validateInputFormat(check: FormatCheck): FormatResult | undefined {
    const { inputValue, eventType, label, handleFieldFormatError, shouldErrorDisplay } = check;
    if (!handleFieldFormatError) return undefined;
    const patterns = patternsOf(check);
    if (StringUtils.isNullOrEmptyOrNULLStringWithTrim(inputValue) || !isPatternList(patterns)) {
      handleFieldFormatError(null, true, label, false, true);
      return undefined;
    }
    const result = validateFormatFromUserDefined(patterns, inputValue);
    handleFieldFormatError(patterns, result.isValid, label, shouldErrorDisplay);
    if (result.isValid || eventType === 'onBlur' || eventType === 'onCodeEventChange') {
      check.setValue?.(result.formattedValue);
    }
    return result;
  },

  /** Keeps the list of fields with errors up to date. */
  validateUserDefined(
    userDefinedData: UserDefinedData,
    text: string | null | undefined,
    label: string,
    columnName: string,
    index?: number,
    primaryKey?: string,
  ): void {
    if (userDefinedData?.type !== '@ValidateFields' || !userDefinedData.RegEx) return;
    const errorMessage = (userDefinedData.ErrorMessage as string | undefined) ?? null;
    const field = { label, errorMessage, columnName, index, primaryKey };
    const isWrong = failsExpression(userDefinedData, text);
    dispatch(isWrong ? 'ADD_FIELD_WITH_ERROR' : 'REMOVE_FIELD_WITH_ERROR', field);
  },

  // This app uses nothing of what follows.
  validateFormatFromUserDefined,
};
