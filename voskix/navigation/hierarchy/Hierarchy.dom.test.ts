/*
 * Exercises the chart through its public methods and the events it raises on its host. `team`
 * supplies a small tree of records, and `chartOf` draws it through a shared template and returns
 * helpers that press leaves and list their ids. Presses are simulated as mouse or keyboard events,
 * and what the chart reports is compared with the state of its markup. Where a page would have to
 * answer, by loading children or drawing another root, the test's own "selected" handler does so.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import type { Given } from '../../core/settings';
import '../../locale/english';
import '../../page/findComponents';
import { Hierarchy, type HierarchySettings, type LeafRecord, type Selection } from './Hierarchy';

// Destroys the controls before emptying the body. The template goes too, so the next `chartOf`
// adds it again.
afterEach(() => void $('body').destroy().empty());

/**
 * The triple braces put `note` in as markup, which the cleaning check needs; the double ones
 * escape their values.
 */
const TEMPLATE = `<div class="leaf {{colorClass}}" id="{{id}}">{{{note}}}
  <button class="btn-actions" id="btn-{{id}}"></button><ul class="popupmenu"></ul>
  <button class="btn">${createIcon('caret-up')}</button></div>`;
/**
 * `more` is spread last into the first child and may replace even its id. The record "lazy" has
 * neither children nor `isLeaf`, which makes it a branch still to be loaded.
 */
const team = (more: LeafRecord = {}): LeafRecord => ({
  id: 'root',
  children: [
    { id: 'a', isLeaf: true, ...more },
    { id: 'b', children: [{ id: 'b1', children: [{ id: 'b2', children: [{ id: 'b3', isLeaf: true }] }] }] },
    { id: 'lazy' },
  ],
});

function chartOf(root: LeafRecord, settings?: Given<HierarchySettings>) {
  if (!$('#leaf').length) $('<script type="text/html" id="leaf">').text(TEMPLATE).appendTo('body');
  const host = $('<div>').appendTo('body');
  const heard: Selection[] = [];
  host.on('selected', (_event, selection: Selection) => void heard.push(selection));
  const chart = new Hierarchy(host, { templateId: 'leaf', dataset: [root], ...settings });
  const ids = (selector: string) => [...host.find(selector)].map(({ id }) => id).join(' ');
  // Sends mouseup and, for the main button alone, a click. It returns the latest selection, so a
  // press that reports nothing returns the one before it.
  const press = (selector: string, button = 0) => {
    const target = host.find(selector).first().trigger($.Event('mouseup', { button }));
    if (!button) target[0]?.click();
    return heard.at(-1);
  };
  return { chart, host, heard, ids, press };
}

// With renderSubLevel the childless records "a" and "lazy" stand in the top row and "b" with its
// descendants below; without it, all are in the sub level.
test.each([
  [true, 'a lazy', 'b b1 b2 b3'],
  [false, '', 'a b b1 b2 b3 lazy'],
])('with renderSubLevel %s each record is drawn once, in its own chart', (renderSubLevel, top, sub) => {
  // Both charts are on one page with the same record ids, so a lookup by id across the page would
  // mix up their leaves.
  for (const { ids } of [chartOf(team(), { renderSubLevel }), chartOf(team(), { renderSubLevel })])
    expect([ids('.top-level .leaf'), ids('.sub-level .leaf')]).toEqual([top, sub]);
});

test('the legend colours the leaves, and child leaves are cleaned', () => {
  const legend = [...'uvwxyz'].map((value) => ({ label: value, value }));
  const { host, ids } = chartOf(
    { ...team({ trade: 'v', note: '<img src="x" onerror="run()">' }), trade: '' },
    { legend, legendKey: 'trade' },
  );
  // Six legend entries fill lists of four, which gives one of four and one of two.
  expect([...host.find('legend ul')].map((list) => list.textContent)).toEqual(['uvwx', 'yz']);
  // The trade "v" of "a" matches a legend entry and brings its colour; the root's empty trade
  // matches none and gets the default class.
  expect([ids('.leaf.turquoise02'), ids('.default-color')]).toEqual(['a', 'root']);
  // The image from `note` stays in the leaf, but its event attribute is gone.
  expect([host.find('img').length, host.find('[onerror]').length]).toEqual([1, 0]);
});

