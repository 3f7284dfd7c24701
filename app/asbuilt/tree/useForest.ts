import { useState } from 'react';
import type { StructureNode } from './StructureDialog';

/** Holds the nodes that show a tree. The branches stay as the technician has opened them until another tree comes. */
export function useForest<T>(tree: T | null | undefined, nodeOf: (tree: T) => StructureNode) {
  const fresh = () => ({ tree, forest: tree ? [nodeOf(tree)] : [] });
  const [shown, setShown] = useState(fresh);
  if (shown.tree !== tree) setShown(fresh());
  return [shown.forest, (forest: StructureNode[]) => setShown({ tree, forest })] as const;
}
