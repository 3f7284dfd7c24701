import { type BaseType, type Selection, select } from 'd3-selection';
import { isPlainObject } from '../../core/objects';
import { theme } from '../../themes/theme';
import type { Point } from '../settings';
import { amountOf, numberFormat } from './numbers';
import { state } from './state';

export interface LabelFormat {
  /** "value", "label", "percent", "label (value)", "label (percent)", or a function of the record. */
  show?: string | ((record: Point) => unknown);
  formatter?: string;
}

/** The label of a slice or point. It also takes a wrapper, such as an arc, whose `data` is the record. */
export function formatToSettings(given: object, { show, formatter }: LabelFormat = {}): string {
  const wrapper = given as Point;
  // A slice has a name, and its `data` is the page's own payload.
  const record: Point = !('name' in wrapper) && isPlainObject(wrapper.data) ? wrapper.data : wrapper;
  if (typeof show === 'function') return String(show(record) ?? '');
  const name = record.name ?? '';
  const raw = String(record.value ?? '');
  const value = formatter ? numberFormat(formatter)(record.value) : raw;
  const percent =
    formatter && formatter !== '.0f'
      ? numberFormat(formatter)(amountOf(record.percent))
      : `${amountOf(record.percentRound)}%`;
  const texts: Record<string, string> = {
    value,
    percent,
    label: name,
    'label (percent)': `${name} (${percent})`,
    'label (value)': `${name} (${value})`,
  };
  return texts[show ?? ''] ?? raw;
}

const FONTS = {
  vosk: '700 12px arial',
  tramor: '600 14px arial',
  classic: '700 12px arial',
  new: '600 14px arial',
};

/** The width of a text in the current theme's font, measured outside the page. */
export function calculateTextRenderWidth(text: string, fonts?: Partial<typeof FONTS>): number {
  if (!globalThis.CanvasRenderingContext2D) return 0;
  state.canvas ??= document.createElement('canvas');
  const context = state.canvas.getContext('2d');
  if (!context) return 0;
  const family = /vosk|tramor|new|classic/.exec(theme.currentTheme.id)?.[0] ?? 'new';
  context.font = { ...FONTS, ...fonts }[family as keyof typeof FONTS];
  return context.measureText(text).width;
}

/** Breaks SVG texts into lines of a width. The line height is in em. */
export function wrap<D>(
  texts: Selection<SVGTextElement, D, BaseType, unknown>,
  width = 60,
  lineHeight = 1.27,
) {
  texts.each(function () {
    const text = select(this);
    const [first = '', ...words] = text.text().trim().split(/\s+/);
    if (!words.length) return;
    const dy = Number.parseFloat(text.attr('dy')) || 0;
    let count = 0;
    const addLine = (word: string) =>
      text
        .append('tspan')
        .attr('x', text.attr('x') ?? 0)
        .attr('y', text.attr('y') ?? 0)
        .attr('dy', `${count++ * lineHeight + dy}em`)
        .text(word);
    text.text(null);
    let line = addLine(first);
    for (const word of words) {
      const before = line.text();
      if ((line.text(`${before} ${word}`).node()?.getComputedTextLength?.() ?? 0) <= width) continue;
      line.text(before);
      line = addLine(word);
    }
  });
}

export function trimText(text: string, length: number): string {
  const letters = [...text];
  return letters.length > length ? `${letters.slice(0, length).join('').trimEnd()}...` : text;
}

export type Viewport = 'small' | 'medium' | 'large';
export const viewportOf = (width: number): Viewport =>
  width < 480 ? 'small' : width < 992 ? 'medium' : 'large';

const NAME_FIELDS: Readonly<Record<Viewport, readonly string[]>> = {
  small: ['shortName', 'abbrName', 'name'],
  medium: ['abbrName', 'name'],
  large: ['name'],
};

/** The record's name for a viewport: narrow ones take its `shortName` or `abbrName`, if it has one. */
export function getLabel(record: Point, viewport: Viewport = 'large'): string {
  return String(NAME_FIELDS[viewport].map((field) => record[field]).find((name) => name != null) ?? '');
}
