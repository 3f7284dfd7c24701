/*
 * Drives the dropdown in a real browser with real keys and clicks, and checks what needs a layout
 * or true focus: scrolling, widths, the place of the list and where the keyboard ends up. Fields
 * usually come from one helper, which sets an input on either side and focuses the first, so that
 * one Tab reaches the dropdown. Tests that wait for a pause in the typing replace the helper's
 * long delay with a short one and poll. Dropdowns are destroyed before the page is emptied,
 * because the tests share one document.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import { BusyIndicator } from '../../overlays/busyindicator/BusyIndicator';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import { Toast } from '../../overlays/toast/Toast';
import { Dropdown, type DropdownSettings } from './Dropdown';

/**
 * Three names begin with "p", two of them with "pipe", while "pu" and "v" fit one name each. The
 * expected values below rest on this and on the order.
 */
const PARTS = ['Gasket', 'Pipe clamp', 'Pipe wrench', 'Pump', 'Valve'];
const MANY = Array.from({ length: 2000 }, (_, index) => `Part ${index}`);

/** A dropdown between two inputs. The delay is so long that only a key can end the pause in the typing. */
function create(settings: Given<DropdownSettings> = {}, parts = PARTS, top = 0): Dropdown {
  // The options are left unclosed, as the HTML parser ends each at the next. `top` pushes the
  // field down, to leave less room below it for the list.
  const field = $(`<div class="field" style="width: 300px; margin-top: ${top}px"><input id="before">
    <label>Part</label><select>${parts.map((part) => `<option>${part}`).join('')}</select><input id="after"></div>`);
  field.appendTo('body').find('#before').trigger('focus');
  return new Dropdown(field.find('select'), { delay: 600_000, ...settings });
}
/**
 * Follows `aria-activedescendant`, so it tells what a screen reader would be pointed to. Without a
 * highlight it looks for "#none" and gives an empty text.
 */
const highlighted = (): string =>
  $(`#${$('#dropdown-search').attr('aria-activedescendant') ?? 'none'}`).text();
const boxOf = (target: string): DOMRect => $(target)[0]?.getBoundingClientRect() as DOMRect;
/**
 * Allows one pixel at the bottom for rounding.
 */
function isHighlightInView(): boolean {
  const [item, list] = [boxOf('.is-focused'), boxOf('.dropdown-list')];
  return item.top >= list.top && item.bottom <= list.bottom + 1;
}

// The numbers in the tests depend on this size: 820 is the width expected of a list as wide as the
// body, and 700 the lowest edge a list may reach.
beforeEach(() => page.viewport(820, 700));
afterEach(() => {
  for (const select of $('select')) $(select).data('dropdown')?.destroy();
  $('body').empty();
});

// In the first row the first ArrowDown just opens the list on Gasket. Two more lead to Pipe
// wrench, ArrowUp goes back to Pipe clamp, and Enter picks it. The second and third rows show that
// the highlight stops at either end instead of going around. Tab picks and moves on, while Escape
// leaves the value alone.
test.each([
  ['{ArrowDown}{ArrowDown}{ArrowDown}{ArrowUp}{Enter}', 'Pipe clamp', 'combobox'],
  ['{Enter}{End}{ArrowDown} ', 'Valve', 'combobox'],
  [' {End}{Home}{ArrowUp}{ArrowDown}{Tab}', 'Pipe clamp', 'after'],
  ['{Enter}{End}{Escape}', 'Gasket', 'combobox'],
  ['{Enter}pipe w{Enter}', 'Pipe wrench', 'combobox'],
  ['{Enter}p{ArrowDown}{ArrowDown}{Tab}', 'Pump', 'after'],
  ['{Enter}nothing{Enter}{Escape}', 'Gasket', 'combobox'],
  ['v{Tab}', 'Valve', 'after'],
  ['pu{Tab}', 'Pump', 'after'],
  ['pu{Enter}', 'Pump', 'combobox'],
  ['p{Tab}{Shift>}{Tab}{/Shift}p{Tab}', 'Pipe clamp', 'after'],
  ['v {Tab}', 'Valve', 'after'],
  ['pipe w{Enter}', 'Pipe wrench', 'combobox'],
])('by keyboard alone, %s chooses %s', async (keys, value, focus) => {
  const dropdown = create();
  await userEvent.keyboard(`{Tab}${keys}`);
  // The dropdown's field is known by its role. The input behind it has no role attribute, so its
  // id is compared instead.
  const { id, role } = document.activeElement as HTMLElement;
  expect([dropdown.element.val(), role ?? id, $('.dropdown-list').length]).toEqual([value, focus, 0]);
});

