import { getString } from '../../common/facts/texts';

/** The text of that key in the user's language, its "{0}" to "{9}" filled in: to be asked while drawing. */
export const text = (key: string, fallback?: string, ...values: readonly unknown[]): string =>
  getString(key, fallback, ...values);
