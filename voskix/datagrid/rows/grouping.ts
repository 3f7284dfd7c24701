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

/**
 * Puts the groups in the place of the dataset, and keeps the flat rows. A dataset that was emptied stays empty, and a group
 * that was opened or closed stays so.
 */
export function setRowGrouping(this: Datagrid): void {
  const { settings } = this;
  if (!settings.groupable) return;
  if (!this.originalDataset || !settings.dataset.length) this.originalDataset = [...settings.dataset];
  const { fields } = settings.groupable;
  const keyOf = (group: Row): string =>
    fields.map((field) => String(group[field] ?? (group.key as Row | undefined)?.[field])).join('\0');
  const states = new Map(this.groups.map((group) => [keyOf(group), this.groupStates.get(group)]));
  this.groups = groupBy(this.originalDataset, fields).map(reducerOf(settings.groupable));
  settings.dataset = [...this.groups];
  for (const group of this.groups) {
    const isOpen = states.get(keyOf(group));
    if (isOpen !== undefined) this.groupStates.set(group, isOpen);
  }
}

/** Works out anew what a group's record tells of its rows. */
export function refreshGroup(groupable: Groupable, record: Row): void {
  const { key: _key, ...told } = reducerOf(groupable)({ key: {}, values: record.values ?? [] });
  Object.assign(record, told);
}
