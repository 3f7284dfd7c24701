// Taps on the track, and dragging a handle.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { roundToIncrement } from '../../core/numbers';
import { Drag, type DragPosition } from '../../motion/drag/Drag';
import type { Slider } from './Slider';

/** The value at a point, given in pixels from the track's upper left corner. */
function valueAtPoint(slider: Slider, x: number, y: number): number {
  const { wrapper } = slider;
  const part = slider.isVertical() ? 1 - y / (wrapper.outerHeight() || 1) : x / (wrapper.outerWidth() || 1);
  return slider.convertPercentageToValue(part * 100);
}

export function handleRangeClick(this: Slider, event: JQuery.TriggeredEvent): void {
  // A touch that can no longer be refused has scrolled the page.
  const wasScrolling = event.type !== 'click' && event.originalEvent?.cancelable === false;
  if (wasScrolling || $(event.target).is('.slider-handle')) return;
  event.preventDefault();
  const [lower, higher] = this.handles;
  if (this.isDisabled() || this.isDragging || !lower) return;

  const { pageX = 0, pageY = 0 } = event.changedTouches?.[0] ?? event;
  const { left = 0, top = 0 } = this.wrapper.offset() ?? {};
  const point = valueAtPoint(this, pageX - left, pageY - top);
  const handle = higher && point > (this.valueAt(lower) + this.valueAt(higher)) / 2 ? higher : lower;
  const increment = this.settings.step ?? 0;
  // A finger seldom meets a mark to the pixel. Those at the ends may stand beside the steps.
  const { min, max } = this.settings;
  const [target = point] = [roundToIncrement(point, increment), min, max].sort(
    (a, b) => Math.abs(a - point) - Math.abs(b - point),
  );
  if (target < this.valueAt(handle) || target === min) this.decreaseValue(event, handle, target, increment);
  else this.increaseValue(event, handle, target, increment);
  handle[0]?.focus();
  handle.add(lower).addClass('hide-focus');
}

export function enableHandleDrag(this: Slider, handle: JQuery): void {
  if (this.isDisabled() || controlOf(handle, 'drag')) return;
  new Drag(handle, { axis: this.isVertical() ? 'y' : 'x' });
  handle.on('dragstart.slider-drag', () => {
    handle.add(this.range).addClass('is-dragging').removeClass('is-animated');
    this.raise('slidestart', handle);
  });
  handle.on('drag.slider-drag', (event, { left, top }: DragPosition) => {
    this.isDragging = true;
    if (event.isDefaultPrevented()) return;
    // The slider places the handle itself, at its value.
    event.preventDefault();
    const half = (handle.outerWidth() ?? 0) / 2;
    const value = valueAtPoint(this, left + half, top + half);
    this.moveHandle(handle, roundToIncrement(value, this.settings.step ?? undefined));
    this.updateTooltip(handle);
    this.raise('sliding', handle);
  });
  handle.on('dragend.slider-drag', () => {
    // The handle counts as dragged until it has come to rest, so that one "change" tells of the whole drag.
    handle.addClass('is-dragging');
    if (!this.settings.step) this.moveHandle(handle, roundToIncrement(this.valueAt(handle), 1));
    this.updateTooltip(handle);
    handle.add(this.range).removeClass('is-dragging');
    this.after(0, () => Object.assign(this, { isDragging: false }));
    this.raise('slidestop', handle);
    this.raiseChange();
  });
}

export function disableHandleDrag(this: Slider, handle: JQuery): void {
  handle.off('.slider-drag').add(this.range).removeClass('is-dragging');
  controlOf(handle, 'drag')?.destroy();
  this.isDragging = false;
}
