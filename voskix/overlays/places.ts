// Where a floating element stands in the page.
import $ from 'jquery';

/** Notes where an element stands. The result puts it back there, unless it stood nowhere. */
export function rememberPlace(element: Element): () => void {
  const { parentNode: parent, nextSibling: next, previousSibling: previous } = element;
  return () => {
    if (!parent || parent instanceof DocumentFragment) return;
    if (previous?.parentNode === parent) previous.after(element);
    else parent.insertBefore(element, next?.parentNode === parent ? next : null);
  };
}

/** Whether an ancestor would cut off what floats beyond its edge. Such an element must be fixed to the window. */
export function isClipped(element: JQuery): boolean {
  const clips = (ancestor: HTMLElement): boolean =>
    /auto|clip|hidden|scroll/.test($(ancestor).css('overflow'));
  return element.parentsUntil('body').get().some(clips);
}

/** Notes how an element lies to another. The result tells whether that has changed, as when a box around one has scrolled. */
export function watchDistance(element: JQuery, other: JQuery): () => boolean {
  const measure = (): { x: number; y: number } => {
    const [from, to] = [element.offset(), other.offset()];
    return { x: (to?.left ?? 0) - (from?.left ?? 0), y: (to?.top ?? 0) - (from?.top ?? 0) };
  };
  const { x, y } = measure();
  return () => {
    const now = measure();
    return Math.hypot(now.x - x, now.y - y) > 1;
  };
}
