/*
 * Runs the modules of the device layer in a real browser and checks how they bear reloads, dead
 * workers, damaged files, a full disk and sign-in windows. A development server hands out a small
 * page that gathers the modules in the global `platform`, which the functions given to
 * `page.evaluate` then use inside the browser. The server lasts for the whole run, while each test
 * gets a fresh browser profile that is deleted after it. Tests that touch databases or stored
 * files have to call `startPlatform` first, again after each reload.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer as createHttpServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { createServer, type Plugin, type ViteDevServer } from 'vite';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { chromiumPath } from '../tools/setup.mjs';

// The device layer alone, in a page of its own: what needs two windows, a restart or a second site.
const MODULES = [
  'databases',
  'files',
  'links',
  'managedConfig',
  'openFile',
  'secrets',
  'signInWindow',
  'start',
];

/**
 * Types alone: the value is set by the page's script. It has to be `var`, since `let` and `const`
 * do not become properties of `globalThis`.
 */
declare global {
  var platform: typeof import('../platform/databases') &
    typeof import('../platform/files') &
    typeof import('../platform/links') &
    typeof import('../platform/managedConfig') &
    typeof import('../platform/openFile') &
    typeof import('../platform/secrets') &
    typeof import('../platform/signInWindow') &
    typeof import('../platform/start');
}

/**
 * Read anew at each request, so a test changes what the server gives by assigning to it. The
 * assignment stays in force for the tests that follow.
 */
let managedConfig = '{"endpoint":"https://first.test","retries":3}';

const devicePage: Plugin = {
  name: 'device-page',
  // Middleware added here runs ahead of Vite's own. It answers two addresses itself and passes the
  // rest on, so that Vite can turn the TypeScript modules into scripts.
  configureServer(server) {
    server.middlewares.use((request, response, next) => {
      if (request.url === '/') {
        // Put into the template below, the array is joined with commas and so becomes the list for
        // `Promise.all`.
        const imports = MODULES.map((name) => `import('/platform/${name}.ts')`);
        response.setHeader('content-type', 'text/html');
        response.end(`<!doctype html><title>Device</title><body><script type="module">
          globalThis.platform = Object.assign({}, ...(await Promise.all([${imports}])));
        </script>`);
      } else if (request.url === '/managed-config.json') response.end(managedConfig);
      else next();
    });
  },
};

let server: ViteDevServer;
let address: string;
let folder: string;
let context: BrowserContext;

/**
 * The folder is the same at each call, so a second launch within a test finds what the first has
 * stored, as after a restart of the browser.
 */
const launch = () =>
  chromium.launchPersistentContext(join(folder, 'profile'), {
    executablePath: chromiumPath(),
    args: ['--no-sandbox'],
  });

/**
 * The page's script sets `platform` only after its imports have loaded, so its presence means that
 * the modules can be used.
 */
const isReady = (page: Page) => page.waitForFunction(() => 'platform' in globalThis);
async function reload(page: Page): Promise<void> {
  await page.reload();
  await isReady(page);
}
async function openPage(): Promise<Page> {
  const page = await context.newPage();
  await page.goto(address);
  await isReady(page);
  return page;
}

async function openStartedPage(): Promise<Page> {
  const page = await openPage();
  await page.evaluate(() => platform.startPlatform());
  return page;
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'device-'));
  // Port 0 takes any free port, and the cache lies in the temporary folder. File watching, hot
  // reload and the discovery of dependencies are off, as they could reload a page in the middle of
  // a test.
  server = await createServer({
    root: new URL('..', import.meta.url).pathname,
    publicDir: 'app/public',
    configFile: false,
    cacheDir: join(folder, 'vite'),
    logLevel: 'error',
    appType: 'custom',
    plugins: [devicePage],
    optimizeDeps: { noDiscovery: true },
    server: { port: 0, hmr: false, watch: null },
  });
  await server.listen();
  address = server.resolvedUrls?.local[0] ?? '';
});
afterAll(async () => {
  await server.close();
  await rm(folder, { recursive: true, force: true });
});
beforeEach(async () => {
  context = await launch();
});
// The browser has to be closed before its profile is deleted, since it keeps files there open.
afterEach(async () => {
  await context.close();
  await rm(join(folder, 'profile'), { recursive: true, force: true });
});

