/*
 * Checks the demo server through its requests: who may sign in, how writes and their transactions
 * end, what ordered failures do, and what other clients can read. Each test gets a new server, so
 * records and failures do not carry over, while `now` keeps what a test adds to it. A write
 * answers with the key of a transaction, and polling that key tells how the write ended. The store
 * is also read directly, to see whether a record is really there.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Failure } from './failures/Failures';
import { createServer, type DemoServer } from './server';
import { ask, basic } from './testing/ask';

/**
 * The key has lower-case letters while the server answers in upper case, so these tests also cover
 * keys that differ only in case.
 */
const line = { PrimaryKey: '11e00000-0000-4000-8000-0000000009aa', ProductNo: 'SEAL-12', Qty: 2 };
const stored = (server: DemoServer) => server.store.table('ServiceLine').get(line.PrimaryKey);

let server: DemoServer;
let now = Date.UTC(2030, 4, 6, 8);
beforeEach(() => {
  // The clock reads `now` at each call, so a test moves the time by assigning to it. Waits end at
  // once.
  server = createServer({ forTests: true, clock: { now: () => now, wait: async () => undefined } });
});

describe('who may ask', () => {
  // An empty name gives the context of whoever signed in. In the last row the password is right,
  // but the context asked for is another user's.
  it.each([
    ['mlind', 'demo', '', 200],
    ['mlind', 'demo', 'mlind', 200],
    ['mlind', 'wrong', 'mlind', 401],
    ['nobody', 'demo', 'nobody', 401],
    ['mlind', 'demo', 'jberg', 401],
  ])('%s / %s for the context of "%s": %i', async (user, password, name, status) => {
    const answer = await ask(server, `POST /REST/CRMUser/CreateUserContextFromLoginName?LoginName=${name}`, {
      Authorization: basic(user, password),
    });
    expect(answer.status).toBe(status);
    // A refused sign-in carries neither a status text nor a body, unlike the other refusals, which
    // give their reason as a Title.
    if (status === 200) expect(answer.body).toMatchObject({ LoginName: user });
    else expect(answer).toMatchObject({ statusText: '', text: '' });
  });

  it('takes the name that a developer token runs as, and only in tests', async () => {
    const token = await ask(server, 'GET /developersts/jwt/authSvcToken?s=tvrcore&p=run-as');
    // The token proves the right to run as somebody, and the second header says as whom.
    const headers = { Authorization: `Bearer ${token.text}`, 'X-Vorra-runas-user': 'jberg' };
    const context = await ask(server, 'POST /REST/CRMUser/CreateUserContextFromLoginName', headers);
    expect(context.body).toMatchObject({ LoginName: 'jberg' });
    // These servers are made without forTests, so neither the token route nor the reset exists on
    // them.
    expect((await ask(createServer(), 'GET /developersts/jwt/authSvcToken')).status).toBe(404);
    expect((await ask(createServer(), 'POST /_test/reset')).status).toBe(404);
  });
});

