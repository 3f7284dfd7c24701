/*
 * Runs queued changes through a simulated device to check which of them a retry replaces and in
 * what order the rest reach the server. The first change meets the row's fate, later ones are
 * queued without a connection, and then a server that accepts everything records what arrives.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';
import { startApp } from '../testing/modelServer';

const HOUR_MS = 3_600_000;

/** What becomes of the first change before the retry is made. */
const FATES = {
  unposted: undefined,
  // A refused change rests in the queue, so the retry can take over its eventId and leave ahead of
  // B.
  refused: async () => Response.json({}, { status: 400 }),
  // The server may have got this post, so the change must stay and the retry goes behind it.
  unanswered: () => Promise.reject(new TypeError('Failed to fetch')),
};

// A change is written as "operation record value". The last one of each row is the retry.
test.each<[string, keyof typeof FATES, string[], string[]]>([
  ['takes its place', 'refused', ['Update A 1', 'Update B 1', 'Update A 2'], ['Update A 2', 'Update B 1']],
  [
    'does so before the post too',
    'unposted',
    ['Update A 1', 'Update B 1', 'Update A 2'],
    ['Update A 2', 'Update B 1'],
  ],
  ['follows what may have arrived', 'unanswered', ['Update A 1', 'Update A 2'], ['Update A 1', 'Update A 2']],
  ['leaves other records alone', 'unposted', ['Update B 1', 'Update A 2'], ['Update B 1', 'Update A 2']],
  [
    'leaves other parts of its record alone',
    'unposted',
    ['Close A 1', 'Update A 2'],
    ['Close A 1', 'Update A 2'],
  ],
  [
    'stays a creation, and no older save lands last',
    'refused',
    ['Save A 1', 'Update A 2', 'Update A 3'],
    ['Save A 3'],
  ],
  [
    'never passes a removal',
    'unposted',
    ['Save A 1', 'Remove A', 'Save A 2'],
    ['Save A 1', 'Remove A', 'Save A 2'],
  ],
  ['that removes drops what is unposted', 'unposted', ['Update A 1', 'Close A 2', 'Remove A'], ['Remove A']],
  [
    'that removes follows all else',
    'unanswered',
    ['Save A 1', 'Update A 2', 'Remove A'],
    ['Save A 1', 'Update A 2', 'Remove A'],
  ],
])('a retry %s', async (_, fate, changes, expected) => {
  const device = await createDevice();
  const app = await startApp(device);
  const first = FATES[fate];
  if (first) device.fetch = first;
  else device.setConnection('none');
  for (const [index, change] of changes.entries()) {
    const [operation = '', id, Qty] = change.split(' ');
    // Unlike 'REFUSED', this value lets the retry replace changes even when none of its record was
    // refused.
    const zelk = index === changes.length - 1 ? ({ replaces: 'REFUSED_OR_UNPOSTED' } as const) : {};
    if (operation === 'Remove') await app.remove({ urlResource: `/Line/Remove?LineID=${id}`, zelk }, 'Q');
    else {
      const write = operation === 'Save' ? app.create : app.update;
      await write({ urlResource: `/Line/${operation}`, data: { PrimaryKey: id, Qty }, zelk }, 'Q');
    }
    await device.advance();
    // Cut after the first change has met its fate, so that the later ones stay unposted.
    device.setConnection('none');
  }

  const arrived: string[] = [];
  device.fetch = async (request) => {
    const { pathname, searchParams } = new URL(request.url);
    // Values follow key order, so PrimaryKey A and Qty 2 sent to /Line/Update read "Update A 2"; a
    // removal has no body and gives its id in the address.
    const fields = request.body ? Object.values(await request.json()) : [searchParams.get('LineID')];
    arrived.push([pathname.split('/').at(-1), ...fields].join(' '));
    // An empty record without a transaction header completes the event, which lets the next one
    // go.
    return Response.json({});
  };
  device.setConnection('wifi');
  await device.advance(HOUR_MS);
  expect(arrived).toEqual(expected);
});
