// A part is taken out of a machine, and another one put in.
import { test } from 'vitest';
import { Day } from './testing/day/Day';
import { openTab } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

test('who cancels the readings of a part is back at the parts, and who leaves them out goes on', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await openTab(page, 9, 'Details');
  await page.press('View installed parts');
  for (const [button, next] of [
    ['Cancel', 'More: 020 | Trolley'],
    ['Go on without readings', 'Select the part to install'],
  ] as const) {
    await page.press('More: 020 | Trolley');
    await page.press('Install');
    await page.press(button);
    await page.until(next, () => page.isReady(page.named('button', next) as Element));
  }
});
