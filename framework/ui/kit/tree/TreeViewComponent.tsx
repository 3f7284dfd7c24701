import './TreeViewComponent.css';
import {
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { Icon } from '../icons/Icon';
import { readingKey } from '../readingKey';
import { setExpanded, type TreeNode, type TreeRow, visibleRows } from './forest';
import { treeStep } from './treeKeys';
import { findMatches, openToMatches } from './treeSearch';

export interface TreeViewProps<N> {
  treeData: readonly N[];
  /** Gets the whole forest after a node was opened or closed, and after each search. The owner hands it back. */
  handleTreeOnChange: (forest: N[]) => void;
  /** What the tree is, for screen readers. */
  label?: string;
  searchString?: string;
  /** Which of the matches is marked and scrolled to. */
  searchFocusIndex?: number;
  /** Is asked only for a search text that is not empty. */
  doCaseInsensitiveSearch?: (node: N, searchString: string) => boolean;
  /** Is told of each row once a forest has been drawn. */
  generateNodePropsHandler?: (row: TreeRow<N>) => void;
  /** The least height of a row in px; longer texts wrap. */
  rowHeightHandler?: (row: { readonly node: N }) => number;
}

const keyOf = (row: Pick<TreeRow<unknown>, 'places'>): string => row.places.join('.');

/** A tree to read and search. A tap on a row opens or closes it; a new search text opens the ways to its matches. */
export function TreeViewComponent<N extends TreeNode<N>>(props: TreeViewProps<N>) {
  const { treeData, handleTreeOnChange, searchString = '', searchFocusIndex = 0 } = props;
  const tree = useRef<HTMLDivElement>(null);
  const [activeKey, setActiveKey] = useState<string>();
  const isMatch = (node: N): boolean =>
    Boolean(searchString && props.doCaseInsensitiveSearch?.(node, searchString));
  const rows = visibleRows(treeData);
  const matches = findMatches(treeData, isMatch);
  const matchSet = new Set(matches);
  const found = rows.find(({ node }) => node === matches[searchFocusIndex]);
  const tabStop = rows.find((row) => keyOf(row) === activeKey) ?? found ?? rows[0];

  const search = useEffectEvent(() => handleTreeOnChange(openToMatches(treeData, isMatch)));
  const visitRows = useEffectEvent(() => {
    for (const row of rows) props.generateNodePropsHandler?.(row);
  });
  const foundKey = found && keyOf(found);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each search text is searched once
  useEffect(() => void search(), [searchString]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each forest is visited once
  useEffect(() => visitRows(), [treeData]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each search shows its match, also the same one again
  useEffect(() => {
    tree.current?.querySelector('.is-search-focus')?.scrollIntoView({ block: 'nearest' });
  }, [foundKey, searchString]);

  function toggle({ node, places }: TreeRow<N>): void {
    if (node.children?.length) handleTreeOnChange(setExpanded(treeData, places, !node.expanded));
  }
  function onClick({ target, currentTarget }: MouseEvent, row: TreeRow<N>): void {
    // A title's own buttons, and the popups that they open, are not the row.
    if (target instanceof Element && currentTarget.contains(target) && !target.closest('button, a'))
      toggle(row);
  }
  function onKeyDown(event: KeyboardEvent, row: TreeRow<N>): void {
    const step = event.target === event.currentTarget && treeStep(readingKey(event), row, rows.length);
    if (!step) return;
    event.preventDefault();
    if (step === 'toggle') toggle(row);
    else tree.current?.querySelectorAll<HTMLElement>('[role=treeitem]')[step.focus ?? -1]?.focus();
  }

  function draw(row: TreeRow<N>) {
    const { node, places } = row;
    const hasChildren = Boolean(node.children?.length);
    const classes = ['tree-row', matchSet.has(node) && 'is-search-match', row === found && 'is-search-focus'];
    return (
      <div
        key={keyOf(row)}
        className={classes.filter(Boolean).join(' ')}
        style={
          { '--depth': places.length - 1, minHeight: props.rowHeightHandler?.({ node }) } as CSSProperties
        }
        role="treeitem"
        tabIndex={row === tabStop ? 0 : -1}
        aria-level={places.length}
        aria-posinset={(places.at(-1) ?? 0) + 1}
        aria-setsize={row.siblingCount}
        aria-expanded={hasChildren ? Boolean(node.expanded) : undefined}
        aria-current={row === found || undefined}
        onFocus={() => setActiveKey(keyOf(row))}
        onClick={(event) => onClick(event, row)}
        onKeyDown={(event) => onKeyDown(event, row)}
      >
        <Icon source={hasChildren ? '#icon-caret-right' : '#icon-tree-node'} />
        <div className="tree-title">{node.title}</div>
      </div>
    );
  }
  return (
    <div ref={tree} className="tree-view" role="tree" aria-label={props.label}>
      {rows.map(draw)}
    </div>
  );
}
