import { displayLocale } from './displayLocale';

interface NumberSigns {
  readonly decimal: string;
  readonly group: string;
}

const known = new Map<string | undefined, NumberSigns>();
function signsOf(locale: string | undefined): NumberSigns {
  const earlier = known.get(locale);
  if (earlier) return earlier;
  const parts = new Intl.NumberFormat(locale, { numberingSystem: 'latn' }).formatToParts(12_345_678.5);
  const signOf = (type: string): string => parts.find((part) => part.type === type)?.value ?? '';
  const signs = { decimal: signOf('decimal'), group: signOf('group') };
  known.set(locale, signs);
  return signs;
}

/**
 * The signs with which numbers are written and typed: those of the locale that is shown. Where only the device's own writes
 * a comma, it goes first, since its keypad may have no point.
 */
export function numberSigns(): NumberSigns {
  const shown = signsOf(displayLocale().code);
  return [shown, signsOf(undefined)].find(({ decimal }) => decimal === ',') ?? shown;
}
export const isCommaDecimalSign = (): boolean => numberSigns().decimal === ',';
