import { getString } from '../../common/facts/texts';
import { StringUtils } from '../../common/utils/StringUtils';

/** The text of that key in the user's language, its "{0}" to "{9}" filled in: to be asked while drawing. */
export function text(key: string, fallback?: string, ...values: readonly unknown[]): string {
  const found = getString(key, fallback);
  return values.length ? (StringUtils.getCompositeString(found, values) ?? '') : found;
}