// The second row corrects a wrong letter while typing, so Backspace must work on the term too,
// wherever the focus is by then.
test.each([
  ['v', 'v', 'Valve'],
  ['pipx{Backspace}e w', 'pipe w', 'Pipe wrench'],
])('%s on the closed field opens the list, filtered by it', async (keys, term, found) => {
  create({ delay: 100 });
  await userEvent.keyboard(`{Tab}${keys}`);
  await expect.poll(highlighted).toBe(found);
  expect([$(':focus').val(), $('.dropdown-option:visible').length]).toEqual([term, 1]);
});

// With the long delay "pu" is still waiting when the click comes, so leaving the field is what
// turns it into Pump. A record shown in between must win over the waiting word.
test.each([
  ['chooses', '', 'Pump'],
  ['does not count once the page has shown another record by "change"', 'change', 'Valve'],
  ['does not count once the page has shown another record by "updated"', 'updated', 'Valve'],
])('a word on the closed field %s, when a click leaves the field', async (_what, event, value) => {
  const { element } = create();
  await userEvent.keyboard('{Tab}pu');
  if (event) element.val('Valve').trigger(event);
  await userEvent.click($('#after')[0] as HTMLElement);
  expect([element.val(), document.activeElement?.id]).toEqual([value, 'after']);
});

// The click takes the focus out of the search. Only if it returns there does " w" complete "pipe
// w", which leaves Pipe wrench; "pipe" alone would begin with Pipe clamp.
test('who closes a message by its button meanwhile goes on searching', async () => {
  const dropdown = create();
  await userEvent.keyboard('{Tab}{Enter}pipe');
  new Toast($('body'));
  await userEvent.click($('.toast .btn-close')[0] as HTMLElement);
  await userEvent.keyboard(' w{Enter}');
  expect(dropdown.element.val()).toBe('Pipe wrench');
});

test('without a search, Enter opens, letters jump and Space picks', async () => {
  // A delay of 1 ms lets each "p" count as a new jump and not as the word "pp". Polling after each
  // key makes sure that the pause is over.
  const dropdown = create({ noSearch: true, delay: 1 });
  await userEvent.keyboard('{Tab}{Enter}');
  for (const text of ['Pipe clamp', 'Pipe wrench']) {
    await userEvent.keyboard('p');
    await expect.poll(highlighted).toBe(text);
  }
  await userEvent.keyboard(' ');
  expect(dropdown.element.val()).toBe('Pipe wrench');
});

test('the keys reach select-all and the tags, and Delete clears', async () => {
  const dropdown = create({ multiple: true, closeOnSelect: false, showSelectAll: true, showTags: true });
  // Enter on select-all chooses the five parts, Space then drops Gasket. After Escape, Tab reaches
  // the first tag, that of Pipe clamp, and Enter dismisses it, which leaves three.
  await userEvent.keyboard('{Tab}{Enter}{ArrowUp}{Enter}{ArrowDown} {Escape}{Tab}{Enter}');
  expect(dropdown.element.val()).toEqual(['Pipe wrench', 'Pump', 'Valve']);
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Delete}');
  expect([dropdown.element.val(), $('.tag').length]).toEqual([[], 0]);
});

test.each([false, true])(
  'keeps the highlight in view in a long list (virtual: %s)',
  async (virtualScroll) => {
    const dropdown = create({ virtualScroll }, MANY);
    // Chooses a row far down, so that opening alone already has to scroll.
    dropdown.setCode('Part 1500');
    // End leads to Part 1999 and ArrowUp to 1998. "t 77" fits Part 77 and Part 770 to 779, so
    // ArrowDown goes from the first match to Part 770.
    for (const [keys, text] of [
      ['{Tab}{Enter}', 'Part 1500'],
      ['{End}{ArrowUp}', 'Part 1998'],
      ['t 77{ArrowDown}', 'Part 770'],
    ] as const) {
      await userEvent.keyboard(keys);
      expect([highlighted(), isHighlightInView()]).toEqual([text, true]);
    }
    await userEvent.keyboard('{Enter}');
    expect(dropdown.element.val()).toBe('Part 770');
  },
);

