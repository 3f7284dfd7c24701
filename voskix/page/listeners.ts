import $ from 'jquery';
import { contentOf, fieldsIn } from '../core/fields';
import { FIELDS, keepingFocus } from '../core/focus';
import { type HandlerList, handlersOf } from '../core/handlers';
import { getDistance } from '../core/numbers';
import { definePlugin } from '../core/plugin';
import { modalManager } from './modalManager';

type Setup = (this: HTMLElement, data: unknown, namespaces: string[], handle: EventListener) => void;
const special = $.event.special as unknown as Record<string, { setup?: Setup; _default?: () => boolean }>;

// Listeners that cannot cancel let the page scroll at once. A control that must cancel a touch binds
// "touchstart", as the first on that element, in the namespace "noPreventDefault".
for (const type of ['touchstart', 'touchmove', 'mousewheel'])
  special[type] = {
    setup(_data, namespaces, handle) {
      const passive = type !== 'touchstart' || !namespaces.includes('noPreventDefault');
      this.addEventListener(type, handle, { passive });
    },
  };
// Triggering an event also calls the element's method of that name. This one would take it out of the page.
special.remove = { _default: () => true };

/** Binds a handler that runs before those that are bound already. */
definePlugin(
  'bindFirst',
  (element, events: string, handler: (event: JQuery.TriggeredEvent, ...extra: never[]) => unknown) => {
    for (const event of events.trim().split(/\s+/)) {
      $(element).on(event, handler as () => void);
      const handlers = handlersOf(element)?.[event.split('.')[0] ?? ''];
      const last = handlers?.pop();
      if (last) handlers?.splice(handlers.delegateCount, 0, last);
    }
  },
);

$.fn.extend({
  /** The handlers on the first element, by event. */
  listEvents(this: JQuery) {
    return handlersOf(this[0]);
  },
});

type State = 'enable' | 'disable' | 'readonly';
// These plugins call the operation of the controls on an element; an element without any is switched itself.
for (const state of ['enable', 'disable', 'readonly'] as State[])
  definePlugin(state, (element) => {
    const controls = $.hasData(element) ? Object.values($.data(element) as Record<string, unknown>) : [];
    const able = controls.filter(
      (each): each is Record<State, () => void> =>
        typeof (each as Partial<Record<State, unknown>> | null)?.[state] === 'function' &&
        !(each as JQuery).jquery,
    );
    for (const each of able) each[state]();
    if (able.length) return;
    $(element)
      .prop({ disabled: state === 'disable', readOnly: state === 'readonly' })
      .toggleClass('is-disabled', state === 'disable')
      .toggleClass('is-readonly', state === 'readonly');
  });

/** What pages draw for a record. */
const ROW = '.listview :is(li, tr), .datagrid tr, .tree a, .card';
/** The pixels by which a hand moves the pointer while it clicks. */
const CLICK_DISTANCE = 8;

const rowsOfPage = (): Element[] => [...document.querySelectorAll(ROW)];
const partsOf = (row: Element): Element[] => [row, ...row.querySelectorAll('*')];
const shownIn = (row: Element): string =>
  JSON.stringify([row.textContent, partsOf(row).length, fieldsIn(row).map(contentOf)]);
const isSelected = (row: Element): boolean => row.matches('.is-selected');

/** Notes a press in a row. The result finds what has been drawn for the pressed part since, if the page has drawn anew. */
function follow(target: Element, row: Element): () => Element | undefined {
  const [shown, part, rows] = [shownIn(row), partsOf(row).indexOf(target), rowsOfPage()];
  const [selected, dialog] = [rows.filter(isSelected), modalManager.currentlyActive];
  return () => {
    const isAnew = [target, ...rows].some((each) => !each.isConnected);
    // Nobody presses what lies behind a question.
    if (!isAnew || modalManager.currentlyActive !== dialog) return undefined;
    // Some rows are put back, which costs them their click, too.
    if (target.isConnected) return target;
    const now = rowsOfPage();
    let alike = now.filter((each) => shownIn(each) === shown);
    // The controls in old rows have ended, and may show less.
    const left = shownIn(row);
    let before = rows.filter((each) => shownIn(each) === left);
    // Alike rows keep their order, wherever a new name has moved them. It is mostly the selected row that has got that name.
    if (alike.length !== before.length) {
      alike = alike.filter((each) => !isSelected(each));
      before = before.filter((each) => !selected.includes(each));
    }
    // Without that, they are told apart by their places, as long as no row has come or gone.
    const place = now.length === rows.length ? rows.indexOf(row) : -1;
    const heir = alike.length === before.length ? alike[before.indexOf(row)] : now[place];
    return heir && alike.includes(heir) ? partsOf(heir)[part] : undefined;
  };
}

let press: { x: number; y: number; heir: ReturnType<typeof follow> } | undefined;
/** When a new row got its click. A browser that sends one for the same press gives it the same time. */
let clickedAt: number | undefined;

// A press takes the focus from the field in use. Where a page draws its rows anew at the "change" that this brings, the
// pressed one has gone before the button is up. A browser then sends no click, or one to what is under the pointer by now.
document.addEventListener(
  'pointerdown',
  ({ target, button, clientX: x, clientY: y }) => {
    const row = target instanceof Element && !button && target.closest(ROW);
    press = row ? { x, y, heir: follow(target, row) } : undefined;
    clickedAt = undefined;
  },
  true,
);
// A click comes after all have heard of the release: some close what a click opens.
window.addEventListener('mouseup', (event) => {
  const isClick = press && getDistance([press.x, press.y], [event.clientX, event.clientY]) <= CLICK_DISTANCE;
  const heir = isClick && press?.heir();
  press = undefined;
  if (!heir) return;
  // A press brings the focus, to which a dialog then returns. In a field it would also place the caret.
  const stop = heir.closest(`${FIELDS}, a, button, .card`);
  if (stop && !stop.matches(FIELDS))
    keepingFocus(
      () => undefined,
      () => stop,
    );
  heir.dispatchEvent(new MouseEvent('click', event));
  clickedAt = event.timeStamp;
});

// Browsers let the user change a read-only box or radio button. Whoever hears the click later would find it changed.
document.addEventListener(
  'click',
  (event) => {
    const isReadonly = $(event.target as Element).is('.is-readonly:checkbox, .is-readonly:radio');
    if (!isReadonly && event.timeStamp !== clickedAt) return;
    event.preventDefault();
    event.stopPropagation();
  },
  true,
);

declare global {
  interface JQuery {
    bindFirst(events: string, handler: (event: JQuery.TriggeredEvent, ...extra: never[]) => unknown): this;
    listEvents(): Record<string, HandlerList> | undefined;
    enable(): this;
    disable(): this;
    readonly(): this;
  }
}
