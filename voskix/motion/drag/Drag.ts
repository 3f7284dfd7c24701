import { Control, control } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { clamp } from '../../core/numbers';
import { copyOver, followPointer } from '../followPointer';

export interface DragSettings {
  /** The only axis along which the element moves. */
  axis: 'x' | 'y' | null;
  /** The area that the element may not leave. */
  containment: 'parent' | 'document' | null;
  /** A copy follows the pointer, the element stays. */
  clone: boolean;
  /** The parent of the copy; without it, the element's own. */
  cloneAppendTo: JQuery | null;
  /** The copy stands in the window, not in the page. */
  clonePosIsFixed: boolean;
}
export const DRAG_DEFAULTS: DragSettings = {
  axis: null,
  containment: null,
  clone: false,
  cloneAppendTo: null,
  clonePosIsFixed: false,
};

export interface DragPosition {
  left: number;
  top: number;
  /** The right edge, given at the start only. */
  right?: number;
  /** The point inside the element at which it was taken. */
  offset: { x: number; y: number };
  clone?: JQuery;
}
type Edges = Readonly<Record<'left' | 'top' | 'right' | 'bottom', number>>;

const ANYWHERE: Edges = { left: -Infinity, top: -Infinity, right: Infinity, bottom: Infinity };
function pageEdges(): Edges {
  const { scrollWidth, scrollHeight, clientWidth } = document.documentElement;
  const left = Environment.rtl ? clientWidth - scrollWidth - scrollX : -scrollX;
  return { left, top: -scrollY, right: left + scrollWidth, bottom: scrollHeight - scrollY };
}

/** The press that is under way. Some controls make an element draggable only when it has been pressed already. */
let press: PointerEvent | undefined;
const remember = (event: PointerEvent): void => {
  press = event.type === 'pointerdown' ? event : undefined;
};
for (const type of ['pointerdown', 'pointerup', 'pointercancel'] as const)
  addEventListener(type, remember, { capture: true, passive: true });

/**
 * Lets an element, or a copy of it, follow the pointer. It tells its listeners "dragstart", "drag" and "dragend"
 * and leaves the meaning to them, as well as the keys that do the same; one that prevents "drag" moves the element by
 * itself.
 */
@control('drag', DRAG_DEFAULTS)
export class Drag extends Control<DragSettings> {
  private stop?: () => void;
  private copy?: JQuery;

  override build(): void {
    // Along the axis the finger drags; across it, the page still scrolls.
    const { axis, clone } = this.settings;
    this.element.css('touch-action', axis ? `pan-${axis === 'x' ? 'y' : 'x'}` : 'none');
    this.undo(() => this.element.css('touch-action', ''));
    // For good: without it, the place that it is dragged to would be lost with the control.
    if (!clone && this.element.css('position') === 'static') this.element.css('position', 'relative');
    this.undo(() => this.letGo());
  }
  override handleEvents(): void {
    this.on('pointerdown', (event) => this.begin(event.originalEvent as PointerEvent));
    if (press && this.element[0]?.contains(press.target as Node)) this.begin(press);
  }

  /** The elements at a point of the page, the topmost first. */
  getElementsFromPoint(x: number, y: number): Element[] {
    return document.elementsFromPoint(x - scrollX, y - scrollY);
  }

  private begin(event: PointerEvent): void {
    const [host] = this.element;
    if (event.button !== 0 || !host || this.element.hasClass('is-dragging')) return;
    const { axis, clone, clonePosIsFixed, containment } = this.settings;
    const box = host.getBoundingClientRect();
    const parent = host.parentElement?.getBoundingClientRect();
    const isInParent = containment === 'parent' && parent;
    const area = isInParent ? parent : containment === 'document' ? pageEdges() : ANYWHERE;
    const computed = getComputedStyle(host);
    const style = { left: Number.parseFloat(computed.left), top: Number.parseFloat(computed.top) };
    /** The element's position, as its listeners count it. */
    let origin = style;
    if (clone) origin = clonePosIsFixed ? box : { left: box.left + scrollX, top: box.top + scrollY };
    else if (isInParent) origin = { left: box.left - parent.left, top: box.top - parent.top };

    const offset = { x: event.clientX - box.left, y: event.clientY - box.top };
    let position: DragPosition = { left: origin.left, top: origin.top, offset };
    this.stop?.();
    this.stop = followPointer(event, {
      start: () => {
        this.element.addClass('is-dragging');
        if (clone) position.clone = this.copy = this.makeCopy();
        this.raise('dragstart', { ...position, right: box.right }, this.copy);
        return true;
      },
      move: (x, y) => {
        const left = axis === 'y' ? 0 : clamp(x, area.left - box.left, area.right - box.right);
        const top = axis === 'x' ? 0 : clamp(y, area.top - box.top, area.bottom - box.bottom);
        position = { ...position, left: origin.left + left, top: origin.top + top };
        if (!this.raise('drag', position, this.copy)) return;
        if (this.copy && clonePosIsFixed) this.copy.css({ left: position.left, top: position.top });
        else if (this.copy) this.copy.offset(position);
        else {
          if (axis !== 'y') this.element.css({ left: style.left + left, right: 'auto' });
          if (axis !== 'x') this.element.css({ top: style.top + top, bottom: 'auto' });
        }
      },
      end: () => {
        this.element.removeClass('is-dragging');
        this.raise('dragend', position, this.copy);
        this.letGo();
      },
    });
  }
  private makeCopy(): JQuery {
    const { cloneAppendTo, clonePosIsFixed } = this.settings;
    const copy = copyOver(this.element, cloneAppendTo ?? this.element.parent());
    if (!clonePosIsFixed)
      copy.css('position', 'absolute').offset(this.element.offset() ?? { left: 0, top: 0 });
    return copy;
  }
  private letGo(): void {
    this.stop?.();
    this.copy?.remove();
    this.copy = undefined;
    this.element.removeClass('is-dragging');
  }
}
