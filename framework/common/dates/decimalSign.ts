import { displayLocale } from './displayLocale';

const commaLocales = new Map<string | undefined, boolean>();
function writesComma(locale: string | undefined): boolean {
  const known =
    commaLocales.get(locale) ?? (0.5).toLocaleString(locale, { numberingSystem: 'latn' }).includes(',');
  commaLocales.set(locale, known);
  return known;
}
/** The device's own locale counts beside the one that is shown, since its keypad may have no point. */
export const isCommaDecimalSign = (): boolean => writesComma(displayLocale().code) || writesComma(undefined);
