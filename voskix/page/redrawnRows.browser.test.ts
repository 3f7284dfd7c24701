/*
 * Presses real buttons and boxes in a browser while the page draws its rows anew between press and
 * release. The entry typed into a field sends its "change" when the press takes the focus away,
 * and that handler redraws. The click must then reach the row that stands for the pressed one
 * exactly once, or nothing if the page has moved on.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../locale/english';
import '../overlays/modal/Modal';
import { modalManager } from './modalManager';
import './redrawnRows';

const ROWS = ['a', 'b', 'c'].map((id) => `<li><input type="checkbox" id="${id}"></li>`).join('');
const ask = () => void $<HTMLDialogElement>('<dialog>Discard?</dialog>').appendTo('body')[0]?.showModal();

afterEach(() => {
  // Dialogs go before the body is emptied, so that none stays registered in the shared manager
  // without its element on the page.
  modalManager.destroyAll();
  $('body').empty();
});

test.each<[string, (list: JQuery) => unknown, string[]]>([
  ['moves the entered row down', (list) => list.append(list.children().first()), ['b']],
  ['draws only that row anew', (list) => list.children().first().replaceWith('<li>x</li>'), ['b']],
  ['draws all rows anew', (list) => list.html(ROWS), ['b']],
  ['goes on to another view', (list) => list.html(ROWS).hide(), []],
  ['asks something first', (list) => list.html(ROWS) && ask(), []],
  ['opens a dialog', (list) => list.html(ROWS) && $('body').modal({ content: 'More?' }), []],
])(
  'at an entry the page %s: the box pressed next is ticked once, or not at all',
  async (_what, draw, ticked) => {
    const field = $<HTMLInputElement>('<input>').appendTo('body');
    const list = $(`<ul>${ROWS}</ul>`).appendTo($('<div class="listview">').appendTo('body'));
    const heard: string[] = [];
    list.on('change', ({ target }) => void heard.push(target.id));
    field.on('change', () => void draw(list));
    await userEvent.type(field[0] as HTMLElement, 'x');
    await userEvent.click(list.find('#b')[0] as HTMLElement);
    // Each tick or untick adds an id, so a click that arrived twice would show as two entries.
    expect(heard).toEqual(ticked);
  },
);

test('the pressed row gets its click also where the page draws at "pointerdown", as after an entry in a table', async () => {
  const field = $('<input>').appendTo('body');
  const list = $(`<ul class="listview">${ROWS}</ul>`).appendTo('body');
  field[0]?.focus();
  // The press is noted on the window in the capture phase, before this handler runs. The paragraph
  // then pushes the new rows down, so "mousedown" may land on another row, and the noted press has
  // to hold.
  $(document).one('pointerdown', () => void list.html(ROWS).before('<p style="height: 60px">Saved</p>'));
  await userEvent.click(list.find('#b')[0] as HTMLElement);
  expect(list.find(':checked').attr('id')).toBe('b');
});

test('in a row that is drawn anew a button is pressed also where the page leads on to its next field, and a text goes on', async () => {
  const [first, next] = $('<input><input>').appendTo('body').get() as [HTMLElement, HTMLElement];
  const list = $('<ul class="listview">').appendTo('body');
  const draw = () => void list.html('<li><input value="12"> <button>Delete</button></li>');
  const pressed = vi.fn();
  list.on('click', 'button', pressed);
  draw();
  $(first).on('change', draw);
  // Only the first change leads on to the next field. At the second one nothing has the focus, so
  // the redrawn text field gets it, with the caret behind "12".
  $(first).one('change', () => next.focus());
  await userEvent.type(first, 'x');
  await userEvent.click(list.find('button')[0] as HTMLElement);
  expect(pressed).toHaveBeenCalledOnce();

  await userEvent.type(first, 'y');
  await userEvent.click(list.find('input')[0] as HTMLElement);
  await userEvent.keyboard('3');
  expect(list.find('input').val()).toBe('123');
});
