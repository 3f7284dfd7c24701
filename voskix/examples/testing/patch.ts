/** Replaces a function of the page with a wrapper around it; the result puts the original back. */
export function patch<O extends object, K extends keyof O>(
  owner: O,
  name: K,
  wrap: (original: O[K]) => unknown,
): () => void {
  const original = owner[name];
  owner[name] = wrap(original) as O[K];
  return () => {
    owner[name] = original;
  };
}

/** The files and lines that led to the running call, nearest first, without those of this folder's wrappers. */
export function callers(): string[] {
  const lines = (new Error().stack ?? '').split('\n').slice(1);
  return lines
    .map((line) => /([^/]+\/[^/?:]+)(?:\?[^:]*)?(:\d+):\d+\)?$/.exec(line)?.slice(1).join('') ?? '')
    .filter((place) => place && !/^testing\/(?:patch|Timers|NativeListeners)\./.test(place));
}

/** Whether a place is in the test's own tools, whose timers and listeners are no control's. */
export const isTool = (place = ''): boolean => /axe-core|vitest|^testing\/\w+\.ts/.test(place);
