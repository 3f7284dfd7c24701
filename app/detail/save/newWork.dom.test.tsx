// New work through the screen's own Save button, looked at on the server.
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { account, equipment, filterGroup, service } from 'tavrin-server/data/keys';
import { afterEach, expect, test, vi } from 'vitest';
import { type InDetail, inDetail } from '../testing/inDetail';

afterEach(cleanup);

/** Shows the record that the path names, and gives what presses its Save. */
async function showScreen(app: InDetail) {
  // The component is loaded only here, after the caller's `inDetail` has set up the app it is to
  // show.
  const { ChildDetail } = await import('../ChildDetail');
  const view = render(<ChildDetail />);
  // Looked up anew on each call, so a click gets the button that is on the screen now, not one
  // that a later render has replaced.
  const button = () => view.container.querySelector<HTMLButtonElement>('[name="detail-btn-submit"]');
  const settle = (ms = 1_000) => act(() => app.device.advance(ms));
  // Each attempt moves the device's clock on by a second inside `act` and then looks for the
  // button. A failed look makes `waitFor` try again.
  await vi.waitFor(async () => {
    await settle();
    expect(button()).not.toBeNull();
  });
  return {
    async save() {
      fireEvent.click(button() as HTMLButtonElement);
      await settle(5_000);
    },
    close: view.unmount,
  };
}

const ENTERED = { EquipmentID: equipment(1), ServiceID: service(1), Description: 'Leaks again' };
const made = (app: InDetail) => app.onServer('ServiceAssignment').where({ Description: ENTERED.Description });

/** Opens the form of new work, as the agenda's menu does, and fills it in. */
async function fillIn(app: InDetail, rowLink: string) {
  app.leaveDetail();
  // The route has a `rowLink` but no primary key: the form is to make a record, not to load one.
  app.goToDetail({ mainTableId: TableIDs.ServiceAssignment, filterGroupId: filterGroup(1), rowLink }, 'list');
  const screen = await showScreen(app);
  app.type('ServiceOrderHead', { AccountID: account(1) });
  app.type('ServiceAssignment', ENTERED);
  return screen;
}

test.each([RowLinks.createWorkOrder, RowLinks.createWorkRequest])(
  '%s arrives once it is saved',
  async (kind) => {
    const app = await inDetail(2);
    const screen = await fillIn(app, kind);
    await screen.save();
    // Nothing was told to the user, and the empty table in the route shows that the form was left.
    expect([app.told, app.route().mainTableId]).toEqual([[], '']);
    await app.device.advance(120_000);
    // The lengths have to match as well, so work that arrived twice fails here just like work that
    // never came.
    expect(made(app)).toMatchObject([ENTERED]);
  },
);

test.each([RowLinks.createWorkOrder, RowLinks.createWorkRequest])(
  '%s that an earlier version has only kept is sent by the next start',
  async (kind) => {
    const app = await inDetail(2);
    await fillIn(app, kind);
    const { changeOf } = await import('./changeOf');
    const { stamped } = await import('../../rules/cacheRecord');
    const { sendWaitingCreations } = await import('tavrin-common/api/newwork/waitingCreations');
    // Writes the change straight into the cache. The Save button would go through `createWork`,
    // which queues the work too, and then `sendWaitingCreations` would have nothing left to prove.
    await app.LocalCache.upsertEntityAndMergeEntityMap(stamped(await changeOf(app.record())));
    await app.during(sendWaitingCreations());
    await app.device.advance(120_000);
    expect(made(app)).toMatchObject([ENTERED]);
    expect(await app.LocalCache.getAllCachedEntitiesWithSubfilter('ServiceAssignment', [])).toEqual([]);
  },
);
