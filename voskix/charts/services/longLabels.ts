// Labels of a y axis that are too long for their box: the browser cuts them, and the tooltip shows them whole.
import { select } from 'd3-selection';
import { asText } from '../../core/escape';
import { calculateTextRenderWidth } from './labels';
import { showTooltip } from './tooltip';

/** Hides a tick's text behind a box that ends it with an ellipsis. */
export function boxLabel(tick: Element, position: number, label: string, box: { x: number; width: number }) {
  const group = select(tick).classed('has-long-label', true);
  group.select('text').classed('hidden', true).text(label);
  group.select('.foreign-object').remove();
  group
    .append('foreignObject')
    .attr('class', `foreign-object tick-y${position}`)
    .attr('overflow', 'visible')
    .attr('width', box.width)
    .attr('height', 16)
    .attr('x', box.x)
    .attr('y', '-1em')
    .attr('requiredFeatures', 'http://www.w3.org/TR/SVG11/feature#Extensibility')
    .append('xhtml:div')
    .attr('class', 'text ellipsis')
    .attr('resizeable', 'false')
    .attr('dir', 'auto')
    .text(label);
}

const EXTRA_LINE = 33 / 2;
const ARROW_INSET = 20;

/** Shows a whole label above a place of the page, in a tooltip no wider than the host. */
export function showLongLabel(
  label: string,
  at: { x: number; top: number },
  hostWidth: number,
  isRTL: boolean,
) {
  const lines = Math.max(1, Math.ceil(calculateTextRenderWidth(label) / (hostWidth || 1)));
  const y = (at.top < 0 ? 30 : at.top) - 36 - (lines - 1) * EXTRA_LINE;
  showTooltip(at.x, y, asText(label), 'top', {
    tooltip: { 'max-width': hostWidth },
    arrow: { left: isRTL ? `calc(100% - ${ARROW_INSET}px)` : ARROW_INSET },
  });
}