test('a branch that the data give as closed is closed, and opens by its button', () => {
  const closed = () => ({ id: 'root', children: [{ id: 'a', isExpanded: false, children: [{ id: 'b' }] }] });
  const { host, press } = chartOf(closed());
  const state = () => [host.find('#a + ul').is('.is-closed'), host.find('#a .btn').attr('aria-expanded')];
  const first = state();
  press('#a .btn');
  expect([first, state()]).toEqual([
    [true, 'false'],
    [false, 'true'],
  ]);
  // With paging its button leads to a page of its own.
  expect(chartOf(closed(), { layout: 'paging' }).host.find('#a .btn-expand').length).toBe(1);
});

test('each press is reported before its branch moves, and each move once', () => {
  const { host, press } = chartOf(team());
  const heard: unknown[] = [];
  // A "selected" event carries an `eventType`; "expanded" and "collapsed" carry the record, which
  // has none, so the event's own name is noted.
  host.on('selected expanded collapsed', ({ type }, { eventType }) => void heard.push(eventType ?? type));
  // The branch starts open, so three presses collapse, expand and collapse it, with two entries
  // for each press.
  for (let count = 0; count < 3; count++) press('#b .btn');
  press('#b', 2);
  expect(heard).toEqual([
    'collapse',
    'collapsed',
    'expand',
    'expanded',
    'collapse',
    'collapsed',
    'rightClick',
  ]);
  // The right click was reported but left the branch closed, as the third press had put it.
  expect(host.find('#b').next().is('.is-closed')).toBe(true);
});

// The handler adds the children while the press is still being reported, before the branch moves.
// The expansion that follows has to leave the new list open.
test.each([
  ['the mouse', (leaf: JQuery) => leaf.find('.btn').trigger('mouseup').trigger('click')],
  [
    'Enter',
    (leaf: JQuery) => {
      for (const type of ['keydown', 'keypress'])
        leaf[0]?.dispatchEvent(new KeyboardEvent(type, { key: 'Enter', bubbles: true }));
    },
  ],
])('children that the page adds at once when asked by %s stay in sight', (_way, open) => {
  const { chart, host, ids } = chartOf(team());
  host.on('selected', (_event, { id = '', data, allowLazyLoad }: Selection) => {
    if (allowLazyLoad) chart.add(id, data, [{ id: 'new', isLeaf: true }]);
  });
  open(host.find('#lazy'));
  expect(ids('#lazy + ul:not(.is-closed) .leaf')).toBe('new');
  expect(host.find('#lazy .btn').attr('aria-expanded')).toBe('true');
});

// While no list exists under the leaf, `expand` does not mark the branch as open. The next press
// is therefore "expand" again, with lazy loading still allowed.
test('a press asks again for children that have not come, and closes the branch once they have', () => {
  const { chart, host, press } = chartOf(team());
  const toggle = () => {
    const { eventType, allowLazyLoad } = press('#lazy .btn') ?? {};
    return [eventType, allowLazyLoad, host.find('#lazy .btn').attr('aria-expanded')];
  };
  expect([toggle(), toggle()]).toEqual(Array(2).fill(['expand', true, 'false']));
  chart.add('lazy', { id: 'lazy' }, [{ id: 'new', isLeaf: true }]);
  expect(host.find('#lazy .btn').attr('aria-expanded')).toBe('true');
  // Now the branch is open, so the press means "collapse", for which `allowLazyLoad` is false.
  expect(toggle()).toEqual(['collapse', false, 'false']);
});

