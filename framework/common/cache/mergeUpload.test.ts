/*
 * Checks which replaced quantities `mergeUpload` keeps when a used quantity is entered again over
 * a stored change. The outcome depends on how far the stored change has got on its way to the
 * server.
 */
import { expect, test } from 'vitest';
import type { EntityUploadRecord } from '../records/uploads';
import { blankRecord, mergeUpload } from './mergeUpload';

const ON_ITS_WAY = { status: 'QM_SYNC_IN_PROGRESS', queuedRevision: 1 } as const;
const ARRIVED = { status: 'QM_SYNC_WITH_SUCCESS', queuedRevision: 1 } as const;
type Use = readonly [unbooked: number, booked: number];

test.each<[string, Partial<EntityUploadRecord>, before: Use, read: Use, expected: Use]>([
  ['waits: it gives way', {}, [1, 0], [3, 1], [1, 0]],
  ['is on its way: it has the first one in it', ON_ITS_WAY, [1, 0], [3, 1], [3, 0]],
  ['is on its way, and was seen to be booked', ON_ITS_WAY, [1, 0], [0, 3], [0, 3]],
  ['has arrived', ARRIVED, [1, 0], [2, 1], [2, 1]],
  ['has arrived, and still stands there as it was entered', ARRIVED, [1, 0], [3, 1], [3, 0]],
])('a used quantity is entered over one that %s', (_, state, before, read, expected) => {
  const change = ([unbooked, booked]: Use, UsedQty: number) => ({
    entityMap: { ServiceLine: { UsedQty } },
    linkEntityParams: { replacedUse: { unbooked, booked } },
  });
  // The stored change entered 3, and its revision 1 equals the `queuedRevision` of both states. In
  // the last case 3 unbooked were read, just that quantity, and [3, 0] is expected instead of the
  // [3, 1] read.
  const stored = { ...blankRecord('line'), ...change(before, 3), revision: 1, ...state };
  expect(mergeUpload(change(read, 4), stored).linkEntityParams).toMatchObject(
    change(expected, 4).linkEntityParams,
  );
});
