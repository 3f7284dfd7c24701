import { DEFAULT_CONFORM_OPTIONS } from './conform';
import * as constants from './constants';
import { autocorrectedDatePipe, dateMask, rangeDateMask } from './dateMask';
import { numberMask } from './numberMask';
import { adjustRangeNumber, rangeNumberMask } from './rangeNumberMask';

/** The constants and pattern functions that pages may use beside the engine. */
export const masks = {
  EMPTY_STRING: constants.EMPTY_STRING,
  CARET_TRAP: constants.CARET_TRAP,
  DIGITS_REGEX: constants.DIGITS_REGEX,
  NON_DIGITS_REGEX: constants.NON_DIGITS_REGEX,
  PLACEHOLDER_CHAR: constants.PLACEHOLDER_CHAR,
  LEGACY_DEFS: constants.LEGACY_DEFS,
  DEFAULT_CONFORM_OPTIONS,
  numberMask,
  rangeNumberMask,
  adjustRangeNumber,
  dateMask,
  rangeDateMask,
  autocorrectedDatePipe,
};
