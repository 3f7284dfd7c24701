// The pieces of the tooltips that charts build. Names and values go in as text.
import { select } from 'd3-selection';
import $ from 'jquery';
import { asText } from '../../core/escape';

export interface Paint {
  readonly color: string;
  readonly pattern?: string | undefined;
}

export const maskOf = (pattern: string | undefined): string | null => (pattern ? `url(#${pattern})` : null);

/** A box in a series' colour, or in its pattern. */
export function colorBox({ color, pattern }: Paint, className = 'swatch-color'): HTMLElement {
  const box = document.createElement('span');
  box.className = className;
  box.style.backgroundColor = pattern ? 'transparent' : color;
  if (pattern)
    select(box)
      .append('svg')
      .attr('width', 12)
      .attr('height', 12)
      .append('rect')
      .attr('width', 12)
      .attr('height', 12)
      .attr('fill', color)
      .attr('mask', maskOf(pattern));
  return box;
}

/** A paragraph whose first words are bold. */
export const boldFirst = (bold: unknown, rest: unknown): string =>
  `<p><b>${asText(bold)}</b> ${asText(rest)}</p>`;

export function swatchRow(paint: Paint, name: unknown, value: unknown): string {
  const box = $(colorBox(paint)).prop('outerHTML');
  return `<div class="swatch-row">${box}<span>${asText(name)}</span><b>${asText(value)}</b></div>`;
}

export function swatches(rows: readonly string[], caption?: string): string {
  const heading = caption === undefined ? '' : `<div class="swatch-caption"><b>${asText(caption)}</b></div>`;
  return `<div class="chart-swatch">${heading}${rows.join('')}</div>`;
}
