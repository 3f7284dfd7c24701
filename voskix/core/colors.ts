import { clamp } from './numbers';

interface RGB {
  r: number;
  g: number;
  b: number;
}
interface HSL {
  h: number;
  s: number;
  l: number;
}

function rgbToHsl(first: number | RGB, green = 0, blue = 0): HSL {
  const given = typeof first === 'object' ? [first.r, first.g, first.b] : [first, green, blue];
  const [r = 0, g = 0, b = 0] = given.map((channel) => Number(channel) / 255);
  const [max, min] = [Math.max(r, g, b), Math.min(r, g, b)];
  const delta = max - min;
  let sector = 0;
  if (delta && max === r) sector = (g - b) / delta;
  else if (delta && max === g) sector = (b - r) / delta + 2;
  else if (delta) sector = (r - g) / delta + 4;
  const lightness = (max + min) / 2;
  const percent = (part: number): number => Math.round(part * 1000) / 10;
  return {
    h: (Math.round(sector * 60) + 360) % 360,
    s: percent(delta && delta / (1 - Math.abs(2 * lightness - 1))),
    l: percent(lightness),
  };
}

function hslToRgb(first: number | HSL, saturation = 0, lightness = 0): RGB {
  const given = typeof first === 'object' ? [first.h, first.s, first.l] : [first, saturation, lightness];
  const [h = 0, s = 0, l = 0] = given.map(Number);
  const reach = (s / 100) * Math.min(l / 100, 1 - l / 100);
  const channel = (shift: number): number => {
    const place = (shift + h / 30) % 12;
    return Math.round(255 * (l / 100 - reach * Math.max(-1, Math.min(place - 3, 9 - place, 1))));
  };
  return { r: channel(0), g: channel(8), b: channel(4) };
}

/** Reads a colour such as "#0066d4", "0066D4" or "#06d"; a missing one is black. */
function hexToRgb(hex: string | null | undefined): RGB {
  const digits = (hex ?? '').replace('#', '');
  const long = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  const value = Number.parseInt(long.slice(0, 6), 16) || 0;
  return { r: value >> 16, g: (value >> 8) & 255, b: value & 255 };
}

function hexToRgba(hex: string | null | undefined, opacity = 1): string {
  const { r, g, b } = hexToRgb(hex);
  return `rgba(${r}, ${g}, ${b}, ${opacity})`;
}

/** How light a colour is to the eye, 0 to 1 (WCAG's relative luminance). */
function luminance(hex: string | null | undefined): number {
  const { r, g, b } = hexToRgb(hex);
  const [red = 0, green = 0, blue = 0] = [r, g, b].map((channel) => {
    const part = channel / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** How well two colours are told apart, from 1 to 21 (WCAG's contrast ratio). */
export function contrast(hex: string | null | undefined, other: string | null | undefined): number {
  const [a, b] = [luminance(hex) + 0.05, luminance(other) + 0.05];
  return Math.max(a, b) / Math.min(a, b);
}

/** The text colour that is easier to read on this ground. */
const getContrastColor = (hex: string | null | undefined): 'white' | 'black' =>
  contrast(hex, '#fff') >= contrast(hex, '#000') ? 'white' : 'black';

/** Writes red, green and blue, each from 0 to 255, as "#ff000a". */
export const channelsToHex = (channels: readonly (number | string)[]): string =>
  `#${channels.map((channel) => Number(channel).toString(16).padStart(2, '0')).join('')}`;

/** A colour made lighter ("0.3") or darker ("-0.3") by a share of itself. */
function getLuminousColorShade(hex: string | null | undefined, change: string | number): string {
  const { r, g, b } = hexToRgb(hex);
  return channelsToHex([r, g, b].map((channel) => clamp(Math.round(channel * (1 + Number(change))), 0, 255)));
}

export const colorUtils = {
  rgbToHsl,
  hslToRgb,
  hexToRgb,
  hexToRgba,
  getContrastColor,
  getLuminousColorShade,
};