test('a second window says that it waits, and starts when the first is closed', async () => {
  const first = await openStartedPage();
  const second = await openPage();
  const seen = () => second.evaluate(() => document.title);
  await second.evaluate(() => {
    platform.onWaitingForOtherWindow(() => {
      document.title = 'waiting';
    });
    document.addEventListener('platformready', () => {
      document.title += ', ready';
    });
    // Not awaited: the start is held up until the first window closes, and that happens only after
    // this call has returned.
    void platform.startPlatform();
  });
  await expect.poll(seen).toBe('waiting');
  await first.close();
  // The title is appended to, so this text also proves the order: first the wait was told, then
  // the start was complete.
  await expect.poll(seen).toBe('waiting, ready');
});

test('a browser that keeps no data is told apart in one sentence', async () => {
  const page = await openPage();
  // The promise is kept without awaiting it, so that the expectation below can receive its
  // rejection. The file system's refusal is put in place before the start that meets it.
  const start = page.evaluate(() => {
    navigator.storage.getDirectory = () => Promise.reject(new DOMException('private', 'SecurityError'));
    return platform.startPlatform();
  });
  await expect(start).rejects.toThrow('This browser cannot keep data on the device.');
});

test('a reload in the middle of a transaction leaves what was there before, and so does a new start', async () => {
  let page = await openStartedPage();
  await page.evaluate(async () => {
    const db = await platform.openDatabase('core');
    await db.exec('CREATE TABLE t(a)');
    await db.exec('INSERT INTO t VALUES(1)');
    await platform.secrets.set('token', 'abc');
    await platform.files.write('device:/data/a.txt', 'file');
    // This transaction never ends, because its last promise does not settle. The title tells the
    // test that the row 2 has been written but not committed, which is the moment for the reload.
    void db.transaction(async (tx) => {
      await tx.run('INSERT INTO t VALUES(2)');
      document.title = 'busy';
      await new Promise(() => undefined);
    });
  });
  await expect.poll(() => page.title()).toBe('busy');
  const read = async () => {
    await platform.startPlatform();
    const { rows } = await (await platform.openDatabase('core')).exec('SELECT a FROM t');
    const file = await platform.files.file('device:/data/a.txt');
    return { rows, token: platform.secrets.get('token'), text: await file.text() };
  };
  const before = { rows: [{ a: 1 }], token: 'abc', text: 'file' };
  // The row 2 must be missing while the committed row, the secret and the file are there.
  // Repeating it shows that a reload right after a start does no harm either.
  for (let i = 0; i < 3; i++) {
    await reload(page);
    expect(await page.evaluate(read)).toEqual(before);
  }
  // The profile is left in place here, so the new browser starts on the files of the old one.
  await context.close();
  context = await launch();
  page = await openPage();
  expect(await page.evaluate(read)).toEqual(before);
});

