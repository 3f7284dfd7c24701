// Opening and closing the rows of a tree, and groups. The state lies in the data; which lines it hides is worked out
// as for a render.
import $ from 'jquery';
import { isPromise, unlessRefused } from '../../core/answers';
import type { Target } from '../../core/elementOf';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { isEditShown } from '../editing/carryEdit';
import { type Line, linesOf } from '../rows/lines';
import { drawnRowOf } from '../rows/nodes';
import { levelHeights } from '../rows/rowHeight';
import { shapeOf } from '../rows/shape';

export interface BranchEvent {
  grid: Datagrid;
  row: number;
  /** The row's element in each pane. */
  item: JQuery;
  rowData: Row;
}
const EXPAND_BUTTON = '.datagrid-expand-btn';

export function showButton(row: JQuery, isOpen: boolean): void {
  const button = row.find(EXPAND_BUTTON);
  button.toggleClass('is-expanded', isOpen).attr('aria-expanded', String(isOpen));
  button.find('.plus-minus').toggleClass('active', isOpen);
}

/** Shows and hides the lines of one group or root. A virtual grid draws only those that are shown. */
function showUnit(grid: Datagrid, unit: number): void {
  if (grid.settings.virtualized) {
    grid.relist();
    return;
  }
  const keyOf = ({ kind, index }: Line): string => `${kind}${index}`;
  const fresh = new Map(linesOf(shapeOf(grid), [unit]).map((line) => [keyOf(line), line]));
  for (const { line, nodes } of grid.drawn) {
    const now = fresh.get(keyOf(line));
    if (!now) continue;
    Object.assign(line, { isHidden: now.isHidden, tree: now.tree });
    $(nodes).toggleClass('is-hidden', Boolean(now.isHidden));
  }
  const lines = grid.drawn.map(({ line }) => line);
  if (grid.edit && !isEditShown(grid, lines)) grid.settleCellEdit();
  levelHeights(grid, grid.drawn);
  grid.setAlternateRowShading();
  grid.activateFirstCell();
  grid.setScrollClass();
}

export function setExpandedInDataset(this: Datagrid, index: number, isOpen: boolean): void {
  const item = this.rowData(index);
  if (item) item.expanded = isOpen;
}

/** Opens or closes a tree row, named by its actual index, unless a handler or callback refuses. */
export function toggleChildren(this: Datagrid, event: { target?: unknown } | null, row: number): void {
  const { groupable, editable, selectable, onExpandChildren, onCollapseChildren } = this.settings;
  const nodes = this.rowNodes(row);
  const line = this.lineOf(nodes);
  const isOnButton = $((event?.target ?? []) as HTMLElement).closest(EXPAND_BUTTON).length > 0;
  if (groupable || !line?.tree?.isParent || line.item.isAllChildrenFiltered) return;
  if (!isOnButton && (editable || selectable)) return;
  // Whoever presses once more while the children are on their way means the same.
  if (this.awaitedBranches.has(line.item)) return;
  const awaited = (answer: unknown): unknown => {
    const end = (): unknown => this.awaitedBranches.delete(line.item);
    if (isPromise(answer)) {
      this.awaitedBranches.add(line.item);
      answer.then(end, end);
    }
    return answer;
  };

  const opens = !line.item.expanded;
  const told = { grid: this, row, item: nodes, rowData: line.item };
  const isCurrent = this.ticket(line.item);
  unlessRefused(awaited(this.ask(opens ? 'expandrow' : 'collapserow', told)), () => {
    if (!isCurrent()) return;
    unlessRefused(awaited((opens ? onExpandChildren : onCollapseChildren)?.(told)), () => {
      if (!isCurrent()) return;
      // The children may have come just now.
      const before = this.activeRows();
      this.setTreeDepth();
      const now = this.activeRows();
      // The rows may have been sorted or loaded anew while the answer was awaited.
      const index = now.indexOf(line.item);
      showBranch(this, index < 0 ? line.index : index, opens);
      if (now.length !== before.length || now.some((row, at) => row !== before[at])) this.relist();
    });
  });
}

function showBranch(grid: Datagrid, index: number, isOpen: boolean): void {
  const entry = grid.settings.treeDepth?.[index];
  if (!entry) return;
  grid.setExpandedInDataset(index, isOpen);
  const nodes = grid
    .dataRowNode(index)
    .toggleClass('is-expanded', isOpen)
    .attr('aria-expanded', String(isOpen));
  showButton(nodes, isOpen);
  showUnit(grid, entry.parents[0] ?? index);
}

export function toggleGroupChildren(this: Datagrid, header: Target): void {
  const drawn = drawnRowOf(this, header);
  if (drawn?.line.kind !== 'group') return;
  const { item, index } = drawn.line;
  const nodes = $(drawn.nodes);
  const [row, opens] = [nodes.index(), !nodes.hasClass('is-expanded')];
  this.groupStates.set(item, opens);
  showButton(nodes.toggleClass('is-expanded', opens), opens);
  showUnit(this, index);
  const members = this.drawn.filter(
    ({ line }) => (line.member?.record ?? line.item) === item && line.kind !== 'group',
  );
  const detail = this.tableBody.children().filter(members.flatMap((each) => each.nodes));
  this.ask(opens ? 'expandrow' : 'collapserow', { grid: this, row, detail, item: {} });
}