describe('writes', () => {
  const save = () => ask(server, 'POST /REST/ServiceLine/Save', {}, line);
  // Asking is not neutral: each call counts as a poll, and a slow transaction moves on by it.
  const poll = async (transaction: string | null) =>
    (await ask(server, `GET /REST/Transaction?TransactionID=${transaction}`)).body;

  it('a repeated save is the same record, a change keeps the rest, a removal can come twice', async () => {
    await save();
    const { transaction } = await save();
    expect(await poll(transaction)).toMatchObject({ Status: 3, Error: null });
    // Only Qty is sent. The product number must survive from the save, and Remark, which was never
    // sent, reads as null.
    await ask(server, 'POST /REST/ServiceLine/Update', {}, { PrimaryKey: line.PrimaryKey, Qty: 3 });
    expect(
      (await ask(server, `GET /REST/ServiceLine/Get?ServiceLineID=${line.PrimaryKey}`)).body,
    ).toMatchObject({
      PrimaryKey: line.PrimaryKey.toUpperCase(),
      ProductNo: 'SEAL-12',
      Qty: 3,
      Remark: null,
    });
    for (let time = 1; time <= 2; time++)
      await ask(server, `DELETE /REST/ServiceLine/Remove?ServiceLineID=${line.PrimaryKey}`);
    expect(stored(server)).toBeUndefined();
  });

  it('changes several records or none', async () => {
    await save();
    const { transaction } = await ask(server, 'POST /REST/ServiceLine/UpdateMultiple', {}, [
      { TableID: server.store.table('ServiceLine').definition.id, Value: { ...line, Qty: 5 } },
      { TableID: server.store.table('ServiceLine').definition.id, Value: { PrimaryKey: 'gone' } },
    ]);
    expect(await poll(transaction)).toMatchObject({
      Status: 4,
      Error: expect.stringContaining('has deleted this entry'),
    });
    // The first change was valid by itself and would have set Qty to 5. That it is still 2 shows
    // that the unknown key of the second stopped both.
    expect(stored(server)).toMatchObject({ Qty: 2 });
  });

  // Each row gives the failure, the status of the first poll, and whether the record is stored by
  // then.
  it.each<[Failure, number, boolean]>([
    [{ kind: 'transactionFailed', text: 'Period is closed' }, 4, false],
    [{ kind: 'transactionPending' }, 7, false],
    [{ kind: 'transactionSlow', polls: 2 }, 2, false],
  ])('%j: nothing changes yet', async (failure, status, isStored) => {
    // `on` and `record` tie the failure to this one kind of write and this one record.
    server.failures.order({ on: 'ServiceLine/Save', record: line.PrimaryKey, failure });
    const { transaction } = await save();
    expect(await poll(transaction)).toMatchObject({ Status: status });
    expect(Boolean(stored(server))).toBe(isStored);
    // Release completes what still waits, so the pending and the slow transaction end with 3. One
    // that has failed stays at 4.
    server.transactions.release();
    expect(await poll(transaction)).toMatchObject({ Status: failure.kind === 'transactionFailed' ? 4 : 3 });
  });

  it('a slow transaction is completed after its polls', async () => {
    // Without `on` and `record` the failure is not tied to a kind of write, so the next save meets
    // it.
    server.failures.order({ failure: { kind: 'transactionSlow', polls: 2 } });
    const { transaction } = await save();
    // The awaits in the array run one after the other, so the polls have a fixed order: two find
    // the transaction running, and the third finds it done.
    const states = [await poll(transaction), await poll(transaction), await poll(transaction)];
    expect(states).toMatchObject([{ Status: 2 }, { Status: 2 }, { Status: 3 }]);
    expect(stored(server)).toBeDefined();
  });

  // Both look the same to the caller. They differ in when the connection breaks: before the write,
  // or after it, when the record is already stored.
  it.each<[Failure, boolean]>([
    [{ kind: 'unreachable' }, false],
    [{ kind: 'answerLost' }, true],
  ])('%j rejects like a broken connection', async (failure, isStored) => {
    server.failures.order({ failure });
    await expect(save()).rejects.toThrow(TypeError);
    expect(Boolean(stored(server))).toBe(isStored);
    // An ordered failure is used up by one request. The repeated save gets through, also where the
    // first had already stored the record.
    expect((await save()).status).toBe(200);
  });

  it.each([
    ['POST /REST/Nothing/Save', line, 404, 'There is no entity Nothing'],
    ['POST /REST/ServiceLine/Save', { Qty: 1 }, 400, 'The body is no record with a PrimaryKey'],
    ['POST /REST/ServiceLine/Save', '{broken', 400, 'The body is no JSON'],
    ['POST /REST/ServiceLine/SaveMultiple', [{ TableID: 'x', Value: line }], 400, 'There is no table x'],
    ['DELETE /REST/ServiceLine/Remove', undefined, 400, 'The parameter ServiceLineID is missing'],
    ['GET /REST/Nothing', undefined, 404, 'There is no GET /REST/Nothing'],
  ])('%s with %j is refused with %i', async (request, body, status, Title) => {
    expect(await ask(server, request, {}, body)).toMatchObject({ status, body: { Title } });
  });
});

it('sends whole tables, then only what has changed or gone', async () => {
  const { id } = server.store.table('CRMUser').definition;
  const read = async (since = '') =>
    (await ask(server, `GET /REST/OfflineRequest/TableData?TableID=${id}&Since=${since}`)).body as {
      Columns: string[];
      Rows: unknown[][];
      Deleted: string[];
    };
  const all = await read();
  expect(all.Rows.length).toBeGreaterThan(1);
  now += 60_000;
  // This is the very moment at which the next two writes happen, so a change made exactly at Since
  // has to be included.
  const since = new Date(now).toISOString();
  // The first column of a row holds its key. The first two users serve as the one to change and
  // the one to remove.
  const [changed = [], gone = []] = all.Rows.map((row) => String(row[0]));
  server.store.table('CRMUser').save({ PrimaryKey: String(changed), Surname: 'Lind-Berg' });
  server.store.table('CRMUser').remove(String(gone));
  const { Columns, Rows, Deleted } = await read(since);
  // One row comes back: users that did not change are left out, and the removed one appears only
  // by its key in Deleted.
  expect(Rows.map((row) => row[Columns.indexOf('Surname')])).toEqual(['Lind-Berg']);
  expect(Deleted).toEqual([gone]);
});

it('lets a page of another origin sign its requests and read the transaction', async () => {
  const preflight = await server.fetch(
    new Request('http://localhost/REST/ServiceLine/Save', {
      method: 'OPTIONS',
      headers: { Origin: 'http://app.example', 'Access-Control-Request-Method': 'DELETE' },
    }),
  );
  // A browser sends an Authorization header to another origin only if the answer to the preflight
  // allows it.
  expect(preflight.headers.get('Access-Control-Allow-Headers')).toContain('Authorization');
  const { headers } = await ask(
    server,
    'POST /REST/ServiceLine/Save',
    { Origin: 'http://app.example' },
    line,
  );
  // Scripts of another origin can read just a few standard headers unless more are exposed.
  // Without this one a page could not learn which transaction to poll.
  expect(headers.get('Access-Control-Expose-Headers')).toContain('TavrinCore-TransactionID');
});
