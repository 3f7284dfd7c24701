/*
 * Follows a user from the first opening of the app to the home screen, by password and through the
 * gateway, and through what can go wrong on the way. The demo servers are told to be slow, to
 * refuse or to fail, and recover returns them to normal. Where the app is switched off, a new page
 * from device.openApp takes over, and what it shows comes from what the device has kept. Many of
 * the screens passed are also checked for accessibility.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { expectAccessible } from './testing/accessible';
import { press, title } from './testing/hands';
import { chooseServer, expectHome, signIn } from './testing/signIn';
import { newDevice, signedIn } from './testing/story';

// From the icon to the home screen.

/** Tables come slowly, so that there is a download to be seen. */
const SLOW_TABLES = { on: '/TableData', times: 'always', failure: { kind: 'slow', delayMs: 50 } } as const;

/** Beneath a banner the button lies lower, where the menu has its switch. The second tap comes once that has slid in. */
async function tapMenuTwice(page: Page): Promise<void> {
  // The position is measured before the first tap and used for both, as a finger that taps twice
  // stays in place even when the menu has slid beneath it.
  const button = await page.getByRole('button', { name: 'Menu' }).boundingBox();
  if (!button) throw new Error('The menu has no button');
  const tap = () => page.touchscreen.tap(button.x + button.width / 2, button.y + button.height / 2);
  await tap();
  // The trial click waits until the switch is in view and has stopped moving, but does not turn
  // it.
  await page.getByLabel('Offline mode').click({ trial: true });
  await page.waitForTimeout(500);
  await tap();
}

test('the first day: in by name, around the menu, offline by choice, another look, out, and in again at the gateway', async () => {
  const { page, servers } = await newDevice();
  await page.getByText("With it, you sign in on your company's own page.").waitFor();
  await page.getByText('Your administrator has set up the app').waitFor();
  await expectAccessible(page);
  await chooseServer(page);
  await expectAccessible(page);
  // This has to be set before the sign-in, which starts the download, or the progress bar could be
  // gone before it is looked for.
  await servers.fail(SLOW_TABLES);
  await signIn(page);
  await page.getByRole('progressbar').waitFor();
  await expectAccessible(page);
  await expectHome(page);
  await expectAccessible(page);

  await press(page, 'Menu');
  await page.getByText('Mara Lind').waitFor();
  await page.getByText('Jobs updated, everything sent').waitFor();
  await expectAccessible(page);
  const rows = await page.getByRole('navigation').getByRole('listitem').allInnerTexts();
  const entries = rows.filter((text) => !text.startsWith('Web links')); // a folder, not a screen
  // The comparison is exact, so an entry that is missing, added or moved fails the test.
  expect(entries).toEqual([
    'My Agenda',
    'Time Log',
    'Customers',
    'Equipment',
    'Van Inventory',
    'Receiving',
    'Sent to the office',
  ]);
  for (const entry of entries) {
    await press(page, entry);
    await expect.poll(() => title(page)).toBe(entry);
    await expectAccessible(page);
    // Opening a screen closes the menu, so it is opened again for the next entry. After the last
    // one it stays open, as the offline switch below needs it.
    await press(page, 'Menu');
  }

  await page.getByLabel('Offline mode').click();
  await page
    .getByText(
      'Offline mode is on. Nothing is sent until you switch it off in the main menu or start the app again.',
    )
    .waitFor();
  await page.getByText('You are offline').waitFor();
  await expectAccessible(page);
  await page.keyboard.press('Escape');
  await tapMenuTwice(page);
  // The second tap fell where the switch lies and must not have turned it, so offline mode is
  // still on.
  expect(await page.getByLabel('Offline mode').isChecked()).toBe(true);
  await page.getByLabel('Offline mode').click();
  await page.getByText('Jobs updated, everything sent').waitFor();

  // A function, because the attribute is read again after the change and once more at the end.
  const look = () => page.locator('html').getAttribute('data-look');
  expect(await look()).toBe('classic');
  await press(page, 'Settings');
  await expectAccessible(page);
  // The box is ticked at first, so this click clears it, and saving then brings the modern look.
  await page.getByLabel('Classic look').click();
  await press(page, 'Save');
  await expect.poll(look).toBe('modern');
  await press(page, 'Menu'); // a change of look closes it
  await expectAccessible(page);

  await press(page, 'Sign out');
  await page
    .getByText('Unsent changes stay on this device. They can be sent once you have signed in again.')
    .waitFor();
  await expectAccessible(page);
  await page.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click();
  await page.getByLabel('Use Single Sign On.').setChecked(true);
  const openGateway = async () =>
    (await Promise.all([page.waitForEvent('popup'), press(page, 'Sign In')]))[0];
  // The first visit to the gateway is cancelled. It must end in a plain notice, and the same
  // button must then open the gateway again.
  await (await openGateway()).getByRole('button', { name: 'Cancel' }).click();
  const news = page.getByRole('alertdialog', { name: 'Sign In' }); // nothing has failed
  await news.getByText('The sign-in was not completed.').waitFor();
  await news.getByRole('button', { name: 'Close' }).click();
  const gateway = await openGateway();
  await gateway.getByLabel('User name').fill('mlind');
  await gateway.getByLabel('Password').fill('demo');
  await gateway.getByRole('button', { name: 'Sign in' }).click();
  await expectHome(page);
  // The chosen look outlasts signing out and in again.
  expect(await look()).toBe('modern');
});

