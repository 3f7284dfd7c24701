// Questions about the records, and changes to them.
import type { Hierarchy } from './Hierarchy';
import { putRecord } from './records';
import { COLOR_CLASSES, type HierarchySettings, type LeafRecord } from './settings';

/** A record and all below it, each before its children. */
export const withDescendants = (record: LeafRecord): LeafRecord[] => [
  record,
  ...(record.children ?? []).flatMap(withDescendants),
];

export function isLeaf(this: Hierarchy, record: LeafRecord): boolean {
  return record.isLeaf || this.settings.beforeExpand ? !!record.isLeaf : !record.children?.length;
}

export function isSingleChildWithChildren(this: Hierarchy): boolean {
  const children = this.settings.dataset[0]?.children ?? [];
  return !this.isStackedLayout() && children.filter((child) => !child.isLeaf).length === 1;
}

/** Gives a record the colour of its entry in the legend. False when it has no entry. */
function takeLegendColor({ legend, legendKey }: HierarchySettings, record: LeafRecord): boolean {
  const index = legend.findIndex(({ value }) => value === record[legendKey]);
  if (index >= 0) record.colorClass = COLOR_CLASSES[index];
  return index >= 0;
}

export function setRootColor(this: Hierarchy, record: LeafRecord): void {
  const { settings } = this;
  if (!takeLegendColor(settings, record) && settings.legend.length && record[settings.legendKey] === '')
    record.colorClass = 'default-color';
}

export function setColor(this: Hierarchy, record: LeafRecord): void {
  const { ancestorPath = [], centeredNode = [], children = [] } = record;
  for (const each of this.isStackedLayout() ? [record, ancestorPath, centeredNode].flat() : [record])
    this.setRootColor(each);
  if (!record.isRootNode) for (const child of children) takeLegendColor(this.settings, child);
}

/**
 * Grafts loaded children into a dataset, and gives the record of that id. With `insert`, one record becomes the
 * only child.
 */
export function data(
  this: Hierarchy,
  id: string,
  dataset: LeafRecord | readonly LeafRecord[],
  children?: LeafRecord | LeafRecord[],
  options?: { insert?: boolean },
): LeafRecord | undefined {
  this.settings.newData = [];
  const [root] = [dataset].flat();
  if (!root || !children) return undefined;
  const found = withDescendants(root).filter((record) => record.id === id);
  for (const record of found.filter(({ isLoaded, isRootNode }) => !isLoaded && !isRootNode)) {
    record.children = Array.isArray(children) ? children : [children];
    if (!options?.insert) continue;
    delete record.isLeaf;
    record.isExpanded = true;
  }
  const [first] = found;
  if (first) putRecord(this.leafOf(id), first);
  return first;
}
