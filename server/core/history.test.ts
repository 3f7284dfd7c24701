/*
 * Sends whole requests to a fresh server to check that the date in a work note follows the
 * Accept-Language header, with "*" falling back to the British form.
 */
import { expect, test } from 'vitest';
import { equipment } from '../data/keys';
import { createServer } from '../server';
import { ask } from '../testing/ask';

test.each([
  ['en-GB,en;q=0.9', '05/02/2030 13:02'],
  ['en-US', '02/05/2030 1:02'],
  ['de-DE,de;q=0.9', '05.02.2030 13:02'],
  ['*', '05/02/2030 13:02'],
])('the history writes dates as the app does on a device of language %s', async (language, written) => {
  const server = createServer();
  const line = `GET /REST/EquipmentServiceHistory/GetEquipmentServiceHistoryListByEquipmentID?EquipmentID=${equipment(1)}`;
  // The first answer only serves to find a past job of this machine.
  const [past] = (await ask(server, line)).body as { PrimaryKey: string }[];
  const job = server.store.table('ServiceAssignment').get(past?.PrimaryKey) ?? expect.unreachable();
  // Month 1 is February. The time is local, so the expected text holds in any time zone.
  const EquipmentReadyDATE = new Date(2030, 1, 5, 13, 2).getTime();
  server.store.table('ServiceAssignment').save({ ...job, EquipmentReadyDATE });
  const answer = await ask(server, line, { 'Accept-Language': language });
  expect(answer.text).toContain(`Work done on ${written}`);
});
