// Elements of the page that dialogs, panels and popovers show for a while.
import { UndoStack } from '../core/UndoStack';
import { comeHome, forgetPlace, leavePlace } from '../page/away';
import { rememberPlace } from './places';

interface Loan {
  /** Puts the element back to where this borrower found it, hidden as it was there. */
  giveBack: () => void;
}
/** The borrowers of each element, the present one last. */
const loans = new WeakMap<Element, Loan[]>();

/** Notes where an element stands. The result puts it back there, or out of the page if it stood nowhere. */
function notePlace(element: Element, isLent: boolean): () => void {
  if (!element.parentElement)
    return () => {
      forgetPlace(element);
      element.remove();
    };
  // A place at another borrower's is no part of the page.
  if (isLent || !element.isConnected) return rememberPlace(element);
  leavePlace(element);
  return () => comeHome(element);
}

/**
 * Notes where an element stands and shows it, before it is moved; the result gives it back. Who borrows it from
 * another borrower keeps it when that one ends first, and then gives it back in his stead: a place in a dialog that
 * is gone would be none. With the argument false, the element stays where the page has put it meanwhile.
 */
export function borrow(element: Element): (isStillHere?: boolean) => void {
  const all = loans.get(element) ?? [];
  const found = new UndoStack();
  found.push(notePlace(element, all.length > 0));
  if (element instanceof HTMLElement) {
    const { display } = element.style;
    found.setStyle(element, 'display', display === 'none' ? '' : display);
    for (const name of ['hidden', 'is-hidden']) found.setClass(element, name, false);
  }
  const loan: Loan = { giveBack: () => found.unwind() };
  loans.set(element, all);
  all.push(loan);
  return (isStillHere = true) => {
    const index = all.indexOf(loan);
    if (index < 0) return;
    all.splice(index, 1);
    const next = all[index];
    if (next) next.giveBack = loan.giveBack;
    else if (isStillHere) loan.giveBack();
    else forgetPlace(element);
  };
}

/**
 * Shows nodes in another place; the result gives the elements among them back. One that the page has moved meanwhile
 * stays there.
 */
export function lend(nodes: Iterable<Node>, place: Element): () => void {
  const lent = new UndoStack();
  for (const node of nodes) {
    if (node instanceof Element) {
      const giveBack = borrow(node);
      lent.push(() => giveBack(place.contains(node)));
    }
    place.append(node);
  }
  return () => lent.unwind();
}
