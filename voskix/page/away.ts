// Elements of the page that a dialog, popover or menu has moved elsewhere.
import $ from 'jquery';
import './findComponents';

interface Absence {
  /** Stands at the element's place. */
  readonly marker: Comment;
  /** What was built around the element, or the element itself. */
  readonly holder: Element;
}
const absences = new Map<Element, Absence>();

/**
 * Leaves a marker where an element stands, before it is moved: with the part of the page that it came from, the element
 * goes too. False for one that stands in no part, or has left its place already.
 */
export function leavePlace(element: Element, holder = element): boolean {
  if (absences.has(element) || !element.isConnected || element.parentElement === document.body) return false;
  const marker = document.createComment('');
  element.before(marker);
  absences.set(element, { marker, holder });
  return true;
}

/** Puts an element back to its place, also where that has left the page with all around it. */
export function comeHome(element: Element): boolean {
  const marker = absences.get(element)?.marker;
  if (!marker) return false;
  absences.delete(element);
  if (marker.parentNode) marker.replaceWith(element);
  else $(element).destroy().remove();
  return true;
}

/** Lets an element stay where the page has put it meanwhile. */
export function forgetPlace(element: Element): void {
  absences.get(element)?.marker.remove();
  absences.delete(element);
}

/** Takes away what came from parts that have left the page, with its controls. What is open stays until it has closed. */
export function clearLeftOver(): void {
  const gone = [...absences].filter(
    ([element, { marker }]) => !marker.isConnected && !$(element).closest('.is-visible, .is-open').length,
  );
  for (const [element, { holder }] of gone) {
    $(holder).destroy();
    comeHome(element);
    if (holder !== element) holder.remove();
  }
  // What had come from a dialog that has just gone.
  if (gone.length) clearLeftOver();
}
