/** The seeds from 1 to `count`, or those that the environment asks for: SEEDS=17 or SEEDS=1-10000. */
export function seedsUpTo(count: number): number[] {
  const [first = 1, last = first] = (process.env.SEEDS || `1-${count}`).split('-').map(Number);
  return Array.from({ length: last - first + 1 }, (_each, index) => first + index);
}

export interface Chance {
  /** A whole number from 0 to below `count`. */
  below(count: number): number;
  oneOf<T>(list: readonly T[]): T;
}

/** Random choices that a seed repeats. */
export function chanceOf(seed: number): Chance {
  let state = seed * 7919 + 1;
  const below = (count: number): number => {
    state = (state * 48271) % 2147483647;
    return state % count;
  };
  return { below, oneOf: <T>(list: readonly T[]) => list[below(list.length)] as T };
}
