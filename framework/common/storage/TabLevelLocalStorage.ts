import { StringUtils } from '../utils/StringUtils';
import { storedJson, storedNumber, storedText } from './LocalStore';

const level = storedNumber('tabLevel', Number.NaN);
const tabs = storedJson<readonly (string | null)[]>('lastTabData', []);
const backClick = storedText('backClick');

/** Leaving by the start menu lowers no level, so the list is used in a circle rather than grow for ever. */
const LEVELS_KEPT = 32;
const place = (): number => (level.get() || 0) % LEVELS_KEPT;

/** Which tab was chosen at each level of nested records, for the way back. */
export const TabLevelLocalStorage = {
  addTabLevel: (): void => level.set((level.get() || 0) + 1),
  getPrevTabValue: (): string => tabs.get()[place()] ?? '',
  setTabValue(value: string): void {
    const chosen = [...tabs.get()];
    chosen[place()] = value;
    tabs.set(chosen);
  },
  /** A record with tabs is left for the one that it was opened from, whose tab bar returns to its tab. */
  goBack(): void {
    level.set(Math.max(0, (level.get() || 0) - 1));
    backClick.set('true');
  },
  /** Is the screen shown again after going back? True only for the first who asks. */
  takeBackClick(): boolean {
    const isBack = StringUtils.isTrue(backClick.get());
    if (backClick.get() !== 'false') backClick.set('false');
    return isBack;
  },

  // This app uses nothing of what follows.

  /** Gives the current tab level; NaN before the first level. */
  getTabLevel: level.get,
};
