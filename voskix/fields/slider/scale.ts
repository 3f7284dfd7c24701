// The arithmetic of a slider: its first values, its ticks and its steps.
import { isInt, numberUtils } from '../../core/numbers';

export interface Bounds {
  min: number;
  max: number;
  step?: number | null;
}
export type SliderValue = [lower: number, upper?: number];
export type GivenValue = number | string | readonly (number | string | undefined)[];
export type Direction = 1 | -1;

export interface Tick {
  value?: number;
  /** The label, as markup. */
  description?: string;
  /** A colour with "#", or the name of a grade: "very-poor", "poor", "adequate", "good", "very-good", "superior". */
  color?: string;
}
export type PlacedTick = Tick & { value: number };

/** The number that a value stands for, if any. */
export function numberOf(value: unknown): number | undefined {
  const isBlank = value === null || (typeof value === 'string' && !value.trim());
  return isBlank || !Number.isFinite(Number(value)) ? undefined : Number(value);
}

export function firstValue(given: GivenValue, { min, max, step }: Bounds, isRange: boolean): SliderValue {
  // A text is cut to a whole number where the slider moves in such.
  const wholeOr = (value: unknown, fallback: number): number => {
    const number = numberOf(value) ?? fallback;
    return numberOf(value) !== undefined && isInt(step ?? 1) ? Math.trunc(number) : number;
  };
  const parts = typeof given === 'string' ? given.split(',') : [given].flat();
  const isPairText = typeof given === 'string' && parts.length > 1;
  const fallback = isPairText || given === '' ? min : (min + max) / 2;
  const lower = typeof given === 'number' ? given : wholeOr(parts[0], fallback);
  const upper = isPairText ? wholeOr(parts[1], max) : (numberOf(parts[1]) ?? (isRange ? max : undefined));
  return upper === undefined ? [lower] : [lower, upper];
}

/** The texts before and after each value that is shown. */
export function affixesOf(
  content: string | readonly string[] | null | undefined,
): [string, string] | undefined {
  if (content === null || content === undefined) return undefined;
  const [prefix = '', suffix = ''] = typeof content === 'string' ? content.split(',') : [content].flat();
  return [prefix, suffix];
}

/** The given ticks, between one at each end. A given tick that stands at an end takes that one's place. */
export function ticksOf(given: readonly Tick[], { min, max }: Bounds): PlacedTick[] {
  const placed = given.filter((tick): tick is PlacedTick => tick?.value !== undefined);
  const [start, end] = [min, max].map((value) => placed.find((tick) => tick.value === value));
  const inner = placed.filter((tick) => tick !== start && tick !== end);
  return [
    start ?? { value: min },
    ...inner.map((tick) => ({ description: '', ...tick })),
    end ?? { value: max },
  ];
}

/** The nearest multiple of the increment in that direction. With `mayStay`, that can be the value itself. */
function towardGrid(value: number, increment: number, direction: Direction, mayStay: boolean): number {
  // Rounded, since 0.3 / 0.1 is 2.9999999999999996.
  const lines = Number((value / increment).toFixed(9)) * direction;
  return (mayStay ? Math.ceil(lines) : Math.floor(lines) + 1) * direction * increment;
}
const tidied = (value: number, increment: number): number =>
  Number(value.toFixed(Math.min(numberUtils.decimalPlaces(increment), 12))) || 0;

/** Where a key leads: a whole number moves by the increment, a fraction to the next multiple of it. */
export function stepFrom(value: number, increment: number, direction: Direction): number {
  if (!increment) return value;
  const next = isInt(value) ? value + direction * increment : towardGrid(value, increment, direction, false);
  return tidied(next, increment);
}

/** Where a jump to a point ends: at the first step that reaches it, or without steps at the nearest whole number. */
export function jumpTo(target: number, increment: number, direction: Direction): number {
  return increment
    ? tidied(towardGrid(target, increment, direction, true), increment)
    : Math.round(target) || 0;
}

const GRADES = {
  'very-poor': '#a13030',
  poor: '#d66221',
  adequate: '#f2bc41',
  good: '#9cce7c',
  'very-good': '#76b051',
  superior: '#488421',
};
const LIGHT = { ...GRADES, default: '#000000' };
const PALETTES: Readonly<Record<string, typeof LIGHT>> = {
  dark: { ...GRADES, default: '#ffffff' },
  contrast: { ...LIGHT, adequate: '#e4882b', good: '#76b051', 'very-good': '#56932e', superior: '#397514' },
};

/** The colour of the last coloured tick that the value has reached. */
export function colorAt(ticks: readonly PlacedTick[], value: number, themeMode = ''): string | undefined {
  const color = ticks.findLast((tick) => tick.color && tick.value <= value)?.color;
  if (!color || color.includes('#')) return color;
  const palette = PALETTES[themeMode] ?? LIGHT;
  return Object.entries(palette).find(([name]) => name === color)?.[1] ?? palette.default;
}
