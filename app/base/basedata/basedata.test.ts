/*
 * Runs the base data download against a test server, first with its normal answers and then with
 * failing ones, and compares what the store and the local storage hold afterwards.
 */
import { startWork } from 'tavrin-common/services/testing/work';
import { expect, it } from 'vitest';

async function load() {
  const { server } = await startWork();
  // Imported only after startWork, so that whatever these modules do on loading finds its set-up
  // in place.
  const { VoklOnlyBaseDataActionCreators } = await import('./VoklOnlyBaseDataActionCreators');
  const { VoklOnlyBaseDataStore } = await import('./VoklOnlyBaseDataStore');
  const { BaseDataLocalStorage } = await import('./BaseDataLocalStorage');
  const { StatusFlowLocalStorage } = await import('../state/StatusFlowLocalStorage');
  return {
    server,
    download: VoklOnlyBaseDataActionCreators.downloadVoklOnlyBaseData,
    VoklOnlyBaseDataStore,
    BaseDataLocalStorage,
    StatusFlowLocalStorage,
  };
}

it('the status flow is kept in the words of the app, and a failed load says so and leaves it', async () => {
  const { server, download, VoklOnlyBaseDataStore, BaseDataLocalStorage, StatusFlowLocalStorage } =
    await load();
  await download();
  expect(VoklOnlyBaseDataStore.getError()).toBeUndefined();
  const flow = StatusFlowLocalStorage.retrieveStatusFlowStorage();
  // The first entry is added on saving, not sent by the server.
  expect(flow).toMatchObject({
    WorkApprovedByCustomer: ['OperationClosed'],
    Deferred: ['Assigned', 'Rejected'],
  });
  expect(StatusFlowLocalStorage.retrieveStatusListStorage()).toMatchObject({
    Assigned: 140,
    OperationClosed: 210,
  });
  expect(BaseDataLocalStorage.retrieveAllBaseDataTableCountStorage()).toBeGreaterThan(10);

  // From here on every request is answered with status 500. The awaited download does not throw;
  // its failure shows in the store.
  server.fetch = () => Promise.resolve(new Response('', { status: 500 }));
  await download();
  expect(VoklOnlyBaseDataStore.getError()).toMatch(/./);
  expect(StatusFlowLocalStorage.retrieveStatusFlowStorage()).toEqual(flow);
});
