const notNull = (text: string | null | undefined): boolean => Boolean(text?.trim()) && text !== 'null';

/** Checks of whole texts, as they stand in a field. */
export const ValueValidation = {
  notNull,

  isAlphanumeric: (text: string, allowEmpty = true): boolean =>
    /^[a-z\d]+$/i.test(text) && (allowEmpty || notNull(text)),

  // This app uses nothing of what follows.

  /** An empty text counts as a number. */
  numericOnly(text: string, allowDecimal = true, allowNegative = true): boolean {
    const number = Number(text);
    if (!Number.isFinite(number)) return false;
    return (allowDecimal || Number.isInteger(number)) && (allowNegative || number >= 0);
  },
};
