import { asText } from '../../core/escape';
import type { CustomTooltip, Point, TooltipSubject } from '../settings';
import type { Format } from './numbers';

const MOST_PLACEHOLDERS = 9999;

/** Fills "{{field}}" with the record's fields, as text. A number is formatted where that leaves a plain number. */
function fillPlaceholders(markup: string, record: Point, format: Format): string {
  let count = 0;
  return markup.replace(/\{\{(\w+)\}\}/g, (placeholder, field: string) => {
    if (++count > MOST_PLACEHOLDERS) return placeholder;
    const formatted = format(record[field]);
    return asText(/^[+\-−]?[\d.]+$/.test(formatted) ? formatted : record[field]);
  });
}

/** Shows a bar's tooltip: the point's own, else the chart's, else the built-in one. A function may answer later. */
export function resolveTooltip(
  chart: { tooltip: CustomTooltip; format: Format; builtIn: string },
  subject: TooltipSubject,
  show: (content: string, anchor?: Element) => void,
): void {
  const { tooltip: own } = subject.data;
  const hasOwn = own !== false && own != null;
  const source = hasOwn ? own : chart.tooltip;
  const fill = (content: unknown): string =>
    fillPlaceholders(String(content ?? ''), subject.data, chart.format);
  if (typeof source === 'function') source((content, anchor) => show(fill(content), anchor), subject);
  else show(hasOwn ? fill(source) : String(source || chart.builtIn));
}
