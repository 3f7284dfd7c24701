import { StringUtils } from '../utils/StringUtils';
import { storedNumber } from './LocalStore';

const LAST_NUMBER = 99990;
const number = storedNumber('KEY_INTERNAL_NUMBER_FOR_SERVICE_LINE_STORAGE', LAST_NUMBER);

export const ServiceLineInternalNumberLocalStorage = {
  /** Counts on from a random start, so that two devices seldom meet. */
  generateNewInternalNumberForServiceLineStorage(): string {
    const last = number.get();
    number.set(last < LAST_NUMBER ? last + 1 : StringUtils.randomIntFromInterval(1000, 10000));
    return String(number.get());
  },
};
