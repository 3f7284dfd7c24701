/*
 * Renders two locked values, one with a label and one with an empty label, and compares their
 * measured boxes: the left edge and width must agree, while the top may differ.
 */
import 'voskix/css/index.css';
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { LockedValue } from './ControlFrame';

test('a value without a label stands under the other values', () => {
  const { container } = render(
    ['Symptom', ''].map((label) => (
      <LockedValue key={label} control={{ controlName: 'Symptom', label }} text="Drips at the shaft" />
    )),
  );
  const [labelled, other] = [...container.querySelectorAll('output')].map((value) =>
    value.getBoundingClientRect(),
  );
  expect([other?.left, other?.width]).toEqual([labelled?.left, labelled?.width]);
});
