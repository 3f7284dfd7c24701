import type { TreeNode, TreeRow } from './forest';

/** What a key does on a row: it moves the focus to another row, or opens or closes this one. */
export type TreeStep = { readonly focus: number | undefined } | 'toggle';

/** Gives what a key does; undefined for a key that means nothing in a tree. */
export function treeStep<N extends TreeNode<N>>(
  key: string,
  { node, treeIndex, path }: TreeRow<N>,
  rowCount: number,
): TreeStep | undefined {
  const hasChildren = Boolean(node.children?.length);
  const isOpen = hasChildren && node.expanded;
  const steps: Readonly<Record<string, TreeStep>> = {
    ArrowDown: { focus: treeIndex + 1 },
    ArrowUp: { focus: treeIndex - 1 },
    Home: { focus: 0 },
    End: { focus: rowCount - 1 },
    ArrowRight: isOpen ? { focus: treeIndex + 1 } : 'toggle',
    ArrowLeft: isOpen ? 'toggle' : { focus: path.at(-2) },
    Enter: 'toggle',
    ' ': 'toggle',
  };
  return steps[key];
}