test('when the database dies under the page, another takes over with all that was stored', async () => {
  const page = await openPage();
  const outcome = await page.evaluate(async () => {
    const workers: Worker[] = [];
    // Put in place before the start, so that the workers made from then on are recorded,
    // replacements included.
    globalThis.Worker = class extends Worker {
      constructor(url: string | URL, options?: WorkerOptions) {
        super(url, options);
        workers.push(this);
      }
    };
    await platform.startPlatform();
    const db = await platform.openDatabase('core');
    await db.exec('CREATE TABLE t(a)');
    const failures = new Set<string>();
    for (let round = 0; round < 20; round++) {
      // From the second round on, this write needs a database that has recovered from the worker's
      // end in the round before.
      await db.exec('INSERT INTO t VALUES(?)', [round]);
      const cutOff = db.transaction(async (tx) => {
        await tx.run("INSERT INTO t VALUES('half')");
        // The last worker in the list is the newest, and so the one that took over after the
        // previous round.
        workers.at(-1)?.terminate();
        // The pause grows from 0 ms in round 0 to 190 ms in round 19, so the second write comes at
        // different moments after the worker's end.
        await new Promise((resolve) => setTimeout(resolve, 10 * round));
        await tx.run("INSERT INTO t VALUES('other half')");
      });
      // A set keeps equal messages once, so twenty failures of the same kind leave one entry. A
      // transaction that went through would show by its text rows among the numbers.
      await cutOff.catch((error: Error) => failures.add(error.message));
    }
    const { rows } = await db.exec('SELECT a FROM t');
    return { failures: [...failures], rows: rows.map(({ a }) => a) };
  });
  expect(outcome).toEqual({
    failures: ['The database has stopped: its worker died'],
    rows: Array.from({ length: 20 }, (_, round) => round),
  });
});

test('a database that no longer opens is kept, and an empty one takes its place for good', async () => {
  const page = await openStartedPage();
  await page.evaluate(async () => {
    const db = await platform.openDatabase('core');
    await db.exec('CREATE TABLE unsent(a)');
    // Moves what a write-ahead log may hold into the main file, so that the damage meets a
    // complete database.
    await db.exec('PRAGMA wal_checkpoint(TRUNCATE)');
    // Page 1 holds the file's header and the root of its schema, so zeros there make the file
    // unreadable at the next opening. The blob must be exactly one page long, here 8,192 bytes.
    await db.exec('UPDATE sqlite_dbpage SET data = zeroblob(8192) WHERE pgno = 1');
  });
  await reload(page);
  const found = await page.evaluate(async () => {
    await platform.startPlatform();
    const core = await platform.openDatabase('core');
    const failure = await core.exec('SELECT a FROM unsent').catch((error: Error) => error.name);
    const old = await platform.setAside('core');
    // The database is opened again under the same name, which now stands for a new and empty file.
    await (await platform.openDatabase('core')).exec('CREATE TABLE fresh(a)');
    return { failure, old };
  });
  expect(found).toEqual({ failure: 'DamagedDatabaseError', old: 'core~0' });

  const tables = async (remove: boolean) => {
    await platform.startPlatform();
    const db = await platform.openDatabase('core');
    const { rows } = await db.exec('SELECT name FROM sqlite_schema');
    if (remove) await db.remove();
    // Were the damaged file gone, an empty database would open under its name.
    const kept = await platform.openDatabase('core~0');
    const old = await kept.exec('SELECT 1').catch((error: Error) => error.name);
    return { names: rows.map((row) => row.name), old };
  };
  await reload(page);
  expect(await page.evaluate(tables, true)).toMatchObject({ names: ['fresh'] });
  await reload(page);
  // The run before removed the database with the table `fresh`, so the name gives an empty one
  // again, while the damaged file is still kept beside it.
  expect(await page.evaluate(tables, false)).toEqual({ names: [], old: 'DamagedDatabaseError' });
});

