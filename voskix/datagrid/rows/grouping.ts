import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import type { Groupable } from '../settings';
import { groupBy } from './groupBy';

const FIGURES = ['none', 'sum', 'max', 'min', 'avg', 'count'] as const;

function groupsOf(
  rows: readonly Row[],
  { fields, aggregator, aggregate, aggregatorOptions }: Groupable,
): Row[] {
  if (aggregator === 'list') return groupBy.list(rows, fields, aggregatorOptions);
  const figure = FIGURES.find((name) => name === (aggregator || 'none'));
  return figure ? groupBy[figure](rows, fields, aggregate) : groupBy(rows, fields);
}

/** Puts the groups in the place of the dataset, and keeps the flat rows. A dataset that was emptied stays empty. */
export function setRowGrouping(this: Datagrid): void {
  const { settings } = this;
  if (!settings.groupable) return;
  if (!this.originalDataset || !settings.dataset.length) this.originalDataset = [...settings.dataset];
  settings.dataset = groupsOf(this.originalDataset, settings.groupable);
}
