/*
 * Draws upright bars in an arrangement that the settings and the number of series decide. A draw
 * aligns the points and computes the layout, which the legend, the axes and the bars then read, so
 * it has to be set before them; the tooltips of stacked bars read it again later. The axes give
 * back the width of a category and the value scale, which together place the bars. A
 * positive-negative chart uses only the first series and leaves its bars, legend entries and
 * tooltip texts to the helpers in signed.
 */
import { control } from '../../core/Control';
import { BarChart, dataOf, MOST_ROWS_ABOVE } from '../bars/BarChart';
import { drawBar } from '../bars/drawBar';
import {
  type BarLayout,
  bandOf,
  grouped,
  single,
  singleStack,
  spanOf,
  stacked,
  valuesOf,
} from '../bars/layout';
import { all, clickLegend, groupOf, positionOf } from '../selection/elements';
import { drawCategoryAxis, drawValueAxis, type Group, planLabels, valueScale } from '../services/axes';
import { boldFirst, swatches, swatchRow } from '../services/swatches';
import { type Aim, above, pageBox } from '../services/tooltip';
import { alignPoints, CHART_DEFAULTS, type ChartSettings, type Series } from '../settings';
import { drawSigned, markedSign, signedLegend, signedTooltip, signedValues } from './signed';

export interface ColumnSettings extends ChartSettings {
  isStacked: boolean;
}
const COLUMN_DEFAULTS: ColumnSettings = { ...CHART_DEFAULTS, type: 'column', isStacked: false };

const MARGIN = { top: 30, right: 8, left: 60 };
/** The room for the value under the lowest bar of a positive-negative chart. */
const TEXT_HEIGHT = 24;

/** Upright bars: one series, several side by side or stacked, or values against their targets. */
@control('column', COLUMN_DEFAULTS, { plugin: false })
export class Column extends BarChart<ColumnSettings> {
  readonly isHorizontal = false;

  get dataset(): Series[] {
    return this.settings.dataset;
  }
  get isPositiveNegative(): boolean {
    return this.settings.type.includes('positive-negative');
  }
  /**
   * A positive-negative type overrides the setting, so layOut then ends at the plain single
   * layout.
   */
  get isStacked(): boolean {
    return this.settings.isStacked && !this.isPositiveNegative;
  }
  /**
   * Two or more series count as grouped unless they are stacked; one series does so only under the
   * type column-grouped.
   */
  get isGrouped(): boolean {
    if (this.isStacked || this.isPositiveNegative) return false;
    return this.dataset.length > 1 || this.settings.type === 'column-grouped';
  }
  /**
   * A positive-negative chart draws just its first series, so it counts as single however many the
   * dataset holds.
   */
  override get isSingle(): boolean {
    return this.isPositiveNegative || super.isSingle;
  }

  protected override draw(): void {
    const { dataset, isPositiveNegative } = this;
    alignPoints(dataset);
    const [first = {}] = dataset;
    const names = dataset.map(({ name }) => name);
    const root = this.addRoot('column-chart is-mirrored', names);
    this.layout = this.layOut(first);
    this.drawLegend(isPositiveNegative ? signedLegend(first) : this.layout.keys);

    // Targets are among the values of a positive-negative chart, so the scale covers both bars of
    // a pair.
    const { step, scale } = this.drawAxes(
      root,
      isPositiveNegative ? signedValues(first) : valuesOf(this.layout),
    );
    for (const [index, bars] of this.layout.groups.entries()) {
      const group = root.append('g').attr('class', 'g series-group').attr('data-group-id', index);
      if (isPositiveNegative) drawSigned(group, first, bars, { step, scale, format: this.format });
      else
        for (const [position, bar] of bars.entries())
          drawBar(group, bar, `bar series-${position}`, bandOf(bar, step), spanOf(bar, scale));
    }
    this.servePage((options, isToggle) => this.setSelected(options, isToggle));
    this.watchBars();
  }

  /**
   * The entry is an index into the legend, where 0 stands for the target, so it is compared with
   * undefined and not tested for truth.
   */
  override setInitialSelected(): void {
    const entry = this.isPositiveNegative ? markedSign(this.dataset[0]) : undefined;
    if (entry === undefined) super.setInitialSelected();
    else this.quietly(() => clickLegend(this.svg, entry));
  }

  private layOut(first: Series): BarLayout {
    if (this.isGrouped) return grouped(this.dataset);
    if (!this.isStacked) return single(first);
    return this.isSingle ? singleStack(first) : stacked(this.dataset);
  }

  /**
   * Splits the width evenly among the categories. With a room 668 wide the margins leave 600; four
   * labels give a step of 150 and ticks at 75, 225, 375 and 525. An empty chart divides by 1
   * instead of 0.
   */
  private drawAxes(root: Group, values: readonly number[]) {
    const room = this.room();
    const labels = this.layout.categories.map(({ name }) => String(name ?? ''));
    const width = Math.max(1, room.width - MARGIN.left - MARGIN.right);
    const step = width / (labels.length || 1);
    const plan = planLabels(labels, step);
    const spare = this.isPositiveNegative ? TEXT_HEIGHT : 0;
    // The labels are planned first because their height is taken from that of the bars. The floor
    // of 1 keeps the range from collapsing or turning over in a tiny host.
    const height = Math.max(1, room.height - MARGIN.top - plan.height - spare);
    // The range runs backwards since y grows downwards in SVG: larger values land nearer the top.
    const scale = valueScale(values, [height, 0]);
    root.attr('transform', `translate(${MARGIN.left},${MARGIN.top})`);
    drawValueAxis(root, 'y', scale, { width, height });
    const ticks = {
      positions: [...labels.keys()],
      place: (position: number) => (position + 0.5) * step,
      label: (position: number) => labels[position] ?? '',
    };
    plan.apply(drawCategoryAxis(root, 'x', ticks, height + spare));
    return { step, scale };
  }

  protected override builtInTooltip(bar: Element): string {
    const { format } = this;
    const point = dataOf(bar);
    // This test has to precede the one for isSingle, which also holds for positive-negative
    // charts.
    if (this.isPositiveNegative) return signedTooltip(this.dataset[0], point, format);
    if (this.isGrouped) return this.groupTooltip(bar);
    if (this.isSingle) return boldFirst(format(point.value), point.name);
    // Collects the pieces at the bar's position from each series. A series without a piece there
    // gets no row, and the last series comes first: if B has none, A, B and C give the rows C, A.
    const rows = this.layout.groups.flatMap((bars, index) => {
      const piece = bars[positionOf(bar)];
      return piece ? [swatchRow(piece, this.dataset[index]?.name, format(piece.data.value))] : [];
    });
    return swatches(rows.reverse(), point.name ?? '');
  }

  protected override aim(bar: Element, anchor: Element | undefined, pointerY: number | undefined): Aim {
    const group = this.isGrouped ? groupOf(bar) : undefined;
    if (anchor && anchor !== group) return above(anchor, 10);
    if (this.isStacked) return above(bar, 10);
    const { middle: x, top, bottom } = pageBox(group ?? bar);
    const pointer = pointerY ?? top;
    if (!group) return { x, y: pointer - 25 };
    if (all(group, '.bar').length <= MOST_ROWS_ABOVE) return { x, y: top + 25 };
    // A tall tooltip goes below the pointer but at most 10 past the group's bottom: with the
    // bottom at 320, a pointer at 300 gives 325 and one at 310 gives 330.
    return { x, y: Math.min(pointer + 25, bottom + 10), placement: 'bottom' };
  }
}

declare global {
  interface VoskControls {
    column: Column;
  }
}
