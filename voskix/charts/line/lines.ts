import { extent } from 'd3-array';
import { area, line, symbol, symbolsFill } from 'd3-shape';
import { escapeHTML } from '../../core/escape';
import type { Group } from '../services/axes';
import { chartColor, colorOfWord } from '../services/colors';
import { isMissing, type Point, pointsOf } from '../settings';
import type { Frame } from './frame';
import type { Line } from './Line';

interface Spot {
  point: Point;
  x: number;
  y: number;
  isKnown: boolean;
}

const SYMBOL_AREA = 110;
/** Tenths of a pixel are as sharp as any screen, and keep the markup of long series short. */
const rounded = (pixels = 0): number => Math.round(pixels * 10) / 10;

const isKnown = (spot: Spot): boolean => spot.isKnown;
const xOf = (spot: Spot): number => spot.x;
const yOf = (spot: Spot): number => spot.y;

function spotsOf(points: readonly Point[], frame: Frame): Spot[] {
  return points.map((point, position) => {
    const [x, y] = [frame.x(point, position), frame.y(point)];
    return { point, x: rounded(x), y: rounded(y), isKnown: x !== undefined && y !== undefined };
  });
}

/**
 * The dots of a series as markup, which a browser makes into elements much faster than a script can. A point
 * without a value has a hidden dot, so that every dot's place among its siblings tells its point.
 */
function dotsMarkup(chart: Line, spots: readonly Spot[], seriesIndex: number, frame: Frame): string {
  const { isScatterPlot, dots } = chart.settings;
  const className = isScatterPlot ? 'symbol' : escapeHTML(dots.class);
  const shape = symbol(symbolsFill[seriesIndex % symbolsFill.length], SYMBOL_AREA)();
  let markup = '';
  for (const { point, x, y, isKnown } of spots) {
    const color = point.color && escapeHTML(colorOfWord(point.color)?.value);
    const look = `class="${className}${isKnown ? '' : ' hidden'}"${color ? ` fill="${color}"` : ''}`;
    markup += isScatterPlot
      ? `<path ${look} d="${shape}" transform="translate(${x},${y})"/>`
      : `<circle ${look} cx="${x}" cy="${y}" r="${Number(frame.radius(point))}"/>`;
  }
  return markup;
}

/** Draws a group for each series: its line, then its dots, then its area. */
export function drawLines(chart: Line, root: Group, frame: Frame): SVGGElement[] {
  const { dataset, isArea, isBubble, dots } = chart.settings;
  return dataset.flatMap((series, index) => {
    const color = chartColor(index, 'line', series);
    const spots = spotsOf(pointsOf(series), frame);
    // A line goes on where its series has no point, and breaks where a point has no value.
    const own = spots.filter(({ point }) => !isMissing(point));
    const known = spots.filter(isKnown);
    const [first = 0, last = 0] = extent(known, xOf);
    const isDense = !chart.isPlotted && last - first < (known.length - 1) * 2 * dots.radius;
    const group = root
      .append('g')
      .attr('class', 'line-group is-painted')
      .classed('has-bubbles', isBubble)
      .classed('is-dense', isDense)
      .attr('data-group-id', index)
      .attr('color', color)
      .attr('fill', color);
    group
      .append('path')
      .attr('class', 'line')
      .attr('stroke', color)
      .attr('d', chart.isPlotted ? null : line(xOf, yOf).defined(isKnown)(own));
    group.node()?.insertAdjacentHTML('beforeend', dotsMarkup(chart, spots, index, frame));
    if (isArea)
      group
        .append('path')
        .attr('class', 'area')
        .attr('d', area(xOf, frame.baseline, yOf).defined(isKnown)(own));
    return group.nodes();
  });
}
