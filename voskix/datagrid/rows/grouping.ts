import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import type { Groupable } from '../settings';
import { FIGURES, type Group, groupBy, withList } from './groupBy';

/** Gives the function that makes a group its record: with a figure, with a list, or as it is. */
function reducerOf({ aggregator, aggregate, aggregatorOptions }: Groupable): (group: Group) => Row {
  if (aggregator === 'list') return (group) => withList(group, aggregatorOptions);
  const name = (aggregator || 'none') as keyof typeof FIGURES;
  return Object.hasOwn(FIGURES, name) ? (group) => FIGURES[name](group, aggregate) : (group) => group;
}

/** Puts the groups in the place of the dataset, and keeps the flat rows. A dataset that was emptied stays empty. */
export function setRowGrouping(this: Datagrid): void {
  const { settings } = this;
  if (!settings.groupable) return;
  if (!this.originalDataset || !settings.dataset.length) this.originalDataset = [...settings.dataset];
  settings.dataset = groupBy(this.originalDataset, settings.groupable.fields).map(
    reducerOf(settings.groupable),
  );
}

/** Works out anew what a group's record tells of its rows. */
export function refreshGroup(groupable: Groupable, record: Row): void {
  const { key: _key, ...told } = reducerOf(groupable)({ key: {}, values: record.values ?? [] });
  Object.assign(record, told);
}
