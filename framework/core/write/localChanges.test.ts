/*
 * Checks what a read of the record L1 shows while changes to it wait in the queue. `offlineWith`
 * starts an app, keeps an answer if it is given one, and cuts the connection, so that `shown` can
 * only give what the device holds. The tests then queue changes, take them back or spoil the
 * stored answer, and compare.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';
import { type App, startApp } from '../testing/modelServer';

/**
 * Must equal the address that the core builds from a change's entity and id, or reads and changes
 * would not meet in one kept answer.
 */
const KEY = '/ServiceLine/Get?ServiceLineID=L1';
const change = (fields: Record<string, unknown>) => ({
  urlResource: '/ServiceLine/Update',
  data: { PrimaryKey: 'L1', ...fields },
});

async function offlineWith(kept: unknown) {
  const device = await createDevice();
  const app: App = await startApp(device);
  const { keep } = await import('../read/responseCache');
  const { read } = await import('../read/read');
  if (kept) await keep(KEY, kept);
  device.setConnection('none');
  return {
    device,
    app,
    // A read that fails gives undefined, which here means that nothing is kept.
    shown: () =>
      read({ urlResource: KEY }).then(
        ({ body }) => body,
        () => undefined,
      ),
  };
}

test('a change shows in the kept answer at once; taken back, it leaves the later ones', async () => {
  const { app, shown } = await offlineWith({ PrimaryKey: 'L1', Qty: 1, Text: 'old' });
  const first = await app.update(change({ Qty: 2, Text: 'wrong' }), 'L1');
  await app.update(change({ Qty: 3 }), 'L1');
  const removal = await app.remove({ urlResource: '/ServiceLine/Remove?ServiceLineID=L1' }, 'L1');
  expect(await shown()).toBeUndefined();
  await app.queueManager.temporaryDeleteEvent(removal);
  expect(await shown()).toEqual({ PrimaryKey: 'L1', Qty: 3, Text: 'wrong' });
  // Goes back to Qty 1 and "old", then applies the second update again. That one set only Qty, so
  // Qty stays 3 while "wrong" disappears.
  await app.queueManager.temporaryDeleteEvent(first);
  expect(await shown()).toEqual({ PrimaryKey: 'L1', Qty: 3, Text: 'old' });
});

test('until the server has the change, its old answer does not replace the new one', async () => {
  const { device, app } = await offlineWith({ PrimaryKey: 'L1', Qty: 1 });
  await app.update(change({ Qty: 2 }), 'L1');
  // Reads get the old quantity, and the queued change is refused, so that it stays in its queue.
  device.fetch = async ({ method }) =>
    method === 'GET' ? Response.json({ PrimaryKey: 'L1', Qty: 1 }) : Response.json({}, { status: 400 });
  const { queue } = await startApp(device);
  const { read } = await import('../read/read');
  const quantity = () => read<{ Qty: number }>({ urlResource: KEY }).then(({ body }) => body.Qty);
  device.setConnection('wifi');
  await device.advance(1000);
  expect(await quantity()).toBe(2);
  const [event] = await queue.getEvents('L1');
  await queue.deleteEvent(event?.eventId ?? '');
  // With its event gone the change no longer counts; the answer kept before it and the server's
  // both say 1.
  expect(await quantity()).toBe(1);
});

test.each([
  ['a created record can be read before it is sent', 'create', {}, { PrimaryKey: 'L1', Qty: 2 }],
  ['an update of what is not kept shows nothing half', 'update', {}, undefined],
  ['the kept answers can be left alone', 'create', { zelk: { cache: false } }, undefined],
] as const)('%s', async (_, operation, more, expected) => {
  const { app, shown } = await offlineWith(undefined);
  await app[operation]({ ...change({ Qty: 2 }), ...more }, 'L1');
  expect(await shown()).toEqual(expected);
});

// In turn: another operation, no id, and a path with one part too many.
test.each([
  '/ServiceLine/Update?ServiceLineID=1',
  '/ServiceLine/Remove',
  '/ServiceLine/Update/Remove?ServiceLineID=1',
])('%s removes nothing', async (urlResource) => {
  const { app } = await offlineWith(undefined);
  await expect(app.remove({ urlResource }, 'L1')).rejects.toThrow('Not a valid Tavrin Core delete url');
});

test('all kinds of values come through, and a broken kept answer hinders no change', async () => {
  const old = { Text: 'a "b"\n', Flag: true, None: null, List: [1, { a: false }], 'T.Column': 1.5 };
  const { app, shown } = await offlineWith(old);
  // A null in a change is a value like any other: it replaces the old text and does not remove the
  // field.
  await app.update(change({ Flag: false, Text: null, Date: 1767600000000, Part: { x: null } }), 'L1');
  const expected = {
    ...old,
    PrimaryKey: 'L1',
    Flag: false,
    Text: null,
    Date: 1767600000000,
    Part: { x: null },
  };
  expect(await shown()).toEqual(expected);

  await app.database().exec("UPDATE KeptAnswer SET body = '{'");
  // An update finds no record to merge with and leaves the broken answer as it is; the creation
  // after it replaces that whole, so none of the old fields return.
  await app.update(change({ Qty: 1 }), 'L1');
  await app.create(change({ Qty: 2 }), 'L1');
  expect(await shown()).toEqual({ PrimaryKey: 'L1', Qty: 2 });
});
