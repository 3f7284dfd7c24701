import { english } from '../cultures/english.mjs';
import { Locale } from './Locale';
import type { CultureMessage } from './state';

// Each control has its texts beside it.
const folders = import.meta.glob<Record<string, Omit<CultureMessage, 'id'>>>('../**/messages.json', {
  eager: true,
  import: 'default',
});
const texts = Object.values(folders).flatMap(Object.entries) as [string, Omit<CultureMessage, 'id'>][];

Locale.addCulture('en-US', {
  ...english,
  messages: Object.fromEntries(texts.map(([id, message]) => [id, { id, ...message }])),
});

/** `Locale` with its first culture: for a page whose scripts are bundled. */
export { Locale };