test('a long list shows with its first rows and keeps its width while the others follow', async () => {
  const parts = [...MANY, 'A part with a name that needs far more room than all the others do'];
  const rows = () => $('#listbox li').get();
  const dropdown = create({}, parts);
  dropdown.open();
  // Measured while 200 rows are there, although the long name that decides the width is the last
  // of 2001 parts.
  const { width } = boxOf('.dropdown-list');
  expect([rows().length, width > 400]).toEqual([200, true]);
  await expect.poll(() => rows().length).toBe(parts.length);
  expect([rows().map((row) => row.textContent), boxOf('.dropdown-list').width]).toEqual([parts, width]);
  // The ids must run on without gap or repetition across the rows drawn later, since the highlight
  // is told by id.
  expect(rows().map((row) => row.firstElementChild?.id)).toEqual(
    parts.map((_part, index) => `list-option-${index}`),
  );
  dropdown.close();

  // What comes before that finds all rows.
  for (const [keys, value] of [
    ['{End}{ArrowUp}{Enter}', 'Part 1999'],
    ['t 1998{Enter}', 'Part 1998'],
  ]) {
    // Part 0 is among the first rows, so this opening again starts with a partly drawn list. End
    // must then reach the long name, from which ArrowUp leads to Part 1999.
    dropdown.setCode('Part 0');
    dropdown.open();
    await userEvent.keyboard(String(keys));
    expect(dropdown.element.val()).toBe(value);
  }
  dropdown.setCode('Part 1500');
  dropdown.open();
  // The rows from Part 0 to Part 1500 make 1501: drawing has to go as far as the chosen row before
  // it can be scrolled into view.
  expect([rows().length, isHighlightInView()]).toEqual([1501, true]);
});

test('the list goes with a field that grows with what is chosen', async () => {
  const dropdown = create({}, ['Gasket of the northern pump', 'Clamp of the northern pump', 'Valve']);
  // Pushed to the right edge, the field grows towards the left, so both the left edge and the
  // width of the list have to follow.
  dropdown.element.prop('multiple', true).parent().css({ width: 'fit-content', marginInlineStart: 'auto' });
  dropdown.updated({ multiple: true, closeOnSelect: false }).open();
  for (const index of [1, 2]) await userEvent.click($('.dropdown-option')[index] as HTMLElement);
  const [field, list] = ['div.dropdown', '.dropdown-list'].map(boxOf) as [DOMRect, DOMRect];
  expect(field.width).toBeGreaterThan(400);
  // `closeTo` with 0 digits accepts a difference below half a pixel.
  expect([list.left, list.width]).toEqual([field.left, field.width].map((each) => expect.closeTo(each, 0)));
});

// At 0 px the list fits below the field; at 520 of 700 px it opens on top. There a shorter list
// must be placed anew after filtering, or it would come away from the field.
test.each([0, 520])('the search field lies on the field, also while filtering (%i px down)', async (top) => {
  const dropdown = create({}, MANY.slice(0, 30), top);
  await userEvent.click(page.getByRole('combobox', { name: 'Part' }));
  expect($('.dropdown-list').hasClass('is-ontop')).toBe(top > 0);
  for (const term of ['', '29', 'part']) {
    dropdown.filterList(term);
    expect(boxOf('#dropdown-search').toJSON()).toEqual(boxOf('div.dropdown').toJSON());
    expect(boxOf('.dropdown-list').top >= 0 && boxOf('.dropdown-list').bottom <= 700).toBe(true);
  }
});

// The field is 300 px wide, so 250 shows that `maxWidth` can make the list narrower than it. A
// target that is not found does no harm to a width in pixels.
test.each([
  [{ width: 200 }, 200],
  [{ maxWidth: 250 }, 250],
  [{ width: 'parent', widthTarget: 'body' }, 820],
  [{ width: 400, widthTarget: '.absent' }, 400],
])('%o makes the list %i px wide', (settings, width) => {
  create(settings).open();
  expect(boxOf('.dropdown-list').width).toBe(width);
});

test('options that come meanwhile leave the open list where it is scrolled to, and the focus on a tag', async () => {
  const dropdown = create({ multiple: true, showTags: true }, MANY);
  dropdown.selectOption('Part 7');
  // Awaiting the promise gives the microtasks a turn, in which the dropdown notices options that
  // were added.
  const addOption = (): Promise<void> => {
    dropdown.element.append('<option>Hose');
    return Promise.resolve();
  };
  await userEvent.keyboard('{Tab}{Tab}');
  await addOption();
  expect(document.activeElement?.className).toBe('btn-dismissible');
  dropdown.open();
  dropdown.listUl?.scrollTop(5000);
  await addOption();
  expect(dropdown.listUl?.scrollTop()).toBe(5000);
});

