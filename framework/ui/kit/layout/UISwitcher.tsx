import { useLayoutEffect, useSyncExternalStore } from 'react';
import { StringTableStore } from '../../../stores/StringTableStore';
import { UXSettingsStore } from '../../../stores/UXSettingsStore';
import { useStore } from '../follow';
import { text } from '../text';
import { useIsWide } from './useIsWide';

export type Look = 'classic' | 'modern';

/** Follows the current look, for the few screens whose looks differ in more than style. */
export const useLook = (): Look =>
  useStore(UXSettingsStore, ({ useModernUi }) => (useModernUi ? 'modern' : 'classic'));

const QUERIES = { contrast: '(prefers-contrast: more)', dark: '(prefers-color-scheme: dark)' } as const;
type Variant = keyof typeof QUERIES | 'light';

/** What the device is set to, and each change of it. */
const deviceVariant = {
  read: (): Variant =>
    (['contrast', 'dark'] as const).find((name) => globalThis.matchMedia?.(QUERIES[name]).matches) ?? 'light',
  follow(listener: () => void): () => void {
    const lists = Object.values(QUERIES).flatMap((query) => globalThis.matchMedia?.(query) ?? []);
    for (const list of lists) list.addEventListener('change', listener);
    return () => {
      for (const list of lists) list.removeEventListener('change', listener);
    };
  },
};

/** Tells the styles which look to show, and screen readers in which language. Stands once in the page, beside the router. */
export function UISwitcher(): null {
  const look = useLook();
  const isWide = useIsWide();
  const variant = useSyncExternalStore(deviceVariant.follow, deviceVariant.read);
  useLayoutEffect(() => {
    const page = document.documentElement;
    for (const name of [...page.classList]) if (name.startsWith('theme-')) page.classList.remove(name);
    page.classList.add(`theme-${look === 'modern' ? 'new' : 'classic'}-${variant}`);
    const headerColor = getComputedStyle(page).getPropertyValue('--vosk-header');
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', headerColor);
    // The other look's screen is another one, which begins at its top.
    if (page.dataset.look && page.dataset.look !== look) scrollTo(0, 0);
    page.dataset.look = look;
    page.dataset.device = isWide ? 'tablet' : 'phone';
  }, [look, variant, isWide]);
  const language = useStore(StringTableStore, () => text('Label_LanguageCode', 'en'));
  useLayoutEffect(() => {
    document.documentElement.lang = language;
  }, [language]);
  return null;
}
