// The rows of a tree that are selected together. Indexes count in the depth list.
import type { TreeDepthEntry } from '../rows/treeDepth';

export function descendantsOf(tree: readonly TreeDepthEntry[], index: number): number[] {
  const found: number[] = [];
  const depth = tree[index]?.depth ?? Infinity;
  for (let at = index + 1; (tree[at]?.depth ?? 0) > depth; at++) found.push(at);
  return found;
}

/** The other children of a row's parent; for a root, the other roots. */
export function siblingsOf(tree: readonly TreeDepthEntry[], index: number): number[] {
  const parent = tree[index]?.parents.at(-1);
  return tree.flatMap(({ parents }, at) => (at !== index && parents.at(-1) === parent ? at : []));
}

/** Whether all, some or none of a row's descendants that pass are selected. Without any, the row itself counts. */
export function branchStatus(tree: readonly TreeDepthEntry[], index: number): boolean | 'mixed' {
  const rows = descendantsOf(tree, index)
    .map((at) => tree[at]?.node)
    .filter((row) => !row?._isFilteredOut);
  const count = rows.filter((row) => row?._selected).length;
  if (!rows.length) return Boolean(tree[index]?.node._selected);
  return count > 0 && (count === rows.length || 'mixed');
}
