import type { FormatLocaleDefinition } from 'd3-format';
import type { EmptyMessageSettings } from '../lists/emptymessage/EmptyMessage';

/** What a tooltip function learns about the hovered bar. Only grouped charts give the group. */
export interface TooltipSubject {
  elem: Element;
  index: number;
  data: Point;
  groupElem?: Element;
  groupItems?: { elem: Element; data: Point; index: number }[];
  groupIndex?: number;
  groupData?: Series;
}
/** Is asked for a tooltip's markup, and may answer later. With an element, the tooltip points at that one. */
export type TooltipSource = (
  respond: (content: string | number, anchor?: Element) => void,
  subject: TooltipSubject,
) => void;
export type CustomTooltip = string | number | false | null | TooltipSource;

/** What series and points have in common. Pages add fields of their own, and select by them. */
export interface ChartRecord {
  name?: string;
  selected?: boolean;
  /** A colour word: "error", "alert", "alertYellow", "good", "neutral", "info", "azure07" or "#1a2633". */
  color?: string;
  /** The id of an SVG mask of the page, through which the colour shows. */
  pattern?: string;
  tooltip?: CustomTooltip;
  [field: string]: unknown;
}
export interface Point extends ChartRecord {
  /** A number; in bubble and scatter charts a record of `x`, `y` and `z`. */
  value?: unknown;
}
export interface Series extends ChartRecord {
  data?: Point[];
}

export interface ChartSettings<R = Series> {
  type: string;
  dataset: R[];
  selectable: boolean;
  showLegend: boolean;
  redrawOnResize: boolean;
  /** The number signs of all charts, until the page's culture changes. */
  localeInfo: FormatLocaleDefinition | null;
  /** "initial" animates the first drawing only. */
  animate: boolean | 'initial';
  /** The number format of values, as d3-format reads it. */
  formatterString: string;
  tooltip: CustomTooltip;
  emptyMessage: Partial<EmptyMessageSettings>;
}

export const NO_DATA_MESSAGE = { title: '[NoData]', info: '', icon: 'icon-empty-no-data-new' };

export const CHART_DEFAULTS: Omit<ChartSettings<never>, 'type'> = {
  dataset: [],
  selectable: true,
  showLegend: true,
  redrawOnResize: true,
  localeInfo: null,
  animate: 'initial',
  formatterString: ',',
  tooltip: null,
  emptyMessage: NO_DATA_MESSAGE,
};

/** The points of series that lack some of the others' names, with a new one in the place of each that is missing. */
const filledUp = new WeakMap<Series, Point[]>();
const missing = new WeakSet<Point>();

export const pointsOf = (series: Series | undefined): Point[] =>
  (series && filledUp.get(series)) ?? series?.data ?? [];
/** Whether a point only holds the place of one that its series lacks. */
export const isMissing = (point: Point): boolean => missing.has(point);

/** Some names with those that a further series has beside them, each before the known one that follows it there. */
function withNamesOf(names: readonly unknown[], points: readonly Point[]): unknown[] {
  const known = new Set(names);
  const before = new Map<unknown, unknown[]>();
  let run: unknown[] = [];
  for (const { name } of points)
    if (known.has(name)) {
      before.set(name, run);
      run = [];
    } else run.push(name);
  return [...names.flatMap((name) => [...(before.get(name) ?? []), name]), ...run];
}

/** Gives the points with the same name the same position in all series, whichever of them some series lack. */
export function alignPoints(dataset: readonly Series[]): void {
  for (const series of dataset) filledUp.delete(series);
  const rows = dataset.map(pointsOf);
  const longest = categoriesOf(dataset);
  const isAligned = rows.every((row) => row.every(({ name }, position) => name === longest[position]?.name));
  const isNamed = (row: readonly Point[]): boolean =>
    row.every(({ name }) => name) && new Set(row.map(({ name }) => name)).size === row.length;
  if (isAligned || !rows.every(isNamed)) return;
  const names = rows.reduce<unknown[]>(
    withNamesOf,
    longest.map(({ name }) => name),
  );
  for (const series of dataset) {
    const own = new Map(pointsOf(series).map((point) => [point.name as unknown, point]));
    const fill = (name: unknown): Point => {
      const point = { name: String(name) };
      missing.add(point);
      return point;
    };
    filledUp.set(
      series,
      names.map((name) => own.get(name) ?? fill(name)),
    );
  }
}

/** The points of the longest series. Their names are the categories of an axis that all series share. */
export const categoriesOf = (dataset: readonly Series[]): Point[] =>
  dataset.map(pointsOf).reduce((longest, each) => (each.length > longest.length ? each : longest), []);
