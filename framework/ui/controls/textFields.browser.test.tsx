/*
 * Runs the text fields in a real browser, where composed input and the clipboard act on the box
 * itself. A control is drawn under an owner that hands its reports back, the caret is placed, and
 * text arrives by composition or keys. The tests then compare the box's text with the toasts in
 * the document.
 */
import { cleanup, render } from '@testing-library/react';
import type { ComponentType } from 'react';
import { afterEach, expect, test } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { Textbox } from '../kit/fields/Textbox';
import { MultiLineTextBox } from './MultiLineTextBox';
import { SingleLineTextBox } from './SingleLineTextBox';
import { Owner } from './testing/Owner';
import type { TextFieldProps } from './text/textRules';

afterEach(() => {
  // A toast left in the document would be counted by notices() in the next test.
  cleanup();
  for (const toast of document.querySelectorAll('.toast')) toast.remove();
});
const notices = () => [...document.querySelectorAll('.toast')].map(({ textContent }) => textContent);

async function enter(Control: ComponentType<TextFieldProps>, props: Partial<TextFieldProps>, caret: number) {
  render(<Owner Control={Control} props={{ controlName: 'Notes.Text', value: '', ...props }} heard={[]} />);
  const box = document.querySelector<HTMLInputElement>('input, textarea');
  if (!box) throw new Error('There is no field');
  await userEvent.click(page.getByRole('textbox'));
  // Set after the click, because the click moves the caret too.
  box.setSelectionRange(caret, caret);
  return box;
}

/** The keyboard of a phone hands over the whole word at each key, and at the end once more. */
async function compose(words: readonly string[]): Promise<void> {
  // Each composition replaces the one before it; only insertText commits the word.
  for (const text of words) {
    const caret = { selectionStart: text.length, selectionEnd: text.length };
    await cdp().send('Input.imeSetComposition', { text, ...caret });
  }
  await cdp().send('Input.insertText', { text: words.at(-1) ?? '' });
}

const SomeTextbox = ({ controlName, onValueChange, value, ...props }: TextFieldProps) => (
  <Textbox {...props} value={String(value)} onValueChange={(text) => onValueChange?.(controlName, text)} />
);
const controls = [SingleLineTextBox, MultiLineTextBox, SomeTextbox];

test.each(controls)(
  'a word that has no room gives way itself, and the field says so: %o',
  async (Control) => {
    const box = await enter(Control, { value: 'Pump leaks', maxLength: 12 }, 5);
    // Ten of 12 characters are taken, so "P-" fits and "P-7" would make 13. The end of the old
    // text must survive.
    await compose(['P', 'P-', 'P-7', 'P-7 ']);
    expect([box.value, notices()]).toEqual(['Pump P-leaks', ['Field: At most 12 characters are allowed.']]);
  },
);

test.each(controls)('a pasted text that has no room is cut, and the field says so: %o', async (Control) => {
  const box = await enter(Control, { value: 'Pump leaks', maxLength: 12 }, 0);
  await userEvent.keyboard('{Control>}ac{/Control}{End}{Control>}v{/Control}');
  expect([box.value, notices()]).toEqual(['Pump leaksPu', ['Field: At most 12 characters are allowed.']]);
});

test.each(controls)('a field that is full says so at the next letter: %o', async (Control) => {
  const box = await enter(Control, { value: 'Pump leaks', maxLength: 12 }, 10);
  // These two characters fill the field to exactly 12, which is still no reason for a notice.
  await compose([' ', ' n']);
  expect(notices()).toEqual([]);
  await userEvent.keyboard('ow');
  expect([box.value, notices()]).toEqual(['Pump leaks n', ['Field: At most 12 characters are allowed.']]);
});

test('capitals are made of a word without repeating its letters', async () => {
  const box = await enter(SingleLineTextBox, { upperCaseOnly: true }, 0);
  await compose(['p', 'po', 'po-', 'po-7']);
  // Four characters prove that no step was added to the one before. The capitals are only style
  // until the field is left.
  expect([box.value.length, getComputedStyle(box).textTransform]).toEqual([4, 'uppercase']);
  await userEvent.tab();
  expect(box.value).toBe('PO-7');
});
