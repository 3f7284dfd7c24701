// The places where a dragged column can land, and the measures of the line that marks one.
import $ from 'jquery';
import type { Datagrid } from '../Datagrid';
import type { RowHeight } from '../settings';

export const MOVABLE_HEADERS = 'th:not([data-column-id="selectionCheckbox"])';
const REACH_PX = 20;

interface Point {
  left: number;
  top: number;
}
/** All measures are in the window. */
export interface ColumnDropTarget {
  el: JQuery;
  /** The place among the shown columns that can be moved. */
  index: number;
  pos: Point;
  width: number;
  height: number;
  dropArea: { x1: number; x2: number; y1: number; y2: number };
}

/** Pixels for a plain header, one with a filter row, one with column groups, and one with both. */
type ByHeader = readonly [number, number, number, number];
const LARGE = { top: [0, 0, -39, -39], height: [35, 60, 74, 103] } as const;
const MEASURES: Readonly<Record<RowHeight, { top: ByHeader; height: ByHeader }>> = {
  'extra-small': { top: [0, 0, -22, -28], height: [20, 47, 43, 80] },
  short: { top: [0, 0, -25, -29], height: [20, 53, 46, 83] },
  small: { top: [0, 0, -25, -29], height: [20, 53, 46, 80] },
  medium: { top: [0, 0, -30, -32], height: [28, 54, 56, 87] },
  normal: LARGE,
  large: LARGE,
};

function measure({ settings }: Datagrid, name: 'top' | 'height', hasFilterRow: boolean): number {
  const { rowHeight, columnGroups } = settings;
  return (MEASURES[rowHeight] ?? LARGE)[name][Number(hasFilterRow) + (columnGroups ? 2 : 0)] ?? 0;
}
export function getExtraTop(this: Datagrid): number {
  return measure(this, 'top', this.settings.filterable);
}
export function getTargetHeight(this: Datagrid): number {
  return measure(this, 'height', this.settings.filterable && this.filterRowRendered);
}

export function setDraggableColumnTargets(this: Datagrid): void {
  const headers = this.headerNodes().filter(MOVABLE_HEADERS).not('.is-hidden');
  headers.last().append(this.headerNodes().children('.is-draggable-target.last'));
  this.draggableStatus = {};
  this.draggableColumnTargets = headers.get().flatMap((header, index) => {
    const { left, right, top, bottom, width, height } = header.getBoundingClientRect();
    const y1 = top - REACH_PX + this.getExtraTop();
    const dropArea = { x1: left - REACH_PX, x2: right + REACH_PX, y1, y2: bottom + REACH_PX };
    const spans = $(header).children('.is-draggable-target').get();
    return spans.map((span) => ({ el: $(span), index, pos: { left, top }, width, height, dropArea }));
  });
}

/** The index of the target that holds a point, or -1. Where areas overlap, the header that begins nearest counts. */
export function targetIndexAt(targets: readonly ColumnDropTarget[], { left, top }: Point): number {
  const distanceOf = ({ pos }: ColumnDropTarget): number => Math.abs(pos.left - left);
  const holding = targets.filter(
    ({ dropArea: { x1, x2, y1, y2 } }) => left > x1 && left < x2 && top > y1 && top < y2,
  );
  return holding.sort((one, other) => distanceOf(one) - distanceOf(other))[0]?.index ?? -1;
}