test('the list stays below its field while this grows by what is chosen', async () => {
  const dropdown = create({ multiple: true, showTags: true }, PARTS, 280);
  dropdown.open();
  const { top } = boxOf('.dropdown-list');
  for (const part of PARTS) dropdown.selectOption(part);
  expect(boxOf('.dropdown-list').top).toBeGreaterThan(top);
  dropdown.close();
  // An open list keeps its side, but a new opening chooses afresh, and here it lands higher than
  // at first.
  dropdown.open();
  expect(boxOf('.dropdown-list').top).toBeLessThan(top);
});

test('a second dropdown closes the first, and a click beside it leaves the focus there', async () => {
  const [first, second] = [create(), create({}, PARTS, 300)];
  first.open();
  await userEvent.click(second.pseudoElem[0] as HTMLElement);
  expect([first.isOpen(), second.isOpen(), $('.dropdown-list').length]).toEqual([false, true, 1]);
  await userEvent.click($('#before')[0] as HTMLElement);
  expect([second.isOpen(), document.activeElement?.id]).toEqual([false, 'before']);
});

test('a busy dropdown that is made again while its source is asked opens', () => {
  const select = $('<div><select class="dropdown busy"></select></div>').appendTo('body').find('select');
  new BusyIndicator(select);
  // This source never answers, so the first dropdown ends while still loading. The second on the
  // same select must not take over that state.
  const first = new Dropdown(select, { source: () => undefined });
  first.open();
  first.destroy();
  const dropdown = new Dropdown(select, { source: ['Pipe'] });
  dropdown.open();
  expect(dropdown.isOpen()).toBe(true);
});

test.each(['{Escape}', '{Tab}'])('%s closes a busy dropdown whose source is silent', async (key) => {
  const source = vi.fn();
  const dropdown = create({ source }, []);
  new BusyIndicator(dropdown.element);
  // The second round shows that closing leaves nothing behind that would keep the list from
  // opening and loading again.
  for (let times = 0; times < 2; times++) {
    dropdown.open();
    expect([dropdown.isOpen(), dropdown.isLoading()]).toEqual([true, true]);
    await userEvent.keyboard(key);
    expect(dropdown.isOpen()).toBe(false);
  }
  // Calls the answer function that the source was given last. Though the list is closed by now,
  // the options are taken.
  source.mock.lastCall?.[0](['Pump']);
  expect(dropdown.options.map(({ value }) => value)).toEqual(['Pump']);
});

test('what the source has anew at each opening can be searched, though one types before it answers', async () => {
  const answers: ((parts: string[]) => void)[] = [];
  const source: DropdownSettings['source'] = (respond) => void answers.push(respond);
  const dropdown = create({ source, reload: 'open', delay: 1 }, []);
  dropdown.open();
  answers[0]?.(['Pump']);
  dropdown.close();
  dropdown.open();
  await userEvent.keyboard('pu');
  // Puller is in the second answer alone, so finding it proves that the waiting "pu" is applied to
  // the new options.
  answers[1]?.(['Pump', 'Puller']);
  await expect.poll(() => $('#listbox li').not('.hidden').text()).toContain('Puller');
});

test('opening closes a menu, and keeps the focus; the menu that the field stands in stays', async () => {
  const dropdown = create();
  const menus = ['<ul><li><a href="#">Copy</a></li></ul>', '<ul><li></li></ul>'].map((list) => {
    const trigger = $('<button>Menu</button>').appendTo('.field');
    return new PopupMenu(trigger, { menu: $(list).insertAfter(trigger) });
  });
  const [other, around] = menus as [PopupMenu, PopupMenu];
  const closed = vi.fn();
  other.element.on('close', (_event, isCancelled) => closed(isCancelled));
  other.open();
  await userEvent.click(dropdown.pseudoElem[0] as Element);
  expect([other.isOpen, dropdown.isOpen(), dropdown.isFocused]).toEqual([false, true, true]);
  // The menu reports its closing once, and as not cancelled.
  expect(closed.mock.calls).toEqual([[false]]);
  dropdown.close();
  // Moves the select and its field into the second menu, so that opening the list now happens
  // inside an open menu.
  around.menu.children().append(dropdown.element, dropdown.wrapper);
  around.open();
  dropdown.open();
  expect([around.isOpen, dropdown.isOpen()]).toEqual([true, true]);
  // `afterEach` ends dropdowns only, so the menus are destroyed here.
  for (const menu of menus) menu.destroy();
});
