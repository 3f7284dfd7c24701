/*
 * Draws the first series of its dataset as slices, with optional labels, legend, center text and
 * tooltips, and lets slices be selected. `draw` makes the groups and radii, has `share` work out
 * the percentages, and passes the slices to `updateData`, which binds each arc to its path. The
 * handlers later read a slice's record back from that binding, so the elements themselves carry
 * the link to the data. `chartData` and `sum` are set by `share` and read by the legend, the
 * labels and the first selection, which therefore come after it.
 */
import { select } from 'd3-selection';
import { arc, pie } from 'd3-shape';
import { control } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { DOM } from '../../core/elements';
import { asText } from '../../core/escape';
import { equals } from '../../core/objects';
import { Chart } from '../Chart';
import { watchMarks } from '../marks';
import { all, click, hasField, isElement, isSelected } from '../selection/elements';
import type { SelectionOptions } from '../selection/types';
import type { Group } from '../services/axes';
import { chartColor, paletteColor } from '../services/colors';
import { resolveTooltip } from '../services/customTooltip';
import { formatToSettings, type LabelFormat } from '../services/labels';
import { addLegend } from '../services/legend';
import { boldFirst, maskOf } from '../services/swatches';
import { above, appendTooltip, pageBox, pointTooltip } from '../services/tooltip';
import type { Point } from '../settings';
import { layOut, type PieDimensions } from './layOut';
import { PIE_DEFAULTS, type PieSettings } from './settings';
import { roundLargestRemainer, sizeOf, writeShares } from './shares';
import { type Arc, drawSliceLabels } from './sliceLabels';

export type { PieSettings };

/**
 * Tells the chart's own slice from the page's: `labelOf` gives it no text and `hover` no tooltip.
 * A slice of the page with this name would be treated the same way.
 */
const EMPTY_NAME = 'Empty-Pie';
/**
 * Works only on slices that `updateData` has bound to their arcs.
 */
const arcOf = (slice: Element): Arc => select<Element, Arc>(slice).datum();

/** The shares of one series, as a pie or as a donut with a label in its middle. */
@control('pie', PIE_DEFAULTS, { plugin: false })
export class Pie extends Chart<PieSettings> {
  /**
   * Unset until `draw` has run. `updateData` and `addCenterLabel` do nothing before that.
   */
  mainGroup: Group | undefined;
  dims: PieDimensions | undefined;
  /**
   * Without `sort(null)`, d3 would order the slices by size. An arc's `index` has to stay the
   * slice's position in `chartData`, as colours and selection go by it.
   */
  readonly pie = pie<Point>().value(sizeOf).sort(null);
  readonly arc = arc<Arc>();
  /** The ring around the pie on which the labels stand. */
  readonly outerArc = arc<Arc>();
  /** The slices as drawn: with the empty one, where no other takes any room. */
  chartData: Point[] = [];
  /**
   * The total that `writeShares` gives. At 0 the empty slice is drawn, and no slice labels are.
   */
  sum = 0;
  readonly isFirefox = Environment.browser.isFirefox();
  /** A slice's identity, by which `updateData` gives it the same element again. */
  readonly sliceKey = ({ data }: Arc): string => data.name ?? '';

  roundLargestRemainer = roundLargestRemainer;

