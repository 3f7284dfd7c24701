// Documents that lie behind the gateway: whoever signs in by password has to sign in there, too.
import { assignment } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { goHome, openTab, printWorkOrder, signOff } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

const QUESTION = 'You are not signed in to the document server.';
const WAITS = 'Pictures and signatures wait on this device';
const HOUR_MS = 3_600_000;

/** Opens job 4 of a technician who signs in at the gateway with his first sign-in, or closes its page. */
async function begin({ declinesGateway = true } = {}) {
  const day = await Day.begin(1, app, {
    ...{ screen: 'tablet', declinesGateway },
    features: { HandlingMultipleSignatures: true },
    settings: { useorrexapi: '1', techtosignoffmultipletimes: 'true' },
  });
  await openTab(day.page, 4, 'Details');
  return {
    day,
    // The comment is more than decoration: arrived finds these files at the office by a word in
    // it.
    async attach(name: string): Promise<void> {
      await day.page.press('More');
      await day.page.press('Attach file');
      await day.page.attach(new File(['Valve 3'], name, { type: 'text/plain' }));
      await day.page.enter('Comment', 'Where it leaks');
      await day.page.press('Send');
    },
    sign: () => signOff(day.page),
    print: () => printWorkOrder(day.page),
    /** Waits for the page at which the technician signs in. Long after a tap the app asks for another one. */
    async gateway(): Promise<void> {
      const { page } = day;
      const isAsked = () => page.text().startsWith(QUESTION);
      // Either the window is open already or the app asks first. Browsers open a window only
      // shortly after a tap, so a late one needs the tap on Sign In.
      await page.until('question', () => page.windows.address || isAsked());
      if (isAsked()) await page.press('Sign In');
      await page.until('page of the gateway', () => page.windows.address);
    },
    // Waits for exactly this number. A document that arrived twice would overshoot it and the wait
    // would fail.
    arrived: (count: number) =>
      day.page.until(`${count} documents at the office`, () => {
        const documents = day.server.store.table('Document').all();
        return documents.filter((each) => /leaks|UE5H/.test(JSON.stringify(each))).length === count;
      }),
  };
}

test('files and signatures ask once for the sign-in that they need, and leave with it; a print needs none', async () => {
  const { day, attach, sign, print, gateway, arrived } = await begin();
  await print();
  await day.pass(1);
  const ofJob = { ServiceAssignmentID: assignment(4) };
  expect(day.server.store.table('PrintJob').where(ofJob)).toHaveLength(1);
  // The print has left and no second window was opened, so printing did not need the gateway.
  expect(day.page.windows.shown).toBe(1); // that of the first sign-in
  await attach('one.txt');
  await gateway();
  // The second file and the signature are added while the gateway's page is still open. They must
  // join the sign-in that is under way, which is why one signIn lets all three leave.
  await attach('two.txt');
  await sign();
  await day.pass(30);
  await day.page.windows.signIn('mlind');
  await arrived(3);
  expect(day.page.windows.shown).toBe(2);
});

test('whoever declines is told what waits, is not asked again, and signs in by opening the documents', async () => {
  const { day, attach, sign, gateway, arrived } = await begin();
  const { page } = day;
  await attach('one.txt');
  await gateway();
  await page.windows.close();
  await page.see(WAITS);
  await sign();
  await day.pass(30);
  // Two windows were shown, that of the first sign-in and the one that was closed. The signature
  // has opened no third, and no question lies in front of the page.
  expect([page.windows.shown, page.front]).toEqual([2, page.body]);
  // Opening the documents is a wish of the technician's own, so here the app may ask again
  // although he has declined before.
  await page.press('Documents');
  await gateway();
  await page.windows.close();
  await page.see(QUESTION);
  await page.until('waiting signature', () => page.named('button', 'Delete'));
  await page.press('Close');
  await page.press('Documents');
  await gateway();
  await page.windows.signIn('mlind');
  await arrived(2);
});

test('signatures for several jobs ask for it too', async () => {
  const { day, gateway, arrived } = await begin();
  const { page } = day;
  await goHome(page);
  // Two operations of one order are two jobs. One signature is given for both, and two documents
  // have to arrive.
  for (const operation of ['10', '20']) await page.press(`Select 0004000104 | ${operation}`);
  await page.press('Customer signature');
  await page.enter('Signed by', 'Ann Dale');
  await page.sign();
  await page.press('OK');
  await gateway();
  await page.windows.signIn('mlind');
  await arrived(2);
});

// At 0 the clock has not moved, so only the server's refusal can tell that the token is no longer
// good. At two hours the device's own clock has moved on as well.
test.each([0, 2 * HOUR_MS])(
  'when the gateway no longer renews a token of %i ms, what waits asks for a new sign-in and is not refused',
  async (ageMs) => {
    const { day, attach, gateway, arrived } = await begin({ declinesGateway: false });
    day.server.tokens.revokeAll();
    day.device.now += ageMs;
    await attach('one.txt');
    await gateway();
    await day.page.windows.close();
    await day.page.see(WAITS);
    // The number of windows is noted here and compared after another job was opened, so only
    // windows opened in between count.
    const { shown } = day.page.windows;
    await goHome(day.page);
    await openTab(day.page, 2, 'Details');
    await day.pass(30);
    expect(day.page.windows.shown).toBe(shown); // the picture of its machine is not worth a question
    await day.page.press('Documents');
    await gateway();
    await day.page.windows.signIn('mlind');
    await arrived(1);
    await day.page.press('Close');
    // The token from the sign-in just made is revoked too. The app has to ask once more, so one
    // success must not end its asking.
    day.server.tokens.revokeAll();
    await attach('two.txt');
    await gateway();
    await day.page.windows.signIn('mlind');
    await arrived(2);
  },
);

