import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { press } from './testing/hands';
import { closeLoadAlert, expectHome } from './testing/signIn';
import { silenceServers } from './testing/silence';
import { signedIn } from './testing/story';

// Starts at which the device says that it is online, and the server is no help.

/** Starts the app anew and opens the menu. Gives the function that tells what the menu has said of the data since. */
async function restart(page: Page, { loadFails = false } = {}): Promise<() => Promise<string>> {
  await page.addInitScript(() => {
    sessionStorage.said = '';
    new MutationObserver(() => {
      const status = document.querySelector('.sync-status')?.textContent ?? '';
      if (!sessionStorage.said.includes(status)) sessionStorage.said += `${status};`;
    }).observe(document, { subtree: true, childList: true, characterData: true });
  });
  await page.reload();
  if (loadFails) await closeLoadAlert(page);
  await expectHome(page);
  await press(page, 'Menu');
  return () => page.evaluate(() => sessionStorage.said);
}

const expectInMenu = (page: Page, words: string): Promise<void> =>
  page.locator('.sync-status').getByText(words).waitFor();

test('in a basement the day opens at once and counts as offline; upstairs the data is synced by itself', async () => {
  const { page } = await signedIn();
  const goUpstairs = await silenceServers(page);
  const said = await restart(page);
  await expectInMenu(page, 'The office cannot be reached');
  expect(await said()).not.toContain('Jobs updated, everything sent');

  // What was sent down there is lost; only the probe that goes on finds the server again.
  await goUpstairs();
  await page.getByText('Jobs updated, everything sent').waitFor();
});

test('a server that is gone, and differences that fail, are not called synced', async () => {
  const { page, servers } = await signedIn();
  const differences = { kind: 'otherAnswer', body: { deltaupdate: 'true' } } as const;
  for (const rule of [
    { on: '/REST', failure: { kind: 'unreachable' }, says: 'The office cannot be reached' },
    {
      on: '/TableData',
      failure: { kind: 'error', status: 500, text: 'Broken' },
      says: 'Jobs and lists could not be updated',
    },
  ] as const) {
    const { says, ...failure } = rule;
    await servers.fail({ ...failure, times: 'always' });
    await servers.fail({ on: '/OfflineRequest/Settings', times: 'always', failure: differences });
    const said = await restart(page, { loadFails: rule.on === '/TableData' });
    await expectInMenu(page, says);
    expect(await said()).not.toContain('Jobs updated, everything sent');
    await servers.recover();
  }
  await restart(page);
  await page.getByText('Jobs updated, everything sent').waitFor();
});
