import { StringUtils } from '../../common/utils/StringUtils';

export interface TreeItem {
  readonly id: string;
  readonly parent?: string;
}
export interface TreeNode extends TreeItem {
  readonly children: readonly TreeNode[];
}

function nodesUnder(items: readonly TreeItem[], path: readonly string[]): TreeNode[] {
  const above = path.at(-1);
  return items
    .filter(({ parent }) => (above ? StringUtils.equalsIgnoreCase(parent, above) : !parent))
    .filter(({ id }) => !path.some((other) => StringUtils.equalsIgnoreCase(other, id)))
    .map((item) => ({ ...item, children: nodesUnder(items, [...path, item.id]) }));
}

export const ListToTreeConverter = {
  /** Gives the root. An item is left out where it would stand below itself, and when its parent is in no item. */
  convert: (items: readonly TreeItem[]): Pick<TreeNode, 'children'> => ({ children: nodesUnder(items, []) }),
};
