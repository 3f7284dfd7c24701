// The keys of a handle, and the steps that they take.
import $ from 'jquery';
import type { Slider } from './Slider';
import { type Direction, jumpTo, stepFrom } from './scale';

type Cause = Pick<JQuery.Event, 'preventDefault'>;
/**
 * Without a target, the move is a step from the handle's present value. With one, it is a jump to
 * that point. An increment given here takes the place of the slider's own step.
 */
type Move = readonly [direction: Direction, target?: number, increment?: number];

/** The move of Page Up and Page Down: a tenth of the span, and at least one step. */
export function getIncrement(this: Slider): number {
  const { min, max, step } = this.settings;
  // A span of 0 to 100 gives 10, but 25 if the step is 25.
  return Math.max((max - min) / 10, step ?? 0);
}

export function handleKeys(this: Slider, event: JQuery.TriggeredEvent): void {
  if (this.isDisabled()) return;
  const handle = $(event.currentTarget as HTMLElement).removeClass('hide-focus');
  const moves: Readonly<Record<string, Move>> = {
    ArrowUp: [1],
    ArrowDown: [-1],
    ArrowRight: [this.isRtlHorizontal ? -1 : 1],
    ArrowLeft: [this.isRtlHorizontal ? 1 : -1],
    PageUp: [1, undefined, this.getIncrement()],
    PageDown: [-1, undefined, this.getIncrement()],
    End: [1, this.settings.max],
    Home: [-1, this.settings.min],
  };
  // Other keys keep their usual effect, so Tab still leaves the handle.
  const move = moves[event.key ?? ''];
  if (move) take(this, event, handle, move);
}

export function increaseValue(
  this: Slider,
  event: Cause,
  handle: JQuery,
  target?: number,
  increment?: number,
): void {
  take(this, event, handle, [1, target, increment]);
}
export function decreaseValue(
  this: Slider,
  event: Cause,
  handle: JQuery,
  target?: number,
  increment?: number,
): void {
  take(this, event, handle, [-1, target, increment]);
}

function take(slider: Slider, event: Cause, handle: JQuery, [direction, target, given]: Move): void {
  event.preventDefault();
  // A tap passes 0 on a slider without steps, and `??` keeps it, so `jumpTo` rounds 41.4 to 41.
  // With 1 in its place, a move upward would end at 42.
  const increment = given ?? slider.settings.step ?? 1;
  const from = slider.valueAt(handle);
  const to =
    target === undefined ? stepFrom(from, increment, direction) : jumpTo(target, increment, direction);
  slider.checkHandleDifference(handle, from, to);
  slider.moveHandle(handle, to);
  slider.updateTooltip(handle);
}
