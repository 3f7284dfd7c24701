/*
 * Tries out the page-wide helpers on one document: held keys, long presses, listener rules,
 * switched controls, breakpoints, dialogs and notifications. Most of what is tested is a single
 * shared object that is made on import, so its state outlives a test, and a test has to bring it
 * back to rest itself. Between tests only the real timers return and the body loses its content
 * and handlers. Handlers on the document and the window stay, because the shared objects bind
 * theirs just once.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { breakpoints, debounce } from './breakpoints';
import './findComponents';
import { keyboard } from './keyboard';
import './listeners';
import { longPress } from './LongPress';
import { type ModalInterface, modalManager } from './modalManager';
import { type NotificationInterface, notificationManager } from './notificationManager';

afterEach(() => {
  vi.useRealTimers();
  $('body').empty().off();
});

test('the held keys, in the order in which they went down', () => {
  const heard: string[][] = [];
  $('body').on('keys', (_event, keys: string[]) => heard.push(keys));
  const key = (type: string, name: string) => $(document).trigger($.Event(type, { key: name }));
  key('keydown', 'Control');
  key('keydown', 'c');
  // The letter went down as "c" and comes up as "C", as with Shift pressed in between. `unpress`
  // deletes both cases, so only "Control" is left.
  key('keyup', 'C');
  expect(heard).toEqual([['Control'], ['Control', 'c'], ['Control']]);
  key('keydown', '1');
  expect(heard.at(-1)).toEqual(['Control', '1']);
  expect(keyboard.isPressed('Control')).toBe(true);
  // "Control" and "1" never get a "keyup" here. The blur empties the shared map, so that no later
  // test starts with held keys.
  $(window).triggerHandler('blur');
  expect(keyboard.isPressed('Control')).toBe(false);
});

test('a press that is held still becomes one long press', () => {
  vi.useFakeTimers();
  const button = $('<button>').appendTo('body');
  const held = vi.fn();
  $('body').on('longpress', held);
  const touch = (type: string) =>
    button[0]?.dispatchEvent(new Event(type, { bubbles: true, cancelable: true }));
  // Each way of ending comes after 300 ms, before the press counts as long. The further 600 ms
  // would show a timer that was left running.
  for (const end of ['touchmove', 'touchend', 'touchcancel']) {
    touch('touchstart');
    vi.advanceTimersByTime(300);
    touch(end);
    vi.advanceTimersByTime(600);
  }
  expect(held).not.toHaveBeenCalled();
  touch('touchstart');
  vi.advanceTimersByTime(600);
  expect(held).toHaveBeenCalledOnce();

  // With mouse events chosen, the same touch adds no second long press, so the count stays at one.
  // The option belongs to the shared object and is set back below.
  longPress.updated({ mouseEvents: true });
  touch('touchstart');
  vi.advanceTimersByTime(600);
  expect(held).toHaveBeenCalledOnce();
  longPress.updated({ mouseEvents: false });
});

test('only who says so can cancel the start of a touch', () => {
  const cancels = (events: string) => {
    // A new element for each call, since jQuery runs `setup` only for the first handler of a type
    // on an element, and that is where the namespace decides whether the listener is passive. In a
    // passive listener `preventDefault` has no effect, so `dispatchEvent` returns true and the
    // result is false.
    const element = $('<div>').on(events, (event) => event.preventDefault());
    return element[0]?.dispatchEvent(new Event('touchstart', { cancelable: true })) === false;
  };
  expect(cancels('touchstart.noPreventDefault')).toBe(true);
  expect(cancels('touchstart.drag')).toBe(false);
});

test('a handler can be bound ahead of the others', () => {
  const order: string[] = [];
  const element = $('<div><b></b></div>');
  element.on('click', 'b', () => order.push('inside')).on('click', () => order.push('second'));
  // The list is then [inside, second, first] with a `delegateCount` of 1. `bindFirst` moves its
  // handler from the end to place 1: ahead of the direct ones, but behind the delegated one, which
  // jQuery runs first in any case.
  element.bindFirst('click.x', () => order.push('first'));
  element.find('b').trigger('click');
  expect(order).toEqual(['inside', 'first', 'second']);
  expect(element.listEvents()?.click?.delegateCount).toBe(1);
});

test('controls are switched by their own operations, other elements by their properties', () => {
  const control = { disable: vi.fn() };
  const elements = $('<input><input>');
  elements.first().data('spinbox', control);
  elements.disable();
  expect(control.disable).toHaveBeenCalledOnce();
  // The first input has a control with `disable`, so its own property is left alone. The second
  // has no data and is switched itself.
  expect(elements.get().map((each) => $(each).prop('disabled'))).toEqual([false, true]);
  // The last input was disabled until now. Each state sets both properties and both classes, so
  // "is-disabled" goes when "is-readonly" comes.
  expect(elements.last().readonly().attr('class')).toBe('is-readonly');
  expect(elements.last().enable().is(':enabled:not([readonly], .is-readonly)')).toBe(true);
});

test('a read-only box keeps its tick, and nobody hears that it was pressed', () => {
  const heard: boolean[] = [];
  const box = $('<input type="checkbox" checked>').appendTo('body');
  box.on('click change', () => void heard.push(box.prop('checked')));
  // A native click ticks or unticks the box before listeners run, and cancelling it restores the
  // old state. The box must be in the document, where the capturing listener stops the click
  // before it reaches the handler above.
  box.readonly()[0]?.click();
  expect([box.prop('checked'), heard]).toEqual([true, []]);
  box.enable()[0]?.click();
  // Once enabled, the box is already unticked when "click" is heard, and "change" follows with the
  // same state.
  expect([box.prop('checked'), heard]).toEqual([false, [false, false]]);
});

test('an operation of every control in a part of the page', () => {
  const part = $('<div class="expandable-area"><i></i><b></b></div>');
  const [outer, inner] = [{ close: vi.fn() }, { close: vi.fn() }];
  part
    .data('expandablearea', outer)
    .find('i')
    .data({ dropdown: inner, text: 'close', host: part, close: 'no function' });
  const found = vi.fn();
  part.on('sift-close-complete', (_event, list) => found(list.length));
  // Only `dropdown` is found: strings and a jQuery object do not pass for controls, and the
  // control on the part itself is not one of its children.
  expect(part.closeChildren()).toHaveLength(1);
  expect(inner.close).toHaveBeenCalledOnce();
  expect(outer.close).not.toHaveBeenCalled();
  expect(found).toHaveBeenCalledWith(1);
});

test('a burst of calls ends in one', () => {
  vi.useFakeTimers();
  const [late, early] = [vi.fn(), vi.fn()];
  const [runLate, runEarly] = [debounce(late), debounce(early, 250, true)];
  for (const call of [1, 2, 3]) {
    runLate(call);
    runEarly(call);
    vi.advanceTimersByTime(100);
  }
  // The calls came at 0, 100 and 200 ms, and the clock stands at 300. The default wait of 250 ms
  // runs from the last call and ends at 450, hence 149 and then 1. The late one gets the last
  // argument, the early one the first.
  vi.advanceTimersByTime(149);
  expect(late).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(late.mock.calls).toEqual([[3]]);
  expect(early.mock.calls).toEqual([[1]]);
});

test('the body hears of each change of the breakpoint once', () => {
  const heard = vi.fn();
  $('body').on('breakpoint-change', (_event, change) => heard(change));
  const report = vi.spyOn(breakpoints, 'current').mockReturnValue('phone');
  breakpoints.compare();
  breakpoints.compare();
  report.mockReturnValue('tablet');
  breakpoints.compare();
  expect(heard.mock.calls.flat()).toEqual([
    { previous: '', current: 'phone' },
    { previous: 'phone', current: 'tablet' },
  ]);
  expect($('<i class="hidden-sm">').isHiddenAtBreakpoint()).toBe(false);
  expect($('<i class="hidden-md">').isHiddenAtBreakpoint()).toBe(true);
  // A width of exactly 767 already counts as above "phone-to-tablet". An unknown name is neither
  // above nor below.
  vi.stubGlobal('innerWidth', 767);
  expect(
    ['phone-to-tablet', 'desktop', 'watch'].map((name) => [
      breakpoints.isAbove(name),
      breakpoints.isBelow(name),
    ]),
  ).toEqual([
    [true, false],
    [false, true],
    [false, false],
  ]);
  // A phone whose page is wider than its screen while it loads.
  vi.stubGlobal('innerWidth', 900);
  vi.stubGlobal('matchMedia', (query: string) => ({ matches: query === '(width < 767px)' }));
  // The window's width of 900 would say no, but the media query decides.
  expect(breakpoints.isBelow('phone-to-tablet')).toBe(true);
  vi.unstubAllGlobals();
  report.mockRestore();
});

test('the active dialog lies on top, and the one that was opened before it follows', () => {
  const dialog = (id: string) => {
    const element = $('<div class="modal"><input><button></div>').appendTo('body');
    // The functions refer to `modal` itself, so their return types are written out: inferred, the
    // type of `modal` would depend on itself.
    const modal = {
      id,
      element,
      visible: true as boolean,
      active: false,
      isCancelled: false,
      settings: { overlayOpacity: 0.7 },
      get isFocused() {
        return !!element.find(document.activeElement as HTMLElement).length;
      },
      focusableElems: { first: element.find('input'), last: element.find('button') },
      setFocus: (which: 'first' | 'last'): unknown => modal.focusableElems[which].trigger('focus'),
      close: vi.fn((_destroy?: boolean, noRefresh?: boolean): void => {
        modal.visible = modal.active = false;
        if (!noRefresh) modalManager.refresh();
      }),
      destroy: (): void => modalManager.unregister(modal),
    } satisfies ModalInterface;
    element.data('modal', modal);
    modalManager.register(modal);
    // The second registration changes nothing, as the element is known already. A double entry
    // would shift the levels below.
    modalManager.register(modal);
    return modal;
  };
  const [a, b, c] = ['a', 'b', 'c'].map(dialog) as [
    ReturnType<typeof dialog>,
    ReturnType<typeof dialog>,
    ReturnType<typeof dialog>,
  ];
  const levels = () => [a, b, c].map(({ element }) => element.css('z-index'));
  modalManager.currentlyActive = b;
  // The place in the list is added to 1020 for the active dialog and to 920 for other visible
  // ones: 920 + 0, 1020 + 1, 920 + 2.
  expect(levels()).toEqual(['920', '1021', '922']);
  expect($('#jov-modal-root .overlay').css('background-color')).toBe('rgba(0, 0, 0, 0.7)');
  expect($('body').hasClass('modal-engaged')).toBe(true);

  const press = (target: JQuery | Document, key: string, shiftKey = false) => {
    const event = $.Event('keydown', { key, shiftKey });
    $(target as JQuery).trigger(event);
    return event.isDefaultPrevented();
  };
  expect(press(document, 'Tab')).toBe(true);
  expect(document.activeElement).toBe(b.focusableElems.first[0]);
  // From the first field Tab is left to the browser. Only at the edge, here backwards from the
  // first, does the manager take over.
  expect(press(document, 'Tab')).toBe(false);
  expect(press(document, 'Tab', true)).toBe(true);
  expect(document.activeElement).toBe(b.focusableElems.last[0]);

  // Activated in the order c, a, b. When b closes, a follows, although c was registered later.
  for (const each of [c, a, b]) modalManager.currentlyActive = each;
  b.close();
  expect(modalManager.currentlyActive).toBe(a);
  b.visible = true;
  modalManager.currentlyActive = b;

  // Escape closes the dialog around the pressed field, not the active one, so b stays active.
  press(a.element.find('input'), 'Escape');
  expect([a.visible, a.isCancelled, modalManager.currentlyActive]).toEqual([false, true, b]);
  // `closeLast` goes by registration: c is the last visible one, though b is active.
  modalManager.closeLast();
  expect([c.visible, c.isCancelled, modalManager.currentlyActive]).toEqual([false, false, b]);
  modalManager.closeAll(true);
  expect([
    b.isCancelled,
    $('body').hasClass('modal-engaged'),
    $('#jov-modal-root').attr('aria-hidden'),
  ]).toEqual([true, false, 'true']);
  modalManager.destroyAll();
  expect(modalManager.modals).toEqual([]);
  expect(() => modalManager.register({} as ModalInterface)).toThrow('is not a Modal API');
});

test('notifications close by id, the newest, or all', () => {
  const closed: string[] = [];
  const element = $('<div>');
  const add = (id: string) => {
    const notification: NotificationInterface = {
      element,
      settings: { id },
      // This does not unregister anything, so `closeAll` ends only because the manager does.
      close: () => closed.push(id),
      destroy: () => {},
    };
    notificationManager.register(notification);
    return notification;
  };
  const first = add('a');
  for (const id of ['b', 'c', 'd']) add(id);
  notificationManager.closeById('none');
  notificationManager.closeLatest();
  notificationManager.closeById('b');
  expect(closed).toEqual(['d', 'b']);
  // The four share one element. With a and c left, its data points to the oldest.
  expect(element.data('notification')).toBe(first);
  notificationManager.closeAll();
  expect(closed).toEqual(['d', 'b', 'c', 'a']);
});
