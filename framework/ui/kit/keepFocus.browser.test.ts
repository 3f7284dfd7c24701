/*
 * Plays changes of screen by replacing the body's content, and checks where `keepFocus` puts the
 * focus. It is started once for all tests, since it has no way to end, so what it remembers passes
 * from one test to the next. It acts a moment after a change, which is why focus is polled for.
 */
import { beforeAll, beforeEach, expect, it } from 'vitest';
import { keepFocus } from './keepFocus';

/**
 * Each row has two controls, so that a test can tell "the same control" (index 1 for Delete) from
 * "the first one of another row" (index 0).
 */
const list = (...keys: string[]) =>
  `<h1 tabindex="-1">List</h1><input aria-label="Search"><ul>${keys
    .map((key) => `<li data-row="${key}"><button>${key}</button><button>Delete ${key}</button></li>`)
    .join('')}</ul>`;
const record = '<h1 tabindex="-1">Record</h1><button>Back</button>';

function show(screen: string): void {
  document.body.innerHTML = screen;
}
const button = (name: string) =>
  [...document.querySelectorAll('button')].find((one) => one.textContent === name);
/**
 * A row that has the focus itself would read "BDelete B", so this tells a button from its row too.
 */
const expectFocus = (name: string) => expect.poll(() => document.activeElement?.textContent).toBe(name);

beforeAll(keepFocus);
beforeEach(() => show(list('A', 'B', 'C')));

// Has to run before any other test that presses a key, as the class is set when `keepFocus`
// starts.
it('is seen only once a key was pressed', () => {
  const { classList } = document.documentElement;
  expect(classList.contains('is-tapped')).toBe(true);
  dispatchEvent(new KeyboardEvent('keydown'));
  expect(classList.contains('is-tapped')).toBe(false);
});

it('goes to the title of a new screen, and on the way back to the row that was opened', async () => {
  await expectFocus('List');
  button('B')?.focus();
  show(record);
  await expectFocus('Record');
  button('Back')?.focus();
  show(list());
  await expectFocus('List');
  // B was left with the keys B, C, A. Were the list not marked as busy, A would be taken for the
  // nearest row that still stands.
  show(list('A').replace('<ul>', '<ul aria-busy="true">')); // the rows come later than the title, and the first ones first
  // Longer than the 100 ms after which `keepFocus` looks, so it has met the unfinished list by
  // then.
  await new Promise((resolve) => setTimeout(resolve, 300));
  show(list('A', 'B', 'C'));
  await expectFocus('B');
});

it('does the same where the record only hides its list', async () => {
  const rows = document.querySelector('ul');
  // The observer does not hear of `hidden`; the new heading is what calls it, and what makes this
  // another screen.
  const turnTo = (title: string, isListHidden: boolean): void => {
    if (rows) rows.hidden = isListHidden;
    document
      .querySelector('h1')
      ?.replaceWith(Object.assign(document.createElement('h1'), { tabIndex: -1, textContent: title }));
  };
  button('B')?.focus();
  turnTo('Record', true);
  await expectFocus('Record');
  turnTo('List', false);
  await expectFocus('B');
});

// Delete B is remembered as control 1 with the keys B, C, A. Without B the next key is C, whose
// first control gets the focus; with B drawn anew, control 1 does.
it.each([
  ['the row behind a deleted one', 'Delete B', ['A', 'C'], 'C'],
  ['the row before the last one', 'Delete C', ['A', 'B'], 'B'],
  ['the same control of a row that is drawn anew', 'Delete B', ['A', 'B', 'C'], 'Delete B'],
  ['the title once all rows have gone', 'Delete B', [], 'List'],
])('goes to %s', async (_, pressed, left, name) => {
  button(pressed)?.focus();
  show(list(...left));
  await expectFocus(name);
});

it('waits for a control that is disabled for a while, and leaves alone who has let go on purpose', async () => {
  const pressed = button('A');
  if (!pressed) throw new Error('no such button');
  pressed.focus();
  pressed.disabled = true;
  // Enabling the button before the browser has dropped its focus would prove nothing.
  await expect.poll(() => document.activeElement === pressed).toBe(false);
  pressed.disabled = false;
  await expectFocus('A');

  pressed.blur();
  // A click outside any control counts as letting go, as long as the heading stays the same.
  document.querySelector('ul')?.click();
  pressed.remove();
  // Nothing is to happen, so polling would pass at once; this gives a wrong move time to show.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(document.activeElement).toBe(document.body);
});
