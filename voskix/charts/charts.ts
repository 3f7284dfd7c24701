import { clearSelected } from './selection/elements';
import { handleElementClick } from './selection/legendClick';
import { selectElement } from './selection/selectElement';
import { setSelected } from './selection/setSelected';
import { setSelectedElement } from './selection/setSelectedElement';
import { chartColor, chartColorName, colorNameRange, colorRange } from './services/colors';
import { calculateTextRenderWidth, formatToSettings, getLabel, trimText, wrap } from './services/labels';
import { addLegend } from './services/legend';
import { state } from './services/state';
import { appendTooltip, hideTooltip, removeTooltip, showTooltip, tooltipSize } from './services/tooltip';

/** The services that all charts of the page share. */
export const charts = Object.assign(state, {
  colorRange,
  colorNameRange,
  chartColor,
  chartColorName,

  appendTooltip,
  showTooltip,
  hideTooltip,
  tooltipSize,
  removeTooltip,

  formatToSettings,
  calculateTextRenderWidth,
  wrap,
  trimText,
  getLabel,
  addLegend,

  handleElementClick,
  selectElement,
  /** Selects by call. The line or column chart that was built last puts its own routine here. */
  setSelected,
  setSelectedElement,
  clearSelected,
});
