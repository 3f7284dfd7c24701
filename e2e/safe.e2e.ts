/*
 * Feeds the app bad settings, menus, links and scripts, and checks what it keeps, shows and asks
 * the network for. Two helpers look into the browser's storage: isStored searches files and local
 * storage for a text, protectedNames lists the keys of the secrets store. The demo servers give
 * the wrong answers through servers.fail, and where a rule is set to last, recover ends it before
 * the next case. The last two tests also step in at the network and in the page itself.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { closeLoadAlerts, press } from './testing/hands';
import { chooseServer, expectHome, signIn } from './testing/signIn';
import { newDevice, signedIn } from './testing/story';

// What a hostile link, a broken server or a fault of the app itself must not be able to do.

/** Whether the text stands in the app's database files or in its local storage. */
const isStored = (page: Page, text: string): Promise<boolean> =>
  page.evaluate(async (wanted) => {
    async function holds(folder: FileSystemDirectoryHandle): Promise<boolean> {
      for await (const entry of folder.values()) {
        // A folder is searched by calling holds again, a file by reading it as text. The first hit
        // ends the search.
        if (entry.kind === 'directory' ? await holds(entry) : (await contentOf(entry)).includes(wanted))
          return true;
      }
      return false;
    }
    // A file that is written while it is read has to be read again.
    const contentOf = async (file: FileSystemFileHandle): Promise<string> =>
      (await file.getFile()).text().catch(() => contentOf(file));
    // Local storage is searched in its JSON form, where quotes and backslashes are escaped, so a
    // wanted text should contain neither.
    return JSON.stringify(localStorage).includes(wanted) || holds(await navigator.storage.getDirectory());
  }, text);

const protectedNames = (page: Page): Promise<string> =>
  page.evaluate(
    () =>
      new Promise((resolve) => {
        // Without a version number the database opens as it stands. The app must have created it
        // and its store beforehand, since the transaction below needs both.
        const opening = indexedDB.open('platform');
        opening.onsuccess = () => {
          const names = opening.result.transaction('secrets').objectStore('secrets').getAllKeys();
          // The keys come back as one string with commas between them, so the tests look for a
          // part of that string.
          names.onsuccess = () => resolve(names.result.join());
        };
      }),
  );

test("the server's settings with their client secret lie in the protected store alone, until the sign-out", async () => {
  const { page, servers } = await newDevice();
  // The settings travel in Base64, so the secret could be left behind in two forms. Both are
  // searched for below, the encoded file and the plain word.
  const FileData = btoa('<guvsettings><voklsecret>{"cs":"hunter2"}</voklsecret></guvsettings>');
  await servers.fail({ on: '/GUVSettings', failure: { kind: 'otherAnswer', body: { FileData } } });
  await chooseServer(page);
  await signIn(page);
  await expectHome(page);
  // This text is one that the app does store. Finding it shows that the search works, without
  // which the two misses below would prove nothing.
  expect(await isStored(page, '/Navigation/StartMenu')).toBe(true);
  expect([await isStored(page, FileData), await isStored(page, 'hunter2')]).toEqual([false, false]);
  expect(await protectedNames(page)).toContain('GUV_SETTINGS');

  await press(page, 'Menu');
  await press(page, 'Sign out');
  // The menu has a button of the same name, so the search is confined to the dialog.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click();
  await expect.poll(() => protectedNames(page)).not.toContain('GUV_SETTINGS');
});

