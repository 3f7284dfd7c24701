/*
 * Draws horizontal bars, stacked by default or side by side within each category, and builds their
 * tooltips. `draw` first settles the layout; the axes then measure the room and yield the scale
 * and row step that place each bar. Layout, viewport and ellipsis stay on the chart, where the
 * label functions and tooltips read them later. Selection and the legend come from the base class,
 * which relies on the data bound to the drawn elements.
 */
import { max, sum } from 'd3-array';
import { control } from '../../core/Control';
import { asText } from '../../core/escape';
import { clamp } from '../../core/numbers';
import { translate } from '../../locale/translate';
import { BarChart, dataOf, MOST_ROWS_ABOVE } from '../bars/BarChart';
import { drawBar } from '../bars/drawBar';
import { bandOf, grouped, spanOf, stacked, valuesOf } from '../bars/layout';
import { all, groupOf, positionOf } from '../selection/elements';
import { axisTextWidth, drawCategoryAxis, drawValueAxis, type Group, valueScale } from '../services/axes';
import { getLabel, type Viewport, viewportOf } from '../services/labels';
import { amountOf, numberFormat, shareOf } from '../services/numbers';
import { boldFirst, swatches, swatchRow } from '../services/swatches';
import { type Aim, above, pageBox } from '../services/tooltip';
import { alignPoints, CHART_DEFAULTS, type ChartSettings } from '../settings';
import { setTextValues, watchLongLabels } from './yLabels';

export interface BarSettings extends ChartSettings {
  isStacked: boolean;
  isGrouped: boolean;
  /** Draws each stack's shares instead of its values. */
  isNormalized: boolean;
  /** Whether a stack's tooltip gives shares instead of values. Null: where the bars show shares. */
  showPercentage: boolean | null;
}
const BAR_DEFAULTS: BarSettings = {
  ...CHART_DEFAULTS,
  type: 'bar',
  isStacked: true,
  isGrouped: false,
  isNormalized: false,
  showPercentage: null,
};

const MARGIN = { top: 8, right: 24, bottom: 28 };
/** The most that the labels take of the width, and the room between them and the bars. */
const LABEL_SHARE = 0.36;
const LABEL_GAP = 12;
const LETTER_WIDTH = 7;
const LABEL_HEIGHT = 12;
/** The least height of a category, and of one bar in a group. */
const ROW_HEIGHT = 36;
const LANE_HEIGHT = 16;

/** Lying bars: one series, or several that are stacked, stacked to shares of one, or side by side. */
@control('bar', BAR_DEFAULTS, { plugin: false })
export class Bar extends BarChart<BarSettings> {
  readonly isHorizontal = true;
  viewport: Viewport = 'large';
  /** Whether labels are cut, and beyond how many letters. */
  ellipsis = { use: false, threshold: 0 };

  /** Whether the number of ticks is fixed. It never is: the value axis takes that from its width. */
  tickCountFlag = false;
  setTextValues = setTextValues;

  get isGrouped(): boolean {
    return this.settings.isGrouped;
  }
  /**
   * Depends on the grouping alone, so exactly one of the two holds. A single ungrouped series
   * counts as stacked too.
   */
  get isStacked(): boolean {
    return !this.isGrouped;
  }

  protected override draw(): void {
    const { dataset, type, isNormalized } = this.settings;
    // Works on the dataset in place, so it must run before the layout reads the points.
    alignPoints(dataset);
    const names = dataset.map(({ name }) => name);
    const root = this.addRoot('bar-chart is-mirrored', names);
    this.layout = this.isGrouped ? grouped(dataset) : stacked(dataset, isNormalized);
    const { categories, groups, keys } = this.layout;
    // Three series in a group ask for (3 + 1) * 16 = 64 pixels a category, while one asks for 32
    // and gets 36.
    const rowHeight = Math.max(ROW_HEIGHT, this.isGrouped ? (keys.length + 1) * LANE_HEIGHT : 0);
    // Set before `drawAxes` measures the `svg`, so that styles using this property already count.
    // Five categories of 36 give (5 + 1) * 36 = 216 pixels.
    this.svg?.closest('svg')?.style.setProperty('--rows-height', `${(categories.length + 1) * rowHeight}px`);
    this.drawLegend(keys);

    const { step, scale } = this.drawAxes(root);
    const holder = root.append('g').attr('class', 'group');
    const isList = type === 'bar';
    for (const [index, bars] of groups.entries()) {
      const group = holder.append('g').attr('class', 'series-group').attr('data-group-id', index);
      group.attr('role', isList && bars.length ? 'list' : null).datum(bars.map(({ data }) => data));
      for (const [position, bar] of bars.entries()) {
        const parent = isList ? group.append('g').attr('role', 'listitem') : group;
        const drawn = drawBar(parent, bar, `bar series-${position}`, spanOf(bar, scale), bandOf(bar, step));
        if (isList)
          drawn.attr('role', 'img').attr('aria-label', (_, n, nodes) => this.describe(nodes[n] as Element));
      }
    }
    this.setBarWidthToZero();
    this.setTextValues();
    watchLongLabels(this);
    // Comes last, because it also clicks the bars that the dataset marks, which must be drawn and
    // have their handlers by then.
    this.watchBars();
  }

