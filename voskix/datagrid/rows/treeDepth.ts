import type { Row } from '../columns/column';

export interface TreeDepthEntry {
  /** The entry's place in the list, counted from 1. */
  idx: number;
  depth: number;
  /** The places of the ancestors, counted from 0, the outermost first. */
  parents: number[];
  node: Row;
}

/** Lists the rows of a tree, each before its children. */
export function treeDepthOf(roots: readonly Row[], childrenField = 'children'): TreeDepthEntry[] {
  const entries: TreeDepthEntry[] = [];
  const walk = (rows: readonly Row[], parents: readonly number[]): void => {
    for (const node of rows) {
      const place = entries.length;
      entries.push({ idx: place + 1, depth: parents.length + 1, parents: [...parents], node });
      const children = node[childrenField];
      if (Array.isArray(children)) walk(children, [...parents, place]);
    }
  };
  walk(roots, []);
  return entries;
}
