/*
 * Checks how withOwnWork lays uploads of this device over the server's rows, by the status of each
 * upload.
 */
import { expect, test } from 'vitest';
import { withOwnWork } from './ownWork';

const removal = (RemovalAsBuiltStructureID: string, status: string) =>
  ({ status, entityMap: { AsBuiltRemoveInstall: { RemovalAsBuiltStructureID } } }) as never;

// A timeout keeps the position locked, since the request may have arrived; a refusal frees it. In
// the last case the waiting request outweighs the refused one, although it comes later.
test.each([
  ['waits in a queue', ['QM_SYNC_IN_PROGRESS'], { Enabled: false, HasPending: true, HasFailed: false }],
  ['may have arrived', ['QM_SYNC_STOPPED_SINCE_TIMEOUT'], { Enabled: false, HasFailed: true }],
  ['was refused', ['QM_SYNC_STOPPED_SINCE_ERROR'], { Enabled: true, HasFailed: true }],
  [
    'follows a refused one',
    ['QM_SYNC_STOPPED_SINCE_ERROR', 'QM_SYNC_IN_PROGRESS'],
    { Enabled: false, HasFailed: false },
  ],
])('a position whose removal %s', (_, statuses, expected) => {
  const rows = ['A', 'B'].map((AsBuiltStructureID) => ({ AsBuiltStructureID, Enabled: true }));
  const [own, other] = withOwnWork(
    rows,
    statuses.map((status) => removal('a', status)),
  );
  // The uploads name "a" and the row "A", so this also needs ids to match regardless of case.
  expect(own).toMatchObject({ ...expected, TransactionCode: 2 });
  // A row without own work comes back as the same object, not as a copy.
  expect(other).toBe(rows[1]);
});
