import { group, max } from 'd3-array';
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

/** A point's name as a text, by which it is compared with others. That of a `Date` is its time. */
const nameOf = ({ name }: { name?: unknown }): string =>
  String(name instanceof Date ? name.getTime() : (name ?? ''));

/** Names that have an order of their own: whole numbers, days and times of day. */
const ORDERED = [/^-?\d+$/, /^\d{4}-\d\d-\d\d$/, /^\d\d?:\d\d$/, /^\d\d?:\d\d:\d\d$/];

/** Gives the order in which the names of all series rise, or fall; nothing where there is none. */
function orderOf(rows: readonly (readonly string[])[]) {
  const names = rows.flat();
  // Series of one point each, as in a ranking, stand as the page gives them.
  if (!rows.some((row) => row.length > 1)) return undefined;
  if (!ORDERED.some((form) => names.every((name) => form.test(name)))) return undefined;
  const numberIn = (name: string): number => Number(name.replace(/\b[-:]/g, ''));
  const rising = (one: string, other: string): number => numberIn(one) - numberIn(other);
  const falling = (one: string, other: string): number => rising(other, one);
  return [rising, falling].find((order) =>
    rows.every((row) => row.every((name, position) => order(row[position - 1] ?? name, name) <= 0)),
  );
}

/** Some names with those that a further series has beside them, each before the known one that follows it there. */
function withNamesOf(names: readonly string[], further: readonly string[]): string[] {
  const known = new Set(names);
  const before = new Map<string, string[]>();
  let run: string[] = [];
  for (const name of further)
    if (known.has(name)) {
      before.set(name, run);
      run = [];
    } else run.push(name);
  return [...names.flatMap((name) => [...(before.get(name) ?? []), name]), ...run];
}

/** Gives the points with the same name the same position in all series, whichever of them some series lack. */
export function alignPoints(dataset: readonly Series[]): void {
  for (const series of dataset) filledUp.delete(series);
  const rows = dataset.map((series) => pointsOf(series).map(nameOf));
  const longest = categoriesOf(dataset).map(nameOf);
  const isAligned = rows.every((row) => row.every((name, position) => name === longest[position]));
  // Points are often named after their series, and then stay where they are.
  const isOfSeries = rows.every((row) => row[0] === row.at(-1)) && rows.some((row) => row.length > 1);
  if (isAligned || isOfSeries || !rows.flat().every(Boolean)) return;
  const order = orderOf(rows);
  if (!order && rows.some((row) => new Set(row).size < row.length)) return;

  const written = new Map(dataset.flatMap(pointsOf).map((point) => [nameOf(point), String(point.name)]));
  const own = dataset.map((series) => group(pointsOf(series), nameOf));
  const names = order
    ? [...written.keys()].sort(order).flatMap((name) => {
        const count = max(own, (points) => points.get(name)?.length) ?? 0;
        return Array<string>(count).fill(name);
      })
    : rows.reduce(withNamesOf, longest);
  const fill = (name: string): Point => {
    const point = { name: written.get(name) ?? name };
    missing.add(point);
    return point;
  };
  for (const [index, series] of dataset.entries())
    filledUp.set(
      series,
      names.map((name) => own[index]?.get(name)?.shift() ?? fill(name)),
    );
}

/** The points of the longest series. Their names are the categories of an axis that all series share. */
export const categoriesOf = (dataset: readonly Series[]): Point[] =>
  dataset.map(pointsOf).reduce((longest, each) => (each.length > longest.length ? each : longest), []);
