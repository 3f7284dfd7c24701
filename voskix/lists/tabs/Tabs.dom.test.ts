/*
 * Drives tab sets through their methods, settings and events, and checks labels, shown panel,
 * focus and the order of events. A set is drawn from short names, to which a class may be joined,
 * or from the example's markup where a dropdown tab is needed. Many tests hold back an answer,
 * from `beforeActivate` or from a panel source, and give it later or in another order, to show
 * that a late answer does not undo a newer choice. Those that change the address or replace
 * `$.ajax` put it back when they finish.
 */
import $ from 'jquery';
import { expect, onTestFinished, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import { DatePicker } from '../../dates/datepicker/DatePicker';
import { SAMPLE_DATA } from '../../examples/Example';
import { ApplicationMenu } from '../../navigation/applicationmenu/ApplicationMenu';
import { setIconOnParent } from '../../validation/parentMarks';
import '../../validation/plugins';
import type { PanelSource } from './settings';
import { Tabs } from './Tabs';
import example from './Tabs.example';
import { draw, drawTabs, shownPanel, tabsMarkup, textsOf } from './testing/drawTabs';

/**
 * Reads the items of the list itself: the application menu's trigger is among them, while
 * `anchors` also holds the entries of dropdown menus.
 */
const labels = (tabs: Tabs): string[] => textsOf(tabs.tablist.children());
/**
 * The returned array goes on filling, so a test calls this just before the action it watches.
 * `void` keeps the number that `push` returns from becoming the event's result.
 */
function hear(tabs: Tabs, events: string): string[] {
  const heard: string[] = [];
  tabs.element.on(events, (event) => void heard.push(event.type));
  return heard;
}

test('activates a tab, says so in order, and keeps it through `updated`', async () => {
  const tabs = drawTabs(['a', 'b.is-selected', 'c']);
  expect(shownPanel(tabs)).toBe('b');
  const heard = hear(tabs, 'beforeactivated activated');
  const after: string[] = [];
  tabs.element.on('afteractivated', (_event, anchor: JQuery) => void after.push(anchor.text()));
  // The set stops "activated" at its own element, so that a set around it does not take the event
  // for its own. "outside" must therefore never be heard.
  tabs.element.parent().on('activated', () => void heard.push('outside'));
  tabs.getAnchor('c').trigger($.Event('mousedown', { button: 0 }));
  // "afteractivated" comes 150 ms after the activation, so it has to be waited for.
  await vi.waitFor(() => expect(after).toContain('c'));
  tabs.updated();
  expect(heard).toEqual(['beforeactivated', 'activated']);
  expect(shownPanel(tabs)).toBe('c');
  expect(
    textsOf(tabs.element.find('.is-selected > [aria-selected="true"][tabindex="0"][aria-controls="c"]')),
  ).toEqual(['c']);
});

test('a listener can refuse an activation, and `beforeActivate` put it off', () => {
  const tabs = drawTabs(['a', 'b']);
  // `one` refuses a single time, so the next activation gets as far as `beforeActivate`.
  tabs.element.one('beforeactivated', () => false);
  expect(tabs.activate('#b')).toBe(false);
  // Keeps the callback that the setting receives. Until it is called, the old panel stays.
  let goOn = (): unknown => undefined;
  tabs.settings.beforeActivate = (_selected, _target, proceed) => {
    goOn = proceed;
  };
  tabs.activate('#b');
  expect(shownPanel(tabs)).toBe('a');
  goOn();
  expect(shownPanel(tabs)).toBe('b');
});

test('an answer that comes after another choice takes nothing from it', () => {
  const answers: (() => unknown)[] = [];
  const tabs = drawTabs(['a', 'b', 'c']);
  tabs.settings.beforeActivate = (_selected, _target, proceed) => void answers.push(proceed);
  tabs.activate('#b');
  tabs.activate('#c');
  // In reverse, c is answered first and b after it. The answer for b is out of date by then and
  // must change nothing.
  for (const answer of answers.reverse()) answer();
  expect(shownPanel(tabs)).toBe('c');

  const loaded: ((markup: string) => unknown)[] = [];
  const source: PanelSource = (respond) => void loaded.push(respond);
  const lazy = drawTabs(['d', 'e', 'f'], { source, lazyLoad: true });
  lazy.getPanel('e').remove();
  // The panel has to leave the set's own collection as well as the page; only then does the set
  // ask the source for it.
  lazy.panels = lazy.panels.not('#e');
  lazy.activate('#e');
  lazy.activate('#f');
  // The only request is the one for e, since f still has its panel. The late content is kept in
  // e's panel, but f stays in front.
  loaded[0]?.('late');
  expect([shownPanel(lazy), lazy.getPanel('e').text()]).toEqual(['f', 'late']);
});

test.each([
  ['field', '<input>'],
  ['cell', '<table role="grid"><tr><td role="gridcell" tabindex="0">'],
])('a tab that the page closes takes no focus from the %s in which somebody is at work', (_name, content) => {
  const tabs = drawTabs(['a', 'b', 'c']);
  const [field] = tabs.getPanel('a').html(content).find('input, td');
  field?.focus();
  // Tab b is not the active one, so closing it must leave the focus in the panel of a. Closing a
  // takes the field away with its panel, and only then does the focus go to the next active tab.
  tabs.remove('b');
  expect(document.activeElement).toBe(field);
  tabs.remove('a');
  expect(document.activeElement).toBe(tabs.getAnchor('c')[0]);
});

test('adds tabs after the trigger, as text, and activates only the first or one that asks', () => {
  const tabs = drawTabs([], { appMenuTrigger: true }, 'module-tabs');
  // The id may come with or without "#". Index 0 means the first place after the trigger, so B
  // stands between Menu and A. A is active as the first tab of an empty set, and B does not take
  // that from it.
  tabs.add('#a', { name: '<b>A</b>' }).add('b', { name: 'B', content: '<img src="x" onerror="run()">' }, 0);
  expect([labels(tabs), shownPanel(tabs)]).toEqual([['Menu', 'B', '<b>A</b>'], 'a']);
  expect(tabs.getPanel('b').html()).toBe('<img src="x">');
  // The same by an event, with the arguments of `add`. An index of 99 is past the end and appends,
  // and content that begins with "#" but is no selector is taken as text.
  tabs.element.trigger('add', ['c', { name: 'C', content: '#4 is worn', doActivate: true }, 99] as never);
  expect([labels(tabs).at(-1), shownPanel(tabs), tabs.getPanel('c').text()]).toEqual([
    'C',
    'c',
    '#4 is worn',
  ]);
});

test('the add button counts its tabs, and a listener can change them', () => {
  const tabs = drawTabs(['a'], { addTabButton: true });
  tabs.addTabButton.trigger('click');
  // The second tab uses up number 1 although the listener gives it another id, so the third is
  // number 2.
  tabs.element.one('before-tab-added', () => ({ newId: 'own', settings: { name: 'Own' }, newIndex: 0 }));
  expect(tabs.handleAddButton().attr('href')).toBe('#own');
  expect(tabs.handleAddButton().attr('href')).toBe('#new-tab-2');
  expect(labels(tabs)).toEqual(['Own', 'a', 'New Tab 0', 'New Tab 2']);
});

// The cases are: the last tab gives way to the one before it; the first to the next that is not
// disabled; a tab that is not active changes nothing; and the only tab leaves no panel shown.
test.each([
  [['a', 'b', 'c.is-selected'], 'c', 'b'],
  [['a.is-selected', 'b.is-disabled', 'c'], 'a', 'c'],
  [['a', 'b', 'c.is-selected'], 'b', 'c'],
  [['a'], 'a', ''],
])('of %j, removing %s shows "%s"', (given, id, shown) => {
  const tabs = drawTabs(given);
  tabs.element.one('beforeclose', () => false);
  // The first call is refused by the listener, the second finds no such tab. Both return false,
  // and the tab is still there to be removed below.
  expect([tabs.remove(id), tabs.remove('unknown')]).toEqual([false, false]);
  const heard = hear(tabs, 'close afterclose');
  const destroy = vi.fn();
  // Stands for a control on a field in the panel. Removing the tab must destroy it, exactly once,
  // or its listeners would outlive the field.
  $(`#${id} input`).data('field', { destroy });
  tabs.remove(id);
  expect([shownPanel(tabs), $(`#${id}`).length, heard]).toEqual([shown, 0, ['close', 'afterclose']]);
  expect(destroy).toHaveBeenCalledOnce();
});

test('a dropdown tab is selected for the tabs of its menu, and goes with the last of them', async () => {
  const tabs = new Tabs(
    draw(example.draw(SAMPLE_DATA) as string)
      .children()
      .first(),
  );
  tabs.activate('#job-meters');
  expect(textsOf(tabs.tablist.children('.is-selected'))).toEqual(['Reports']);
  const menu = controlOf(tabs.tablist.children('.is-selected'), 'popupmenu');
  menu?.open();
  // Starting the set again while a dropdown menu is open must not close that menu.
  tabs.startAgain();
  expect(menu?.isOpen).toBe(true);
  menu?.close();
  tabs.remove('job-meters');
  expect(shownPanel(tabs)).toBe('job-time');
  // Time was the last entry, so Reports goes too. The selection passes the disabled Costs and
  // lands on Material.
  tabs.remove('job-time');
  await vi.waitFor(() => expect(labels(tabs)).not.toContain('Reports'));
  expect([shownPanel(tabs), $('.dropdown-tab').length]).toEqual(['job-material', 0]);
});

test('loads a missing panel from the source, cleaned, unless its tab has gone', () => {
  const answers: Parameters<PanelSource>[0][] = [];
  const tabs = drawTabs(['a', 'b', 'c'], { source: (respond) => answers.push(respond) });
  $('#b, #c').remove();
  // Lets the set notice that two panels are gone, so that choosing their tabs calls the source.
  tabs.updated();
  const heard = hear(tabs, 'complete requestend');
  const busy: string[] = [];
  tabs.container.on('start complete', ({ type }) => void busy.push(type));
  tabs.activate('#c');
  tabs.activate('#b');
  expect(shownPanel(tabs)).toBe('a');
  // The tab goes while its panel is still being loaded. Its answer must not bring a panel back,
  // though the busy state of the container still has to end.
  tabs.remove('c');
  for (const respond of answers) respond('<p onclick="run()">Loaded</p>');
  expect([shownPanel(tabs), $('#b').html(), $('#c').length]).toEqual(['b', '<p>Loaded</p>', 0]);
  // The container starts and completes twice, once for each request; the set itself reports only
  // the panel that was used.
  expect([heard, busy]).toEqual([
    ['complete', 'requestend'],
    ['start', 'start', 'complete', 'complete'],
  ]);
});

test('a tab with an address requests it, and then names its new panel', () => {
  const tabs = drawTabs(['a', 'b'], { ajaxOptions: { cache: false, url: 'other' } });
  // The request is already resolved, so the test can look at the result without waiting.
  const ajax = vi.spyOn($, 'ajax').mockReturnValue($.Deferred().resolve('Manual') as never);
  onTestFinished(() => ajax.mockRestore());
  const anchor = tabs.getAnchor('b').attr('href', '/manual.html');
  tabs.activate('/manual.html', anchor);
  // The tab's own address wins over the `url` in the options, while `cache` is passed on.
  expect(ajax).toHaveBeenCalledWith({ dataType: 'html', cache: false, url: '/manual.html' });
  expect([anchor.attr('href'), tabs.panels.filter('.is-visible').text()]).toEqual([
    `#${shownPanel(tabs)}`,
    'Manual',
  ]);
});

test('`enable` gives back the states from before `disable`, also after two of them', () => {
  const tabs = drawTabs(['a', 'b', 'c.is-disabled', 'd']);
  // These states exist before `disable`: the field of b is disabled, the tab c is disabled, and
  // the field of d is read-only.
  $('[name=b]').prop('disabled', true);
  $('[name=d]').prop('readOnly', true);
  const disabled = () => [
    textsOf(tabs.tablist.children('.is-disabled')).join(''),
    $('input:disabled').length,
  ];
  tabs.disable(true);
  // With `true` the active tab a is spared, so three fields are disabled and the set does not
  // count as disabled.
  expect([...disabled(), tabs.isDisabled()]).toEqual(['bcd', 3, false]);
  tabs.disable();
  expect([...disabled(), tabs.isDisabled()]).toEqual(['abcd', 4, true]);
  tabs.enable();
  // The second `disable` must not record what the first has done as the earlier state, or b and d
  // would stay disabled here.
  expect([...disabled(), $('[name=d]').prop('readOnly')]).toEqual(['c', 1, true]);
});

test('renames behind the count, and moves the selection off a tab', () => {
  const tabs = drawTabs(['a', 'b.hidden', 'c.is-selected'], { tabCounts: true });
  tabs.rename('a', '<i>Parts');
  // Tab b is hidden and is passed over, so the selection goes from c to a. The new name is shown
  // as text, markup included.
  tabs.activateAdjacentTab('c');
  expect([labels(tabs)[0], shownPanel(tabs)]).toEqual(['0 <i>Parts', 'a']);
});

test("follows the page's hash, and writes it", () => {
  onTestFinished(() => history.replaceState(null, '', location.pathname));
  // `replaceState` fires no "hashchange", which is why the test triggers that event itself further
  // down.
  history.replaceState(null, '', '#b');
  const tabs = drawTabs(['a', 'b', 'c'], { changeTabOnHashChange: true });
  expect(shownPanel(tabs)).toBe('b');
  tabs.select('#c');
  expect(location.hash).toBe('#c');
  let goOn = (): unknown => undefined;
  tabs.settings.beforeActivate = (_selected, _target, proceed) => {
    goOn = proceed;
  };
  tabs.getAnchor('b').trigger($.Event('mousedown', { button: 0 }));
  // While the answer is awaited the old hash stays. It is written only when the tab is really
  // activated.
  expect(location.hash).toBe('#c');
  goOn();
  expect(location.hash).toBe('#b');
  tabs.settings.beforeActivate = undefined;
  history.replaceState(null, '', '#a');
  $(window).trigger('hashchange');
  expect(shownPanel(tabs)).toBe('a');
  history.replaceState(null, '', '#'); // a link to the top of the page
  $(window).trigger('hashchange');
  expect(shownPanel(tabs)).toBe('a');
  history.replaceState(null, '', location.pathname);
  $(window).trigger('hashchange');
  // Without a hash the set returns to the tab it began with. That is b, because of the hash at the
  // start, and not the first in the list.
  expect(shownPanel(tabs)).toBe('b');
});

// A browser that scrolls sends either a "touchcancel" or a "touchend" that can no longer be
// cancelled. Neither is a tap.
test.each([
  new Event('touchcancel', { bubbles: true }),
  new Event('touchend', { bubbles: true, cancelable: false }),
])('a finger that scrolls the more menu from a close icon closes no tab ($type)', (end) => {
  const tabs = drawTabs(['a', 'b']);
  tabs.add('form', { name: 'Form', isDismissible: true });
  tabs.buildPopupMenu();
  const [icon] = $('#tab-container-popupmenu .close');
  for (const event of [new Event('touchstart', { bubbles: true }), end]) icon?.dispatchEvent(event);
  expect(labels(tabs)).toEqual(['a', 'b', 'Form']);
  icon?.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  expect(labels(tabs)).toEqual(['a', 'b']);
});

test('a count that the page has written outlives `updated`', () => {
  const tabs = drawTabs(['a', 'b'], { tabCounts: true });
  tabs.getAnchor('b').children('.count').text('7 ');
  expect(labels(tabs.updated())).toEqual(['0 a', '7 b']);
});

test('a tab in the menu of a dropdown tab is selected together with that tab', () => {
  const tabs = new Tabs(
    draw(String(example.draw(SAMPLE_DATA)))
      .children()
      .first(),
  );
  tabs.activate('#job-time');
  let selected = $();
  tabs.settings.beforeActivate = (items, _target, proceed) => {
    selected = items;
    return proceed(true);
  };
  tabs.activate('#job-order');
  // The setting receives the items that are about to lose the selection: the dropdown tab and its
  // entry.
  expect(textsOf(selected.children('a'))).toEqual(['Reports', 'Time']);
  expect(textsOf(tabs.anchors.parent('.is-selected'))).toEqual(['Order']);
});

test.each(['before', 'after'])(
  'an application menu that starts %s the set has its trigger tab once',
  (when) => {
    const stage = draw(
      `<nav id="application-menu"><div class="accordion"></div></nav>${tabsMarkup(['a'], 'module-tabs')}`,
    );
    const startMenu = (): ApplicationMenu => new ApplicationMenu(stage.children('nav'));
    // A menu that starts early finds no trigger yet, so the set has to make its tab known; one
    // that starts later finds it in the page.
    const early = when === 'before' ? startMenu() : undefined;
    const tabs = new Tabs(stage.children('.tab-container'), { appMenuTrigger: true });
    const menu = early ?? startMenu();
    const trigger = (): HTMLElement[] => stage.find('.application-menu-trigger > a').get();
    expect(menu.triggers.get()).toEqual(trigger());
    tabs.updated();
    expect(menu.triggers.get()).toEqual(trigger());
    tabs.destroy();
    expect(menu.hasTriggers()).toBe(false);
  },
);

test('a message in a panel of a dropdown tab marks its entry and that tab, and a red tag none', () => {
  const tabs = new Tabs(
    draw(String(example.draw(SAMPLE_DATA)))
      .children()
      .first(),
  );
  const field = $('<input>').appendTo(tabs.getPanel('#job-time')).after('<i class="tag error">');
  setIconOnParent(field, 'error');
  expect(tabs.element.find('.is-error')).toHaveLength(0);
  // Only the class on the field itself makes this a message; the tag beside it had the same class
  // and marked nothing.
  setIconOnParent(field.addClass('error'), 'error');
  expect(textsOf(tabs.tablist.children('.is-error').children('a'))).toEqual(['Reports']);
  expect(textsOf(tabs.anchors.filter('.is-error'))).toEqual(['Time']);
});

test('the mark of a message leaves a tab with the form that it was in', async () => {
  const tabs = drawTabs(['a', 'b']);
  const form = $('<form><input class="error"></form>').appendTo(tabs.getPanel('#a')).validate();
  const marked = () => textsOf(tabs.tablist.children('.is-error'));
  setIconOnParent(form.children(), 'error');
  expect(marked()).toEqual(['a']);
  form.destroy().remove();
  // The mark is taken off in a microtask after the form has gone, so the test lets one pass.
  await Promise.resolve();
  expect(marked()).toEqual([]);
});

test("a field that starts again marks no tab for the page's own text", async () => {
  const tabs = drawTabs(['a', 'b']);
  // The paragraph has the class of a message but belongs to the page, so restarting the field
  // beside it must not mark the tab.
  const field = $('<input>').appendTo(tabs.getPanel('#a').append('<p class="error">No answer yet</p>'));
  new DatePicker(field).startAgain();
  await Promise.resolve();
  expect(tabs.tablist.children('.is-error')).toHaveLength(0);
});
