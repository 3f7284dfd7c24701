import { assignment, element, line, request } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { withChanges } from './testing/withChanges';

const JOB = assignment(3);

test.each([
  ['Print Work Order', '/Print/', JOB],
  ['Cancel Transaction', '/Transaction/Cancel', line(301)],
  ['Confirm Rescinded Work', '/Update/Rescinded', JOB],
  ['Confirm Work Taken Away', '/K8DeallocationHistory/Confirm', JOB],
  ['Add Document', '/api/items', JOB],
])(
  'a refused "%s" is listed by itself; given up, it is gone and the work behind it goes on',
  async (name, on, queueId) => {
    const { keep, server, sent, LocalCache } = await withChanges();
    const { ServiceAssignmentService } = await import('../services/ServiceAssignmentService');
    const { SettingsService } = await import('../services/SettingsService');
    const { ViewTransactionAPI } = await import('../api/ViewTransactionAPI');
    await SettingsService.setGuvUrl('https://server.test/kabro');
    const requests: Readonly<Record<string, () => Promise<unknown>>> = {
      'Print Work Order': async () =>
        (await import('../services/PrintDocumentService')).PrintDocumentService.printDocument(
          JOB,
          'WorkOrder',
        ),
      'Cancel Transaction': async () =>
        (await import('../services/CancelTransactionService')).CancelTransactionService.cancelTransaction(
          request(2),
          queueId,
          JOB,
        ),
      'Confirm Rescinded Work': () => ServiceAssignmentService.rescindAssignment(JOB),
      'Confirm Work Taken Away': () =>
        ServiceAssignmentService.confirmInK8DeallocationHistory(JOB, element(3)),
      'Add Document': async () =>
        (await import('../services/KabroService')).KabroService.uploadToKabroUsingQM(
          JOB,
          {},
          { assignmentId: JOB },
        ),
    };
    server.failures.order({ on, times: 'always', failure: { kind: 'error', status: 400, text: 'No' } });
    await requests[name]?.();
    await sent();
    server.store.table('ServiceLine').save({ PrimaryKey: queueId });
    const notes = { PrimaryKey: queueId, Description: 'Behind it' };
    await keep(JOB, queueId, 'ServiceLine', { ServiceLine: notes });

    const page = await ViewTransactionAPI.fetchLocalCacheTransactionData({});
    const refused = page.TransactionList.find(({ Request }) => Request === name);
    expect(refused).toMatchObject({ RequestStatus: 'For Resending', ServiceAssignmentID: JOB });
    await ViewTransactionAPI.deleteCachedTransaction(refused ?? {});
    expect(await LocalCache.getEntityUpload(queueId)).toMatchObject({ entityMap: { ServiceLine: notes } });
    await (await import('../api/uploadPendingChanges')).uploadPendingChanges([JOB]);
    const writes = await sent();
    expect(writes).toHaveLength(1);
    expect(writes[0]).not.toContain(on);
    expect((await ViewTransactionAPI.fetchLocalCacheTransactionData({})).NoOfRecords).toBe(0);
  },
);

test('a photo that is deleted while no answer to it gets through is not sent again', async () => {
  const { device, server, sent } = await withChanges();
  const { KabroService } = await import('../services/KabroService');
  const { SettingsService } = await import('../services/SettingsService');
  const { ViewTransactionAPI } = await import('../api/ViewTransactionAPI');
  await SettingsService.setGuvUrl('https://server.test/kabro');
  const isUpload = (write: string): boolean => write.includes('/api/items');
  server.failures.order({ on: 'POST /kabro/api/items', times: 'always', failure: { kind: 'unreachable' } });
  await KabroService.uploadToKabroUsingQM(JOB, {}, { assignmentId: JOB });
  await device.advance(1_000);
  expect((await sent()).filter(isUpload)).not.toEqual([]);

  const { TransactionList } = await ViewTransactionAPI.fetchLocalCacheTransactionData({});
  expect(TransactionList).toMatchObject([{ RequestStatus: 'In Progress' }]);
  await ViewTransactionAPI.deleteCachedTransaction(TransactionList[0] ?? {});
  await device.advance(3_600_000);
  expect((await sent()).filter(isUpload)).toEqual([]);
  expect((await ViewTransactionAPI.fetchLocalCacheTransactionData({})).NoOfRecords).toBe(0);
});

test('a request that is given up while it is posted, and refused then, still says what it is', async () => {
  const { device, server, sent } = await withChanges();
  const { ServiceAssignmentService } = await import('../services/ServiceAssignmentService');
  const { ViewTransactionAPI } = await import('../api/ViewTransactionAPI');
  const listed = async () => (await ViewTransactionAPI.fetchLocalCacheTransactionData({})).TransactionList;
  const { fetch } = device;
  device.fetch = async (request) => {
    if (request.url.includes('/Update/Rescinded')) await device.wait(10_000);
    return fetch(request);
  };
  const failure = { kind: 'error', status: 400, text: 'No' } as const;
  server.failures.order({ on: '/Update/Rescinded', failure });
  await ServiceAssignmentService.rescindAssignment(JOB);
  await device.advance(1_000);
  await ViewTransactionAPI.deleteCachedTransaction((await listed())[0] ?? {});
  expect(await listed()).toEqual([]);
  await sent();
  const refused = await listed();
  expect(refused).toMatchObject([
    { Request: 'Confirm Rescinded Work', RequestStatus: 'For Resending', ServiceAssignmentID: JOB },
  ]);
  await ViewTransactionAPI.deleteCachedTransaction(refused[0] ?? {});
  await sent();
  expect(await listed()).toEqual([]);
});

test('a print or a photo leaves once, whatever a full disk refuses of it while an upload is under way', async () => {
  const { device, sent } = await withChanges();
  const { KabroService } = await import('../services/KabroService');
  const { PrintDocumentService } = await import('../services/PrintDocumentService');
  const { SettingsService } = await import('../services/SettingsService');
  const { uploadPendingChanges } = await import('../api/uploadPendingChanges');
  await SettingsService.setGuvUrl('https://server.test/kabro');
  const requests = {
    print: () => PrintDocumentService.printDocument(JOB, 'WorkOrder'),
    photo: () => KabroService.uploadToKabroUsingQM('PHOTO', {}, { assignmentId: JOB }),
  };
  for (const [name, request] of Object.entries(requests)) {
    let writesLeft = 0;
    for (let refused = 1; writesLeft <= 0; refused++) {
      device.setConnection('none');
      writesLeft = refused;
      device.isDiskFull = () => --writesLeft === 0;
      await Promise.allSettled([request(), uploadPendingChanges([JOB])]);
      device.isDiskFull = () => false;
      await uploadPendingChanges([JOB]);
      device.setConnection('wifi');
      const count = (await sent()).filter((line) => /Print|items/.test(line)).length;
      expect(count, `${name}, write ${refused}`).toBeLessThan(2);
    }
  }
});
