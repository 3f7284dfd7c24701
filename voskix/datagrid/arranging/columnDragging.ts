// Moving a column: by the handle of its header, or with Alt and an arrow key.
import $ from 'jquery';
import { arrayIndexMove } from '../../core/arrayIndexMove';
import { isRTL } from '../../core/direction';
import { createIcon } from '../../core/icons';
import { setTabStop } from '../activeCell';
import { columnsUnderHeader, headerOver } from '../columns/header';
import type { Datagrid } from '../Datagrid';
import { columnIndexOf } from '../rows/nodes';
import { dragOnce } from './dragOnce';
import { MOVABLE_HEADERS, targetIndexAt } from './dropTargets';

/**
 * A mark at the edge of a header, where a dropped column can land.
 */
const TARGET = '<span class="is-draggable-target"></span>';

/**
 * Can run again on the same grid: the arrows are added once, headers that have their marks are
 * skipped, and old listeners are removed before new ones are set.
 */
export function createDraggableColumns(this: Datagrid): void {
  const { element } = this;
  if (!element.children('.drag-target-arrows').length)
    $('<span class="drag-target-arrows">').prependTo(element);
  element.children('.drag-target-arrows').css('height', this.getTargetHeight());
  const headers = this.headerNodes().filter(MOVABLE_HEADERS);
  const fresh = headers.not(headers.has('.is-draggable-target'));
  // The handle goes in before the mark, so the mark ends up in front of it. Headers that may not
  // be moved get a mark but no handle.
  fresh.not('[data-reorder="false"]').prepend(`<span class="handle">${createIcon('drag')}</span>`);
  // The extra mark behind the last header gives a column a place at the very end.
  fresh.prepend(TARGET).last().append($(TARGET).addClass('last'));
  this.setClass(element, 'has-draggable-columns');

  this.off('.columns');
  // Keeps the browser from selecting text or moving the focus when a handle is pressed.
  this.on('mousedown.columns', 'th > .handle', (event) => event.preventDefault());
  this.on('pointerdown.columns', 'th > .handle', ({ currentTarget, button }) => {
    if (!button && headers.is($(currentTarget).parent())) dragColumn(this, $(currentTarget).parent());
  });
  this.on('keydown.columns', 'th[data-reorder="true"]', (event) => {
    const way = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    // Shift is left out because Alt, Shift and an arrow change the width. The key must be pressed
    // on the header itself and not on something inside it.
    if (!way || !event.altKey || event.shiftKey || !headers.is(event.target)) return;
    event.preventDefault();
    // From right to left, the left arrow points to the next column, so the step is turned round.
    step(this, event.target, isRTL() ? -way : way);
  });
}

function step(grid: Datagrid, header: HTMLElement, by: number): void {
  // Hidden headers are passed over. At either end there is no neighbour, since index -1 finds
  // nothing as well, and the header stays.
  const shown = $(header).parent().children(MOVABLE_HEADERS).not('.is-hidden').get();
  const neighbour = shown[shown.indexOf(header) + by];
  if (!neighbour) return;
  const index = moveColumn(grid, columnIndexOf(header), columnIndexOf(neighbour));
  // The header is looked up by its new index, so that the focus stays with the moved column and
  // the key can be pressed again.
  setTabStop(grid, headerOver(grid, index));
  grid.tabStop[0]?.focus();
}

function dragColumn(grid: Datagrid, header: JQuery): void {
  const arrows = grid.element.children('.drag-target-arrows');
  const headerAt = (index: number): JQuery | undefined =>
    grid.draggableColumnTargets.find((target) => target.index === index)?.el.parent();
  const unmark = (): unknown => arrows.add(grid.headerNodes().children('.is-over')).removeClass('is-over');
  let startIndex = -1;
  dragOnce(
    grid,
    header,
    { clone: true, cloneAppendTo: header.closest('thead'), clonePosIsFixed: true },
    {
      start({ clone }) {
        // The copy stands in the same head as the real header. It gives up its column id and its
        // marks before the targets are gathered.
        clone?.addClass('is-dragging-clone').removeAttr('data-column-id').attr('aria-hidden', 'true');
        clone?.children('.is-draggable-target').remove();
        grid.setDraggableColumnTargets();
        startIndex = grid.draggableColumnTargets.find(({ el }) => el.parent().is(header))?.index ?? -1;
        grid.draggableStatus.startIndex = startIndex;
      },
      move(point) {
        unmark();
        const targets = grid.draggableColumnTargets;
        // With a start at 1, a point on target 2 lights mark 3, behind that column, while a point
        // on target 0 lights mark 0. On the start itself no mark is lit.
        const index = targetIndexAt(targets, point);
        // A column that moves on lands behind the one that it is dropped on.
        const mark = index === startIndex ? undefined : targets[index > startIndex ? index + 1 : index]?.el;
        if (!mark) return;
        const { left = 0 } = mark.addClass('is-over').offset() ?? {};
        const { top = 0 } = mark.parent().offset() ?? {};
        arrows.addClass('is-over').offset({ left, top: top + 1 + grid.getExtraTop() });
      },
      end(point) {
        unmark();
        const endIndex = targetIndexAt(grid.draggableColumnTargets, point);
        // Target numbers are not column indexes, so both headers are turned into column indexes
        // before the move.
        const target = headerAt(endIndex);
        grid.draggableStatus.endIndex = endIndex;
        if (target && endIndex !== startIndex) moveColumn(grid, columnIndexOf(header), columnIndexOf(target));
      },
    },
  );
}

/** Moves the columns under one header past those under another. The result is the header's new index. */
function moveColumn(grid: Datagrid, from: number, to: number): number {
  const { columns } = grid.settings;
  const moving = columnsUnderHeader(grid, from);
  // The last column under the other header, so that a column moving right does not split a header
  // that spans several.
  const end = columnsUnderHeader(grid, to).at(-1) ?? to;
  // Holds the old indexes in their new order. The columns themselves stay in place until the end.
  const order = [...columns.keys()];
  for (const nth of moving.keys()) {
    // To the right, the next column closes up to the same start: moving 0 and 1 past 2 gives 1, 2,
    // 0 and then 2, 0, 1. To the left, both ends advance: moving 2 and 3 to 0 gives 2, 0, 1, 3 and
    // then 2, 3, 0, 1.
    const [start, place] = to < from ? [from + nth, to + nth] : [from, end];
    arrayIndexMove(order, start, place);
    // The column groups follow single moves, so they are told of each one with the same two
    // indexes.
    grid.updateGroupHeadersAfterColumnReorder(start, place);
  }
  grid.updateColumns(order.flatMap((old) => columns[old] ?? []));
  // The old index is found at its new place. In 2, 0, 1 the header that began at 0 is now at 1.
  return order.indexOf(from);
}
