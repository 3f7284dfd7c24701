/*
 * Reads the colours out of the stylesheets as text and checks two things: that colours which may
 * meet have enough contrast in every theme, and that the colours in the scripts match those in the
 * styles. Each theme is laid over the light one, so it may leave out what it doesn't change. The
 * tables name the pairs, and a failure lists the weak ones by name.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import * as colors from '../themes/colors';

const read = (file: string): string => readFileSync(new URL(file, import.meta.url), 'utf8');
/**
 * Finds just colours with six hex digits; short notation, `rgba()` and references to other
 * variables are passed over. If a name is set twice, the later value counts.
 */
const coloursIn = (css: string): Record<string, string> =>
  Object.fromEntries(
    [...css.matchAll(/--vosk-([\w-]+): (#\w{6});/g)].map(([, name, value]) => [name, value]),
  );
/**
 * Themes come from the folder, so a new stylesheet there is tested without a change here.
 */
const themes = readdirSync(new URL('themes', import.meta.url)).map((file) => file.replace('.css', ''));
const base = coloursIn(read('themes/theme-new-light.css'));

const paper = ['surface', 'surface-raised', 'surface-sunken'];
const soft = ['selected', 'success-soft', 'caution-soft', 'danger-soft'];
/** What is seen, and the grounds it may stand on. */
const TEXTS: readonly [string, readonly string[]][] = [
  ['text', [...paper, ...soft]],
  ['text-muted', [...paper, 'selected']],
  ['brand-strong', ['surface', 'surface-raised', 'selected']],
  ...['danger', 'warning', 'success'].map((c): [string, string[]] => [c, ['surface', 'surface-raised']]),
  ['on-header', ['header']],
  ['on-hand', ['hand']],
  ['on-hand-muted', ['hand']],
  ['bezel', ['lit-success', 'lit-caution', 'lit-danger']],
  ...['brand', 'success', 'caution', 'warning', 'danger', 'info', 'bezel'].map((c): [string, string[]] => [
    `on-${c}`,
    [c],
  ]),
];
/**
 * Lines and signs that are seen but not read, for which a lower contrast is enough.
 */
const EDGES: readonly [string, readonly string[]][] = [
  ['edge', paper],
  ['focus', paper],
  ['brand', ['surface', 'surface-raised']],
  ['on-hand', ['hand', 'header']],
  ['lit-success', ['hand', 'bezel']],
  ['lit-caution', ['hand', 'bezel']],
  ['lit-danger', ['bezel']],
];

/**
 * The relative luminance of WCAG, from 0 for black to 1 for white. The channels are made linear
 * before they are weighted.
 */
function luminance(hex: string): number {
  const [r = 0, g = 0, b = 0] = [1, 3, 5]
    .map((i) => Number.parseInt(hex.slice(i, i + 2), 16) / 255)
    .map((c) => (c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4));
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}
function contrast(a = '', b = ''): number {
  // Sorted, so the order of the two colours doesn't matter. Black and white give 1.05 / 0.05,
  // which is 21, the highest possible.
  const [dark = 0, light = 0] = [luminance(a), luminance(b)].sort((x, y) => x - y);
  return (light + 0.05) / (dark + 0.05);
}

test.each(themes)('every pair of colours that may meet can be read: %s', (theme) => {
  const colour = { ...base, ...coloursIn(read(`themes/${theme}.css`)) };
  const high = theme.endsWith('contrast');
  // A colour that no stylesheet sets gives NaN, and comparisons with NaN are false. The negated
  // `>=` therefore reports it as weak, where a plain `<` would let it pass.
  const weak = (pairs: typeof TEXTS, least: number): string[] =>
    pairs.flatMap(([front, grounds]) =>
      grounds
        .filter((ground) => !(contrast(colour[front], colour[ground]) >= least))
        .map((ground) => `${front} on ${ground}`),
    );
  // An empty list means that no pair is too weak; otherwise the message shows entries such as
  // "text on surface".
  expect([...weak(TEXTS, high ? 7 : 4.5), ...weak(EDGES, high ? 4.5 : 3)]).toEqual([]);
});

test('scripts and styles have the same colours', () => {
  const css = coloursIn(read('tokens.css'));
  const { palette } = colors.newLightColors;
  // Shades are matched by name, so palette "x" with shade "y" needs a variable ending in "x-y";
  // white is left out of the comparison.
  for (const [name, shades] of Object.entries(palette))
    for (const [shade, colour] of Object.entries(shades))
      if (name !== 'white')
        expect((colour as colors.Colour).value, `${name} ${shade}`).toBe(css[`${name}-${shade}`]);
  expect(colors.classicDarkColors.brand.primary.alt.value).toBe(
    coloursIn(read('themes/theme-classic-dark.css')).brand,
  );
});
