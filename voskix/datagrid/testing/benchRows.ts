// The rows of the benchmarks, and the least hand-written page that shows them.
import '../../css/index.css';
import '../../locale/english';
import { escapeHTML } from '../../core/escape';
import type { Column, Row } from '../columns/column';
import { formatters } from '../formatters';

export const PAGE_SIZE = 100;
const FIELDS = ['order', 'customer', 'place', 'work', 'part', 'quantity', 'price', 'hours', 'status', 'due'];
const WORDS = [
  'Pump',
  'Shaft seal',
  'Harbour & Sons',
  'North yard',
  'Ball valve',
  'Inspection',
  'Compressor room',
];

/** Rows of ten fields in no order, the same at every run. Every date is another one. */
export function benchRows(count: number): Row[] {
  let seed = 1;
  const next = (below: number): number => {
    seed = (seed * 48271) % 2147483647;
    return seed % below;
  };
  const words = (): string => `${WORDS[next(WORDS.length)]} ${next(1000)}`;
  return Array.from({ length: count }, () => ({
    order: `WO-${next(1e6)}`,
    customer: words(),
    place: words(),
    work: words(),
    part: words(),
    quantity: next(50),
    price: next(1e5) / 100,
    hours: next(80) / 4,
    status: WORDS[next(3)],
    due: new Date(2020, 0, 1, 0, next(3e6)),
  }));
}

/** Columns without widths, so that the grid has to measure them. */
export const benchColumns = (): Column[] =>
  FIELDS.map((field) => ({
    id: field,
    field,
    name: field,
    formatter: field === 'due' ? formatters.Date : undefined,
  }));

const textOf = (value: unknown): string =>
  value instanceof Date
    ? `${value.getMonth() + 1}/${value.getDate()}/${value.getFullYear()}`
    : escapeHTML(String(value));

/** Writes the first page of the rows as a plain table, and has it laid out. */
export function drawPlainTable(host: HTMLElement, rows: readonly Row[]): void {
  const body = rows
    .slice(0, PAGE_SIZE)
    .map((row) => `<tr>${FIELDS.map((field) => `<td>${textOf(row[field])}</td>`).join('')}</tr>`);
  host.innerHTML = `<table><thead><tr><th>${FIELDS.join('</th><th>')}</th></tr></thead><tbody>${body.join('')}</tbody></table>`;
  host.getBoundingClientRect();
}
