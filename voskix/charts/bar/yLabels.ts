/*
 * Writes the category names beside the plot, and shows a cut one in full while the pointer is over
 * it. Both functions read the labels' room back from the drawing's transform, so the axes must be
 * drawn first.
 */
import { all } from '../selection/elements';
import { calculateTextRenderWidth, getLabel, trimText } from '../services/labels';
import { boxLabel, showLongLabel } from '../services/longLabels';
import { hideTooltip, pageBox } from '../services/tooltip';
import type { Bar } from './Bar';

/** The labels have the room up to where the plot begins. */
const boxWidth = ({ svg }: Bar): number =>
  Number(/\(([\d.]+)/.exec(svg?.getAttribute('transform') ?? '')?.[1] ?? 1);

/** Writes the names of the categories. Those that are too long end in an ellipsis. */
export function setTextValues(this: Bar): void {
  if (!Array.isArray(this.settings.dataset)) return;
  const { use, threshold } = this.ellipsis;
  const width = boxWidth(this);
  for (const [position, tick] of all(this.svg, '.axis.y .tick').entries()) {
    const label = getLabel(this.layout.categories[position] ?? {}, use ? 'large' : this.viewport);
    // Ticks start at the plot's edge, so a negative `x` takes the box back over the labels' room.
    if (use && trimText(label, threshold) !== label) boxLabel(tick, position, label, { width, x: -width });
    else tick.querySelector('text')?.replaceChildren(label);
  }
}

export function watchLongLabels(chart: Bar): void {
  chart.on('mouseover', '.has-long-label', ({ currentTarget: tick }) => {
    const label = tick.querySelector('text')?.textContent ?? '';
    const { left, top } = pageBox(tick);
    const spare = boxWidth(chart) - calculateTextRenderWidth(trimText(label, chart.ellipsis.threshold));
    // From left to right, a box of 144 with 120 of cut text shifts by 24 + 20 = 44 pixels; cut
    // text wider than the box shifts by 50.
    const x = chart.isRTL
      ? left - calculateTextRenderWidth(label) + boxWidth(chart)
      : left + (spare < 0 ? 30 : spare) + 20;
    showLongLabel(label, { x, top }, chart.width, chart.isRTL);
  });
  chart.on('mouseout', '.has-long-label', hideTooltip);
}
