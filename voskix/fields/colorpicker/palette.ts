// The colours that a picker offers, how each theme draws them, and the forms in which a colour is written.
import { channelsToHex } from '../../core/colors';

export interface PaletteColor {
  /** The family's name, which is also the key of its text. */
  label: string;
  /** The shade, from "01" for the lightest to "10". */
  number: string;
  /** Six hexadecimal digits, without "#". */
  value: string;
  /** The theme modes in which the swatch needs a border: "light, contrast". */
  border?: string;
}

/** The values of each family, from shade 10 down to 01. */
const FAMILIES = {
  Slate: '1a1a1a 292929 383838 454545 5C5C5C 737373 999999 BDBDBD D8D8D8 F0F0F0',
  Amber: 'D66221 DE7223 E68425 EB9728 EFAA30 F2BC41 F4C951 F7D475 F8E09C FBE9BF',
  Ruby: '880E0E 941E1E A13030 AD4242 B94E4E C65F5F D26D6D DE8181 EB9D9D F4BCBC',
  Turquoise: '0E5B52 206B62 317C73 448D83 579E95 69ADA3 7BBFB5 8ED1C6 A9E1D6 C0EDE3',
  Emerald: '397514 44831F 56932E 66A140 76B051 89BF65 9CCE7C AFDC91 C3E8AC D5F6C0',
  Amethyst: '4B2A5E 5A3A6F 6C4B81 7D5F92 8E72A4 A189B8 B59ECA C7B4DB DACCEC EDE3FC',
  Azure: '133C59 134D71 1D5F8A 2876A8 2578A9 4EA0D1 69B5DD 8DC9E6 ADD8EB C8E9F4',
};
const BORDERS: Readonly<Record<string, string>> = {
  Slate08: 'dark',
  Slate07: 'dark',
  Slate01: 'light, contrast',
};

export const PALETTE: readonly PaletteColor[] = Object.entries(FAMILIES).flatMap(([label, values]) =>
  values.split(' ').map((value, index) => {
    const number = String(10 - index).padStart(2, '0');
    const border = BORDERS[label + number];
    return { label, number, value, ...(border && { border }) };
  }),
);

export interface SwatchRules {
  /** Which swatches get a border: all, or those that name the mode. */
  border: 'all' | 'matched-only';
  /** The kinds of check mark, each with the lowest and highest shade that it is drawn on. */
  checkmark: Record<string, readonly [low: number, high: number]>;
}
const MODES = ['light', 'dark', 'contrast'] as const;
export type ThemeMode = (typeof MODES)[number];

export const SWATCH_RULES: Record<ThemeMode, SwatchRules> = {
  light: { border: 'matched-only', checkmark: { one: [1, 2], two: [3, 10] } },
  dark: { border: 'matched-only', checkmark: { one: [1, 2], two: [3, 10] } },
  contrast: { border: 'all', checkmark: { one: [1, 3], two: [4, 10] } },
};

export const getThemeMode = (themeId: string): ThemeMode =>
  MODES.find((mode) => themeId.includes(mode)) ?? 'light';

export const withHash = (value: string): string => (!value || value.startsWith('#') ? value : `#${value}`);
export const isHex = (text: string): boolean => /^#(?:[\da-f]{3}){1,2}$/i.test(text);
export const isSameColor = (a: string, b: string): boolean =>
  withHash(a).toLowerCase() === withHash(b).toLowerCase();

/** Writes a number whose lowest byte is red as "rgb(r, g, b)". Anything else is given back as it is. */
export function decimal2rgb<T>(value: T): T | string {
  if (typeof value !== 'number') return value;
  return `rgb(${[0, 8, 16].map((shift) => (value >> shift) & 0xff).join(', ')})`;
}

/** Writes "rgb(255, 0, 10)" as "#ff000a". A text of another form is given back as it is. */
export function rgb2hex<T extends string | null | undefined>(text: T): T | string {
  if (text === 'rgba(0, 0, 0, 0)') return 'transparent';
  const [, ...channels] = /^rgba?\((\d+),\s*(\d+),\s*(\d+)(?:,\s*\d+)?\)$/.exec(text ?? '') ?? [];
  return channels.length ? channelsToHex(channels) : text;
}