test('a file that ends too early still gives what is left of it', async () => {
  const page = await openStartedPage();
  await page.evaluate(async () => {
    const db = await platform.openDatabase('core');
    // Made first and small, this table lies near the front of the file, and so survives when the
    // second half is cut off.
    await db.exec("CREATE TABLE settings AS SELECT 'ANN' AS user");
    await db.exec('CREATE TABLE unsent(a, b)');
    // A thousand rows of about 1,000 bytes make a file of roughly 1 MB, enough to pass the size
    // check below. Half of the file then holds about 500 rows, hence the range from 400 to 600.
    const lists = Array.from({ length: 1000 }, (_, a) => [a, 'x'.repeat(1000)]);
    await db.batch([{ sql: 'INSERT INTO unsent VALUES(?, ?)', lists }]);
    await db.exec('PRAGMA wal_checkpoint(TRUNCATE)');
  });
  await reload(page);
  const found = await page.evaluate(async () => {
    // The file is cut under this lock and before the page's own start, because a file cannot be
    // opened for such writing while a worker holds a synchronous handle on it.
    await navigator.locks.request('platform-sql', async () => {
      const pool = await (await navigator.storage.getDirectory()).getDirectoryHandle('.opfs-sahpool');
      for await (const file of (await pool.getDirectoryHandle('.opaque')).values()) {
        if (!(file instanceof FileSystemFileHandle)) continue;
        const { size } = await file.getFile();
        // The names in the pool do not tell which file belongs to which database, so the large one
        // is found by its size.
        if (size < 1e6) continue;
        // Without `keepExistingData` the writer would begin with an empty file, and `truncate`
        // would fill it up with zeros.
        const writer = await file.createWritable({ keepExistingData: true });
        await writer.truncate(size / 2);
        await writer.close();
      }
    });
    await platform.startPlatform();
    const db = await platform.openDatabase('core');
    const failure = await db.exec('SELECT * FROM settings').catch((error: Error) => error.name);
    // An ordinary query is refused even for the table that is whole, while `salvage` reads what
    // can still be read. For a table that does not exist it gives an empty list.
    const [settings, unsent] = [await db.salvage('settings'), await db.salvage('unsent')];
    return { failure, settings, rows: unsent.length, other: await db.salvage('other') };
  });
  expect(found).toEqual({
    failure: 'DamagedDatabaseError',
    settings: [{ user: 'ANN' }],
    rows: expect.toSatisfy((rows: number) => rows > 400 && rows < 600),
    other: [],
  });
});

// The number says how many attempts to open the file fail. After 1 the start still succeeds by
// itself; with 99 it gives up and reports the error. In both cases the stored row must be there at
// the next undisturbed start.
test.each([
  ['once', 1, 'started'],
  ['for good', 99, 'The file is busy'],
])('a start at which one file fails to open %s loses nothing', async (_, times, outcome) => {
  const page = await openStartedPage();
  await page.evaluate(async () => {
    const db = await platform.openDatabase('core');
    await db.exec("CREATE TABLE unsent AS SELECT 'change' AS a");
  });
  // The reload makes the page fetch its worker again, which lets the altered script in. A failure
  // comes back as text, so both outcomes can be compared in the same way.
  const start = async () => {
    await reload(page);
    return page.evaluate(() => platform.startPlatform().then(() => 'started', String));
  };
  // The first call is for the pool's trial file, the third for one of its own.
  const fault = `{
    const { prototype } = FileSystemFileHandle, open = prototype.createSyncAccessHandle;
    let calls = 0, left = ${times}, busy;
    prototype.createSyncAccessHandle = async function () {
      if (++calls === 3) busy = this.name;
      if (this.name === busy && left-- > 0) throw new DOMException('The file is busy', 'InvalidStateError');
      return open.call(this);
    };
  }`;
  // The fault goes in front of the worker's own code, so the method is replaced before a file is
  // opened. Sent without the browser's headers, the request cannot be a conditional one, and so
  // brings the full script to add to.
  await context.route(/sql\.worker/, async (route) => {
    const response = await route.fetch({ headers: {} });
    await route.fulfill({ response, body: fault + (await response.text()) });
  });
  expect(await start()).toContain(outcome);
  // From here on the worker is loaded unaltered.
  await context.unrouteAll();

  await start();
  const rows = page.evaluate(
    async () => (await (await platform.openDatabase('core')).exec('SELECT a FROM unsent')).rows,
  );
  expect(await rows).toEqual([{ a: 'change' }]);
});

test('a first start that was cut off while it made its files is made up for', async () => {
  const page = await openPage();
  const outcome = await page.evaluate(async () => {
    // Builds by hand what an interrupted start leaves behind: the pool's folders with a single
    // empty file in them.
    const pool = await (await navigator.storage.getDirectory()).getDirectoryHandle('.opfs-sahpool', {
      create: true,
    });
    const files = await pool.getDirectoryHandle('.opaque', { create: true });
    await files.getFileHandle('first', { create: true });
    await platform.startPlatform(['core', 'cache']);
    const db = await platform.openDatabase('core');
    return db.exec('CREATE TABLE t(a)').then(() => 'works', String);
  });
  expect(outcome).toBe('works');
});

