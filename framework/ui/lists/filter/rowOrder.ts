import type { FlatRow } from '../../../common/cache/filterRows';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import { isTimeReportList } from '../cards/timeReportTotals';

/** Whether the list is the summary of the technician's time reports. */
export const isTimeLog = (layout: FilterLayoutResponse | undefined): boolean =>
  IsFeatureEnabled('TimeLogSummaryScreen') && isTimeReportList(layout);

const texts = new Intl.Collator();

/** Two values of which one does not begin with a number are equal. */
const byNumber = (a: unknown, b: unknown): number =>
  Number.parseInt(String(a), 10) - Number.parseInt(String(b), 10) || 0;

/** Sorts by the third column, then by the fifth and sixth: order, line and part. The time log keeps the server's order. */
export function inListOrder(layout: FilterLayoutResponse, rows: readonly FlatRow[]): readonly FlatRow[] {
  if (isTimeLog(layout)) return rows;
  return rows.toSorted(
    (a, b) =>
      texts.compare(String(a.ColumnOrder3 ?? ''), String(b.ColumnOrder3 ?? '')) ||
      byNumber(a.ColumnOrder5, b.ColumnOrder5) ||
      byNumber(a.ColumnOrder6, b.ColumnOrder6),
  );
}
