// The document server lends the addresses of its documents for minutes, and tells of them in pages.
import type { DemoServer } from 'tavrin-server/server';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { goHome, openTab } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

/** Files these many notes on the pump of job 2. */
function fileNotes({ store, newId }: DemoServer, count: number): void {
  // Any document that mentions this picture serves as the pattern. The notes take over its other
  // fields, and with them their place at the same machine.
  const [known] = store
    .table('Document')
    .all()
    .filter((each) => JSON.stringify(each).includes('seal.svg'));
  // Each note gets a key and a `pid` of its own, or they would be one record instead of many.
  for (let note = 1; note <= count; note++)
    store.table('Document').save({
      ...known,
      PrimaryKey: newId(),
      pid: newId(),
      contents: [{ base64: btoa('Grease it'), mimetype: 'text/plain', filename: `note${note}.txt` }],
    });
}

test('all documents of a machine are listed, and can be downloaded however long the list has been open', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', prepare: (server) => fileNotes(server, 60) });
  const { page } = day;
  await openTab(page, 2, 'Details');
  await page.press('Documents');
  const rows = () => page.all('.document-section li');
  await page.until('documents', () => rows().length);
  // The 60 notes and the two documents that were there before. Reading the first page alone would
  // give fewer.
  expect(rows().length).toBe(62);
  // Long enough for the addresses lent with the list to run out, so the download has to get a new
  // one.
  await day.pass(15);
  await page.tap('note', () => page.all('button', rows()[10])[0]);
  await page.until('copy', () => rows()[10]?.textContent?.includes('Open'));
});

test('a group of documents whose search was lost is read once the network is back', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device } = day;
  await openTab(page, 2, 'Details');
  // Loses just the searches with "Captured" in their address, with the error that `fetch` throws
  // when there is no connection. The other groups load, and the list says that something is
  // missing.
  day.network = async (request, send) => {
    if (request.url.includes('Captured')) throw new TypeError('Failed to fetch');
    return send(request);
  };
  await page.press('Documents');
  await page.see('cannot be read');
  day.walkOn();
  // The missing group is read when the connection returns, so it has to go first.
  device.setConnection('none');
  device.setConnection('wifi');
  await page.until('whole list', () => !page.text().includes('cannot be read'));
});

test('the picture of a machine is asked for anew in a slow network', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device, server } = day;
  const picture = () => page.all('img[alt=PUMP-70]')[0]?.getAttribute('src');
  await openTab(page, 2, 'Details');
  await page.until('picture', picture);
  await goHome(page);
  // The address of the first visit has run out by the next one.
  await day.pass(15);
  day.network = async (request, send) => {
    if (request.url.includes('/kabro/')) await device.wait(8_000);
    return send(request);
  };
  await openTab(page, 2, 'Details');
  const address = await page.until('picture', picture);
  // `until` gives back the address it has waited for. The server still serves it, so it is a new
  // one and not that of the first visit, even though answers took eight seconds.
  expect((await server.fetch(new Request(address))).status).toBe(200);
});
