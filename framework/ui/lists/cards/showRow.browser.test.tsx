/*
 * Checks in a real browser, with real layout and scrolling, that `showRow` brings a row fully into
 * view among rows much higher than the list can show at once.
 */
import './ListBody.css';
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { showRow } from './showRow';

test.each([20, 59])('row %d of high ones comes into view as a whole', async (place) => {
  const { container } = render(
    <ul className="filter-group-card" style={{ height: 500, overflow: 'auto' }}>
      {Array.from({ length: 60 }, (_, row) => (
        <li key={String(row)} className="filter-item">
          <div style={{ height: 150 }}>{row}</div>
        </li>
      ))}
    </ul>,
  );
  const list = container.querySelector('ul') as HTMLElement;
  const row = list.children[place] as HTMLElement;
  showRow(row);
  await expect
    .poll(() => {
      // Polled, since `showRow` scrolls again after a frame; the height proves that the row has
      // its real size.
      const [own, around] = [row.getBoundingClientRect(), list.getBoundingClientRect()];
      return own.height >= 150 && own.top >= around.top && own.bottom <= around.bottom + 1;
    })
    .toBe(true);
});
