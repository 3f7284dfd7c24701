import { storedJson, storedText } from './LocalStore';

const PREFIX_LENGTH = 5;
const last = storedText('KEY_INTERNAL_ORDER_NUMBER_STORAGE', '');
/**
 * The highest order numbers given so far. Each technician's numbers have a prefix of their own; several may use the
 * device.
 */
const highest = storedJson<Record<string, string>>('KEY_HIGHEST_INTERNAL_ORDER_NUMBERS_STORAGE', {});

export const InternalOrderNumberLocalStorage = {
  keys: [last.key, highest.key],
  getLastInternalOrderNumber: last.get,

  /** Five digits of prefix, five of a counter that never goes back within its prefix. */
  saveLastInternalOrderNumberStorage(number: string | number): void {
    const text = String(number).padStart(2 * PREFIX_LENGTH, '0');
    const prefix = text.slice(0, PREFIX_LENGTH);
    const known = highest.get();
    const next = [known[prefix] ?? '', text].sort().at(-1) ?? text;
    highest.set({ ...known, [prefix]: next });
    last.set(next);
  },
};
