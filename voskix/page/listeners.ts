import $ from 'jquery';
import { type HandlerList, handlersOf } from '../core/handlers';
import { definePlugin } from '../core/plugin';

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

// Browsers let the user change a read-only box or radio button. Whoever hears the click later would find it changed.
document.addEventListener(
  'click',
  (event) => {
    if (!$(event.target as Element).is('.is-readonly:checkbox, .is-readonly:radio')) return;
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
