/*
 * Drives a live search field with typed text, keys and clicks, and checks the text, lists,
 * callbacks, widths and focus that result. The function create appends the markup to the body and
 * constructs the control on the input in it; the hook after a test destroys and empties the body,
 * so the next one starts without old fields. Results and transitions arrive some frames later,
 * which is why many expectations poll instead of looking once. The list of results is read from
 * the document by its id, not from within the field.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { SearchField, type SearchFieldSettings } from './SearchField';

const TOOLBAR = `<div class="toolbar"><div class="title">Orders</div>
  <div class="buttonset"><button>Add</button><input><button>Sort</button></div></div><button id="elsewhere">x</button>`;

function create(settings?: Given<SearchFieldSettings>, markup = '<input>'): SearchField {
  return new SearchField($('<div>').html(markup).appendTo('body').find('input'), settings);
}
const shown = (): string[] => Array.from($('#autocomplete-list a'), (link) => link.textContent);
afterEach(() => void $('body').destroy().empty());

test('ends its results with a link to all, or says that there are none', async () => {
  const allResultsCallback = vi.fn();
  const field = create({ source: ['Öl filter'], delay: 1, clearable: true, allResultsCallback });
  field.element.trigger('updated'); // which must leave one autocomplete, not two
  await userEvent.fill(field.input as HTMLElement, 'x');
  await expect.poll(shown).toEqual(['No results']);
  await userEvent.click(field.xButton[0] as HTMLElement);
  expect([field.text, shown()]).toEqual(['', []]);

  await userEvent.fill(field.input as HTMLElement, 'öl');
  await expect.poll(shown).toEqual(['Öl filter', 'All results for "öl"']);
  // Up from the input goes to the last entry, the link to all results. The field reads empty while
  // that link is chosen, and Escape brings the typed text back.
  await userEvent.keyboard('{ArrowUp}');
  expect(field.text).toBe('');
  await userEvent.keyboard('{Escape}');
  expect(field.text).toBe('öl');
  await userEvent.fill(field.input as HTMLElement, 'ö');
  await userEvent.fill(field.input as HTMLElement, 'öl');
  await expect.poll(shown).toHaveLength(2);
  await userEvent.keyboard('{ArrowUp}{Enter}');
  expect([field.text, allResultsCallback.mock.calls.length]).toEqual(['öl', 1]);

  await userEvent.fill(field.input as HTMLElement, ' öl');
  await expect.poll(shown).toHaveLength(2);
  await userEvent.keyboard('{ArrowUp}');
  await new Promise((done) => setTimeout(done, 300)); // until a click elsewhere closes the list
  await userEvent.click(document.body);
  expect(field.text).toBe(' öl');
  await userEvent.click(field.xButton[0] as HTMLElement);
  expect(field.text).toBe('');
});

test('hands its results to a callback in place of the list, until it is cleared', async () => {
  const [displayResultsCallback, clearResultsCallback] = [vi.fn(), vi.fn()];
  const field = create({
    source: ['R&D'],
    delay: 1,
    clearable: true,
    displayResultsCallback,
    clearResultsCallback,
  });
  await userEvent.fill(field.input as HTMLElement, 'r');
  await expect.poll(() => displayResultsCallback.mock.lastCall?.[0]).toMatchObject([{ label: 'R&D' }]);
  await userEvent.click(field.xButton[0] as HTMLElement);
  expect([shown(), clearResultsCallback.mock.calls.length]).toEqual([[], 1]);
});

test.each([
  [false, 'Depot'],
  [true, '2 Selected'],
])(
  'names the chosen categories (several: %s), and hands them to the go button',
  async (categoryMultiselect, text) => {
    const goButtonAction = vi.fn();
    // Three forms of entry: an object, a plain string, and one without a name, which gets no item.
    // With single choice Depot replaces Van, so one item is left; with several, both stay ticked
    // and the button says "2 Selected".
    const categories = [{ name: 'Van', checked: true }, 'Depot', {}];
    const field = create({
      categories,
      categoryMultiselect,
      showCategoryText: true,
      showGoButton: true,
      goButtonAction,
    });
    await userEvent.click(page.getByRole('button', { name: 'Search in, Van' }));
    await userEvent.click(page.getByText('Depot'));
    field.goButton.trigger('click');
    expect([field.categoryButton.text(), goButtonAction.mock.lastCall?.[2].length]).toEqual([
      text,
      categoryMultiselect ? 2 : 1,
    ]);
  },
);

test('in a toolbar, any settings make it clearable and collapsible', () => {
  // No settings at all pass through unchanged, while an empty object counts as settings and gets
  // both defaults. The false tabbable follows from collapsible, in settle.
  expect(create(undefined, TOOLBAR).settings).toMatchObject({ clearable: false, collapsible: false });
  expect(create({}, TOOLBAR).settings).toMatchObject({ clearable: true, collapsible: true, tabbable: false });
});

test.each([
  [1280, '274px', '.buttonset'],
  [390, '90%', '.toolbar'],
])('at %i px it opens to %s in the %s, keeps the focus, and goes back', async (width, openWidth, parent) => {
  await page.viewport(width, 800);
  const field = create({}, TOOLBAR);
  const { wrapper } = field;
  await userEvent.click(field.input as HTMLElement);
  await expect.poll(() => field.isExpanded).toBe(true);
  expect([wrapper[0]?.style.width, wrapper.parent().is(parent), field.element.is(':focus')]).toEqual([
    openWidth,
    true,
    true,
  ]);

  await userEvent.keyboard('4711');
  await userEvent.click($('#elsewhere')[0] as HTMLElement);
  await expect.poll(() => wrapper.is('.is-open, .active')).toBe(false);
  // At 390 px the wrapper had moved up into the toolbar, so standing after "Add" again proves its
  // return to the old place. The typed text is stored in the settings when the focus leaves.
  expect([wrapper.prev().text(), field.settings.value]).toEqual(['Add', '4711']);
});

test('a focus that returns while it collapses opens it again', async () => {
  const field = create({}, TOOLBAR);
  const collapsed = field.collapse();
  // By now collapse has run up to its wait, so expand refuses this focus. The field only gets the
  // class "active", which the last step of collapsing finds and answers by opening it.
  field.input?.focus();
  await collapsed;
  await expect.poll(() => field.isExpanded).toBe(true);
});

test('suggestions that come late leave the focus to the button that searches', async () => {
  const goButtonAction = vi.fn();
  let answer: (() => void) | undefined;
  const field = create({
    ...{ delay: 1, clearable: true, showGoButton: true, goButtonAction },
    source: (term, respond) => {
      answer = () => respond(term, ['Pump']);
    },
  });
  field.input?.focus();
  await userEvent.keyboard('pu');
  await expect.poll(() => answer).toBeDefined();
  await userEvent.keyboard('{Tab}{Tab}');
  // The answer is held back until the focus has moved on to the go button. If the late list opened
  // or took the focus, Enter would miss goButtonAction or shown() would not be empty.
  answer?.();
  await userEvent.keyboard('{Enter}');
  expect([goButtonAction.mock.calls.length, shown()]).toEqual([1, []]);
});

test('another callback for the results takes the place of the first', async () => {
  const asked: string[] = [];
  const ask =
    (name: string): SearchFieldSettings['resultsCallback'] =>
    (term, respond) => {
      asked.push(name);
      respond(term, [name]);
    };
  const field = create({ resultsCallback: ask('first'), delay: 1 });
  // The update comes before any typing, so if the first callback stayed bound beside the second,
  // its name would turn up in asked.
  field.updated({ resultsCallback: ask('second') });
  await userEvent.fill(field.input as HTMLElement, 'pu');
  await expect.poll(() => asked).toEqual(['second']);
});
