/*
 * Checks what `Control` promises to its subclasses and to the page, using two small controls
 * registered here. `Label` counts its builds and the events it hears, so a handler left over from
 * an earlier build shows up as a wrong number; `Dialog` covers elements that may carry several
 * controls of a kind. The tests create a control by plugin or by `new`, change or end it, and then
 * compare its counters, its settings and the host's markup.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { NotificationBadge } from '../overlays/notificationbadge/NotificationBadge';
import { renderLoop } from '../page/renderLoop';
import { Control, type ControlName, control, controlOf } from './Control';

/**
 * `deep` shows whether nested settings are merged; `old` plays an outdated name for `text`.
 */
const DEFAULTS = { text: 'none', deep: { a: 1, b: 2 }, old: undefined as string | undefined };

/**
 * Neither name is a member of `VoskControls`, hence the casts here and at the plugin calls.
 */
const NAME = 'sample' as ControlName;
const ALIAS = 'oldsample' as ControlName;

@control(NAME, DEFAULTS, { aliases: [ALIAS] })
class Label extends Control<typeof DEFAULTS> {
  builds = 0;
  ticks = 0;
  /**
   * `old` wins over `text` and is then cleared. If it stayed, it would also override every `text`
   * given later.
   */
  override settle(settings: typeof DEFAULTS) {
    const { old, ...rest } = settings;
    return { ...rest, old: undefined, text: old ?? settings.text };
  }
  override build() {
    this.builds++;
    const part = $('<i>', { text: this.settings.text }).appendTo(this.element);
    // Without this, each rebuild would leave one more `<i>` in the host.
    this.undo(() => part.remove());
  }
  /**
   * One source of each kind: a delegated event, a listener outside the element and a timer. Each
   * adds 1, so a full round makes 3.
   */
  override handleEvents() {
    this.on('click', 'i', () => this.ticks++);
    this.listen(document, 'keydown', () => this.ticks++);
    this.after(100, () => this.ticks++);
  }
}

@control('dialog' as ControlName, {} as never, { several: 'body' })
class Dialog extends Control {
  override build() {
    this.own($('<dialog>').appendTo(this.element));
  }
}

const labelOn = (host: JQuery) => controlOf(host, NAME) as unknown as Label;

afterEach(() => void $('body').empty());

// The second call goes through the alias, yet must reach the same instance: `a` stays 5 from the
// first call while `b` becomes 6, and the second build replaces the first `<i>`.
test('the plugin makes one control an element and updates it afterwards', () => {
  const host = $('<div>').appendTo('body');
  host[NAME]({ text: 'one', deep: { a: 5 } } as never);
  const label = labelOn(host);
  host[ALIAS]({ deep: { b: 6 } } as never);
  expect(labelOn(host)).toBe(label);
  expect(label.settings).toMatchObject({ text: 'one', deep: { a: 5, b: 6 } });
  expect(host.html()).toBe('<i>one</i>');
  expect(label.builds).toBe(2);
});

// A plain 'updated' must not let the unchanged attribute win back over 'set later'; a new
// attribute text does win.
test('markup counts again only when it has changed', () => {
  const host = $('<div data-options="{text: markup}">')[NAME]();
  expect(host.text()).toBe('markup');
  labelOn(host).updated({ old: 'set later' });
  expect(host.text()).toBe('set later');
  host.trigger('updated');
  expect(host.text()).toBe('set later');
  host.attr('data-options', '{text: changed}').trigger('updated');
  expect(host.text()).toBe('changed');
});

test('a rebuilt control hears each event once, a destroyed one none', () => {
  vi.useFakeTimers();
  const host = $('<div>').appendTo('body')[NAME]();
  const label = labelOn(host);
  // Three builds have now set up handlers and timers. Just the last round may count, giving 3;
  // with leftovers it would be 9.
  label.updated().updated();
  vi.advanceTimersByTime(100);
  host.find('i').trigger('click');
  $(document).trigger('keydown');
  expect(label.ticks).toBe(3);

  label.updated().destroy();
  vi.advanceTimersByTime(100);
  // The control's own `<i>` went with it, so a new one is needed to try the delegated click.
  host.append('<i>').children().trigger('click');
  $(document).trigger('keydown');
  host.trigger('updated');
  expect(label.ticks).toBe(3);
  expect(controlOf(host, NAME)).toBeUndefined();
  vi.useRealTimers();
});

