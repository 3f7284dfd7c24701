/*
 * Checks that requests to `/_test` change what later requests to the same server get: an ordered
 * failure replaces an answer, a stored record shows up in a read, and a reset undoes both.
 */
import { expect, it } from 'vitest';
import { createServer } from '../server';
import { ask } from '../testing/ask';

it('takes failures and changes by the back office from outside, and forgets them again', async () => {
  const server = createServer({ forTests: true });
  const features = () => ask(server, 'GET /REST/Feature/GetFeatureList');
  const rule = { on: 'GetFeatureList', times: 'always', failure: { kind: 'otherAnswer', body: [] } };
  await ask(server, 'POST /_test/failures', {}, rule);
  // Asked twice, because a rule without `times` would be used up by the first request.
  expect([(await features()).body, (await features()).body]).toEqual([[], []]);
  const { definition } = server.store.table('Account');
  const [{ PrimaryKey = '' } = {}] = server.store.table('Account').all();
  await ask(server, 'POST /_test/records', {}, [
    { TableID: definition.id, Value: { PrimaryKey, Name1: 'New name' } },
  ]);
  expect((await ask(server, `GET /REST/Account/Get?AccountID=${PrimaryKey}`)).body).toMatchObject({
    Name1: 'New name',
  });

  await ask(server, 'POST /_test/reset');
  expect((await features()).body).not.toEqual([]);
  expect(server.store.table('Account').get(PrimaryKey)?.Name1).toBe('Northgate Dairy');
  // The kind is looked up among the known ones before the rule is stored.
  expect((await ask(server, 'POST /_test/failures', {}, { failure: { kind: 'wrong' } })).status).toBe(400);
});
