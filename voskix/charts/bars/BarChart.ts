import { select } from 'd3-selection';
import { Chart } from '../Chart';
import { watchMarks } from '../marks';
import {
  all,
  click,
  clickLegend,
  groupIndexOf,
  groupOf,
  isSelected,
  positionOf,
} from '../selection/elements';
import { setSelected } from '../selection/setSelected';
import type { ChartContext, SelectionOptions } from '../selection/types';
import { resolveTooltip } from '../services/customTooltip';
import { addLegend, type LegendItem } from '../services/legend';
import { swatches, swatchRow } from '../services/swatches';
import { type Aim, appendTooltip, pointTooltip } from '../services/tooltip';
import { alignPoints, type ChartSettings, type Point, pointsOf, type TooltipSubject } from '../settings';
import type { BarLayout } from './layout';
import { markedBar } from './markedBar';

/** A group with more bars than this has its tooltip below, where there is room for so many rows. */
export const MOST_ROWS_ABOVE = 6;

export const dataOf = (bar: Element): Point => select<Element, Point>(bar).datum();
const itemsOf = (group: Element) =>
  all(group, '.bar').map((elem, index) => ({ elem, data: dataOf(elem), index }));

/** What column and bar charts share: the legend, selecting, double clicks and the choice of a tooltip. */
export abstract class BarChart<S extends ChartSettings> extends Chart<S> {
  layout: BarLayout = { categories: [], groups: [], keys: [] };

  abstract readonly isHorizontal: boolean;
  abstract readonly isGrouped: boolean;
  abstract readonly isStacked: boolean;
  protected abstract builtInTooltip(bar: Element): string;
  /** Where a bar's tooltip points. `anchor` is the element that a tooltip function has named. */
  protected abstract aim(bar: Element, anchor: Element | undefined, pointerY: number | undefined): Aim;

  get isSingle(): boolean {
    return this.settings.dataset.length === 1 && !this.isGrouped;
  }
  get context(): ChartContext {
    const { svg, isGrouped, isSingle, isStacked } = this;
    const { type, dataset, selectable } = this.settings;
    return { svg, type, dataset, selectable, isGrouped, isSingle, isStacked };
  }

  setSelected(options?: SelectionOptions, isToggle = false): void {
    // As they are drawn: another chart of the same series may have lined its points up otherwise since.
    alignPoints(this.settings.dataset);
    setSelected(options, isToggle, this.context);
  }

  setInitialSelected(): void {
    const marked = markedBar(this.settings.dataset, this);
    if (!marked) return;
    this.quietly(() => {
      if ('entry' in marked) clickLegend(this.svg, marked.entry);
      else click(all(this.svg, `[data-group-id="${marked.group}"] .bar`)[marked.position]);
    });
  }

  doClickAction(data: Point, index: number, element: Element): void {
    alignPoints(this.settings.dataset);
    const isTargetBar = element.classList.contains('target-bar');
    // A target that is selected with its bar is not selected as a target.
    const wasSelected = isSelected(element) && !(isTargetBar && all(this.svg, '.bar.is-selected').length);
    const request = { ...this.context, selector: element, isTargetBar, d: data, i: index };
    this.toggleMark(wasSelected, request, this.isGrouped ? groupIndexOf(element) : index);
  }

  doDoubleClickAction(data: Point, index: number, element: Element): void {
    this.ask('dblclick', this.doubleClicked(data, index, element));
  }

  private doubleClicked(data: Point, index: number, elem: Element): object[] {
    const { type, dataset } = this.settings;
    const groupElem = groupOf(elem);
    if (this.isGrouped)
      return [{ groupElem, groupIndex: groupIndexOf(elem), groupItems: itemsOf(groupElem) }];
    const isStack = this.isHorizontal ? type === 'bar-stacked' : this.isStacked;
    if (!isStack) return [{ data, index, elem }];
    if (this.isSingle && !this.isHorizontal)
      return [{ data: pointsOf(dataset[0])[index] ?? data, index, elem: [elem] }];
    return all(this.svg, `.bar.series-${index}`).map((bar) => ({ elem: bar, data: dataOf(bar), index }));
  }

  protected drawLegend(items: readonly LegendItem[]): void {
    if (this.settings.showLegend && items.length)
      this.own(addLegend(items, 'bar', this.context, this.element));
  }

  /** The built-in tooltip of a grouped chart: a row for each bar of the group. */
  protected groupTooltip(bar: Element): string {
    const bars = this.layout.groups[groupIndexOf(bar)] ?? [];
    return swatches(bars.map((each) => swatchRow(each, each.data.name, this.format(each.data.value))));
  }

  /** Says what a bar stands for, to a screen reader. */
  describe(bar: Element): string {
    const series = this.isSingle ? undefined : this.settings.dataset[groupIndexOf(bar)];
    const { name, value, target } = dataOf(bar);
    const amount = this.format(bar.classList.contains('target-bar') ? target : value);
    return [series?.name, name, amount].filter(Boolean).join(', ');
  }

  /** Brings the drawn bars to life, and selects those that the dataset marks. */
  protected watchBars(): void {
    appendTooltip();
    watchMarks(this, '.bar, .target-bar', {
      describe: (bar) => this.describe(bar),
      hover: (bar, pointerY) => this.hover(bar, pointerY),
      click: (bar) => {
        if (this.settings.selectable) this.doClickAction(dataOf(bar), positionOf(bar), bar);
      },
      doubleClick: (bar) => this.doDoubleClickAction(dataOf(bar), positionOf(bar), bar),
    });
    this.setInitialSelected();
  }

  private hover(elem: Element, pointerY?: number): void {
    const { tooltip, dataset } = this.settings;
    const [groupElem, groupIndex] = [groupOf(elem), groupIndexOf(elem)];
    const subject: TooltipSubject = {
      elem,
      index: positionOf(elem),
      data: dataOf(elem),
      ...(this.isGrouped && {
        groupElem,
        groupIndex,
        groupItems: itemsOf(groupElem),
        groupData: dataset[groupIndex],
      }),
    };
    const isCurrent = this.ticket('tooltip');
    const contents = { tooltip, format: this.format, builtIn: this.builtInTooltip(elem) };
    resolveTooltip(contents, subject, (content, anchor) => {
      if (isCurrent()) pointTooltip(this.element, content, this.aim(elem, anchor, pointerY));
    });
  }
}