test('handlers of a name end together, before the others; settings can change without a new build', () => {
  const host = $('<div>').appendTo('body')[NAME]();
  const label = labelOn(host);
  // One call covers two events under one name. Had `off` missed them, the two triggers would give
  // 1 + 10 + 10 = 21.
  label.listen(document, 'keydown.open keyup.open', () => (label.ticks += 10));
  label.off('.open');
  $(document).trigger('keydown').trigger('keyup');
  expect(label.ticks).toBe(1);

  // `merge` runs `settle`, so `old` arrives as `text`, but the markup still says 'none' and the
  // build count stays 1.
  label.merge({ old: 'later' });
  expect([label.settings.text, host.text(), label.builds]).toEqual(['later', 'none', 1]);
});

// The event bubbles from the `<i>` to the host, so the control has to tell its own 'updated' from
// one that began further in.
test('"updated" of a control inside does not reach the one around it', () => {
  const host = $('<div>').appendTo('body')[NAME]();
  host.find('i').trigger('updated');
  expect(labelOn(host).builds).toBe(1);
});

test('a question that bubbles can be refused; one for own handlers gives their answer', () => {
  const host = $('<div>').appendTo('body')[NAME]();
  const label = labelOn(host);
  expect(label.raise('open')).toBe(true);
  // The handler returns the extra argument, here false, which counts as a refusal.
  $('body').one('open', (_event, answer: boolean) => answer);
  expect(label.raise('open', false)).toBe(false);
  // If the question bubbled, this later answer would replace the one from the host.
  $('body').one('beforeopen', () => 'body');
  host.on('beforeopen', () => 'own');
  expect(label.ask('beforeopen')).toBe('own');
});

// The badge and the label share the button. Ending the badge must remove its own markup and leave
// the label with its one child.
test('a control can be made without its plugin, and more than one kind lives on an element', () => {
  const host = $('<button class="btn-secondary">')[NAME]();
  const badge = new NotificationBadge(host, { color: 'caution' });
  expect(controlOf(host, 'notificationbadge')).toBe(badge);
  badge.destroy();
  expect(labelOn(host).element[0]).toBe(host[0]);
  expect(host.children()).toHaveLength(1);
});

test('attributes, classes and styles go back to what the page had', () => {
  const markup = '<div class="a b" role="list" title="t"><p></p></div>';
  const host = $(markup)[NAME]({ attributes: { name: 'id', value: 'x' } } as never);
  const label = labelOn(host);
  // Null removes an attribute, false is written out as "false", and undefined leaves it alone.
  label.setAttr(host, { role: 'menu', title: null, 'aria-expanded': false, lang: undefined });
  // A second write to `role` must not make 'menu' the value to go back to; that remains 'list'.
  label.setAttr(host, { role: 'tree' });
  // The host had class `a` already and must keep it at the end, while the paragraph must lose
  // both.
  label.setClass(host.find('p').addBack(), 'a c');
  label.setClass(host, 'b', false);
  label.setStyle(host, { 'max-width': '20px' });
  label.mark(host.find('p'), 'part');
  expect(host.prop('outerHTML')).toBe(
    '<div class="a c" role="tree" aria-expanded="false" style="max-width: 20px;">' +
      '<p class="a c" id="x-part"></p><i>none</i></div>',
  );
  label.destroy();
  // Compared with freshly parsed markup, so even an empty `class` or `style` attribute left behind
  // would fail.
  expect(host[0]?.isEqualNode($(markup)[0] ?? null)).toBe(true);
});

test('a reset gives the first value back before the page writes the next one, unless it is refused', () => {
  vi.useFakeTimers();
  const form = $<HTMLFormElement>('<form><div></div></form>').appendTo('body');
  const host = form.find('div')[NAME]();
  labelOn(host).restoreAtReset('first', (first) => void host.text(first));
  const afterReset = () => {
    host.text('draft');
    form[0]?.reset();
    return host.text();
  };
  // The first reset is refused, so the draft stays; the second restores 'first' before `reset()`
  // returns.
  form.one('reset', (event) => event.preventDefault());
  expect([afterReset(), afterReset()]).toEqual(['draft', 'first']);
  // When the event is stopped at the form, the value comes back with a timer instead of at once.
  form.one('reset', (event) => event.stopPropagation());
  expect(afterReset()).toBe('draft');
  vi.advanceTimersByTime(1);
  expect(host.text()).toBe('first');
  // A form outside the page must still restore the value before `reset()` returns.
  form.detach();
  expect(afterReset()).toBe('first');
});