test('`data` grafts children into the dataset', () => {
  const { chart } = chartOf(team());
  const { dataset } = chart.settings;
  // A single record is accepted in place of a list, and "a" stops being a leaf once it has a
  // child.
  expect(chart.data('a', dataset, { id: 'only' }, { insert: true })).toEqual({
    id: 'a',
    isExpanded: true,
    children: [{ id: 'only' }],
  });
  // `toBe` demands the very record in the dataset, not a copy of it. An id that is not found gives
  // undefined.
  expect(chart.data('lazy', dataset, [{ id: 'new' }])).toBe(dataset[0]?.children?.[2]);
  expect(chart.data('nobody', dataset, [])).toBeUndefined();
});

test("a submenu reports its parent's action, a disabled item nothing, and loaded actions replace the old", async () => {
  // Both kinds of quote in `data` check that it survives being written to an attribute as JSON and
  // read back.
  const actions = [
    { value: 'Move', data: { to: 'it\'s "there"' }, menu: [{ value: 'Up' }] },
    { value: 'Call', disabled: true },
  ];
  const { chart, host, heard, press } = chartOf(team({ menu: { actions } }));
  // The presses below need the button's popup menu, so its control is awaited first.
  await vi.waitFor(() => expect(controlOf(host.find('#btn-a'), 'popupmenu')).toBeDefined());
  const opening = press('#btn-a');
  // Getting the same selection object back proves that the disabled item reported nothing.
  expect(press('[data-disabled="true"] a')).toBe(opening);
  expect(press('.submenu li a')).toMatchObject({ eventType: 'action', actionReference: actions[0]?.data });
  // The first selection came from the actions button, and its target leads `updateActions` to the
  // right leaf.
  chart.updateActions(heard[0] as Selection, [{ value: 'Print' }]);
  expect(host.find('.popupmenu.is-open').text()).toBe('Print');
});

test('the paging layout leads forward, back, and forward again', () => {
  const { chart, host, ids, press } = chartOf(team(), { layout: 'paging' });
  // Plays the page's part: forward draws the pressed record as the new root, and back draws the
  // dataset that its record keeps as parent.
  host.on('selected', (_event, { data, isForwardEvent }: Selection) => {
    chart.updated({ ...chart.settings, dataset: isForwardEvent ? [data] : data.parentDataSet });
  });
  // The path is root, b, b1, b, root, b. The last selector skips a hidden toggle, so the way
  // forward must be visible again after going back.
  const roots = ['#b .btn', '#b1 .btn', '.btn-back', '.btn-back', '#b .btn:not(.btn-hidden)'].map(
    (selector) => {
      press(selector);
      return ids('.root');
    },
  );
  expect(roots).toEqual(['b', 'b1', 'b', 'root', 'b']);
});

test('the stacked layout draws the path once, however often it is drawn', () => {
  const root = { ancestorPath: [{ id: 'top' }], centeredNode: { id: 'mid' }, children: [{ id: 'low' }] };
  const { chart, ids, press } = chartOf(root, { layout: 'stacked' });
  // Drawing a second time must not add the ancestors again; the centred node counts as the last of
  // them.
  chart.updated();
  expect([ids('.ancestor'), ids('.is-selected')]).toEqual(['top mid', 'mid']);
  expect(press('#top .btn')?.eventType).toBe('back');
});

test('without data it shows the empty message, until there is some', () => {
  const { chart, host } = chartOf(team(), { dataset: [] });
  expect(host.text()).toBe('No Data Available');
  chart.reload({ templateId: 'leaf', dataset: [team()] });
  expect([host.hasClass('empty-message'), host.find('.root').length]).toEqual([false, 1]);
});

// The leaf is found by its class, because its element has lost the id "title"; the id reported has
// to come from the record.
test('a leaf reports its id, also one that cleaning takes off its element', () => {
  const { press } = chartOf(team({ id: 'title' }));
  expect(press('.sub-level .leaf')?.id).toBe('title');
});
