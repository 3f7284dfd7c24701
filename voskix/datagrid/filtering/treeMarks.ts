// Which rows of a tree stay under a filter: those that match, and the way down to them.
import type { Row } from '../columns/column';

export interface TreeRules {
  childrenField: string;
  /** A parent that is shown shows all its children. */
  allowChildExpandOnMatch?: boolean;
  /** Together with the former: only a parent that matches itself does. */
  allowChildExpandOnMatchOnly?: boolean;
}

function childrenOf(row: Row, { childrenField }: TreeRules): Row[] | undefined {
  const children = row[childrenField];
  return Array.isArray(children) ? children : undefined;
}

/** Marks rows that have no marks yet, and tells whether all of the list are filtered out. */
export function markTree(rows: readonly Row[], matches: (row: Row) => boolean, rules: TreeRules): boolean {
  const keepsBranch = rules.allowChildExpandOnMatch && rules.allowChildExpandOnMatchOnly;
  for (const row of rows) {
    const isMatch = matches(row);
    if (keepsBranch && isMatch) row._isFilteredOut = false;
    else if (markTree(childrenOf(row, rules) ?? [], matches, rules)) row._isFilteredOut = !isMatch;
  }
  return rows.every((row) => row._isFilteredOut);
}

/** Shows the parents of rows that are marked as shown, and tells whether the list has such a row. */
export function showParents(rows: readonly Row[], rules: TreeRules): boolean {
  for (const row of rows)
    if (row._isFilteredOut && showParents(childrenOf(row, rules) ?? [], rules)) row._isFilteredOut = false;
  return rows.some((row) => row._isFilteredOut === false);
}

/** Shows the children of the parents that are shown, or notes that a parent has none left to open. */
export function settleChildren(rows: readonly Row[], rules: TreeRules): void {
  const showsAll = rules.allowChildExpandOnMatch && !rules.allowChildExpandOnMatchOnly;
  for (const row of rows) {
    const children = childrenOf(row, rules);
    if (!children) continue;
    if (!row._isFilteredOut && showsAll) for (const child of children) child._isFilteredOut = false;
    // An empty list may be filled when its parent is opened.
    else if (!row._isFilteredOut)
      row.isAllChildrenFiltered = children.length > 0 && children.every((child) => child._isFilteredOut);
    settleChildren(children, rules);
  }
}
