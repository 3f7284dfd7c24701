import type { TreeNode } from './TreeNode';

/** A hook's answer: a value that counts as true or false, or a promise of one. */
export type HookAnswer = unknown;
export type TreeSource = (
  request: { node: JQuery; data: TreeNode },
  respond: (children: TreeNode[]) => void,
) => void;

export interface TreeSettings {
  /** The top-level nodes. Without it, the tree is made from the markup in its element. */
  dataset: TreeNode[] | null;
  /** Loads the children of a folder whose list of them is empty. */
  source: TreeSource | null;
  selectable: 'single' | 'multiple';
  hideCheckboxes: boolean;
  /** The id of the nodes' context menu. */
  menuId: string | null;
  /** Shows each node's `alertIcon`. */
  useStepUI: boolean;
  folderIconOpen: string;
  folderIconClosed: string;
  sortable: boolean;
  /** Is asked before a node is selected. The answer false, now or later, refuses. */
  onBeforeSelect: ((link: JQuery) => HookAnswer) | null;
  /** These two say whether a folder that is toggled is also selected. */
  onExpand: ((link: JQuery) => HookAnswer) | null;
  onCollapse: ((link: JQuery) => HookAnswer) | null;
  /** What toggles a folder: a click anywhere on it, or only on its icon. */
  expandTarget: 'node' | 'icon';
  /** Gives folders a plus or minus sign to toggle them by. */
  useExpandTarget: boolean;
  expandIconOpen: string;
  expandIconClosed: string;
  expandPlusminusRotate: boolean;
  showChildrenCount: boolean;
  /** Counts the children. Otherwise a folder shows its "data-children-count". */
  childrenAutoCount: boolean;
  /** What `restoreEnablementState` goes back to. */
  originalEnablementState?: readonly { nodeId: string; state: string }[];
}

export const TREE_DEFAULTS: TreeSettings = {
  dataset: null,
  source: null,
  selectable: 'single',
  hideCheckboxes: false,
  menuId: null,
  useStepUI: false,
  folderIconOpen: 'open-folder',
  folderIconClosed: 'closed-folder',
  sortable: false,
  onBeforeSelect: null,
  onExpand: null,
  onCollapse: null,
  expandTarget: 'node',
  useExpandTarget: false,
  expandIconOpen: 'plusminus-folder-open',
  expandIconClosed: 'plusminus-folder-closed',
  expandPlusminusRotate: true,
  showChildrenCount: false,
  childrenAutoCount: true,
};
