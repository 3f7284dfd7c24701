import { Drag, type DragPosition, type DragSettings } from '../../motion/drag/Drag';
import type { Datagrid } from '../Datagrid';

export interface DragSteps {
  start(position: DragPosition): void;
  move(position: DragPosition): void;
  end(position: DragPosition): void;
  /** Runs however the drag has ended, and before `end`. */
  stop?(): void;
}

/** Lets an element that has just been pressed be dragged, until the pointer is released. */
export function dragOnce(
  grid: Datagrid,
  element: JQuery,
  settings: Partial<DragSettings>,
  { start, move, end, stop }: DragSteps,
): void {
  const drag = new Drag(element, settings);
  // A clone is placed by the drag; any other element by `move`.
  drag.on('dragstart drag', (event: JQuery.TriggeredEvent, position?: DragPosition) => {
    if (!position) return;
    if (event.type === 'dragstart') start(position);
    else move(position);
    if (!settings.clone) event.preventDefault();
  });
  drag.on('dragend', (_event, position: DragPosition) => {
    drag.destroy();
    end(position);
  });
  drag.listen(document, 'pointerup pointercancel', () => drag.destroy());
  if (stop) drag.undo(stop);
  grid.commitCellEdit();
}
