/** The function that a setting gives: itself, or by its name in the page's global scope, as markup must. */
export function pageFunction<F>(setting: F | string | null | undefined): F | undefined {
  const found: unknown = typeof setting === 'string' ? Reflect.get(window, setting) : setting;
  return typeof found === 'function' ? (found as F) : undefined;
}
