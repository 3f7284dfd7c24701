import { all } from '../selection/elements';
import { calculateTextRenderWidth } from '../services/labels';
import { boxLabel, showLongLabel } from '../services/longLabels';
import { hideTooltip, pageBox } from '../services/tooltip';
import type { Line } from './Line';

/** Where the plot begins, by the width of the y labels: each row holds below its first figure. */
const PLOT_STARTS = [
  [23, 62],
  [26, 65],
  [30, 67],
  [32, 69],
  [34, 70],
  [38, 71],
  [42, 73],
  [47, 77],
  [55, 78],
] as const;

const plotStart = (labelsWidth: number): number | undefined =>
  labelsWidth < 0 ? undefined : PLOT_STARTS.find(([below]) => labelsWidth < below)?.[1];

const labelOf = (tick: Element): string => tick.querySelector('text')?.textContent ?? '';
const widthOf = (element?: Element): number => element?.getBoundingClientRect().width ?? 0;

/** Cuts the y labels that are too long, and moves the plot up to the labels where the axis has no title. */
export function setTextValues(this: Line): void {
  const hasTitle = !!this.settings.axisLabels.left?.trim();
  const width = hasTitle ? 23 : 43;
  const [axis] = all(this.svg, '.axis.y');
  for (const [position, tick] of all(axis, '.tick').entries())
    if (calculateTextRenderWidth(labelOf(tick)) >= width)
      boxLabel(tick, position, labelOf(tick), { width, x: -width - (this.isRTL ? 12 : 16) });
  if (hasTitle) return;
  const x = plotStart(widthOf(axis) - widthOf(all(axis, '.tick line')[0]));
  const y = /,\s*([\d.-]+)/.exec(this.svg?.getAttribute('transform') ?? '')?.[1] ?? 30;
  if (x) this.svg?.setAttribute('transform', `translate(${x},${y})`);
}

export function watchLongLabels(chart: Line): void {
  chart.on('mouseover', '.foreign-object', ({ currentTarget }) => {
    const label = currentTarget.textContent;
    const { left, top } = pageBox(currentTarget);
    const x = chart.isRTL ? left - calculateTextRenderWidth(label) + 5 : left < 0 ? 30 : left;
    showLongLabel(label, { x, top }, chart.width, chart.isRTL);
  });
  chart.on('mouseout', '.foreign-object', hideTooltip);
}
