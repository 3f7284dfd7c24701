import type { Control } from '../core/Control';

interface Follower extends Control<{ redrawOnResize: boolean }> {
  handleResize(): void;
}

const SETTLE_MS = 50;

/** Makes a chart redraw in a new theme or culture and, with `redrawOnResize`, follow the size of its host. */
export function followPage(chart: Follower): void {
  chart.listen(document.documentElement, 'themechanged culturechanged', () => void chart.updated());
  if (!chart.settings.redrawOnResize) return;
  chart.listen(chart.element.add(document.body), 'resize', () => chart.handleResize());
  // A pane that is dragged or a tab that is shown tells nobody.
  const [host] = chart.element;
  if (host && globalThis.ResizeObserver)
    chart.own(new ResizeObserver(chart.debounced(SETTLE_MS, () => chart.handleResize()))).observe(host);
}
