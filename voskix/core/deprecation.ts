type Named = string | ((...args: never[]) => unknown);

/** The name to show for an operation: "close()" for the function `close`, and a text as it is. */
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

/** Wraps an operation for use under its old name, with a warning at each call. */
export function deprecateMethod<T, A extends unknown[], R>(
  replacement: (this: T, ...args: A) => R,
  deprecated: Named,
): (this: T, ...args: A) => R {
  return function (this: T, ...args: A): R {
    warnAboutDeprecation(replacement, deprecated);
    return replacement.apply(this, args);
  };
}