test('without its server the app starts, the user is still signed in, and the home screen stands', async () => {
  const { device, servers } = await signedIn();
  await device.switchOff();
  // The server stops only after the app is off, so the next start is the first to find it gone.
  await servers.stop();

  const page = await device.openApp();
  await expectHome(page);
  await press(page, 'Menu');
  await page.getByText('Mara Lind').waitFor();
  // With the server stopped, the photo can only come from the device.
  await page.locator('img.photo').waitFor();
  // Seven screens and the Web links folder, the same rows that the first test finds in the menu.
  expect(await page.getByRole('navigation').getByRole('listitem').count()).toBe(8);
});

test('a first download that was cut off goes on where it was', async () => {
  let { page, device, servers } = await newDevice();
  // Notes the ID of each table that the current page asks for. The listener belongs to one page,
  // so a new page needs a call of its own. Requests are noted when they are sent, whether or not
  // an answer comes.
  const tables = () => {
    const asked: string[] = [];
    page.on('request', (request) => {
      const { pathname, searchParams } = new URL(request.url());
      if (pathname.endsWith('/TableData')) asked.push(searchParams.get('TableID') ?? '');
    });
    return asked;
  };
  const first = tables();
  // Twenty tables come; the others would take longer than the story.
  await servers.fail({ on: '/TableData', times: 20, failure: { kind: 'slow', delayMs: 0 } });
  // This rule takes over when the twenty quick answers are used up. Its two minutes keep the
  // download open until the app is switched off.
  await servers.fail({ on: '/TableData', times: 'always', failure: { kind: 'slow', delayMs: 120_000 } });
  await chooseServer(page);
  await signIn(page);
  await page.getByRole('progressbar').waitFor();
  // More than twenty requests mean that the quick answers are spent and a slow one is being waited
  // for.
  await expect.poll(() => first.length).toBeGreaterThan(20);
  await device.switchOff();
  await servers.recover();

  page = await device.openApp();
  const second = tables();
  // The second start first meets a server that does not answer, so that Try again has something to
  // make good.
  await servers.fail({ on: '/TableData', times: 'always', failure: { kind: 'unreachable' } });
  await signIn(page);
  await page.getByText('The server does not answer').waitFor();
  await expectAccessible(page);
  await servers.recover();
  await press(page, 'Try again');
  await expectHome(page);
  // The table asked for first had arrived before the cut and must not be fetched again, while the
  // many that were missing are.
  expect(second).not.toContain(first[0]);
  expect(second.length).toBeGreaterThan(10);
});

test('whatever keeps somebody from signing in is said in one sentence, with a way on', async () => {
  const { page, device, servers } = await newDevice();
  // Waits for the sentence in the dialog and then presses the way on, which also closes the dialog
  // for the next case.
  const expectSaid = async (sentence: string, wayOn: string): Promise<void> => {
    const dialog = page.getByRole('alertdialog');
    await dialog.getByText(sentence).waitFor();
    await expectAccessible(page);
    await dialog.locator('.modal-buttonset').getByRole('button', { name: wayOn }).click();
  };
  // Names ending in .invalid are reserved and never resolve, so this server cannot be reached from
  // any network.
  await chooseServer(page, 'http://nobody.invalid/REST');
  await signIn(page);
  await expectSaid('The server nobody.invalid cannot be reached.', 'Connection Settings');
  // The path is added without a slash of its own, so the address has to end in one.
  await page.getByRole('textbox', { name: 'Server URL' }).fill(`${servers.address}REST`);
  await press(page, 'Save');
  // The settings must be gone before the next sign-in, as the form lies behind them.
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await signIn(page, 'mlind', 'wrong');
  await expectSaid('Invalid username and/or password', 'Close');
  await servers.fail({
    on: '/REST/',
    times: 'always',
    failure: { kind: 'error', status: 503, text: 'Closed for the night' },
  });
  await signIn(page);
  await expectSaid('The server answered with error 503', 'Close');
  await servers.recover();
  await signIn(page);
  await expectHome(page);

  // The first window is still open and signed in, so the second has to stand back.
  const second = await device.openApp();
  await second.getByText('The app is open in another window.').waitFor();
  await expectAccessible(second);
  await second.close();

  // Overnight the server has forgotten who this is.
  await servers.fail({ on: '/REST/', times: 'always', failure: { kind: 'refused' } });
  // The reload makes the app turn to the server with its old sign-in, which is now refused.
  await page.reload();
  await expectSaid('Your sign-in has expired. Please sign in again.', 'Close');
  await servers.recover();

  // Another user is warned about the one before, and Sign In in the warning goes on with the new
  // name. The menu then has to show that name.
  await signIn(page, 'jberg');
  await expectSaid('Somebody else worked on this device last.', 'Sign In');
  await expectHome(page);
  await press(page, 'Menu');
  await page.getByText('Jonas Berg').waitFor();
});
