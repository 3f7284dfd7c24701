/*
 * Checks that the quantity field goes on showing what was typed after its parent has stored
 * something else for it.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { QuantityBox } from './QuantityBox';

afterEach(cleanup);

/** Keeps a zero as no quantity, as the cart does. */
function CartRow() {
  // For both cases the change handler ends in `|| ''`, since 0 and NaN are falsy, so the box is
  // rendered again with an empty initialValue while the typed text has to stay.
  const [kept, keep] = useState<unknown>(1);
  return (
    <QuantityBox
      controlName="line"
      productNumber="OIL-1"
      initialValue={kept}
      onChange={(typed) => keep(Number(typed) || '')}
    />
  );
}

test.each([
  ['0', 'may be the beginning of "0.5"'],
  ['2,x', 'is refused by the cart, and can be corrected'],
])('the typed "%s" stays in the box: it %s', (value) => {
  render(<CartRow />);
  const box = screen.getByRole<HTMLInputElement>('textbox');
  fireEvent.input(box, { target: { value } });
  fireEvent.blur(box);
  expect(box.value).toBe(value);
});