test('a malformed menu or feature list is not kept, and no error leaves a blank page or goes unlogged', async () => {
  const { page, servers } = await signedIn();
  await closeLoadAlerts(page);
  for (const [on, body] of [
    ['/StartMenu', [{ '@attributes': { type: 'filter', name: { en: 'My Agenda' } } }, null]],
    ['/GetFeatureList', { Message: 'Under construction' }],
  ] as const) {
    await servers.fail({ on, times: 'always', failure: { kind: 'otherAnswer', body } });
    // The first start receives the malformed answer and the second shows whether anything kept
    // from it does harm. With two answers that makes four starts.
    for (const _start of ['that gets the answer', 'after it']) {
      await page.reload();
      await expectHome(page);
      await press(page, 'Menu');
      // Either message will do, for what counts is that the menu still opens and reports how the
      // update went.
      await page.getByText(/Jobs updated, everything sent|Jobs and lists could not be updated/).waitFor();
    }
    await servers.recover();
  }

  await page.evaluate(() => {
    // Thrown from a timer, the error reaches the page as an uncaught one. Thrown directly, it
    // would only make evaluate fail.
    setTimeout(() => {
      throw new Error('thrown by nobody');
    });
    // Rejections of code that the test itself has evaluated are not told to the page.
    const reason = new Error('awaited by nobody');
    // The promise in the event is a fulfilled one, so the browser adds no rejection of its own to
    // the one dispatched here.
    dispatchEvent(new PromiseRejectionEvent('unhandledrejection', { promise: Promise.resolve(), reason }));
  });
  for (const error of ['thrown by nobody', 'awaited by nobody'])
    await expect.poll(() => isStored(page, `[unhandled] Error: ${error}`)).toBe(true);

  // The offline copy would serve the program whatever the network does.
  await page.evaluate(async () => (await navigator.serviceWorker.ready).unregister());
  // A service worker that is unregistered goes on serving the pages it controls, so the page is
  // left before the app is opened again.
  await page.goto('about:blank');
  await page.context().route(/\/assets\/app-.*\.js/, (route) => route.abort());
  await page.goto(servers.address);
  // A trial click checks that the button is there and can be pressed, without pressing it.
  await page.getByRole('button', { name: 'Try again' }).click({ trial: true });
});

test('a branding link plants no request, and the page holds to its policy', async () => {
  const { page, servers } = await newDevice();
  await page.getByLabel('Use Single Sign On.').waitFor();
  const elsewhere: string[] = [];
  // Requests to the other host are noted and cut off, so the test needs nothing outside.
  await page.context().route('https://elsewhere.test/**', (route) => {
    elsewhere.push(route.request().url());
    return route.abort();
  });
  // The background colour hides an address in the fallback of a CSS variable, which a browser
  // would fetch if the value went into a style unchecked. The logo is an ordinary image address
  // and may be asked for.
  const link = new URLSearchParams({
    brandingColor: 'rgb(1,2,3)',
    brandingBackgroundColor: 'var(--x,url(https://elsewhere.test/colour))',
    logoUrl: 'https://elsewhere.test/logo',
  });
  await page.goto(`${servers.address}?${link}`);
  await expect.poll(() => elsewhere).toEqual(['https://elsewhere.test/logo']);

  const answer = await page.goto(servers.address);
  await chooseServer(page);
  await signIn(page);
  await expectHome(page);
  // Still one request after a start without the link and a sign-in: the colour was neither fetched
  // later nor stored.
  expect([elsewhere.length, await isStored(page, 'elsewhere.test/colour')]).toEqual([1, false]);

  expect(answer?.headers()).toMatchObject({
    'x-content-type-options': 'nosniff',
    'content-security-policy': "frame-ancestors 'self'",
  });
  // A set, because one directive may be violated more than once.
  const refused = new Set<string>();
  await page.exposeFunction('refused', (directive: string) => void refused.add(directive));
  await page.evaluate(() => {
    addEventListener('securitypolicyviolation', (event) =>
      Object(globalThis).refused(event.effectiveDirective),
    );
    // Each element breaks one directive: base breaks base-uri, object breaks object-src, and the
    // form breaks form-action once it is submitted. The form names no target, so even sending to
    // the page's own address is refused.
    const planted = '<base href="/elsewhere/"><object data="/oauth.html"></object><form id="planted"></form>';
    document.body.insertAdjacentHTML('beforeend', planted);
    document.querySelector<HTMLFormElement>('#planted')?.submit();
  });
  // The violations arrive in no fixed order, hence the sorting.
  await expect.poll(() => [...refused].sort()).toEqual(['base-uri', 'form-action', 'object-src']);
});
