// The way from the dataset to what a page shows.
//
//   dataset ── filter and search mark `_isFilteredOut`
//           ── sorting reorders it in place
//           ── grouping replaces it by group records; a tree is listed in `treeDepth`
//           ──► the units that pass ──► those of one page ──► their lines ──► (the virtual window) ──► markup
//
// A unit is what the pager counts: a row, a group, or a tree's root. A line is one row of the table.
import type { Row } from '../columns/column';
import type { Groupable } from '../settings';
import type { TreeDepthEntry } from './treeDepth';

export interface Line {
  kind: 'data' | 'group' | 'footer' | 'summary';
  /** The row, the group record, or the totals. */
  item: Row;
  /** The index in the active dataset, which is "data-index". A group's header and footer have the group's. */
  index: number;
  /** What "aria-rowindex" counts: the data index, but among groups the place of the row on its page. */
  position: number;
  /** The line lies in a closed group or branch, or is a tree row that does not pass. */
  isHidden?: boolean;
  /** The group record and its index, and the row's place among the group's `values`. */
  member?: { record: Row; group: number; node: number };
  /** The level, and the row's place among its siblings on each level, such as "2.0". */
  tree?: { depth: number; lineage: string; isParent: boolean; isOpen: boolean };
}
export interface Shape {
  dataset: readonly Row[];
  treeDepth?: readonly TreeDepthEntry[];
  childrenField?: string;
  /** Set when the dataset holds group records. */
  groupable?: Groupable;
  isGroupOpen?(group: Row, index: number): boolean;
}

const passes = (row: Row): boolean => !row._isFilteredOut;

/** The indexes of the units that pass. A group or a tree passes while any of its rows does. */
export function passingUnits({ dataset, treeDepth, groupable }: Shape): number[] {
  if (treeDepth) {
    const roots = treeDepth
      .filter(({ node }) => passes(node))
      .map(({ idx, parents }) => parents[0] ?? idx - 1);
    return [...new Set(roots)];
  }
  const units: number[] = [];
  dataset.forEach((row, index) => {
    if (groupable ? row.values?.some(passes) : passes(row)) units.push(index);
  });
  return units;
}

export const pageOf = (index: number, pagesize: number): number => Math.floor(index / pagesize) + 1;
export const pageCountOf = (total: number, pagesize: number): number =>
  Math.max(1, Math.ceil(total / pagesize));
export const unitsOfPage = (units: readonly number[], page: number, pagesize: number): number[] =>
  units.slice((page - 1) * pagesize, page * pagesize);

export function linesOf(shape: Shape, units: readonly number[]): Line[] {
  if (shape.treeDepth) return treeLines(shape.treeDepth, new Set(units), shape.childrenField);
  if (shape.groupable) return groupLines(shape, shape.groupable, units);
  return units.map((index) => ({ kind: 'data', item: shape.dataset[index] ?? {}, index, position: index }));
}

/** Lets formatters read a group from its only row. The caller's record keeps its own fields, and is saved without these. */
function tellGroup(row: Row, told: Row): void {
  for (const [name, value] of Object.entries(told))
    if (!Object.getOwnPropertyDescriptor(row, name)?.enumerable)
      Object.defineProperty(row, name, { value, configurable: true, writable: true });
}

function groupLines({ dataset, isGroupOpen }: Shape, groupable: Groupable, units: readonly number[]): Line[] {
  const lines: Line[] = [];
  let position = 0;
  for (const group of units) {
    const record = dataset[group] ?? {};
    const { values = [], list } = record;
    const frame = { item: record, index: group, position: -1 };
    // Without its header a closed group could never be opened.
    const isHidden = !groupable.suppressGroupRow && isGroupOpen?.(record, group) === false;
    const add = (item: Row, node: number): void =>
      void lines.push({
        kind: 'data',
        item,
        index: item.idx ?? node,
        position: position++,
        isHidden,
        member: { record, group, node },
      });

    if (!groupable.suppressGroupRow) lines.push({ kind: 'group', ...frame });
    if (groupable.showOnlyGroupRow && values[0]) {
      tellGroup(values[0], list ? { list, values } : { values });
      add(values[0], 0);
      continue;
    }
    for (const [node, item] of values.entries()) if (passes(item)) add(item, node);
    if (groupable.groupFooterRow) lines.push({ kind: 'footer', ...frame, isHidden });
  }
  return lines;
}

function treeLines(
  entries: readonly TreeDepthEntry[],
  roots: ReadonlySet<number>,
  childrenField = 'children',
): Line[] {
  const lines: Line[] = [];
  const places: number[] = [];
  const isOpen = (row: Row): boolean => Boolean(row.expanded) && !row.isAllChildrenFiltered;
  // A parent that does not pass has no button to open it, so it hides nothing.
  const hides = (row?: Row): boolean => row !== undefined && passes(row) && !isOpen(row);
  for (const [index, { node, depth, parents }] of entries.entries()) {
    places.length = depth;
    places[depth - 1] = (places[depth - 1] ?? -1) + 1;
    if (!roots.has(parents[0] ?? index)) continue;
    lines.push({
      kind: 'data',
      item: node,
      index,
      position: index,
      isHidden: !passes(node) || parents.some((parent) => hides(entries[parent]?.node)),
      tree: {
        depth,
        lineage: places.join('.'),
        isParent: Boolean(node[childrenField]),
        isOpen: isOpen(node),
      },
    });
  }
  return lines;
}
