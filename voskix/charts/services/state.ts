import { Environment } from '../../core/Environment';

/** The fields that all charts of the page share. */
export const state = {
  tooltip: undefined as JQuery | undefined,
  /** The off-screen canvas on which texts are measured. */
  canvas: undefined as HTMLCanvasElement | undefined,
  /** The last selection made in any chart: a list, or the one record of a radar chart. */
  selected: [] as object,
  /** True from a legend click until the selection that it starts is applied. */
  clickedLegend: false,
  isTouch: Environment.features.touch,
  isIE: false,
  isIEEdge: false,
};
