import $ from 'jquery';
import { getParentAvailableHeight } from '../../core/measure';
import type { Pie } from './Pie';

export interface PieDimensions {
  width: number;
  height: number;
  isSmallView: boolean;
  /** Whether a legend below takes its room from a narrow pie. */
  isSmallBottom: boolean;
  radius: number;
  center: { x: number; y: number };
}

const SMALL_WIDTH = 360;
const SMALL_OFFSET = 35;
/** The size of a pie whose host is hidden. */
const UNKNOWN_SIZE = { width: 400, height: 300 };

/** Sizes the host and the `svg` element of a pie, and moves its main group to the middle. */
export function layOut(chart: Pie, svg: SVGSVGElement): PieDimensions {
  const { element: host, settings } = chart;
  const { showMobile, forceLegendPopup } = settings;
  const fitHeight = settings.fitHeight ?? host.closest('.homepage').length > 0;
  if (showMobile || forceLegendPopup) settings.legendPlacement = 'bottom';
  const placement = settings.legendPlacement;
  chart.setClass(
    host,
    `chart-pie ${placement ? `has-${placement}-legend` : ''} ${showMobile ? 'is-mobile' : ''}`,
  );

  const widget = host.closest('.widget-content');
  const hostHeight = (): number => Math.trunc(host.height() || UNKNOWN_SIZE.height);
  let width = Math.trunc(host.width() || UNKNOWN_SIZE.width);
  const isSmallView = width < SMALL_WIDTH;
  const isSmallBottom = placement === 'bottom' && isSmallView && !showMobile;
  if (isSmallBottom) chart.setStyle(widget, { height: null, 'min-height': null });
  const fitsParent = fitHeight && isSmallView && !isSmallBottom;
  let height = (fitsParent && Math.max(0, getParentAvailableHeight(host))) || hostHeight();
  if (placement === 'right') width *= 0.75;
  if (showMobile) height *= 0.8;

  const offset = isSmallBottom ? SMALL_OFFSET : 0;
  if (isSmallBottom) {
    chart.setStyle(widget, { height: 'auto', 'min-height': 'auto' });
    const legendHeight = 23 + 25 * Math.round((settings.dataset[0]?.data ?? []).length / 2);
    const gained = host.closest('.auto-height').length ? 78 : 0;
    // In a given height, the pie has what the legend leaves.
    if (!fitHeight) svg.style.minHeight = `${Math.max(0, height - legendHeight + gained)}px`;
    height = hostHeight() + offset;
  }

  // The view box lets the drawing shrink where the legend takes from a host of fixed height.
  $(svg).attr({
    width: placement === 'right' ? '75%' : '100%',
    height: showMobile ? '80%' : '100%',
  });
  svg.setAttribute('viewBox', `0 0 ${width} ${height - offset}`);
  chart.mainGroup?.attr('transform', `translate(${width / 2},${(height - offset) / 2})`);
  if (isSmallView && !isSmallBottom)
    $(svg).css({ height, 'flex-basis': placement === 'right' ? '' : 'auto' });
  if (isSmallView && !fitHeight) chart.setStyle(widget, { height: null });
  if (isSmallView && !(fitHeight && isSmallBottom)) chart.setStyle(host, { height: 'auto' });
  if (!isSmallView && host[0]?.style.height === 'auto') chart.setStyle(host, { height: null });

  const radius = Math.min(width, height) / 2;
  return { width, height, isSmallView, isSmallBottom, radius, center: { x: width / 2, y: height / 2 } };
}