test("a control destroys the children that it made, once, and leaves the page's own", () => {
  const host = $('<div><b></b><b></b><b></b></div>')[NAME]();
  // Three cases: a child the label makes, one whose badge the page made first, and one that ends
  // before the label does.
  const [made, ofPage, early] = host.find('b');
  $(ofPage ?? []).notificationbadge();
  const label = labelOn(host);
  // On the page's badge this is an update: it turns to the warning colour, and is still there
  // after the label has gone.
  for (const each of [made, ofPage]) label.childControl(each, 'notificationbadge', { color: 'warning' });
  const destroy = vi.spyOn(label.own(new NotificationBadge(early)), 'destroy');
  // Ended early, this child must not be destroyed again with its owner, hence the single call
  // expected.
  controlOf(early, 'notificationbadge')?.destroy();
  label.destroy();
  expect(host.find('.notification-dot-warning').closest('b').get()).toEqual([ofPage]);
  expect(destroy).toHaveBeenCalledOnce();
});

test('a debounced call, a render-loop item and a ticket end with the control', () => {
  vi.useFakeTimers();
  const label = labelOn($('<div>')[NAME]());
  const ran = vi.fn();
  const later = label.debounced(50, ran);
  // Two calls within 50 ms become one run with the last argument, 2.
  later(1);
  later(2);
  vi.advanceTimersByTime(50);
  // Taking a new ticket makes the earlier one answer false.
  const [outdated, newest] = [label.ticket(), label.ticket()];
  expect([outdated(), newest()]).toEqual([false, true]);

  later(3);
  label.inLoop({ duration: 2, timeoutCallback: ran });
  // Teardown drops the waiting call with 3 and the loop item, and the newest ticket turns false
  // too.
  label.teardown();
  vi.advanceTimersByTime(200);
  expect([ran.mock.calls, renderLoop.items, newest()]).toEqual([[[2]], [], false]);
  vi.useRealTimers();
});

// jQuery's `trigger` also calls the element's method of the same name, so a plain 'remove' would
// take the host off the page.
test.each(['remove', 'select', 'focus', 'click'] as const)(
  'raising "%s" runs no method of the element',
  (type) => {
    const host = $<HTMLInputElement>('<input type="checkbox">').appendTo('body');
    const method = vi.spyOn(host[0] as HTMLInputElement, type);
    const heard: unknown[] = [];
    // `raise` hands the array over as one argument, where `trigger` would spread it; so both
    // handlers hear [1] and not 1.
    host[NAME]().on(type, (_event, extra) => heard.push(extra));
    $('body').one(type, ({ target }, extra) => heard.push(host.is(target) && extra));
    expect(labelOn(host).raise(type, [1])).toBe(true);
    expect(heard).toEqual([[1], [1]]);
    expect(method).not.toHaveBeenCalled();
  },
);

// On the host the second `new` replaces the first, for labels and dialogs alike. The body keeps
// both of its dialogs, since `Dialog` is registered with `several: 'body'`.
test('a second `new` ends the first control, except for dialogs on the body', () => {
  const host = $('<div>').appendTo('body');
  for (const text of ['one', 'two']) new Label(host, { text });
  for (const element of [host, host, $('body'), $('body')]) new Dialog(element);
  expect(host.html()).toBe('<i>two</i><dialog></dialog>');
  expect($('body > dialog')).toHaveLength(2);
});

// `updated` returns the jQuery set, so the new text can be read in the same chain.
test('the plugin `updated` refreshes the controls of an element, and the page tells the version', () => {
  const host = $('<div>')[NAME]().attr('data-options', '{text: changed}');
  expect(host.updated().text()).toBe('changed');
  expect($('html').attr('data-voskix-version')).toBe('4.85.0');
});