  /** A pie without slices has the empty one. */
  protected override hasData(): boolean {
    return !!this.settings.dataset?.length;
  }
  protected override draw(): void {
    const { dataset, isDonut, showTooltips, showCenterTooltip, showLegend } = this.settings;
    const svg = this.addSvg('pie-chart', [dataset[0]?.name]);
    this.svg = svg;
    this.settings.svg = svg;
    this.mainGroup = select(svg).append('g');
    this.mainGroup.append('g').attr('class', 'slices');
    // Screen readers skip these groups, since each slice can already describe itself with its
    // label and percentage.
    for (const name of ['labels', 'lines'])
      this.mainGroup.append('g').attr('class', name).attr('aria-hidden', true);
    this.dims = layOut(this, svg);
    // With a radius of 100 the slices reach out to 75, a donut's hole has a radius of 50, and the
    // ring for the labels runs from 75 to 95.
    const rim = this.dims.radius * 0.75;
    this.arc.outerRadius(rim).innerRadius(isDonut ? this.dims.radius * 0.5 : 0);
    this.outerArc.innerRadius(rim).outerRadius(rim + 20);

    // Has to come before the legend, which lists `chartData` with the shares written into it.
    const slices = this.share();
    if (showTooltips || showCenterTooltip) appendTooltip('is-pie');
    if (showLegend) this.drawLegend().toggleClass('adjusted-height', this.dims.isSmallBottom);
    this.updateData(slices);
    // Follows `updateData`, because `watchMarks` looks for marks that are already drawn to make
    // one of them the tab stop.
    watchMarks(this, '.slice', {
      // The empty slice has no label, and is read as '0%'.
      describe: (slice) => this.labelOf(arcOf(slice).data, { show: 'label (percent)' }) || '0%',
      hover: (slice) => this.hover(slice),
      click: (slice) => {
        if (this.settings.selectable) this.doClickAction(arcOf(slice), arcOf(slice).index, slice);
      },
      doubleClick: (elem) =>
        this.ask('dblclick', [{ elem, data: arcOf(elem).data, index: arcOf(elem).index }]),
    });
    // `setSelected` searches the drawn slices, so they must be there by now.
    this.setInitialSelected();
    this.addCenterLabel();
    // The center label is a mark of its own with its own tab stop, and must have been added before
    // it can be watched.
    if (showCenterTooltip)
      watchMarks(this, '.chart-donut-text', {
        describe: (label) => label.textContent,
        hover: (label) => pointTooltip(this.element, asText(label.textContent), above(label, 10)),
      });
    this.raise('rendered');
  }

  /** Draws the slices and their labels. */
  updateData(slices: Point[]): void {
    const main = this.mainGroup;
    if (!main) return;
    const arcs = this.pie(slices);
    const colorOf = ({ data, index }: Arc): string => chartColor(index, 'pie', data);
    // A slice whose name is still there keeps its path, a new name gets one, and paths without a
    // slice are removed. Where several slices share a name, only the first keeps its path in an
    // update, and the others are made anew.
    main
      .select('.slices')
      .selectAll<SVGPathElement, Arc>('.slice')
      .data(arcs, this.sliceKey)
      .join((entering) => entering.append('path').attr('class', 'slice is-painted'))
      .attr('d', this.arc)
      .attr('fill', colorOf)
      .attr('color', colorOf)
      .attr('mask', ({ data }) => maskOf(data.pattern));
    // Labels and lines aren't matched to slices but drawn afresh, so the old ones have to go
    // first, also when no new ones follow.
    main.selectAll('.labels > *, .lines > *').remove();
    if (this.settings.showLines && this.sum) drawSliceLabels(main, arcs, this.outerArc, this.settings.lines);
  }

  /** Gives every slice a random value, or 0, and gives the slices for `updateData`. */
  randomize(isZero = false): Point[] {
    // Writes into the records of the dataset itself, so the former values are lost. Nothing is
    // redrawn until the result goes to `updateData`.
    for (const slice of this.settings.dataset[0]?.data ?? []) slice.value = isZero ? 0 : Math.random();
    return this.share();
  }

  addCenterLabel(): void {
    const { isDonut, hideCenterLabel, dataset } = this.settings;
    if (!isDonut || hideCenterLabel || !this.mainGroup) return;
    // Lets the method run again after a change of the label without leaving two of them.
    this.mainGroup.select('.chart-donut-text').remove();
    const label = this.mainGroup.select('.slices').append('text').attr('class', 'chart-donut-text');
    label.attr('dy', '.35em').attr('text-anchor', 'middle');
    // `html` parses its text as markup, so the label first goes through `xssClean` with '<tspan>'
    // as its second argument.
    const markup = DOM.xssClean(String(dataset[0]?.centerLabel ?? ''), '<tspan>');
    label.html(markup);
  }

