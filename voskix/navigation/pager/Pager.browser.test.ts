/*
 * Runs the pager in a real browser and checks its events, its state and where the focus goes. Each
 * test after the table of page windows builds a pager through `create`, acts on it by mouse,
 * keyboard or a report from its owner, and compares the events heard since then or what the bar
 * shows. Most numbers follow from 310 rows at 15 to a page, which make 21 pages.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { Pager, type PagerSettings, type PagerState } from './Pager';
import { pageWindow } from './state';

/**
 * Only the length of the dataset matters, so its rows are empty. The pager announces its opening
 * page after a delay, and waiting for that event before listening keeps it out of `heard`. An
 * entry is the event's name with the page, or with the page size where the state has no page.
 */
async function create(settings: Given<PagerSettings>, markup = '<div class="host"></div>') {
  const host = $('<div style="width: 400px">').html(markup).appendTo('body').find('.host');
  const pager = new Pager(host, { dataset: Array.from({ length: 310 }), ...settings });
  await new Promise((resolve) => host.one('page', resolve));
  const heard: string[] = [];
  host.on('firstpage previouspage nextpage lastpage page pagesizechange', ({ type }, state: PagerState) => {
    heard.push(`${type} ${state.activePage ?? state.pagesize}`);
  });
  return { pager, heard };
}
/**
 * Names each disabled control by the first class of its parent, such as 'pager-next'.
 */
const disabled = () => [...$('.pager-toolbar :disabled')].map((each) => each.parentElement?.classList[0]);
const press = (selector: string) => userEvent.click($(selector)[0] as HTMLElement);

// The body is emptied because the tests search the whole page, and leftovers would be counted in
// the next one.
afterEach(() => void $('body').destroy().empty());

// An even number of slots can show one page more: 8 on page 1 give 1 to 9, and 4 on page 20 give
// 16 to 20, while 5 on page 10 give exactly 8 to 12. A list of 3 pages cuts the window short, and
// -1 slots give an empty one, which has no ends.
test.each([
  [1, 20, 8, [1, 9]],
  [10, 20, 5, [8, 12]],
  [20, 20, 4, [16, 20]],
  [2, 3, 8, [1, 3]],
  [7, 20, 1, [7, 7]],
  [7, 20, -1, [undefined, undefined]],
])('on page %i of %i, %i slots show the pages %j', (page, pages, slots, ends) => {
  const numbers = pageWindow(page, pages, slots);
  expect([numbers[0], numbers.at(-1)]).toEqual(ends);
});

test('turns pages, says so, and keeps the focus in the bar', async () => {
  const { heard } = await create({});
  expect(disabled()).toEqual(['pager-first', 'pager-prev']);
  await press('.pager-next button');
  // Enter reaches page 3 only if the focus is still on the next button after the bar was drawn
  // again.
  await userEvent.keyboard('{Enter}');
  await press('.pager-last button');
  expect(heard).toEqual(['nextpage 2', 'page 2', 'nextpage 3', 'page 3', 'lastpage 21', 'page 21']);
  expect(disabled()).toEqual(['pager-next', 'pager-last']);
  expect($('.pager-toolbar').has(':focus')).toHaveLength(1);
});

test('Enter on "Next page", pressed too often, stays on the last page', async () => {
  // 20 rows at 15 make two pages, so the first Enter already disables the button. The other two
  // land on whatever takes the focus, and must change neither the page nor the page size.
  const { pager } = await create({ dataset: Array.from({ length: 20 }), pagesize: 15 });
  $('.pager-next button').trigger('focus');
  await userEvent.keyboard('{Enter}{Enter}{Enter}');
  expect(pager.state).toMatchObject({ activePage: 2, pagesize: 15 });
});