test('a full disk refuses the transaction as a whole, and the app goes on', async () => {
  const page = await openStartedPage();
  await page.evaluate(async () => {
    const db = await platform.openDatabase('core');
    await db.exec('CREATE TABLE t(a)');
    await db.exec("INSERT INTO t VALUES('before')");
  });
  const devTools = await context.newCDPSession(page);
  const origin = new URL(address).origin;
  // The limit of 1,000 bytes is below what the page has stored already, so the 50 MB blob cannot
  // find room.
  await devTools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1000 });
  const failure = await page.evaluate(async () => {
    const db = await platform.openDatabase('core');
    const fill = [{ sql: 'INSERT INTO t VALUES(zeroblob(50000000))' }];
    return db.batch(fill).catch((error: Error) => `${error.name}: ${error.message}`);
  });
  expect(failure).toMatch(/^StorageFullError/);

  await reload(page); // all is there, so the app starts
  await page.evaluate(() => platform.startPlatform());
  // Without `quotaSize` the command lifts the limit again.
  await devTools.send('Storage.overrideQuotaForOrigin', { origin });
  const rows = await page.evaluate(async () => {
    const db = await platform.openDatabase('core');
    await db.transaction((tx) => tx.run("INSERT INTO t VALUES('after')"));
    return (await db.exec('SELECT a FROM t')).rows;
  });
  // No trace of the blob: its batch was undone as a whole, and writing works again after it.
  expect(rows).toEqual([{ a: 'before' }, { a: 'after' }]);
});

test('the back button is told to the page and never leaves it, also after a reload', async () => {
  const page = await openPage();
  // The second round runs after the reload, when the history already holds the entries of the
  // first. The listener is added again because a reload discards it.
  for (let i = 0; i < 2; i++) {
    await isReady(page);
    await page.evaluate(async () => {
      await platform.startPlatform();
      document.title = '';
      document.addEventListener('backbutton', () => {
        document.title += '<';
      });
    });
    // One more sign for each step back. Had the page been left, its title would not grow.
    for (const expected of ['<', '<<', '<<<']) {
      await page.goBack();
      await expect.poll(() => page.title()).toBe(expected);
    }
    await page.reload();
  }
});

test('the managed configuration is read at start, and a change is told', async () => {
  const page = await openStartedPage();
  // The number 3 from the file comes out as the text '3'.
  expect(await page.evaluate(() => platform.managedConfig())).toEqual({
    endpoint: 'https://first.test',
    retries: '3',
  });
  managedConfig = '{"endpoint":"https://second.test"}';
  const changed = page.evaluate(
    () =>
      new Promise((resolve) => {
        platform.onManagedConfigChange(() => resolve(platform.managedConfig()));
        // The event makes the layer read the configuration again. The listener is added before it,
        // or the change could be missed.
        document.dispatchEvent(new Event('visibilitychange'));
      }),
  );
  // `retries` is gone, so the new configuration replaces the old one instead of being merged into
  // it.
  expect(await changed).toEqual({ endpoint: 'https://second.test' });
});