  setInitialSelected(): void {
    // Only the first slice marked as selected counts. Its position in `chartData` is also its
    // place among the drawn slices.
    const index = this.chartData.findIndex((slice) => slice.selected);
    if (index >= 0) this.quietly(() => this.setSelected({ index }));
  }

  setSelected(options: SelectionOptions = {}, isToggle = false): void {
    const found = all(this.svg, '.slice').find((slice, index) => {
      const { data: record } = arcOf(slice);
      // Any one of these is enough, and the first slice that fits is taken. `options.data` is
      // compared with the `data` field of the slice's record. Without the check for undefined, a
      // call such as { index: 2 } could match an earlier slice that has no `data`.
      return (
        hasField(record, options.fieldName, options.fieldValue) ||
        options.index === index ||
        (options.data !== undefined && equals(options.data, record.data)) ||
        isElement(options, slice)
      );
    });
    // A click on a selected slice would take the selection back, so that happens only when a
    // toggle is asked for.
    if (isToggle || !isSelected(found)) click(found);
  }

  doClickAction(clicked: Arc, index: number, element: Element, timer?: number): void {
    // Harmless without a timer, as `clearTimeout` ignores undefined.
    clearTimeout(timer);
    const { type, dataset } = this.settings;
    const request = { svg: this.svg, type, dataset, selector: element, d: clicked.data, i: index };
    this.toggleMark(isSelected(element), request);
  }

  /** Works out the slices' shares. The empty slice is the chart's own, and stays out of the page's list. */
  private share(): Point[] {
    const slices = this.settings.dataset[0]?.data ?? [];
    this.sum = writeShares(slices);
    const color = paletteColor('slate03');
    const empty = { name: EMPTY_NAME, value: 100, percent: 1, percentRound: 100, color, data: {} };
    // The empty slice goes last into a new array, so the page's slices keep their indexes: three
    // slices without any share give a list of four, with the empty one at index 3.
    this.chartData = this.sum ? slices : [...slices, empty];
    return this.chartData;
  }

  private labelOf(slice: Point, format: LabelFormat): string {
    return slice.name === EMPTY_NAME ? '' : formatToSettings(slice, format);
  }

  private drawLegend(): JQuery {
    const { legend, legendFormatter, legendPlacement: placement, type, dataset, selectable } = this.settings;
    // A formatter takes the place of the `legend` setting altogether, and always works on label
    // and value.
    const format = legendFormatter ? { show: 'label (value)', formatter: legendFormatter } : legend;
    const items = this.chartData.map((data) => {
      const { color, pattern } = data;
      return { name: this.labelOf(data, format), display: 'twocolumn', placement, color, pattern, data };
    });
    const context = { svg: this.svg, type, dataset, selectable, isPie: true };
    return this.own(addLegend(items, 'pie', context, this.element));
  }

  private hover(elem: Element): void {
    const { showTooltips, tooltip } = this.settings;
    const { data, index } = arcOf(elem);
    if (!showTooltips || data.name === EMPTY_NAME) return;
    const builtIn = boldFirst(data.name, `${this.format(data.value)} (${data.percentRound}%)`);
    // The ticket is taken before the content is asked for, since the content may come later. If
    // the pointer has left by then, `isCurrent` says no and nothing is shown.
    const isCurrent = this.ticket('tooltip');
    resolveTooltip({ tooltip, format: this.format, builtIn }, { elem, index, data }, (content, anchor) => {
      // Measured only when the content is there, around the anchor that came with it or else the
      // slice. A box with its top at 200 and a height of 60 puts the tooltip at y = 220.
      const { middle, top, height } = pageBox(anchor ?? elem);
      if (isCurrent()) pointTooltip(this.element, content, { x: middle, y: top + height / 2 - 10 });
    });
  }
}

declare global {
  interface VoskControls {
    pie: Pie;
  }
}
