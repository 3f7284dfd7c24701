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
