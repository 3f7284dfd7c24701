// Where a floating element stands in the page.
import $ from 'jquery';

/** Notes where an element stands, or its stand-in. The result puts it back there, and is false when it stood nowhere. */
export function rememberPlace(element: Element, standIn: Element = element): () => boolean {
  const { parentNode: parent, nextSibling: next, previousSibling: previous } = standIn;
  return () => {
    if (!parent || parent instanceof DocumentFragment) return false;
    if (previous?.parentNode === parent) previous.after(element);
    else parent.insertBefore(element, next?.parentNode === parent ? next : null);
    return true;
  };
}

/** Whether an ancestor would cut off what floats beyond its edge. Such an element must be fixed to the window. */
export function isClipped(element: JQuery): boolean {
  const clips = (ancestor: HTMLElement): boolean =>
    /auto|clip|hidden|scroll/.test($(ancestor).css('overflow'));
  return element.parentsUntil('body').get().some(clips);
}