test.each([0, 2 * HOUR_MS])(
  "a job opens without a question when the gateway no longer renews a token of %i ms: its machine's picture is not worth one",
  async (ageMs) => {
    const { day } = await begin({ declinesGateway: false });
    const { page } = day;
    // The picture has to be there first. This shows that the token was good before it is revoked.
    await page.until('picture of the machine', () => page.all('img[alt=BOILER-2]')[0]);
    day.server.tokens.revokeAll();
    day.device.now += ageMs;
    await goHome(page);
    await openTab(page, 2, 'Details');
    await day.pass(1);
    expect([page.windows.shown, page.text().startsWith(QUESTION)]).toEqual([1, false]);
  },
);

test("an item's picture says that it needs a new sign-in, in place of an empty window", async () => {
  const { day } = await begin({ declinesGateway: false });
  const { page } = day;
  await page.press('Material');
  await page.press('Add');
  await page.enter('Search', 'SEAL-12');
  await page.press('Go');
  // Revoked only after the search, so the part is listed and nothing but its picture needs the
  // token.
  day.server.tokens.revokeAll();
  // The picture is asked for twice. The first attempt meets the refusal and says that it failed,
  // the second one already knows that a new sign-in is needed.
  for (const words of ['failed', QUESTION]) {
    await page.press('More: SEAL-12');
    await page.press('Show the picture');
    await page.see(words);
    await page.press('Close');
  }
});

test('the list of documents asks for a new sign-in when the old one has ended before its time', async () => {
  const { day, gateway } = await begin({ declinesGateway: false });
  // The clock is left alone, so by its age the token still looks good and only the refusal shows
  // that it has ended.
  day.server.tokens.revokeAll();
  await day.page.press('Documents');
  await gateway();
  await day.page.windows.signIn('mlind');
  await day.page.see('No document found');
});

test('what waits leaves by itself when only a foreign network has refused the sign-in', async () => {
  const { day, attach, gateway, arrived } = await begin({ declinesGateway: false });
  let isForeign = true;
  // Only requests to the gateway get this 401, and they never reach it. The gateway itself has
  // refused nothing, so its tokens remain good.
  day.network = async (request, send) =>
    isForeign && request.url.includes('/gateway/') ? new Response(null, { status: 401 }) : send(request);
  await attach('one.txt');
  await gateway();
  await day.page.windows.close();
  await day.page.see(WAITS);
  // Nobody signs in after this. The file must leave with the sign-in that the device still has.
  isForeign = false;
  await day.pass(10);
  await arrived(1);
});

test('a gateway that renews no token is asked for another when the document server refuses the old one', async () => {
  const { day, attach, gateway, arrived } = await begin();
  day.network = async (request, send) => {
    const answer = await send(request);
    if (!request.url.endsWith('/gateway/token')) return answer;
    // A property that is undefined is left out of JSON, so the app receives an answer with no
    // refresh token at all. The body was read for this, hence the new response.
    return Response.json({ ...(await answer.json()), refresh_token: undefined });
  };
  // The entries count from 0, so the rounds expect 1, 2 and 3 documents. The second round repeats
  // the first to show that a token got by such a new sign-in can be replaced in turn.
  for (const [sent, ageMs] of [0, 0, 2 * HOUR_MS].entries()) {
    day.server.tokens.revokeAll();
    day.device.now += ageMs;
    await attach(`${sent}.txt`);
    await gateway();
    await day.page.windows.signIn('mlind');
    await arrived(sent + 1);
  }
});

test('a signature made offline asks when the network is back, and again when the app was killed meanwhile', async () => {
  const { day, sign, gateway, arrived } = await begin();
  day.device.setConnection('none');
  await sign();
  await day.pass(30);
  // Without a network a sign-in could not succeed, so no question may lie in front of the page
  // yet.
  expect(day.page.front).toBe(day.page.body);
  day.device.setConnection('wifi');
  await day.page.see(QUESTION);
  // The app ends with the question unanswered. The signature has to be found again at the next
  // start and ask by itself.
  await day.reopen();
  await gateway();
  await day.page.windows.signIn('mlind');
  await arrived(1);
  // The count starts anew with the reopened page, so this 1 is the gateway's window alone.
  expect(day.page.windows.shown).toBe(1);
});

test('a signature that waits for the gateway leaves without it once the documents have moved away from there', async () => {
  const { day, sign, gateway, arrived } = await begin();
  await sign();
  await gateway();
  await day.page.windows.close();
  await day.page.see(WAITS);
  // The day began with this setting at '1'. After the reopen the signature goes out by the other
  // way, and no sign-in is made in between.
  day.server.switchTo({ settings: { useorrexapi: '0' } });
  await day.reopen();
  await arrived(1);
});
