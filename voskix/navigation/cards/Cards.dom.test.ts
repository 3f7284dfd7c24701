/*
 * Checks what cards do apart from scrolling: filling from a template, selection, the expanding
 * pane, the folding of buttons into a menu, and the detail view. Most tests build their markup in
 * the body, start the control and drive it by clicks. They then read the classes, attributes and
 * events that result. The body is destroyed and emptied after each test, and stubbed globals are
 * restored.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import '../../locale/english';
import '../../page/findComponents';
import { Cards } from './Cards';

afterEach(() => {
  $('body').destroy().empty();
  vi.unstubAllGlobals();
});
const TEMPLATE = '{{#dataset}}<div class="card"><div class="card-content">{{.}}</div></div>{{/dataset}}';
const texts = (elements: JQuery) => [...elements].map((each) => each.textContent);

test('the attributes name a template and a dataset of the page', () => {
  vi.stubGlobal('jobs', ['Pump', '<b>Boiler']);
  $('<script type="text/html" id="job">').text(TEMPLATE).appendTo('body');
  // Both the attribute and the settings give a dataset, and the one named by the attribute wins.
  // Its markup arrives as text, not as an element.
  const host = $('<div data-tmpl="job" data-dataset="jobs">')
    .appendTo('body')
    .cards({ dataset: ['Other'] });
  expect(texts(host.children())).toEqual(['Pump', '<b>Boiler']);
});

// The clicks go to cards 0, 1 and 1. In single mode the second click replaces the first choice,
// and the third clears it. In multiple mode the second adds to it, and the third leaves one.
test.each([
  ['single', ['selected 1', 'selected 1', 'deselected 0'], 0],
  ['multiple', ['selected 1', 'selected 2', 'deselect 1'], 1],
] as const)('%s selection follows the clicks', async (selectable, events, left) => {
  const host = $('<div>')
    .appendTo('body')
    .cards({ selectable, template: TEMPLATE, dataset: ['Pump', 'Boiler'] });
  const heard: string[] = [];
  host.on(
    'selected deselected',
    (_event, { action, selectedRows }) => void heard.push(`${action} ${selectedRows.length}`),
  );
  // The last of the content and its inputs is the checkbox where there is one, and otherwise the
  // content itself.
  for (const index of [0, 1, 1])
    host.find('.card-content').eq(index).find('input').addBack().last()[0]?.click();
  await vi.waitFor(() => expect(heard).toEqual(events));
  expect([host.find('.is-selected').length, host.find(':checked').length]).toEqual([left, left]);
});

test('the header opens the pane unless that is refused, and its buttons do not', () => {
  const card = $(`<div class="card"><div class="card-header">Site <button class="own">Edit</button></div>
    <div class="card-pane">Quay 4</div></div>`)
    .appendTo('body')
    .cards({ expandableHeader: true });
  const heard: string[] = [];
  card.on('expand afterexpand collapse aftercollapse', ({ type }) => void heard.push(type));
  const state = () => [
    card.find('[aria-expanded]').attr('aria-expanded'),
    card.find('.card-pane').css('display'),
  ];
  expect(card.find('.card-pane').attr('id')).toBe('expandable-card-0-content');

  card.find('.own').trigger('click');
  // The refusal holds for one click, so the click on the expander below can open the pane.
  card
    .one('beforeexpand', () => false)
    .find('.card-header')
    .trigger('click');
  expect(state()).toEqual(['false', 'none']);
  card.find('.card-expander').trigger('click');
  expect(state()).toEqual(['true', 'block']);
  card.find('.card-header').trigger('click');
  // Just these four, so neither the click on the card's own button nor the refused one raised an
  // event recorded here.
  expect(heard).toEqual(['expand', 'afterexpand', 'collapse', 'aftercollapse']);
});

/** A card with a button for each letter: "i" is an icon button, "t" one with a text. */
function cardWith(kinds: string, width: number): Cards {
  // The text is the letter and the position: "ti" gives "t0" and "i1", by which the tables below
  // name the buttons.
  const buttons = [...kinds].map(
    (kind, at) => `<button class="${kind === 'i' ? 'btn-icon' : 'btn'}">${kind}${at}</button>`,
  );
  const card = $(`<div class="card"><div class="card-buttonset">${buttons.join('')}</div></div>`);
  // With border-box the given width is that of the whole card, padding and border included.
  $('<li>')
    .append(card.css({ 'box-sizing': 'border-box', width }))
    .appendTo('body');
  return new Cards(card);
}

// The limit lies between 360 and 361 pixels: at 361 the first three of four buttons stay and the
// fourth folds, while at 360 even two buttons both go into the menu.
test.each([
  ['iiii', 361, ['i3']],
  ['tt', 361, []],
  ['tiii', 361, ['i3']],
  ['ti', 360, ['t0', 'i1']],
])('of the buttons "%s" at %i px the menu holds %j', (kinds, width, folded) => {
  const { element } = cardWith(kinds, width);
  // Menu and folded buttons must list the same texts, or a button would be lost or offered twice.
  expect([texts(element.find('.popupmenu a')), texts(element.find('.is-folded'))]).toEqual([folded, folded]);
});

test('a menu entry clicks its button, and buttons come back when the card widens', () => {
  const cards = cardWith('ti', 300);
  const { element } = cards;
  const clicked = vi.fn();
  element.find('.btn-icon').on('click', clicked);
  controlOf(element.find('.btn-actions'), 'popupmenu')?.open();
  // Both buttons are folded at this width, so the second entry stands for the icon button.
  element.find('.popupmenu a')[1]?.click();
  expect(clicked).toHaveBeenCalledOnce();
  element.css('width', 500);
  // Called directly, so the test need not wait for a resize to be noticed. The menu and its button
  // must go too, not just the folding classes.
  cards.resizeButtonset();
  expect(element.find('.is-folded, .is-overflowed, .btn-actions, .popupmenu').length).toBe(0);
});

test('the detail view has one back button, however often it is opened', () => {
  const card = $(`<div class="widget"><div class="widget-header"></div>
    <div class="widget-content"><button id="visit"></button></div></div>`)
    .appendTo('body')
    .cards({ detailRefId: 'visit' });
  // The second click arrives while the detail view is already open and must not add another back
  // button.
  card.find('#visit').trigger('click').trigger('click');
  expect([card.hasClass('show-card-detail'), card.find('.go-back').length]).toEqual([true, 1]);
  card.find('#go-back').trigger('click');
  expect([card.hasClass('show-card-detail'), card.find('.go-back').length]).toEqual([false, 0]);
});
