/*
 * Finds the colour, and the colour's name, for an index in a chart. A readable `color` on the
 * record wins; otherwise the index picks a name from the current theme's sequence, and
 * `paletteColor` turns it into a value. The theme is read on each call, so results follow a change
 * of theme.
 */
import type { Colour, ColourTable } from '../../themes/colors';
import { theme } from '../../themes/theme';

const names = (text: string): readonly string[] => text.trim().split(/\s+/);

const NEW_SEQUENCE = names(`
  azure08 turquoise04 amethyst06 graphite04 amber04 emerald07 ruby06 azure03 amber07 graphite06
  turquoise06 emerald09 amethyst03 azure05 ruby03 amethyst08 emerald03 turquoise08 graphite02 amber09`);
const CLASSIC_SEQUENCE = names(`
  azure07 turquoise03 amethyst03 graphite06 amber05 emerald06 ruby06 azure03 amber09 turquoise08
  ruby02 graphite05 emerald05 azure05 amethyst08 emerald03 turquoise05 amber07 graphite02 azure02`);

/**
 * The first of each pair is the key under which the theme holds the value, the second the name
 * that is reported with it.
 */
const STATUS_WORDS = new Map<string, readonly [status: keyof ColourTable['status'], name: string]>([
  ['error', ['danger', 'alert01']],
  ['alert', ['warning', 'alert02']],
  ['alertYellow', ['caution', 'alert03']],
  ['good', ['success', 'alert04']],
]);
const PALETTE_WORDS = new Map([
  ['neutral', 'graphite03'],
  ['info', 'azure07'],
]);

const FIRST_COLOR_TYPES = names('bar-single column-single');
const INDEXED_TYPES = names(`
  pie donut bar bar-stacked bar-grouped bar-normalized line scatterplot
  column-stacked column-grouped column-positive-negative`);

/** The palette's colour of a name such as "azure07"; the empty text for any other. */
export function paletteColor(name: string): string {
  // "azure07" gives the family "azure" and the key 70. Without a match the family is empty and the
  // key is NaN, so the lookup ends in the empty text instead of throwing.
  const [, family = '', step] = /^([a-z]+)(\d\d)$/.exec(name) ?? [];
  const palette: Readonly<Record<string, object | undefined>> = theme.themeColors().palette;
  const shades = palette[family] as Readonly<Record<number, Colour | undefined>> | undefined;
  return shades?.[Number(step) * 10]?.value ?? '';
}

export const colorNameRange = (): readonly string[] => (theme.new ? NEW_SEQUENCE : CLASSIC_SEQUENCE);
export const colorRange = (): string[] => colorNameRange().map(paletteColor);

interface Colored {
  readonly color?: unknown;
}

/** The colour and the name that a colour word stands for. */
export function colorOfWord(word: unknown): { value: string; name: string } | undefined {
  if (typeof word !== 'string') return undefined;
  if (word.startsWith('#')) return { value: word, name: word };
  const status = STATUS_WORDS.get(word);
  if (status) return { value: theme.themeColors().status[status[0]].value, name: status[1] };
  const name = PALETTE_WORDS.get(word) ?? word;
  const value = paletteColor(name);
  // An unknown word gives undefined, not an empty value, so that the callers' `??` falls back to
  // the sequence.
  return value ? { value, name } : undefined;
}

/** The name of the sequence's colour at an index. After the last one the colours begin again. */
function nameInSequence(index: number, type: string): string {
  const sequence = colorNameRange();
  // These types use one colour throughout, whatever the index.
  if (FIRST_COLOR_TYPES.includes(type)) return sequence[0] ?? '';
  // Both sequences have 20 names, so index 22 takes the name at 2. A type in neither list gets the
  // empty text.
  return INDEXED_TYPES.includes(type) ? (sequence[index % sequence.length] ?? '') : '';
}

export const chartColor = (index: number, type: string, record?: Colored): string =>
  colorOfWord(record?.color)?.value ?? paletteColor(nameInSequence(index, type));

/**
 * Keeps the same precedence as `chartColor`, so that name and value belong to the same colour.
 */
export const chartColorName = (index: number, type: string, record?: Colored): string =>
  colorOfWord(record?.color)?.name ?? nameInSequence(index, type);
