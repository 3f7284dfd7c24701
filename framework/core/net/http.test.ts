import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';
import type { RequestOptions } from '../types';

const load = async () => ({
  ...(await import('./http')),
  ...(await import('./connectivity')),
  ...(await import('../settings')),
  ...(await import('../eventEmitter')),
});
const GET: RequestOptions = { urlResource: '/CRMUser/Get', data: { CRMUserID: 'Ä 1', Empty: null } };

test('a request goes to the configured server as the options say', async () => {
  const device = await createDevice();
  const { sendRequest } = await device.start(load);
  let sent = '';
  device.fetch = async (request) => {
    sent = `${request.method} ${request.url} ${request.headers.get('Content-Type')} ${await request.text()}`;
    expect(request.credentials).toBe('omit');
    return Response.json({ ok: 1 }, { headers: { 'TavrinCore-TransactionID': 'T1' } });
  };
  const answer = await sendRequest(GET);
  expect(sent).toBe('GET https://server.test/REST/CRMUser/Get?CRMUserID=%C3%84+1&Empty= null ');
  expect([answer.body, answer.headers.get('TavrinCore-TransactionID')]).toEqual([{ ok: 1 }, 'T1']);

  await sendRequest({ type: 'POST', endpointUrl: 'http://other/', urlResource: '/Job/Save', data: [1] });
  expect(sent).toBe('POST http://other/Job/Save application/json [1]');
});

test.each<[string, () => Promise<Response>, object]>([
  [
    'a refusal',
    async () => Response.json({ Title: 'No' }, { status: 400, statusText: 'Bad' }),
    { data: { status: 400, statusText: 'Bad', responseText: '{"Title":"No"}', body: { Title: 'No' } } },
  ],
  ['no network', () => Promise.reject(new TypeError('x')), { data: { status: 0, statusText: '' } }],
  [
    'a web page in place of data',
    async () => new Response('<html>Hotel</html>'),
    { data: { status: 0, statusText: expect.stringContaining('sign-in'), textStatus: 'parsererror' } },
  ],
])('%s is an error that says so', async (_, fetch, expected) => {
  const device = await createDevice();
  const { sendRequest } = await device.start(load);
  device.fetch = fetch;
  await expect(sendRequest(GET)).rejects.toMatchObject(expected);
});

test('silence ends in a time-out, a cancelled request at once', async () => {
  const device = await createDevice();
  const { sendRequest, cancelAllOngoingRequests } = await device.start(load);
  const signals: AbortSignal[] = [];
  device.fetch = (request) => {
    signals.push(request.signal);
    return new Promise(() => undefined);
  };
  const outcomes: string[] = [];
  for (const canAbort of [false, true]) {
    void sendRequest({ ...GET, timeout: 5_000 }, { canAbort }).catch((e: Error) => outcomes.push(e.message));
  }
  cancelAllOngoingRequests();
  await device.advance();
  expect(outcomes).toEqual(['GET /CRMUser/Get was cancelled']);
  await device.advance(5_000);
  expect(outcomes[1]).toBe('GET /CRMUser/Get got no answer within 5000 ms');
  expect(signals.map(({ aborted }) => aborted)).toEqual([true, true]);
});

test.each([
  ['', 'not set'],
  ['server', '"server"'],
  ['ftp://server', '"ftp://server"'],
  ['https://user:secret@server/REST', 'server'],
  ['user://user:secret@server', '"user://server"'],
])('the endpoint %j is refused by name, never with a password', async (endpointUrl, named) => {
  const { sendRequest } = await (await createDevice()).start(load);
  const error = await sendRequest({ ...GET, endpointUrl }).catch((e: Error) => e);
  expect(error).toMatchObject({ message: expect.stringContaining(named), data: { status: 0 } });
  expect(JSON.stringify([String(error), error])).not.toContain('secret');
});

test('a header that cannot be sent is named, not shown', async () => {
  const { sendRequest } = await (await createDevice()).start(load);
  const request = sendRequest({ ...GET, headers: { Authorization: 'Bearer secret\n…' } });
  await expect(request).rejects.toThrow(/^((?!secret).)*Authorization((?!secret).)*$/);
});

test.each([
  [200, true],
  [401, true],
  [503, false],
])('a server that answers HEAD with %i is reachable: %s', async (status, isReachable) => {
  const device = await createDevice();
  const { endpointIsReachable, settings } = await device.start(load);
  await settings.set('setTavrinCoreHeader', 'true');
  device.fetch = async ({ method, url, headers }) => {
    expect([method, url, headers.get('TavrinCore-LogoutSession')]).toEqual([
      'HEAD',
      'https://server.test/REST',
      'true',
    ]);
    return new Response(null, { status });
  };
  expect(await endpointIsReachable()).toBe(isReachable);
});

test('online means a connection and no offline mode, and every change is told as it is', async () => {
  const device = await createDevice();
  const { isOnline, setOfflineMode, relayConnectivity, eventEmitter } = await device.start(load);
  const told: string[] = [];
  for (const name of ['online', 'offline']) eventEmitter.on(name, () => told.push(name));
  relayConnectivity();
  setOfflineMode(true);
  device.setConnection('none');
  setOfflineMode(false);
  expect(isOnline()).toBe(false);
  device.setConnection('unknown');
  expect(isOnline()).toBe(true);
  expect(told).toEqual(['offline', 'offline', 'offline', 'online']);
});
