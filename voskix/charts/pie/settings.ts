import type { LabelFormat } from '../services/labels';
import { CHART_DEFAULTS, type ChartSettings } from '../settings';

export interface PieSettings extends ChartSettings {
  isDonut: boolean;
  hideCenterLabel: boolean;
  /** A lower pie with its legend below. */
  showMobile: boolean;
  forceLegendPopup: boolean;
  legendPlacement: string;
  /** Whether a narrow pie takes the height that its host's parent has left. Null: in a homepage's card. */
  fitHeight: boolean | null;
  legend: LabelFormat;
  /** A number format, with which the legend gives each slice's name and value. */
  legendFormatter: string | null;
  showLines: boolean;
  /** The labels beside the slices. */
  lines: LabelFormat;
  showTooltips: boolean;
  /** Shows a donut's centre label whole on hover. */
  showCenterTooltip: boolean;
  /** The chart writes its `svg` element here. */
  svg?: Element;
}
export const PIE_DEFAULTS: PieSettings = {
  ...CHART_DEFAULTS,
  type: 'pie',
  isDonut: false,
  hideCenterLabel: false,
  showMobile: false,
  forceLegendPopup: false,
  legendPlacement: 'bottom',
  fitHeight: null,
  legend: { show: 'label (percent)', formatter: '.0f' },
  legendFormatter: null,
  showLines: true,
  lines: { show: 'percent', formatter: '.0f' },
  showTooltips: true,
  showCenterTooltip: false,
};
