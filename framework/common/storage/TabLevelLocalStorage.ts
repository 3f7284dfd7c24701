import { storedJson, storedNumber } from './LocalStore';

const level = storedNumber('tabLevel', Number.NaN);
const tabs = storedJson<readonly (string | null)[]>('lastTabData', []);

/** Which tab was chosen at each level of nested records, for the way back. */
export const TabLevelLocalStorage = {
  /** NaN before the first level. */
  getTabLevel: level.get,
  addTabLevel: (): void => level.set((level.get() || 0) + 1),
  getPrevTabValue: (): string => tabs.get()[level.get() || 0] ?? '',
  setTabValue(value: string): void {
    const chosen = [...tabs.get()];
    chosen[level.get() || 0] = value;
    tabs.set(chosen);
  },
};
