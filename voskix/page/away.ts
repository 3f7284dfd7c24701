// Dialogs, menus and what they show stand at the end of the body. Each still belongs to a part of the page.
import $ from 'jquery';
import './findComponents';

/** Finds the element that opens what was built for it. */
type Opener = () => Element | undefined;
/** Where each moved element belongs: to the comment that marks its place, or to its opener. */
const homes = new Map<Element, Comment | Opener>();

/** Marks the place in the page that an element is moved away from, unless it has left that already. */
export function leavePlace(element: Element): void {
  const { parentElement: part } = element;
  if (!part?.isConnected || homes.has(element)) return;
  const marker = document.createComment('');
  element.before(marker);
  homes.set(element, marker);
  $.data(part, 'lender', true); // see `isThrownAway`
}

/** Moves an element to the end of the body, until its part of the page goes. */
export function moveToBody(element: Element): void {
  leavePlace(element);
  document.body.append(element);
}

/** Lets an element that came from nowhere go with the one that opens it. */
export function belongTo(element: Element, opener: Opener): void {
  if (!homes.has(element)) homes.set(element, opener);
}

/** Lets an element stay where the page has put it meanwhile. */
export function forgetPlace(element: Element): void {
  const home = homes.get(element);
  if (home instanceof Comment) home.remove();
  homes.delete(element);
}

/** A part of the page, and what has been moved away from it, also by way of another moved element. */
export function withMoved(part: Element): Element[] {
  const all = [part];
  for (const each of all)
    for (const [element, home] of homes)
      if (home instanceof Comment && each.contains(home) && !all.some((known) => known.contains(element)))
        all.push(element);
  return all;
}

/** Whether a part of the page will not come back: jQuery takes the data of what it removes, and not of what it detaches. */
function isThrownAway(home: Comment | Opener): boolean {
  const part = home instanceof Comment ? home.parentElement : home();
  return !part || !$.hasData(part);
}

/** Puts an element back to where it belongs, also in a part that the page has taken out for a while. */
export function comeHome(element: Element): void {
  const home = homes.get(element);
  if (!home) return;
  homes.delete(element);
  if (isThrownAway(home)) $(element).destroy().remove();
  else if (home instanceof Comment) home.replaceWith(element);
  else element.remove();
}

const isHere = (home: Comment | Opener): boolean | undefined =>
  home instanceof Comment ? home.isConnected : home()?.isConnected;
const isShown = (element: Element): boolean =>
  $(element).closest('.is-visible, .is-open').length > 0 || $(element).children('.is-open').length > 0;

/** Sends home what belongs to parts that have left the page. What is open stays until it has closed. */
export function clearLeftOver(): void {
  const left = [...homes].filter(([element, home]) => !isHere(home) && !isShown(element));
  for (const [element] of left) comeHome(element);
  // What had come from a dialog that has just gone.
  if (left.length) clearLeftOver();
}
