/*
 * Turns a type name into a chart on a host element, as the `chart` plugin. A table leads from each
 * type to its class, its data key and the settings it implies. Each call looks up the instance
 * under the class's key and compares it with the control that is present. If they are the same,
 * the chart takes the new settings in place; otherwise the old one is torn down, the host emptied
 * and a new chart built. Types that share a class can so change into each other without a rebuild.
 */
import $ from 'jquery';
import { controlOf } from '../core/Control';
import { definePlugin } from '../core/plugin';
import { Bar, type BarSettings } from './bar/Bar';
import { Bullet, type BulletSettings } from './bullet/Bullet';
import type { Chart } from './Chart';
import { Column, type ColumnSettings } from './column/Column';
import { CompletionChart, type CompletionChartSettings } from './completionchart/CompletionChart';
import { Line, type LineSettings } from './line/Line';
import { Pie, type PieSettings } from './pie/Pie';
import { Radar, type RadarSettings } from './radar/Radar';
import { Sparkline, type SparklineSettings } from './sparkline/Sparkline';

export type AnyChartSettings =
  | BarSettings
  | BulletSettings
  | ColumnSettings
  | CompletionChartSettings
  | LineSettings
  | PieSettings
  | RadarSettings
  | SparklineSettings;

type Flags = Readonly<Record<string, boolean>>;
/**
 * The `never` parameter lets constructors with different settings types stand in one table, at the
 * price of a cast where one is called.
 */
type Kind = readonly [Class: new (host: HTMLElement, given: never) => object, key: string, flags?: Flags];

/** Each type's class, the data key under which its instance is looked up, and the settings that it implies. */
const KINDS = new Map<unknown, Kind>([
  ['targeted-achievement', [CompletionChart, 'targeted-achievement']],
  ['completion', [CompletionChart, 'completion']],
  ['completion-target', [CompletionChart, 'completion-target']],
  ['bullet', [Bullet, 'bullet']],
  ['radar', [Radar, 'radar']],
  ['sparkline', [Sparkline, 'sparkline']],
  ['sparkline-dots', [Sparkline, 'sparkline', { isDots: true }]],
  ['sparkline-peak', [Sparkline, 'sparkline', { isPeakDot: true }]],
  ['sparkline-dots-n-peak', [Sparkline, 'sparkline', { isPeakDot: true, isDots: true }]],
  ['sparkline-minmax', [Sparkline, 'sparkline', { isMinMax: true }]],
  ['sparkline-medianrange', [Sparkline, 'sparkline', { isMedianRange: true }]],
  ['sparkline-medianrange-n-peak', [Sparkline, 'sparkline', { isMedianRange: true, isPeakDot: true }]],
  ['line', [Line, 'line']],
  ['area', [Line, 'line', { isArea: true }]],
  ['bubble', [Line, 'line', { isBubble: true }]],
  ['scatterplot', [Line, 'line', { isScatterPlot: true }]],
  ['column', [Column, 'column']],
  ['column-grouped', [Column, 'column']],
  ['positive-negative', [Column, 'column']],
  ['column-positive-negative', [Column, 'column']],
  ['column-stacked', [Column, 'column', { isStacked: true }]],
  ['bar', [Bar, 'bar', { isStacked: true }]],
  ['bar-stacked', [Bar, 'bar', { isStacked: true }]],
  ['bar-normalized', [Bar, 'bar', { isNormalized: true }]],
  ['bar-grouped', [Bar, 'bar', { isStacked: false, isGrouped: true }]],
  ['pie', [Pie, 'pie']],
  ['donut', [Pie, 'pie', { isDonut: true }]],
]);

export const CHART_TYPES = [...KINDS.keys()] as readonly string[];

/** Switches off what a chart's former type has implied, so that an area can become a plain line again. */
function withoutFlagsOf(type: string): Flags {
  // A type outside the table gives no flags. A former `area` gives `{ isArea: false }`.
  const [, , flags = {}] = KINDS.get(type) ?? [];
  return Object.fromEntries(Object.keys(flags).map((name) => [name, false]));
}

definePlugin('chart', (host, given: Partial<AnyChartSettings> = {}) => {
  const present = controlOf(host, 'chart');
  // The given type wins; without one, the present chart keeps its own.
  const [Class, key = '', flags] = KINDS.get(given.type ?? present?.settings.type) ?? [];
  const existing: Chart | undefined = $.data(host, key);
  // From `line` to `column`, nothing lies under `column` yet while a line chart is present, so
  // that one has to go first.
  if (!existing || existing !== present) {
    present?.teardown();
    $(host).empty();
  }
  if (!Class) return;
  // The flags go into the caller's object and win over it: `bar` stays stacked even if `isStacked:
  // false` was given.
  Object.assign(given, flags);
  // The switched-off flags come first, so that the new type's own win: from `area` to `bubble`,
  // `isArea` becomes false and `isBubble` true.
  if (existing) existing.take({ ...withoutFlagsOf(existing.settings.type), ...given });
  else $.data(host, key, new Class(host, given as never));
});
