import { select } from 'd3-selection';
import $ from 'jquery';
import { Control } from '../core/Control';
import { isRTL } from '../core/direction';
import type { Given } from '../core/settings';
import { uniqueId } from '../core/uniqueId';
import '../lists/emptymessage/EmptyMessage';
import { translate } from '../locale/translate';
import { charts } from './charts';
import { followPage } from './followPage';
import type { AnyChartSettings } from './plugin';
import { all, click } from './selection/elements';
import { setSelected } from './selection/setSelected';
import { setSelectedElement } from './selection/setSelectedElement';
import { takeSelection } from './selection/takeSelection';
import type { SelectionRequest } from './selection/types';
import type { Group } from './services/axes';
import { type Format, numberFormat, setNumberLocale } from './services/numbers';
import type { ChartSettings, Series } from './settings';
import './Chart.css';

/** The size of a drawing whose host is hidden. It is drawn again when the host shows. */
const UNKNOWN_SIZE = { width: 400, height: 300 };

/** A mark whose click takes the selection back. */
const SELECTED =
  ':is(.bar, .target-bar, .slice, .chart-radar-area).is-selected, .line-group.is-selected > :is(circle, .symbol)';

/** What all kinds of chart share: the host, the empty message, and drawing again when size or theme change. */
export abstract class Chart<S extends ChartSettings<unknown> = AnyChartSettings> extends Control<S> {
  /** The event namespace of the chart's handlers, while it has any. */
  namespace: string | undefined;
  /** The root of the drawing: a group in its `svg` element, or for a pie that element itself. */
  svg: SVGGElement | undefined;
  /** True while the dataset's own marks are selected, of which nobody is told. */
  initialSelectCall = false;
  isRTL = false;
  /** The host's size at the last drawing. */
  width = 0;
  private height = 0;

  /** Draws a dataset that is not empty. */
  protected abstract draw(): void;
  /** Whether there is anything to draw. A record without a list of points stands for itself. */
  protected hasData(): boolean {
    const dataset = this.settings.dataset as Series[] | null;
    return !!dataset?.some((record) => record?.data === undefined || record.data?.length);
  }

  override init(): this {
    this.start();
    if (this.svg) this.announce();
    return this;
  }
  override updated(given?: Given<S>): this {
    const dataset = given?.dataset as Series[] | undefined;
    const isKept = !dataset || takeSelection((this.settings.dataset ?? []) as Series[], dataset);
    // Who has chosen a record that is gone hears that it is no longer selected.
    if (!isKept) click(all(this.svg, SELECTED)[0]);
    const entries = (): JQuery => this.element.find('.chart-legend-item');
    const pressed = isKept ? entries().index(entries().filter('[aria-pressed]')) : -1;
    this.merge(given);
    [, this.height] = this.hostSize();
    this.teardown().start();
    if (pressed >= 0) entries().eq(pressed).attr('aria-pressed', 'true');
    return this;
  }
  override build(): this {
    const { emptyMessage, localeInfo } = this.settings;
    this.isRTL = isRTL();
    this.setClass(this.element, 'chart-container');
    if (localeInfo) setNumberLocale(localeInfo);
    if (this.hasData()) this.draw();
    else {
      this.childControl(this.element, 'emptymessage', emptyMessage);
      // What stands below a chart that has lost its data stays where it is.
      if (this.hostSize()[1] < this.height) this.setStyle(this.element, { 'min-height': `${this.height}px` });
    }
    [this.width, this.height] = this.hostSize();
    return this;
  }
  override handleEvents(): this {
    followPage(this);
    return this;
  }
  handleResize(): void {
    const [width, height] = this.hostSize();
    if (width && (width !== this.width || height !== this.height)) this.updated();
  }
  override teardown(): this {
    super.teardown();
    this.svg = undefined;
    this.namespace = undefined;
    return this;
  }
  override destroy(): void {
    super.destroy();
    // The plugin keeps a chart under several keys.
    for (const host of this.element)
      for (const [key, value] of Object.entries($.data(host))) if (value === this) $.removeData(host, key);
  }
  /** Binds as every control does, and in the chart's namespace as well. */
  override listen: Control['listen'] = (target, events, ...rest) => {
    const named = this.namespace ? events.replace(/\S+/g, `$&.${this.namespace}`) : events;
    super.listen(target, named as typeof events, ...rest);
  };

  /** The format of the chart's values. */
  get format(): Format {
    return numberFormat(this.settings.formatterString || ',');
  }

  protected announce(): void {
    this.raise('rendered', this.svg);
  }

  /** Adds the `svg` element, named after the series. */
  protected addSvg(className: string, names: readonly unknown[]): SVGSVGElement {
    const svg = this.own(document.createElementNS('http://www.w3.org/2000/svg', 'svg'));
    select(svg)
      .attr('class', `chart-drawing ${className}`)
      .classed('is-animated', !!this.settings.animate)
      .classed('is-selectable', this.settings.selectable)
      .attr('role', 'group')
      .attr('aria-label', names.filter(Boolean).join(', ') || translate('Chart'));
    this.element.append(svg);
    return svg;
  }
  /** Adds the `svg` element and the root of the drawing in it. */
  protected addRoot(className: string, names: readonly unknown[]): Group {
    const root = select(this.addSvg(className, names)).append('g');
    this.svg = root.node() ?? undefined;
    return root;
  }
  /** The room for the drawing. The legend takes its part first, so it must stand already. */
  protected room(): { width: number; height: number } {
    const svg = this.svg?.closest('svg');
    return svg?.clientWidth ? { width: svg.clientWidth, height: svg.clientHeight } : UNKNOWN_SIZE;
  }

  /** Makes the chart's own selection by call the page's, until `teardown`. */
  protected servePage(routine: typeof setSelected): void {
    charts.setSelected = routine;
    this.undo(() => {
      if (charts.setSelected === routine) charts.setSelected = setSelected;
    });
  }
  /** Selects what a clicked bar or slice stands for, or deselects it, and tells the page. */
  protected toggleMark(
    wasSelected: boolean,
    request: Omit<SelectionRequest, 'task' | 'container'>,
    index = request.i,
  ): void {
    const [container, isTold] = [this.element, !this.initialSelectCall];
    const task = wasSelected ? 'unselected' : 'selected';
    setSelectedElement({ ...request, container, task, isTrigger: isTold && !wasSelected });
    if (wasSelected && isTold) this.ask('selected', [request.selector], {}, index);
  }
  /** Selects without telling anyone. */
  protected quietly(selectMarked: () => void): void {
    this.initialSelectCall = true;
    selectMarked();
    this.initialSelectCall = false;
  }

  private start(): void {
    const [host] = this.element;
    if (!host) return;
    // A host shows one chart. The one before must not draw itself again at the next resize.
    const former: unknown = $.data(host, 'chart');
    if (former instanceof Chart && former !== this) former.teardown();
    $.data(host, 'chart', this);
    this.namespace = uniqueId(host, this.settings.type, 'chart');
    super.init();
    if (this.settings.animate === 'initial') this.settings.animate = false;
  }
  private hostSize(): [width: number, height: number] {
    const [host] = this.element;
    return [host?.clientWidth ?? 0, host?.offsetHeight ?? 0];
  }
}
