/*
 * Checks that a picture is kept until the user has signed in at the gateway, even if the app is
 * killed in between. The gateway's window is closed twice without a sign-in, once after the start
 * and once after the picture is sent. After the kill a new page takes the place of the old one in
 * the story, the gateway is filled in, and the picture has to arrive on the server.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { expectAccessible } from './testing/accessible';
import { more, press } from './testing/hands';
import { card, openJob } from './testing/onAgenda';
import { chooseServer, expectHome, signIn } from './testing/signIn';
import { newDevice } from './testing/story';

/** The window with the gateway's page, which opens by itself here. */
async function gatewayOf(page: Page): Promise<Page> {
  const shown = () => page.context().pages();
  const isGateway = (each: Page) => each.url().includes('/gateway/');
  // The window may open a little later than the step that causes it, so the pages are polled. A
  // closed window leaves this list, which lets each call find the one opened since.
  await expect.poll(() => shown().some(isGateway)).toBe(true);
  return shown().find(isGateway) as Page;
}

test('a photo waits for the sign-in that its server needs, also when the app is killed meanwhile', async () => {
  const story = await newDevice({ settings: { useorrexapi: '1' } });
  const { page, servers } = story;
  await chooseServer(page);
  await signIn(page);
  await (await gatewayOf(page)).close();
  // Turning the gateway away does not keep the user from the home screen. Only the picture has to
  // wait.
  await expectHome(page);

  await openJob(page, 4);
  await more(page, 'Take a picture');
  await press(page, 'Take picture');
  await expectAccessible(page);
  await page.getByRole('dialog').getByRole('button', { name: 'Send' }).click();
  await (await gatewayOf(page)).close();
  await page.getByText('Pictures and signatures wait on this device.').waitFor();

  // So soon after the sign-in the browser has not written all that it knows, and the gateway may be asked before the agenda.
  await story.device.kill();
  // The page from before the kill is dead, so everything from here on goes through story.page.
  story.page = await story.device.openApp();
  const gateway = await gatewayOf(story.page);
  await gateway.getByLabel('User name').fill('mlind');
  await gateway.getByLabel('Password').fill('demo');
  await gateway.getByRole('button', { name: 'Sign in' }).click();
  await expectHome(story.page);
  const photos = async () =>
    (await servers.records('Document')).filter((each) => JSON.stringify(each).includes('Captured Images'));
  // The poll ends when exactly one such document is there; none or two would keep it waiting until
  // it fails.
  await expect.poll(photos).toHaveLength(1);
  // The card is checked by itself, as it may lose its mark later than the server gets the picture.
  await expect.poll(() => card(story.page, 4).innerText()).not.toMatch(/Not sent/);
});
