/*
 * Needs a real browser, since it measures where the tabs lie. One strip, too narrow for its four
 * tabs, is drawn again with another selection or a longer text.
 */
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { TabButton } from './TabButton';

/**
 * The key is the first word only: "Report" and "Report (12 pages)" are the same mounted tab, so
 * the second step changes nothing but its text.
 */
const Tabs = ({ selected, last }: { selected: string; last: string }) => (
  <div className="tabs" style={{ width: 200, overflowX: 'auto' }}>
    <ul style={{ display: 'flex', whiteSpace: 'nowrap' }}>
      {['Details', 'Work done', 'Meter readings', last].map((name) => (
        <TabButton key={name.split(' ')[0]} isSelected={name.startsWith(selected)}>
          {name}
        </TabButton>
      ))}
    </ul>
  </div>
);

test('the selected tab stands in view as a whole, also once its text is longer', () => {
  const { container, rerender } = render(<Tabs selected="Details" last="Report" />);
  for (const [selected, last] of [
    ['Report', 'Report'],
    ['Report', 'Report (12 pages)'],
    ['Details', 'Report'],
  ] as const) {
    rerender(<Tabs selected={selected} last={last} />);
    const tab = screen.getByRole('tab', { selected: true }).getBoundingClientRect();
    const strip = container.firstElementChild?.getBoundingClientRect();
    expect(tab.left).toBeGreaterThanOrEqual(strip?.left ?? 0);
    // Half a pixel is left for rounding.
    expect(tab.right).toBeLessThanOrEqual((strip?.right ?? 0) + 0.5);
  }
});