  /** Takes all width from the bars that stand for 0, while the least other value keeps a pixel. */
  setBarWidthToZero(): void {
    for (const bar of all(this.svg, '.bar')) if (!amountOf(dataOf(bar).value)) bar.setAttribute('width', '0');
  }

  private drawAxes(root: Group) {
    const room = this.room();
    this.viewport = viewportOf(room.width);
    const labels = this.layout.categories.map((record) => getLabel(record, this.viewport));
    const needed = Math.ceil(max(labels, axisTextWidth) ?? 0) + LABEL_GAP;
    // The widest label and its gap get at least 24 pixels and at most 36% of the width. With a
    // width of 400 and a widest label of 180, 192 is needed but 144 given, so labels are cut
    // beyond floor((144 - 12) / 7) = 18 letters.
    const left = clamp(needed, MARGIN.right, Math.round(room.width * LABEL_SHARE));
    this.ellipsis = { use: needed > left, threshold: Math.floor((left - LABEL_GAP) / LETTER_WIDTH) };
    const plot = {
      width: Math.max(1, room.width - left - MARGIN.right),
      height: Math.max(1, room.height - MARGIN.top - MARGIN.bottom),
    };
    const step = plot.height / (labels.length || 1);
    const scale = valueScale(valuesOf(this.layout), [0, plot.width]);
    const showsShares = this.settings.isNormalized && this.isStacked;
    // `yLabels.ts` reads the left offset back out of this attribute, so it must stay the first
    // number in the parentheses.
    root.attr('transform', `translate(${left},${MARGIN.top})`);
    drawValueAxis(root, 'x', scale, plot, showsShares ? numberFormat('.0%') : undefined);
    const place = (position: number): number => (position + 0.5) * step;
    // The ticks stay without text until `setTextValues` fills them, which needs the ellipsis and
    // the transform set above.
    const axis = drawCategoryAxis(root, 'y', { positions: [...labels.keys()], place, label: () => '' });
    // Where rows are lower than a label, some labels are hidden: a step of 5 pixels gives a stride
    // of 3, and positions 0, 3 and 6 stay visible.
    const stride = Math.ceil(LABEL_HEIGHT / step);
    axis.selectAll<Element, number>('.tick').classed('hidden', (position) => position % stride > 0);
    return { step, scale };
  }

  protected override builtInTooltip(bar: Element): string {
    const entry = dataOf(bar);
    if (this.isGrouped) return this.groupTooltip(bar);
    if (this.isSingle) return boldFirst(`${entry.name ?? ''} `, numberFormat('')(entry.value)); // without groups

    const { format, settings } = this;
    const pieces = this.layout.groups.flatMap((bars) => bars[positionOf(bar)] ?? []);
    const amounts = pieces.map(({ data }) => amountOf(data.value));
    // Shares are measured against the sum of absolute amounts: 60 and -20 have a total of 40 but a
    // size of 80, so 60 counts as 75%.
    const [total, size] = [sum(amounts), sum(amounts, Math.abs)];
    const textOf = (value: unknown): string =>
      (settings.showPercentage ?? settings.isNormalized)
        ? `${Math.round(shareOf(amountOf(value), size) * 100)}%`
        : format(value);
    const block = swatches(
      pieces.map((piece) => swatchRow(piece, piece.data.parentName, textOf(piece.data.value))),
    );
    const line = (className: string, figure: unknown, key: string): string =>
      `<div class="${className}"><b>${asText(format(figure))}</b> ${asText(translate(key))}</div>`;
    // A negative total, as for 10 and -30, also leaves only the rows.
    if (total <= size * 1e-12) return block; // decimals that add up to 0 may miss it by a little
    return (
      line('chart-tooltip-value', entry.value, 'ChartValue') +
      line('chart-tooltip-total', total, 'Total') +
      block
    );
  }

  protected override aim(bar: Element, given: Element | undefined): Aim {
    const group = groupOf(bar);
    const bars = all(group, '.bar');
    const isOnGroup = given ? given === group : this.isGrouped;
    // Rounding picks the fourth of five bars. A lone bar gives index 1, which is past the end, so
    // the hovered bar itself is taken.
    const anchor = isOnGroup ? (bars[Math.round(bars.length / 2)] ?? bar) : (given ?? bar);
    if (this.isStacked || bars.length <= MOST_ROWS_ABOVE) return above(anchor, 13);
    const { middle, top } = pageBox(anchor);
    return { x: middle, y: top, placement: 'bottom' };
  }
}

declare global {
  interface VoskControls {
    bar: Bar;
  }
}
