/*
 * Draws series as closed areas over common axes and keeps one of them selected. Drawing aligns the
 * points, builds the web and then binds the areas and their corner circles. A click on a corner
 * goes through `setSelected`, which clicks the area of that series; the area's handler calls
 * `doClickAction`, which marks the series, restyles the areas and reports the change. An area and
 * its series are matched by index alone, so the paths must stand in the order of the dataset.
 */
import { select } from 'd3-selection';
import { control } from '../../core/Control';
import { Chart } from '../Chart';
import { watchMarks } from '../marks';
import { all, clearSelected, click, hasField, isElement, isSelected, singleOut } from '../selection/elements';
import type { SelectionOptions } from '../selection/types';
import { addLegend } from '../services/legend';
import { state } from '../services/state';
import { boldFirst } from '../services/swatches';
import { above, appendTooltip, pointTooltip } from '../services/tooltip';
import { alignPoints, CHART_DEFAULTS, type ChartSettings, type Series } from '../settings';
import { type Corner, drawWeb } from './web';

export interface RadarSettings extends ChartSettings {
  /** About how many rings the web has. */
  levels: number;
  /** The fill opacity of the selected area. */
  opacityArea: number;
}
const RADAR_DEFAULTS: RadarSettings = {
  ...CHART_DEFAULTS,
  type: 'radar',
  levels: 4,
  opacityArea: 0.5,
};

const AREA = '.chart-radar-area';
/**
 * Works only for the invisible circles, to which `drawWeb` binds a `Corner`.
 */
const cornerOf = (circle: Element): Corner => select<Element, Corner>(circle).datum();

/** A closed area for each series, over axes that meet in the middle. */
@control('radar', RADAR_DEFAULTS, { plugin: false })
export class Radar extends Chart<RadarSettings> {
  protected override draw(): void {
    const { dataset, type, selectable, showLegend, levels } = this.settings;
    // Must come before the web is drawn, which takes a point's position in its series as the
    // number of its axis.
    alignPoints(dataset);
    const names = dataset.map(({ name }) => name);
    const root = this.addRoot('radar-chart', names);
    const items = dataset.map((data) => ({ name: data.name, color: data.color, data }));
    if (showLegend && names.some(Boolean))
      this.own(addLegend(items, 'line', { svg: this.svg, type, dataset, selectable }, this.element));
    drawWeb(root, dataset, this.room(), levels);

    appendTooltip();
    // A `detail` of 2 is the second click of a double click. Without the check, it would undo the
    // selection that the first click has just made.
    this.on('click.chart', AREA, ({ currentTarget: area, detail }) => {
      const index = all(this.svg, AREA).findIndex((each) => each.isSameNode(area));
      if (selectable && detail !== 2) this.doClickAction(dataset[index] ?? {}, index, area);
    });
    watchMarks(this, '.radar-invisible-circle', {
      describe: (circle) => {
        const { series, point } = cornerOf(circle);
        return [names[series], point.name, this.format(point.value)].filter(Boolean).join(', ');
      },
      hover: (circle) => {
        const { point } = cornerOf(circle);
        pointTooltip(this.element, boldFirst(point.name, this.format(point.value)), above(circle, 4));
      },
      // The toggle lets a second click on a corner deselect its series.
      click: (circle) => this.setSelected({ index: cornerOf(circle).series }, true),
    });
    this.setInitialSelected();
  }

  setInitialSelected(): void {
    // Without a selected series the index is -1, which finds no area. Otherwise only the look
    // changes here: nothing is asked or written to the state.
    const area = all(this.svg, AREA)[this.settings.dataset.findIndex((series) => series.selected)];
    if (area) this.highlight(area);
  }

  setSelected(options: SelectionOptions = {}, isToggle = false): void {
    const found = all(this.svg, AREA).find((area, index) => {
      const series = this.settings.dataset[index];
      if (!series?.data) return false;
      return (
        hasField(series, options.fieldName, options.fieldValue) ||
        options.index === index ||
        isElement(options, area)
      );
    });
    // A click on a selected area would deselect it, so without the toggle it is left alone. If
    // nothing was found, the click goes to no element.
    if (isToggle || !isSelected(found)) click(found);
  }

  doClickAction(data: Series, index: number, element: Element, timer?: number): void {
    clearTimeout(timer);
    // Has to be read before `highlight`, which changes the class that it depends on.
    const wasSelected = isSelected(element);
    clearSelected(this.settings.dataset);
    this.highlight(wasSelected ? undefined : element);
    if (!wasSelected) data.selected = true;
    const record = { elem: [element], data, index };
    state.selected = wasSelected ? [] : record;
    this.ask(wasSelected ? 'deselected' : 'selected', record);
  }

  private highlight(chosen: Element | undefined): void {
    const areas = all(this.svg, AREA);
    singleOut(areas, chosen);
    // An empty string removes the inline opacity, so that the style sheet's value holds again.
    for (const area of areas)
      area.style.fillOpacity = area === chosen ? String(this.settings.opacityArea) : '';
  }
}

declare global {
  interface VoskControls {
    radar: Radar;
  }
}
