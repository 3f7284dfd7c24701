import { colorUtils } from '../core/colors';
import type { Colour } from '../themes/colors';
import { theme } from '../themes/theme';

/** A kind of day that has a colour: holidays, weekends, days on call. */
export interface DayLegendItem {
  name: string;
  /** A palette name with its shade, such as "azure06", or a colour that begins with "#". */
  color: string;
  dates?: readonly (Date | string)[];
  /** The weekdays, 0 for Sunday. */
  dayOfWeek?: readonly number[];
}

export const LEGEND_DEFAULTS: readonly DayLegendItem[] = [
  { name: 'Public Holiday', color: 'azure06', dates: [] },
  { name: 'Weekends', color: 'turquoise06', dayOfWeek: [] },
];

/** The hexadecimal value of a legend's colour; empty for one that the palette lacks. */
export function legendHex(color: string): string {
  if (color.startsWith('#')) return color;
  const palette: Readonly<Record<string, object | undefined>> = theme.themeColors().palette;
  const shades = palette[color.replace(/\d/g, '')] as Record<number, Colour | undefined> | undefined;
  return shades?.[Number(color.slice(-2)) * 10]?.value ?? '';
}

/** The ground of a coloured day or swatch: light enough for ordinary text, stronger under the pointer. */
export const legendTint = (hex: string, isHovered = false): string =>
  hex && colorUtils.hexToRgba(hex, isHovered ? 0.7 : 0.3);