test('a page size from the menu goes to the first page, and is announced alone', async () => {
  const owner = new (class Owner {
    settings = { pagesize: 20 };
  })();
  const { pager, heard } = await create({ pagesize: 20, activePage: 4, componentAPI: owner });
  pager.pageSizeSelectorButton?.focus();
  await userEvent.keyboard('{ArrowDown}');
  // The sizes 15, 20, 25, 50 and 75, run together. The fourth is 50, and 310 rows then make 7
  // pages.
  expect($('.popupmenu a').text()).toBe('1520255075');
  await press('.popupmenu li:nth-child(4) a');
  expect(heard).toEqual(['pagesizechange 50']);
  expect([pager.state.activePage, pager.state.pages, owner.settings.pagesize]).toEqual([1, 7, 50]);
  expect(document.activeElement).toBe(pager.pageSizeSelectorButton);
  expect($('.popupmenu')).toHaveLength(1);
});

test('a page number that is being typed outlasts fresh totals, and then leads there', async () => {
  const { pager, heard } = await create({ showPageSelectorInput: true });
  await userEvent.fill(pager.pageSelectorInput as HTMLElement, '12');
  // 400 rows make 27 pages. The total is drawn anew while the 12 has not been entered yet.
  pager.updatePagingInfo({ total: 400 });
  expect([$('.pager-total-pages').text(), pager.pageSelectorInput?.value]).toEqual(['27', '12']);
  await userEvent.keyboard('{Enter}');
  expect([heard.at(-1), pager.pageSelectorInput?.value]).toEqual(['page 12', '12']);
});

test('a table takes a typed page once, and none that it does not have', async () => {
  const { pager, heard } = await create(
    {},
    '<div class="datagrid-container"><table><tbody class="host"></tbody></table></div>',
  );
  // Page 99 is beyond the 21 pages, so the field goes back to 12. Leaving it by Tab must not
  // announce page 12 again.
  for (const typed of ['12', '99']) {
    await userEvent.fill(pager.pageSelectorInput as HTMLElement, typed);
    await userEvent.keyboard('{Enter}');
    expect(pager.pageSelectorInput?.value).toBe('12');
  }
  await userEvent.tab();
  expect(heard).toEqual(['page 12']);

  // The next page follows the one that is typed.
  await press('.pager-first button');
  await userEvent.fill(pager.pageSelectorInput as HTMLElement, '3');
  await press('.pager-next button');
  expect(pager.pageSelectorInput?.value).toBe('4');
});

test('follows what its owner reports: the ends of an unknown total, and a filter', async () => {
  const { pager, heard } = await create({ indeterminate: true });
  expect(disabled()).toEqual([]);
  // An owner's report moves the ends without raising an event, hence the empty list.
  pager.updatePagingInfo({ activePage: 5, firstPage: false, lastPage: true });
  expect([disabled(), heard]).toEqual([['pager-next', 'pager-last'], []]);

  pager.updated({ indeterminate: false, enableNextButton: true });
  // The 31 filtered rows make 3 pages beside the 21 of the whole list, and the next button counts
  // from filtered page 2.
  pager.updatePagingInfo({ total: 310, filteredTotal: 31, searchActivePage: 2 });
  await press('.pager-next button');
  expect(pager.state).toMatchObject({ pages: 21, filteredPages: 3, filteredActivePage: 3 });
});

test('a bar that was built in a closed tab has its numbers when that opens', async () => {
  await create({}, '<div hidden><div class="host"></div></div>');
  $('[hidden]').removeAttr('hidden');
  // Polls, as the numbers may appear some time after the tab opens.
  await expect.poll(() => $('.pager-no').length).toBeGreaterThan(1);
});

test('as one tab stop, the arrows move past disabled buttons and round the ends', async () => {
  await create({
    tabbable: false,
    showPageSizeSelector: false,
    type: 'standalone',
    dataset: [],
    enablePreviousButton: false,
  });
  await userEvent.tab();
  // From the first button, Right skips the disabled previous one, Left returns, and Left again
  // wraps round to the last.
  for (const [key, item] of [
    ['Right', 'next'],
    ['Left', 'first'],
    ['Left', 'last'],
  ]) {
    await userEvent.keyboard(`{Arrow${key}}`);
    // The one button without a tabindex is the tab stop, and it must be the one that has the
    // focus.
    expect([...$('.pager-toolbar button:not([tabindex])')]).toEqual([...$(`.pager-${item} :focus`)]);
  }
});
