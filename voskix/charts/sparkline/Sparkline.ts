/*
 * Draws each series of numbers as one line, with all series on the same two scales. A drawing
 * first turns the dataset into lists in which a gap is undefined, takes the scales from all of
 * them, then adds the band, the lines and the dots. The band and the dots carry their tooltip
 * lines as D3 data, which the hover and describe callbacks read back, so a mark that they watch
 * needs such a caption.
 */
import { extent, max, median, quantile, range } from 'd3-array';
import { scaleLinear, scaleOrdinal } from 'd3-scale';
import { select } from 'd3-selection';
import { line } from 'd3-shape';
import { control } from '../../core/Control';
import { translate } from '../../locale/translate';
import { theme } from '../../themes/theme';
import { Chart } from '../Chart';
import { watchMarks } from '../marks';
import type { Group, Scale } from '../services/axes';
import { paletteColor } from '../services/colors';
import { numberOf } from '../services/numbers';
import { boldFirst } from '../services/swatches';
import { above, appendTooltip, pointTooltip } from '../services/tooltip';
import { CHART_DEFAULTS, type ChartSettings, type Point } from '../settings';

interface SparklineSeries {
  name?: string;
  data?: (number | null | Point)[];
}
export interface SparklineSettings extends ChartSettings<SparklineSeries> {
  /** The colours of the series. Null takes the theme's. */
  colors: string[] | null;
  isDots: boolean;
  isPeakDot: boolean;
  isMinMax: boolean;
  /** Draws a band behind the line that holds the middle half of its values. */
  isMedianRange: boolean;
}
const SPARKLINE_DEFAULTS: SparklineSettings = {
  ...CHART_DEFAULTS,
  type: 'sparkline',
  colors: null,
  isDots: false,
  isPeakDot: false,
  isMinMax: false,
  isMedianRange: false,
  emptyMessage: { ...CHART_DEFAULTS.emptyMessage, height: 'small' },
};

/**
 * Leaves room for the largest dot, of radius 5, at the edges.
 */
const MARGIN = 8;
type Values = readonly (number | undefined)[];
/** The lines of a part's tooltip: each a word and its figure. */
type Caption = readonly (readonly [name: string, figure: string])[];
const captionOf = (part: Element): Caption => select<Element, Caption>(part).datum();

const themeColors = (): string[] =>
  [theme.new ? 'azure08' : 'azure07', 'slate04', 'slate03', 'slate02'].map(paletteColor);

/**
 * A null or unreadable entry becomes undefined and keeps its place, so later values don't move
 * left. Null is an object to typeof, hence the optional access.
 */
const valuesOf = ({ data }: SparklineSeries): Values =>
  (data ?? []).map((each) => numberOf(typeof each === 'object' ? each?.value : each));

/** A small line without axes, which shows a trend beside a figure. */
@control('sparkline', SPARKLINE_DEFAULTS, { plugin: false })
export class Sparkline extends Chart<SparklineSettings> {
  sparklineColors = scaleOrdinal<number, string>();

  protected override announce(): void {}

  protected override draw(): void {
    const { dataset, colors, isMedianRange } = this.settings;
    // The scale hands out colours in the order in which indexes are first asked for, and starts
    // again when they run out. An empty list falls back to the theme's.
    this.sparklineColors = scaleOrdinal<number, string>(colors?.length ? colors : themeColors());
    const names = dataset.map(({ name }) => name);
    const root = this.addRoot('sparkline-chart is-mirrored', names);
    const { width, height } = this.room();
    const series = dataset.map(valuesOf);
    const [low = 0, high = 0] = extent(series.flat(), (value) => value);
    // The longest series spans the width, and shorter ones end early. A single value gives the
    // domain 0 to 0, which D3 maps to the middle of the range.
    const x = scaleLinear([0, (max(series, ({ length }) => length) ?? 1) - 1], [MARGIN, width - MARGIN]);
    // The range is reversed because SVG's y grows downwards. Values that are all equal lie at
    // mid-height.
    const y = scaleLinear([low, high], [height - MARGIN, MARGIN]);
    if (isMedianRange) this.drawBand(root, series[0] ?? [], width, y);
    for (const [index, values] of series.entries()) {
      const color = this.sparklineColors(index);
      const group = root.append('g').attr('class', 'is-painted').attr('color', color).attr('fill', color);
      // An undefined value breaks the line, so the 0 below only satisfies the types and is not
      // drawn.
      const path = line<number | undefined>(
        (_value, position) => x(position),
        (value) => y(value ?? 0),
      ).defined((value) => value !== undefined);
      group.append('path').attr('class', 'line').attr('stroke', color).attr('d', path(values));
      this.drawPoints(group, names[index] ?? '', values, x, y);
    }

    appendTooltip();
    watchMarks(this, '.point, .medianrange', {
      describe: (part) => captionOf(part).flat().join(' '),
      hover: (part) => {
        const lines = captionOf(part).map((words) => boldFirst(...words));
        pointTooltip(this.element, lines.join(''), above(part, 10));
      },
    });
  }

  private drawBand(root: Group, values: Values, width: number, y: Scale): void {
    // D3 skips undefined values here. The sorted values 3.4, 3.9, 4, 4.1, 4.2, 4.3, 4.4, 4.6, 4.8,
    // 5.4 give 4.025 and 4.55. Without a value there is no band.
    const [lower, upper] = [0.25, 0.75].map((share) => quantile(values, share));
    if (lower === undefined || upper === undefined) return;
    const { format } = this;
    root
      .append('rect')
      .datum<Caption>([
        [translate('Median'), format(median(values))],
        [translate('ChartRange'), `${format(lower)} – ${format(upper)}`],
      ])
      .attr('class', 'medianrange')
      .attr('width', width)
      .attr('y', y(upper))
      .attr('height', Math.max(1, y(lower) - y(upper)));
  }

  private drawPoints(group: Group, name: string, values: Values, x: Scale, y: Scale): void {
    const { isDots, isPeakDot, isMinMax } = this.settings;
    // Finds positions rather than values, so of equal extremes only the first is marked.
    const [lowest, highest] = extent(values, (value) => value).map((value) => values.indexOf(value));
    // A later entry replaces an earlier one at the same position: with both options on, the
    // highest value is captioned as "Highest", not "Peak".
    const special = new Map<number | undefined, readonly [className: string, key: string]>();
    if (isPeakDot) special.set(highest, ['peak', 'Peak']);
    if (isMinMax) special.set(lowest, ['min', 'Lowest']).set(highest, ['max', 'Highest']);
    const { format } = this;
    for (const position of range(values.length)) {
      const value = values[position];
      const [className = '', key] = special.get(position) ?? [];
      // One value makes no line, so it is always a dot.
      if (value === undefined || !(key || isDots || values.length === 1)) continue;
      group
        .append('circle')
        .datum<Caption>([[key ? translate(key) : name, format(value)]])
        .attr('class', `point ${className}`)
        .attr('cx', x(position))
        .attr('cy', y(value))
        .attr('r', key ? 5 : 3);
    }
  }
}

declare global {
  interface VoskControls {
    sparkline: Sparkline;
  }
}
