// The ways to move the bar: keys, the pointer, the collapse button.
import $ from 'jquery';
import { clamp } from '../../core/numbers';
import { followPointer } from '../../motion/followPointer';
import type { Splitter } from './Splitter';

/**
 * Positions count from the left edge also on a page that reads from right to left, so the signs
 * need no mirroring.
 */
const STEPS_PX: Readonly<Record<string, number>> = { ArrowLeft: -15, ArrowRight: 15 };

/** The least and the greatest position of a drag. */
function rangeOf({ element, settings, extent, isHorizontal }: Splitter): [number, number] {
  const origin = element.parent()[0]?.getBoundingClientRect();
  const area = $(settings.containment ?? [])[0]?.getBoundingClientRect();
  if (!area || !origin) return [0, extent];
  const start = isHorizontal ? area.top - origin.top : area.left - origin.left;
  // The containment is cut to the parent. One that begins 50 px before a parent of 400 and is 300
  // wide gives a range of 0 to 250.
  return [Math.max(0, start), Math.min(extent, start + (isHorizontal ? area.height : area.width))];
}

function drag(splitter: Splitter, press: PointerEvent): () => void {
  const { element, isHorizontal } = splitter;
  const isImmediate = splitter.settings.resize === 'immediate';
  // Has to come before `from` is read, as the page may have changed the panes since the last move.
  splitter.measure();
  const [least, most] = rangeOf(splitter);
  const from = splitter.split;
  // Starts at the present place, so that an end without a move leaves the bar there.
  let position = from;
  return followPointer(press, {
    start: () => {
      splitter.setClass(element, 'is-dragging');
      return true;
    },
    move: (x, y) => {
      // `x` and `y` are added to the fixed start, not to the last position, so rounding errors do
      // not add up.
      position = Math.round(clamp(from + (isHorizontal ? y : x), least, most));
      if (isImmediate) splitter.splitTo(position);
      else splitter.setStyle(element, { translate: `${isHorizontal ? '0 ' : ''}${position - from}px` });
    },
    end: () => {
      splitter.setClass(element, 'is-dragging', false);
      // The shift was only a preview. Left in place, it would be added to the position that
      // `splitTo` sets.
      splitter.setStyle(element, { translate: null });
      if (!isImmediate) splitter.splitTo(position);
    },
  });
}

function bindCollapse(splitter: Splitter, button: JQuery): void {
  // Stays undefined for a pane that was already folded when the handlers were bound; the first
  // click then opens it halfway.
  let unfolded: number | undefined;
  splitter.listen(button, 'click', () => {
    if (splitter.isFoldedAt(splitter.split)) splitter.splitTo(unfolded ?? splitter.extent / 2);
    else {
      unfolded = splitter.split;
      splitter.splitTo(splitter.foldedPosition);
    }
  });
}

export function bindHandlers(splitter: Splitter): void {
  splitter.on('keydown', (event) => {
    const step = STEPS_PX[event.key];
    if (step) {
      // The window or a neighbour may have moved the bar.
      splitter.measure();
      splitter.splitTo(clamp(splitter.split + step, ...rangeOf(splitter)));
    } else if (event.key === ' ') splitter.toggleSelection();
    else return;
    event.preventDefault();
  });
  let stop: (() => void) | undefined;
  splitter.on('pointerdown', (event) => {
    if (event.button !== 0) return;
    // Ends a drag that is still being followed, so that two never move the bar together.
    stop?.();
    stop = drag(splitter, event.originalEvent as PointerEvent);
  });
  splitter.undo(() => stop?.());
  splitter.listen(window, 'resize', () => splitter.measure());
  // The button exists only after `drawBar`, which `build` therefore runs before the handlers are
  // bound.
  if (splitter.splitterCollapseButton) bindCollapse(splitter, splitter.splitterCollapseButton);
}
