type Named = string | ((...args: never[]) => unknown);

/** "close()" for a function of that name; a text is a name already. */
export function methodName(value: Named): string {
  if (typeof value === 'string') return value;
  if (typeof value !== 'function')
    throw new Error(`${typeof value} was provided where a function was expected.`);
  return value.name ? `${value.name}()` : '(anonymous function)';
}

export function warnAboutDeprecation(replacement: Named, deprecated: Named, context = ''): void {
  const heading = `JOV Enterprise${context && ` (${context})`}`;
  console.warn(
    `${heading}: "${methodName(deprecated)}" is deprecated. Please use "${methodName(replacement)}" instead.`,
  );
}

export function warnAboutRemoval(name: string): void {
  console.warn(
    `JOV Enterprise: "${name}" is deprecated and will be later removed. Please adjust your code accordingly.`,
  );
}

/** The new operation under its old name: it warns at each call. */
export function deprecateMethod<T, A extends unknown[], R>(
  replacement: (this: T, ...args: A) => R,
  deprecated: Named,
): (this: T, ...args: A) => R {
  return function (this: T, ...args: A): R {
    warnAboutDeprecation(replacement, deprecated);
    return replacement.apply(this, args);
  };
}