test('a stored text and a drawing open in a window, markup and what is no picture are only saved', async () => {
  const page = await openStartedPage();
  const open = (type: string, content = '<script>document.title = "Größe"</script>') =>
    page.evaluate(
      async ([mimeType = '', text = '']) =>
        platform.openFile(await platform.files.write('device:/data/page.html', text), mimeType),
      [type, content],
    );
  // The wait for the popup starts together with the call, since the window could open before a
  // later wait began. The markup must appear as plain text, with its umlaut intact.
  const [shown] = await Promise.all([page.waitForEvent('popup'), open('text/plain')]);
  expect(await shown.locator('body').innerText()).toContain('= "Größe"');

  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="8" height="4"><script>opener.drawn = 1</script></svg>`;
  const [drawn] = await Promise.all([page.waitForEvent('popup'), open('image/svg+xml', drawing)]);
  // A natural width of 8 shows that the drawing was really rendered as an image. The check after
  // it shows that the script inside the drawing did not run.
  await expect
    .poll(() => drawn.locator('img').evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBe(8);
  expect(await page.evaluate(() => 'drawn' in window)).toBe(false);

  // The content is markup each time. The last two types claim a picture, alone or in a list, and
  // still the file must be saved under its own name and not shown.
  for (const type of ['text/html', 'image/png,text/html', 'image/png']) {
    const [saved, isShown] = await Promise.all([page.waitForEvent('download'), open(type)]);
    expect([saved.suggestedFilename(), isShown]).toEqual(['page.html', false]);
  }
});

test('addresses are handed to the system, and what could run here is refused', async () => {
  const page = await openPage();
  const devTools = await context.newCDPSession(page);
  await devTools.send('Page.enable');
  const handed: string[] = [];
  // The browser reports the request for a navigation even though a `tel:` address loads no page,
  // which makes the handover visible here.
  devTools.on('Page.frameRequestedNavigation', ({ url }) => handed.push(url));
  await page.evaluate(() => platform.call('+46 8 123#4'));
  // The space becomes %20 and the number sign %23; left as it is, "#4" would be cut off as the
  // fragment of the address.
  await expect.poll(() => handed).toEqual(['tel:+46%208%20123%234']);
  const refused = page.evaluate(() => platform.openSystem('javascript:alert(1)'));
  await expect(refused).rejects.toThrow('Not an address that can be opened');
});

/** Sends back at once, as a server does where the user is signed in already. At "/silent" it hangs up. */
function signInServer(): Promise<Server> {
  const gateway = createHttpServer((request, response) => {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
    // Ends the connection without any answer, which the browser sees as a failed load.
    if (pathname === '/silent') return void response.destroy();
    const back = searchParams.get('redirect_uri');
    if (!back) response.end('Who are you?');
    else {
      const state = searchParams.get('state') ?? '';
      // The state is handed back as it came, so the caller can match the answer to its request.
      response.writeHead(302, { location: `${back}?code=4711&state=${state}` }).end();
    }
  });
  return new Promise((resolve) => gateway.listen(0, () => resolve(gateway)));
}

test('signing in gives the address with the code; a closed window and a dead server are told apart', async () => {
  const gateway = await signInServer();
  const address = `http://localhost:${(gateway.address() as AddressInfo).port}`;
  const page = await openPage();
  // The error is examined inside the page, because its class is known only there and would be lost
  // on the way to the test.
  const signIn = (query: string, path = '/authorize') =>
    page.evaluate(
      (target) =>
        platform
          .signInAt(target)
          .catch((error: unknown) =>
            error instanceof platform.SignInWindowError ? error.reason : String(error),
          ),
      address + path + query,
    );
  const back = await page.evaluate(() => platform.signInCallbackUrl());
  // The dot asks for at least one character of state. The query gives none, so it must have been
  // added by `signInAt`.
  expect(await signIn(`?redirect_uri=${encodeURIComponent(back)}`)).toMatch(/oauth\.html\?code=4711&state=./);
  await expect.poll(() => context.pages().length).toBe(2); // the first blank page and ours

  // Listens before the sign-in begins, and closes the window only once the server's page is shown,
  // so that the result is about the closing and not about a failed load.
  page.once('popup', async (popup) => {
    await popup.getByText('Who are you?').waitFor();
    await popup.close();
  });
  expect(await signIn('')).toBe('closed');
  expect(await signIn('', '/silent')).toBe('unreachable'); // although others of its pages come

  // Connections that are kept alive would hold up `close`, so they are ended first. After that
  // nothing listens on the port any more.
  gateway.closeAllConnections();
  await new Promise((resolve) => gateway.close(resolve));
  expect(await signIn('')).toBe('unreachable');
});
