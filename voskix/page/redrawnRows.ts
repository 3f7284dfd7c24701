// A press takes the focus from the field in use. Where a page draws its rows anew at the "change" that this brings, the pressed
// one has gone or moved before the button is up, and a browser sends its click to nothing or to the whole list.
import { contentOf, fieldsIn } from '../core/fields';
import { fieldInUse, hasNoFocus, keepingFocus } from '../core/focus';
import { getDistance, type Point } from '../core/numbers';

/** What pages draw for a record. */
const ROW = '.listview :is(li, tr), .datagrid tr, .tree a, .card';
/** The pixels by which a hand moves the pointer while it clicks. */
const CLICK_DISTANCE = 8;

const rowsOfPage = (): Element[] => [...document.querySelectorAll(ROW)];
const partsOf = (row: Element): Element[] => [row, ...row.querySelectorAll('*')];
const shownIn = (row: Element): string =>
  JSON.stringify([row.textContent, partsOf(row).length, fieldsIn(row).map(contentOf)]);
const unselected = (rows: Element[]): Element[] => rows.filter((each) => !each.matches('.is-selected'));

/** Notes a press in a row. The result finds the pressed part, or what stands for it by then, if the page has drawn rows anew. */
function follow(target: Element, row: Element): () => Element | undefined {
  const [shown, part, rows] = [shownIn(row), partsOf(row).indexOf(target), rowsOfPage()];
  return () => {
    const now = rowsOfPage();
    if (now.length === rows.length && now.every((each, place) => each === rows[place])) return undefined;
    if (target.isConnected) return target;
    const alike = now.filter((each) => shownIn(each) === shown);
    // The controls in old rows have ended, and may show less.
    const left = shownIn(row);
    const before = rows.filter((each) => shownIn(each) === left);
    // Alike rows keep their order, wherever a new name has moved them. It is mostly the selected one that has got that name.
    const ways = [
      [before, alike],
      [unselected(before), unselected(alike)],
      [rows, now],
    ] as const;
    const [old, drawn] = ways.find(([one, other]) => one.length === other.length) ?? [];
    const heir = drawn?.[old?.indexOf(row) ?? -1];
    return heir && alike.includes(heir) ? partsOf(heir)[part] : undefined;
  };
}

/** Whether the page has hidden an element, or laid something over it there, such as a question. */
function isOutOfReach(element: Element, top: EventTarget | null): boolean {
  for (let over = top as Element | null; over && !over.contains(element); over = over.parentElement)
    if (getComputedStyle(over).position === 'fixed') return true;
  return !element.getClientRects().length;
}

/** Whether an element is a text field. In one for numbers a script can't set the caret, and digits would come in front. */
const hasCaret = (element: Element): element is HTMLInputElement | HTMLTextAreaElement =>
  'selectionStart' in element && element.selectionStart !== null;

let press: { target: Element; at: Point; heir: ReturnType<typeof follow> } | undefined;
/** Whether the press has got its click here. */
let isClicked = false;

function notePress({ target, button, clientX, clientY }: MouseEvent): void {
  isClicked = false;
  // Only who leaves a field has made an entry.
  const row = target instanceof Element && !button && fieldInUse() && target.closest(ROW);
  press = row ? { target, at: [clientX, clientY], heir: follow(target, row) } : undefined;
}
// A table tells of an entry in its cell at "pointerdown" already.
window.addEventListener('pointerdown', notePress, true);
window.addEventListener(
  'mousedown',
  (event) => {
    // A browser may move a tap to a small button beside it.
    if (press && (press.target === event.target || press.heir())) press.at = [event.clientX, event.clientY];
    else notePress(event);
  },
  true,
);
// A click comes after all have heard of the release: some close what a click opens.
window.addEventListener('mouseup', (event) => {
  const { clientX, clientY, button } = event;
  const isClick = press && !button && getDistance(press.at, [clientX, clientY]) <= CLICK_DISTANCE;
  const heir = isClick && press?.heir();
  press = undefined;
  if (!heir || isOutOfReach(heir, event.target)) return;
  // A press brings the focus, to which a dialog then returns.
  const pressed = heir.closest('a, button');
  if (pressed)
    keepingFocus(
      () => undefined,
      () => pressed,
    );
  else if (hasCaret(heir) && hasNoFocus()) {
    heir.focus();
    heir.setSelectionRange(heir.value.length, heir.value.length);
  }
  heir.dispatchEvent(new MouseEvent('click', event));
  isClicked = true;
});
// The browser may send one for the same press. Only those of keys and scripts have no count.
window.addEventListener(
  'click',
  (event) => {
    if (!isClicked || !event.detail) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  },
  true,
);
