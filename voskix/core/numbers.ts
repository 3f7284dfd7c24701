/** How many decimals a number is written with. */
function decimalPlaces(value: number): number {
  const [, fraction = '', exponent = '0'] = /(?:\.(\d+))?(?:e([+-]?\d+))?$/i.exec(String(value)) ?? [];
  return Math.max(0, fraction.length - Number(exponent));
}
export const numberUtils = { decimalPlaces };

export const math = {
  /** Converts milliseconds to frames of the render loop, at least one: a timer of no frames would never end. */
  convertDelayToFPS: (delayMs: number): number => Math.max(1, Math.round((delayMs * 60) / 1000)),
};

/** Keeps a number within bounds. Where they cross, the lower one holds. */
export const clamp = (value: number, least: number, most: number): number =>
  Math.max(least, Math.min(value, most));

export const isInt = (value: unknown): boolean => Number.isInteger(value);

/** Rounds to the nearest multiple of an increment, if there is one. */
export function roundToIncrement(value: number, increment?: number): number {
  if (!increment) return value;
  // 3 * 0.1 is 0.30000000000000004: a multiple has no more decimals than its increment.
  return Number((Math.round(value / increment) * increment).toFixed(Math.min(100, decimalPlaces(increment))));
}

export type Point = readonly [x: number, y: number];
export const getDistance = ([ax, ay]: Point, [bx, by]: Point): number => Math.hypot(bx - ax, by - ay);
