import type { ReactNode } from 'react';

/** A node of a tree view. Owners add fields of their own, which all operations keep. */
export interface TreeNode<N = unknown> {
  readonly title: ReactNode;
  readonly children?: readonly N[];
  readonly expanded?: boolean;
}
export interface TreeRow<N> {
  readonly node: N;
  /** The row's place among all rows that are shown. */
  readonly treeIndex: number;
  /** The `treeIndex` of each ancestor, and the row's own. */
  readonly path: readonly number[];
  /** The node's place among its siblings, and those of its ancestors before it: it lasts while branches open and close. */
  readonly places: readonly number[];
  readonly siblingCount: number;
}

/** The rows that a forest shows, from top to bottom: all nodes but those in closed branches. */
export function visibleRows<N extends TreeNode<N>>(forest: readonly N[]): TreeRow<N>[] {
  const rows: TreeRow<N>[] = [];
  function add(nodes: readonly N[], parent?: TreeRow<N>): void {
    nodes.forEach((node, place) => {
      const treeIndex = rows.length;
      const [path, places] = [
        [...(parent?.path ?? []), treeIndex],
        [...(parent?.places ?? []), place],
      ];
      const row = { node, treeIndex, path, places, siblingCount: nodes.length };
      rows.push(row);
      if (node.expanded) add(node.children ?? [], row);
    });
  }
  add(forest);
  return rows;
}

/** The forest with the node at those places opened or closed. */
export function setExpanded<N extends TreeNode<N>>(
  forest: readonly N[],
  [place, ...below]: readonly number[],
  expanded: boolean,
): N[] {
  return forest.map((node, at) => {
    if (at !== place) return node;
    return below.length
      ? { ...node, children: setExpanded(node.children ?? [], below, expanded) }
      : { ...node, expanded };
  });
}

export const setAllExpanded = <N extends TreeNode<N>>(forest: readonly N[], expanded: boolean): N[] =>
  forest.map((node) => ({
    ...node,
    expanded,
    ...(node.children && { children: setAllExpanded(node.children, expanded) }),
  }));

/** The forest without the unwanted nodes and all that is below them. */
export const withoutNodes = <N extends TreeNode<N>>(
  forest: readonly N[],
  isUnwanted: (node: N) => boolean,
): N[] =>
  forest
    .filter((node) => !isUnwanted(node))
    .map((node) => (node.children ? { ...node, children: withoutNodes(node.children, isUnwanted) } : node));
