/**
 * Whether the page reads from right to left. `<html dir>` is the one source: `Locale` writes it when the language
 * changes, a page may write it itself, and `Locale.isRTL()`, `Environment.rtl` and the styles all read it.
 */
export const isRTL = (): boolean => globalThis.document?.documentElement.dir === 'rtl';
