const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** The value of the first property of that name, in a record and all that it holds; null without one. */
function findKeyNested(object: unknown, key: string): unknown {
  if (!isObject(object)) return null;
  for (const [name, value] of Object.entries(object)) {
    if (name === key) return value;
    const found = findKeyNested(value, key);
    if (found !== null) return found;
  }
  return null;
}

export const ObjectUtils = { findKeyNested };
