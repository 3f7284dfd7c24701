import { storedText } from './LocalStore';

const PREFIX_LENGTH = 5;
const last = storedText('KEY_INTERNAL_ORDER_NUMBER_STORAGE', '');

export const InternalOrderNumberLocalStorage = {
  getLastInternalOrderNumber: last.get,

  /** Five digits of prefix, five of a counter that never goes back within its prefix. */
  saveLastInternalOrderNumberStorage(number: string | number): void {
    const text = String(number).padStart(2 * PREFIX_LENGTH, '0');
    const stored = last.get();
    const isBehind = stored.slice(0, PREFIX_LENGTH) === text.slice(0, PREFIX_LENGTH) && stored > text;
    if (!isBehind) last.set(text);
  },
};
