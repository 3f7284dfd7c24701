import { type Arc as ArcShape, type PieArcDatum, pointRadial } from 'd3-shape';
import type { Group } from '../services/axes';
import { formatToSettings, type LabelFormat } from '../services/labels';
import type { Point } from '../settings';

export type Arc = PieArcDatum<Point>;

const LINE_HEIGHT = 16;

/** How much the drawing has shrunk to leave its legend room. */
function shrinkageOf(main: Group): number {
  const svg = main.node()?.ownerSVGElement;
  return svg?.clientHeight ? Math.max(1, svg.viewBox.baseVal.height / svg.clientHeight) : 1;
}

/** Draws each slice's label beside it, with a line that leads there. One that would cover another is left out. */
export function drawSliceLabels(
  main: Group,
  arcs: readonly Arc[],
  ring: ArcShape<unknown, Arc>,
  format: LabelFormat,
): void {
  // The labels keep their size, so that they stay readable.
  const growth = shrinkageOf(main);
  main.select('.labels').attr('font-size', `${growth}em`);
  const lineHeight = LINE_HEIGHT * growth;
  const taken: { side: number; y: number }[] = [];
  for (const arc of arcs.toSorted((one, other) => other.value - one.value)) {
    const angle = (arc.startAngle + arc.endAngle) / 2;
    const side = angle < Math.PI ? 1 : -1;
    const [x, y] = ring.centroid(arc);
    if (!arc.value || taken.some((each) => each.side === side && Math.abs(each.y - y) < lineHeight)) continue;
    taken.push({ side, y });
    main
      .select('.lines')
      .append('polyline')
      .attr('points', [pointRadial(angle, ring.innerRadius()(arc)), [x, y]].join(' '));
    main
      .select('.labels')
      .append('text')
      .attr('x', x + side * 3)
      .attr('y', y)
      .attr('dy', '.35em')
      .attr('text-anchor', side > 0 ? 'start' : 'end')
      .text(formatToSettings(arc.data, format));
  }
}
