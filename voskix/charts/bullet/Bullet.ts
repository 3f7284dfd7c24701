/*
 * Draws rows of measures against bands and targets in one svg. The draw method flattens the rows
 * of the whole dataset, gives each a group of its own for drawRow to fill, and then sets up the
 * tooltip and the marks. Each rect gets a caption as its datum, and the watcher reads it back for
 * both the description and the tooltip. A part with one of the watched classes therefore needs a
 * caption.
 */
import { select } from 'd3-selection';
import { control } from '../../core/Control';
import { translate } from '../../locale/translate';
import { Chart } from '../Chart';
import { watchMarks } from '../marks';
import { drawValueAxis, type Group, valueScale } from '../services/axes';
import { chartColor } from '../services/colors';
import { trimText } from '../services/labels';
import { numberOf } from '../services/numbers';
import { boldFirst } from '../services/swatches';
import { above, appendTooltip, pointTooltip } from '../services/tooltip';
import { CHART_DEFAULTS, type ChartSettings } from '../settings';

export interface BulletRow {
  title?: string;
  subtitle?: string;
  /** Where each band of the ground ends, such as poor, fair and good. */
  ranges?: number[];
  /** What was reached. */
  measures?: number[];
  /** What was to be reached. */
  markers?: number[];
  color?: string;
}
export type BulletSettings = ChartSettings<{ name?: string; data?: BulletRow[] }>;
const BULLET_DEFAULTS: BulletSettings = { ...CHART_DEFAULTS, type: 'bullet' };

/**
 * In pixels. Row n starts its band at n * 88 + 26, so the second one begins at 114, with its title
 * in the space above.
 */
const ROW = { height: 88, title: 26, band: 30 };
const MARGIN = 20;
const LETTER_WIDTH = 7.5;

/** The words of a drawn part: what it is, and its figure. */
type Caption = readonly [name: string, figure: string];
const captionOf = (part: Element): Caption => select<Element, Caption>(part).datum();

/** A chart of progress against a target. Each row has a bar, bands behind it that rate it, and a target mark. */
@control('bullet', BULLET_DEFAULTS, { plugin: false })
export class Bullet extends Chart<BulletSettings> {
  protected override draw(): void {
    const rows = this.settings.dataset.flatMap(({ data }) => data ?? []);
    const titles = rows.map(({ title }) => title);
    const root = this.addRoot('bullet-chart is-mirrored', titles);
    // The height that all rows ask for goes to the svg as a custom property, such as 440px for
    // five rows.
    this.svg?.closest('svg')?.style.setProperty('--rows-height', `${rows.length * ROW.height}px`);
    // A host narrower than its two margins still leaves 1, so that the scale's range does not run
    // backwards.
    const width = Math.max(1, this.room().width - 2 * MARGIN);
    for (const [index, row] of rows.entries())
      this.drawRow(
        root.append('g').attr('transform', `translate(${MARGIN},${index * ROW.height + ROW.title})`),
        row,
        width,
      );

    appendTooltip();
    watchMarks(this, '.range, .measure, .marker', {
      describe: (part) => captionOf(part).join(' '),
      hover: (part) => pointTooltip(this.element, boldFirst(...captionOf(part)), above(part, 10)),
    });
  }

  private drawRow(group: Group, row: BulletRow, width: number): void {
    const { format } = this;
    // Drops what gives no number but keeps 0. The sort works on the new array from flatMap, so the
    // page's own lists keep their order.
    const rising = (values?: readonly unknown[] | null) =>
      (values ?? []).flatMap((value) => numberOf(value) ?? []).sort((one, other) => one - other);
    const [ranges, measures, markers] = [rising(row.ranges), rising(row.measures), rising(row.markers)];
    // All three lists share one scale, so a target beyond the last band still has its place.
    const scale = valueScale([...ranges, ...measures, ...markers], [0, width]);
    // Either end may be the lower one: a negative measure runs left from 0, and a rect can't have
    // a negative width.
    const addPart = (className: string, from: number, to: number, inset: number, caption: Caption) =>
      group
        .append('rect')
        .datum(caption)
        .attr('class', className)
        .attr('x', Math.min(from, to))
        .attr('width', Math.abs(to - from))
        .attr('y', inset)
        .attr('height', ROW.band - 2 * inset);

    const title = [row.title, row.subtitle].filter(Boolean).join(' · ');
    group
      .append('text')
      .attr('class', 'title')
      .attr('y', -8)
      .text(trimText(title, Math.floor(width / LETTER_WIDTH)));
    drawValueAxis(group, 'x', scale, { width, height: ROW.band });
    for (const [index, end] of ranges.entries()) {
      // A band starts where the one before it ends: [5, 9] gives 0 – 5 and 5 – 9.
      const start = ranges[index - 1] ?? Math.min(0, end);
      const caption = [translate('ChartRange'), `${format(start)} – ${format(end)}`] as const;
      // Later bands are fainter: three of them get about 0.5, 0.37 and 0.23.
      addPart('range', scale(start), scale(end), 0, caption).attr(
        'fill-opacity',
        0.5 - (0.4 * index) / ranges.length,
      );
    }
    // The largest comes first, with colour index 0, so that smaller measures are painted over it
    // and stay visible.
    for (const [index, value] of measures.toReversed().entries()) {
      const color = chartColor(index, 'bar', row);
      addPart('measure is-painted', scale(0), scale(value), 9, [row.title ?? '', format(value)])
        .attr('fill', color)
        .attr('color', color);
    }
    // Drawn last to lie on top, 4 pixels wide with the value in the middle.
    for (const value of markers)
      addPart('marker', scale(value) - 2, scale(value) + 2, 3, [translate('ChartTarget'), format(value)]);
  }
}

declare global {
  interface VoskControls {
    bullet: Bullet;
  }
}
