/*
 * Sends one change up to fifty times, killing the device one call later in each round, then starts
 * again on the same place and notes how the record and the server ended up.
 */
import { expect, test } from 'vitest';
import { createPlace, HOUR_MS, LINE, withServiceLine } from './testing/work';

test('killed at any step of the way, the change waits or arrives, and its record says which', async () => {
  const seen = new Set<string>();
  for (let calls = 1; calls <= 50; calls++) {
    const { start, ...place } = await createPlace();
    const open = async () => withServiceLine({ ...place, ...(await start()) });
    const { keep, send } = await open();
    await keep();
    place.device.killAfter(calls);
    void send();
    await place.device.advance(HOUR_MS);

    const { stateOf, arrived } = await open();
    await place.device.advance(HOUR_MS);
    seen.add(`${(await stateOf(LINE))?.[0]}, ${arrived() ? 'arrived' : 'not sent'}`);
  }
  // A mismatch, such as success without arrival, would add a third entry.
  expect([...seen]).toEqual(['CACHED_NEW, not sent', 'QM_SYNC_WITH_SUCCESS, arrived']);
});
