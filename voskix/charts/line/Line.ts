import { control } from '../../core/Control';
import { Chart } from '../Chart';
import { watchMarks } from '../marks';
import { groupIndexOf, isSelected } from '../selection/elements';
import { selectElement } from '../selection/selectElement';
import type { SelectionOptions } from '../selection/types';
import { addLegend } from '../services/legend';
import { appendTooltip } from '../services/tooltip';
import { alignPoints, CHART_DEFAULTS, type ChartRecord, type ChartSettings, pointsOf } from '../settings';
import { dotActions } from './dots';
import { findLine } from './findLine';
import { drawFrame } from './frame';
import { drawLines } from './lines';
import { setTextValues, watchLongLabels } from './yLabels';

export interface DotSettings {
  radius: number;
  radiusOnHover: number;
  class: string;
}
export interface LineSettings extends ChartSettings {
  isArea: boolean;
  isBubble: boolean;
  isScatterPlot: boolean;
  /** The titles of the axes. */
  axisLabels: { left?: string; bottom?: string };
  /** The number format of the y axis. Without one, the size of the values chooses it. */
  axisFormatter: string | null;
  dots: DotSettings;
}
const LINE_DEFAULTS: LineSettings = {
  ...CHART_DEFAULTS,
  type: 'line',
  isArea: false,
  isBubble: false,
  isScatterPlot: false,
  axisLabels: {},
  axisFormatter: null,
  dots: { radius: 5, radiusOnHover: 7, class: 'dot' },
};

/** Series of points as lines, areas, bubbles or scattered symbols. */
@control('line', LINE_DEFAULTS, { plugin: false })
export class Line extends Chart<LineSettings> {
  dots: DotSettings | undefined;
  /** The group of each series. */
  groups: SVGGElement[] = [];

  setTextValues = setTextValues;

  /** Whether points bring their own x value, instead of standing side by side. */
  get isPlotted(): boolean {
    return this.settings.isBubble || this.settings.isScatterPlot;
  }

  protected override draw(): void {
    const { dataset, dots, type, selectable, showLegend } = this.settings;
    if (!this.isPlotted) alignPoints(dataset);
    const names = dataset.map(({ name }) => name);
    const root = this.addRoot('line-chart is-mirrored', names);
    this.dots = dots;
    const groups: SVGGElement[] = [];
    this.groups = groups;
    if (showLegend && names.some(Boolean)) {
      const items = dataset.map((data) => ({
        name: data.name,
        color: data.color,
        data,
        selectionObj: groups,
        selectionInverse: groups,
      }));
      this.own(addLegend(items, 'line', { svg: this.svg, type, dataset, selectable }, this.element));
    }
    appendTooltip();
    const frame = drawFrame(this, root, this.room());
    // The labels are measured before the dots are there, which would each be laid out twice.
    this.setTextValues();
    groups.push(...drawLines(this, root, frame));

    watchLongLabels(this);
    watchMarks(this, 'circle, .symbol', dotActions(this, frame));
    this.on('click', '.line-group > .line', ({ currentTarget }) => this.toggle(groupIndexOf(currentTarget)));
    this.servePage((options, isToggle) => this.setSelected(options, isToggle));
    this.setInitialSelected();
  }

  override teardown(): this {
    super.teardown();
    this.dots = undefined;
    this.groups = [];
    return this;
  }

  setInitialSelected(): void {
    const { dataset } = this.settings;
    const marked = dataset.find((series) => series.selected);
    const series = marked ?? dataset.find((each) => pointsOf(each).some((point) => point.selected));
    if (series) this.quietly(() => this.toggle(dataset.indexOf(series)));
  }

  setSelected(options?: SelectionOptions, isToggle = false): void {
    const found = options && findLine(options, this.settings.dataset, this.groups);
    if (found && (isToggle || !isSelected(this.groups[found.index]))) this.toggle(found.index, found.data);
  }

  /** Selects the series at an index, or deselects it. `data` is the record that gets the mark. */
  toggle(index: number, data: ChartRecord | undefined = this.settings.dataset[index]): void {
    const { dataset, selectable } = this.settings;
    const group = this.groups[index];
    if (selectable && group && data)
      selectElement(group, this.groups, data, this.element, dataset, this.initialSelectCall);
  }
}

declare global {
  interface VoskControls {
    line: Line;
  }
}
