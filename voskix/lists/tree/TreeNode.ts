// The records of a tree, and the rules about them that need no page.
import type { AutomationAttributes } from '../../core/attributes';

export interface TreeBadge {
  text?: string | number;
  /** "info", "good", "error", "alert", "pending", or a colour such as "#0e6ed6". */
  type?: string;
  backColor?: string;
  foreColor?: string;
  remove?: boolean | string;
}

export interface TreeNode {
  id?: string;
  /** The label, shown as text. An svg icon may follow it. */
  text?: string;
  href?: string;
  open?: boolean;
  selected?: boolean;
  /** A selected node also takes the focus. */
  focus?: boolean;
  disabled?: boolean | string;
  /** Enables a disabled node. Only `updateNode` reads it. */
  enabled?: boolean | string;
  /** Null gives a node its usual icon back in `updateNode`. */
  icon?: string | null;
  alertIcon?: string;
  /** `addNode` also takes a badge as a text of settings. */
  badge?: TreeBadge | string;
  /** False shows the node's check box where the others are hidden. */
  hideCheckbox?: boolean;
  /** Makes the node a folder. */
  children?: TreeNode[] | null;
  /** The parent's id; for `addNode` also its link or item. */
  parent?: string | JQuery | HTMLElement | null;
  /** "dropdown" shows the entries of `data` to choose from, in place of a link. */
  type?: string;
  data?: readonly { value: string; text: string }[];
  attributes?: AutomationAttributes;
  /** The number of children to show beside a folder's name, while its children are not loaded. */
  childrenCount?: number;
  /** The node's link. */
  node?: JQuery;
}

export const isTrue = (value: unknown): boolean => /^true$/i.test(String(value));
export const isFalse = (value: unknown): boolean => /^false$/i.test(String(value));
export const parseBool = (value: unknown): boolean => !!value && !/^(?:false|0)$/i.test(String(value));

export const hasKeyInData = (key: string, records: readonly TreeNode[]): boolean =>
  records.some((record) => key in record || hasKeyInData(key, record.children ?? []));

/** The first record with an id, searched depth first. */
export function findRecord(id: string | undefined, records: readonly TreeNode[]): TreeNode | null {
  for (const record of id === undefined ? [] : records) {
    const found = record.id === id ? record : findRecord(id, record.children ?? []);
    if (found) return found;
  }
  return null;
}

/** A copy in which each record stands under the `parent` that it names. One whose parent is unknown is dropped. */
export function arranged(dataset: readonly TreeNode[]): TreeNode[] {
  const byId = new Map<unknown, TreeNode>();
  const moving: [parentId: unknown, record: TreeNode][] = [];
  const copy = (records: readonly TreeNode[], underId?: string): TreeNode[] =>
    records.flatMap(({ parent, ...record }) => {
      const stays = parent === undefined || parent === null || parent === '' || parent === underId;
      if (!byId.has(record.id)) byId.set(record.id, record);
      if (!stays) moving.push([parent, record]);
      if (record.children) record.children = copy(record.children, record.id);
      return stays ? [record] : [];
    });
  const top = copy(dataset);
  for (const [parentId, record] of moving) {
    const parent = byId.get(parentId);
    if (!parent) continue;
    parent.children ??= [];
    parent.children.push(record);
  }
  return top;
}
