/*
 * Measures in a laid-out page, with the style sheets loaded, that the cart preview starts 4 px
 * below the header, whether or not a banner pushes the header down.
 */
import 'voskix/css/index.css';
import '../MaterialContainer.css';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { MaterialModel } from '../MaterialModel';
import { MaterialCartPreview } from './MaterialCartPreview';

afterEach(cleanup);

test.each([0, 40])('the cart opens under its button, below a banner of %i px', (height) => {
  const model = new MaterialModel('JOB', 'LIST', () => undefined);
  const screen = (isOpen: boolean) => (
    <>
      <div style={{ height }} />
      <header className="header" />
      {isOpen && <MaterialCartPreview model={model} />}
    </>
  );
  // The first render leaves the cart closed, so the header is already in the document when the
  // preview mounts.
  const { container, rerender } = render(screen(false));
  rerender(screen(true));
  const header = container.querySelector('header')?.getBoundingClientRect();
  const cart = document.querySelector('.cart-preview')?.getBoundingClientRect();
  expect(header?.top).toBe(height);
  expect(cart?.top).toBe(Number(header?.bottom) + 4);
});
