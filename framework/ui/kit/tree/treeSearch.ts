import type { TreeNode } from './forest';

/** The nodes that match, from top to bottom, also those in closed branches. */
export const findMatches = <N extends TreeNode<N>>(
  forest: readonly N[],
  isMatch: (node: N) => boolean,
): N[] =>
  forest.flatMap((node) => [...(isMatch(node) ? [node] : []), ...findMatches(node.children ?? [], isMatch)]);

/** The forest with every branch opened that leads to a match. All other nodes stay as they are. */
export function openToMatches<N extends TreeNode<N>>(
  forest: readonly N[],
  isMatch: (node: N) => boolean,
): N[] {
  function open(node: N): { node: N; holdsMatch: boolean } {
    const below = (node.children ?? []).map(open);
    if (!below.some(({ holdsMatch }) => holdsMatch)) return { node, holdsMatch: isMatch(node) };
    return { node: { ...node, expanded: true, children: below.map((each) => each.node) }, holdsMatch: true };
  }
  return forest.map((node) => open(node).node);
}
