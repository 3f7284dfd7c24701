// Reordering in a grouped grid: a group moves among the groups, and a row within its group.
import $ from 'jquery';
import { arrayIndexMove } from '../../core/arrayIndexMove';
import type { DragPosition } from '../../motion/drag/Drag';
import type { Datagrid } from '../Datagrid';
import type { DrawnRow } from '../rows/drawing';
import type { Line } from '../rows/lines';
import { drawnRowOf } from '../rows/nodes';
import { drawLate } from './draggedRow';
import { dragOnce } from './dragOnce';
import { flattenGroups, groupHolding, REORDER_ICON, reorder } from './rowReorder';

/**
 * A line without a member, such as a group's header, falls back on its own index. A summary
 * belongs to no group, and its -1 keeps it from being a target for groups.
 */
const groupOf = ({ kind, index, member }: Line): number =>
  kind === 'summary' ? -1 : (member?.group ?? index);

/**
 * A group may be dropped on whatever line of another group, not only on its header: group 0 over a
 * data row of group 2 has group 2 as its target. A row needs a data line of its own group.
 */
function mayDrop({ line: moved }: DrawnRow, { line: target }: DrawnRow): boolean {
  const isSameGroup = groupOf(moved) === groupOf(target);
  return moved.kind === 'group'
    ? !isSameGroup && groupOf(target) >= 0
    : isSameGroup && target.kind === 'data';
}

/** The elements that move with a row: its own, and for a group's header those of the whole group. */
function movingWith(grid: Datagrid, { line }: DrawnRow, group = groupOf(line)): JQuery {
  const moves = (other: Line): boolean =>
    line.kind === 'group' ? groupOf(other) === group : other.item === line.item;
  // Lines count as one row when they share the same record object, so its elements in all panes
  // come along.
  return $(grid.drawn.filter((row) => moves(row.line)).flatMap(({ nodes }) => nodes));
}

export function createDraggableRowsGroupable(this: Datagrid): void {
  const [first] = this.settings.columns;
  if (first?.id === 'rowReorder') {
    first.resizable = false;
    const cells = $(this.drawn.flatMap(({ nodes }) => nodes)).children('[aria-colindex="1"]');
    cells.removeClass('l-center-text').addClass('reorder-group-child-col');
  }
  // Read at each event, so handlers already attached do nothing once either setting is turned off.
  const isOn = (): boolean => Boolean(this.settings.rowReorder && this.settings.groupable);
  // This runs again with each set-up, and without it the handlers would pile up and one key press
  // would move a row several times.
  this.off('.groups');
  this.on('mousedown.groups', REORDER_ICON, (event) => event.preventDefault());
  this.on(
    'pointerdown.groups',
    REORDER_ICON,
    ({ currentTarget, button, metaKey, ctrlKey, altKey, shiftKey }) => {
      const row = drawnRowOf(this, currentTarget);
      if (row && isOn() && !(button || metaKey || ctrlKey || altKey || shiftKey))
        dragRow(this, row, $(currentTarget).closest('tr'));
    },
  );
  this.on('keydown.groups', 'td', (event) => {
    const row = drawnRowOf(this, event.target);
    const way = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    // A key pressed in something inside the cell, such as an input, has another target and is left
    // alone.
    if (!row || !way || !event.altKey || event.target !== event.currentTarget || !isOn()) return;
    event.preventDefault();
    step(this, row, way);
  });
}

function step(grid: Datagrid, row: DrawnRow, way: number): void {
  // `toReversed` makes a copy, so the drawn rows keep their order. Going up, group 2 first meets
  // the last line of group 1 and so takes place 1; going down, it first passes its own rows.
  const rows = way > 0 ? grid.drawn : grid.drawn.toReversed();
  const target = rows.slice(rows.indexOf(row) + 1).find((each) => mayDrop(row, each));
  // A footer would pass `mayDrop` over the data rows of its group, so it is turned away here.
  if (!target || row.line.kind === 'footer') return;
  // Read before the drop redraws the rows. Focus then follows the moved row in the same cell, and
  // the key can be pressed again.
  const cell = grid.activeCell.cell ?? 0;
  grid.setActiveCell(drop(grid, row, target).first(), cell);
}

function dragRow(grid: Datagrid, row: DrawnRow, element: JQuery): void {
  const moving = movingWith(grid, row);
  const targetAt = ({ top, offset }: DragPosition): DrawnRow | undefined =>
    grid.drawn.find((each) => {
      const box = each.nodes[0]?.getBoundingClientRect();
      // The bottom edge is excluded: with rows at 100 to 130 and 130 to 160, a point at 130
      // belongs to the second alone.
      return box && top + offset.y >= box.top && top + offset.y < box.bottom && mayDrop(row, each);
    });
  dragOnce(
    grid,
    element,
    { axis: 'y', clone: true, cloneAppendTo: element.parent(), clonePosIsFixed: true },
    {
      start({ clone }) {
        // The clone takes the pointer, so that its cursor is the one that shows.
        clone?.addClass('is-dragging-clone groupable').attr('aria-hidden', 'true').css('pointer-events', '');
        moving.css('opacity', 0.4);
        // From here `waitsForDrag` holds drawings back, so the dimmed elements and the possible
        // targets stay in place.
        grid.isGroupDragged = true;
      },
      move(position) {
        const cursor = targetAt(position) ? '' : 'not-allowed';
        position.clone?.find(REORDER_ICON).addBack().css('cursor', cursor);
      },
      end(position) {
        const target = targetAt(position);
        moving.css('opacity', '');
        if (target) drop(grid, row, target);
      },
      stop() {
        grid.isGroupDragged = false;
        // `stop` runs before `end`, so the late drawing is put off until the drop has had its
        // chance to draw.
        grid.after(0, () => drawLate(grid));
      },
    },
  );
}

/**
 * Indexes among the drawn rows, the groups and the rows of the group. `node` is null when a group
 * moves, and -1 stands for something no longer found.
 */
interface Place {
  rowIndex: number;
  group: number;
  node: number | null;
}

/** Moves a row or group to the place of the target. The result is the elements that have moved. */
function drop(grid: Datagrid, row: DrawnRow, target: DrawnRow): JQuery {
  const { member } = row.line;
  const { dataset } = grid.settings;
  // Rows may have come or gone during the drag.
  const placeOf = (each: DrawnRow): Place => {
    const group = groupHolding(grid, each.line);
    const node = member ? (group?.values?.indexOf(each.line.item) ?? -1) : null;
    return { rowIndex: grid.drawn.indexOf(each), group: group ? dataset.indexOf(group) : -1, node };
  };
  // Both places are taken before the change, because the lists and the drawn rows are different
  // afterwards.
  const [start, end] = [placeOf(row), placeOf(target)];
  if (start.group < 0 || end.group < 0) return $();
  reorder(grid, () => {
    if (start.node === null || end.node === null) arrayIndexMove(dataset, start.group, end.group);
    else arrayIndexMove(dataset[start.group]?.values ?? [], start.node, end.node);
    flattenGroups(grid);
  });
  // The old line still carries the old group number. After group 0 has moved to place 2, its
  // elements are found under 2.
  const rowreorderRows = movingWith(grid, row, end.group);
  grid.raise('rowreorder', { start, end, rowreorderRows, role: member ? 'row' : 'rowgroup' });
  return rowreorderRows;
}
