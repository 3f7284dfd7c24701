import { StringUtils } from '../utils/StringUtils';

/** Whether the back office has given a record this number. New work comes without, as null, an empty text or 0. */
export const isNumbered = (number: unknown): boolean =>
  !StringUtils.isNullOrEmptyOrNULLString(number) && Number(number) !== 0;
