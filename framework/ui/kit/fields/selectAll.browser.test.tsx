/*
 * Clicks into and out of a number box in a real browser and reads the selection from the box after
 * each click.
 */
import { render } from '@testing-library/react';
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Textbox } from './Textbox';

function Reading() {
  const [value, setValue] = useState('1240');
  return <Textbox type="number" label="Reading" value={value} onValueChange={setValue} />;
}

test('what is typed after a click of the mouse takes the place of the number, and a second click goes into it', async () => {
  const { getByRole } = render(
    <>
      <Reading />
      <button type="button">Elsewhere</button>
    </>,
  );
  const box = getByRole('textbox') as HTMLInputElement;
  const selected = () => [box.selectionStart, box.selectionEnd];
  // The state that `selectAll` shares between calls outlives a visit, so what one visit leaves
  // behind would show in the next.
  for (let visit = 0; visit < 3; visit++) {
    await userEvent.click(page.getByRole('textbox'));
    expect(selected()).toEqual([0, 4]);
    await userEvent.click(page.getByRole('button'));
  }
  await userEvent.click(page.getByRole('textbox'));
  await new Promise((resolve) => setTimeout(resolve, 600)); // or both would be a double click
  await userEvent.click(page.getByRole('textbox'));
  // Equal ends are a bare caret: the box had the focus already, so the second click selects
  // nothing.
  expect(selected()[0]).toBe(selected()[1]);
});
