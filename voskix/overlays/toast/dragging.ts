// Dragging the container of the toasts, and keeping its place.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { Drag } from '../../motion/drag/Drag';
import type { Box } from '../../motion/place/bleeds';
import type { Toast } from './Toast';

/**
 * Makes a toast the handle by which its whole container is dragged. `createDraggable` first pins
 * the container to offsets from the window's edges, stored ones if they still fit, and a press
 * then starts a drag whose end stores the new offsets. The functions with a `this` parameter run
 * as methods of the toast control and read its settings.
 */
export interface ToastPosition {
  left: number;
  top: number;
}

export const isPosInViewport = ({ top, left, bottom, right }: Box): boolean =>
  top >= 0 && left >= 0 && bottom <= innerHeight && right <= innerWidth;

export { canUseLocalStorage } from '../../core/storage';

export function savePosition(
  this: Toast,
  position?: Partial<ToastPosition>,
  key = this.uniqueId ?? '',
): void {
  // Without a position there is nothing to store, and `settingschanged` is not raised either.
  if (!this.settings.savePosition || !this.canUseLocalStorage() || $.isEmptyObject(position)) return;
  localStorage.setItem(key, JSON.stringify({ left: position?.left, top: position?.top }));
  this.ask('settingschanged', position);
}

export function restorePosition(this: Toast): ToastPosition | undefined {
  if (!this.settings.savePosition || !this.canUseLocalStorage()) return undefined;
  try {
    const { left, top } = JSON.parse(localStorage.getItem(this.uniqueId ?? '') ?? '');
    return Number.isFinite(left) && Number.isFinite(top) ? { left, top } : undefined;
  } catch {
    return undefined; // nothing is stored, or something else
  }
}

/** Pins the container to its stored place, or to where it stands. */
function pin(control: Toast, toast: JQuery, container: JQuery): void {
  // Inline offsets of an earlier pin or drag must go first, or they would be what is measured.
  container.css({ top: '', left: '', right: '', bottom: '' });
  const measured = container[0]?.getBoundingClientRect() ?? { left: 0, top: 0 };
  const stored = control.restorePosition();
  // The new toast's size counts, not the container's: a left of 900 and a width of 300 end at
  // 1200, too far for a window of 1000.
  const fits =
    stored &&
    control.isPosInViewport({
      ...stored,
      right: stored.left + (toast.outerWidth() ?? 0),
      bottom: stored.top + (toast.outerHeight() ?? 0),
    });
  const { left, top } = fits ? stored : measured;
  container.css({ left, top, right: 'auto', bottom: 'auto' }).addClass('is-draggable');
}

export function createDraggable(this: Toast, toast: JQuery, container: JQuery): void {
  if (!this.settings.draggable || !toast.length || !container.length) return;
  pin(this, toast, container);
  // Later toasts may come with other settings.
  const { settings, uniqueId } = this;
  this.listen(toast, 'mousedown touchstart', (event) => {
    if ($(event.target).closest('a, .btn-close').length) return;
    if (event.type === 'mousedown' && !Environment.features.touch) event.preventDefault();
    // The toasts share one container, and a press without a move leaves its drag waiting, so a
    // second must not be added.
    if (controlOf(container, 'drag')) return;
    const drag = this.own(new Drag(container, { containment: 'document' }));
    drag.on('dragstart', () => {
      drag.setAttr(container, { 'aria-grabbed': true });
      drag.setAttr(container.parent(), { 'aria-dropeffect': 'move' });
    });
    drag.on('dragend', () => {
      // The next press makes a new drag. The offsets are read back from the container, `312.5px`
      // as 312.5.
      drag.destroy();
      const [left, top] = ['left', 'top'].map((side) => Number.parseFloat(container.css(side)));
      if (settings.savePosition) this.savePosition({ left, top }, uniqueId);
    });
  });
}
