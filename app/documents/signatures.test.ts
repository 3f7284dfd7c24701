/*
 * Drives signatures end to end, from signing on the device to the records that the test server
 * holds. A test builds its world with withDocuments, acts through the app's own entry points, and
 * advances the device's clock so that the queues run. It then compares what was sent and stored at
 * the server with what the device still lists. A signature is two records, the picture and the
 * document that names it by GUVIdentifier, so the checks mostly ask whether both are there or
 * neither. After a restart the app's functions are taken anew from modules(), while the server
 * keeps its data.
 */
import { assignment as job, other } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import { DOCS, modules, selected, signatureOf, withDocuments } from './testing/withDocuments';

test('a signature is stored while the server is silent, and its document follows its picture', async () => {
  const work = await withDocuments({ features: { HandlingMultipleSignatures: true } });
  const answering = work.device.fetch;
  // This promise neither resolves nor rejects, which is harder than being offline: code that
  // awaited an answer before it reported the signature as taken would hang here.
  work.device.fetch = () => new Promise(() => undefined);
  // The device's clock stands still: a wait for the server would never end.
  const outcome = await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Ines'));
  expect(outcome.ok).toBe(true);
  expect(await work.waitingSignatures(work.id)).toMatchObject([
    { signee: 'Ines', docType: 'Customer Signature' },
  ]);

  // The answering server comes back before the restart, so that it is the started app that finds
  // the stored records and sends them.
  work.device.fetch = answering;
  await work.start();
  await work.device.advance(120_000);
  const [picture] = await work.posted();
  expect(picture).toMatchObject({ VOKL_Label: 'Ines', VOKL_Status: '20', WO_Number: '4711', WO_OpNum: '10' });
  // Equality covers both order and number: the document's queue has the picture's as its parent,
  // so the picture goes first, and the restart sends neither of them twice.
  expect(work.writes()).toEqual([
    'POST /kabro/api/items?%24checkout=false',
    'POST /ServiceAssignmentDocument/Save',
  ]);
  // The identifier must be the one that the picture carries in VOKL_Fieldtxt, since nothing else
  // ties the two. SignedBy is written just where signatureRecords is told to name the signer,
  // which needs the feature switched on above.
  expect(work.signedOnServer()).toMatchObject([
    { GUVIdentifier: picture?.VOKL_Fieldtxt, Category: '1', SignedBy: 'Ines', ServiceAssignmentID: work.id },
  ]);
  expect(await (await modules()).waitingSignatures(work.id)).toEqual([]);
});

test('a signature that waits on a job that the office has cancelled is sent to nobody unasked', async () => {
  const work = await withDocuments();
  const { CancelEntityAPI } = await import('tavrin-common/api/CancelEntityAPI');
  work.device.setConnection('none');
  await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Ines'));
  expect(await work.waitingSignatures(work.id)).toHaveLength(1);

  await CancelEntityAPI.cancelServiceAssignment(work.id);
  work.device.setConnection('wifi');
  await work.device.advance(120_000);
  // The cancellation is the sole write. A picture or a document in this list would mean that the
  // returning connection had sent the signature of a cancelled job.
  expect(work.writes()).toEqual([`POST /Transaction/Cancel?ServiceAssignmentID=${work.id}`]);
  // Holding it back must not lose it: the signature stays listed on the device as waiting.
  expect(await work.signaturesOf(work.id)).toMatchObject([{ signee: 'Ines', standing: 'waiting' }]);
});

test.each(['queued', 'in no queue'])(
  'deleting the picture of a signature that is %s deletes its document',
  async (state) => {
    const work = await withDocuments();
    const { ViewTransactionAPI } = await import('tavrin-common/api/ViewTransactionAPI');
    const { uploadPendingChanges } = await import('tavrin-common/api/uploadPendingChanges');
    const { zelk } = await import('tavrin-common/core/zelk');
    work.device.setConnection('none');
    await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Ines'));
    const [signature] = await work.waitingSignatures(work.id);
    // Giving up the queues leaves a signature as an app does that was killed after storing the
    // records and before queueing them.
    if (state === 'in no queue')
      for (const { queueId } of await zelk.queue.getCurrentState()) await zelk.queue.giveUp(queueId, true);

    // The identifier is the entityId of the picture's record alone. The document's record has the
    // template's PrimaryKey as its id, so the deletion has to find it by other means.
    await ViewTransactionAPI.deleteCachedTransaction({ ChangeID: String(signature?.guvIdentifier) });
    work.device.setConnection('wifi');
    await work.device.advance(120_000);
    // This upload looks for pending records that are in no queue. Without it a document left
    // behind in the second case could go unnoticed.
    await uploadPendingChanges([work.id]);
    await work.device.advance(120_000);
    expect(work.writes()).toEqual([]);
  },
);

test('an upload does not pass to the user who signs in while it is being queued', async () => {
  await withDocuments();
  const { KabroService } = await import('tavrin-common/services/KabroService');
  const { settings } = await import('tavrin-common/core/settings');
  // Not awaited on purpose: the owner has to change while this call is still under way. Awaiting
  // it here would finish the queueing for the first user.
  const queueing = KabroService.uploadToKabroUsingQM('PICTURE', {});
  settings.remember('owner', 'BEN@https://server.test/REST');
  await expect(queueing).rejects.toThrow('Another user');
});

test('killed at any write, a signature arrives whole and once, or not at all', {
  timeout: 240_000,
}, async () => {
  const work = await withDocuments();
  const { device } = work;
  const ends = new Set<string>();
  // Each pass lets the app live one call longer, starting at 1, until a signing completes before
  // the kill and its picture arrives once. That outcome ends the loop.
  for (let calls = 1; !ends.has('stored 1'); calls++) {
    device.setConnection('none');
    await device.advance();
    const { KabroActionCreators } = await modules();
    let end = 'killed';
    device.killAfter(calls);
    // The promise of a killed app may stay open for good, so it is not awaited. Its outcome is
    // noted in `end`, which keeps 'killed' unless the signing resolves.
    void KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf(`Signer ${calls}`)).then(
      () => {
        end = 'stored';
      },
    );
    await device.advance();
    device.connection = 'wifi';
    await work.start();
    await (await modules()).uploadPendingChanges([work.id]);
    await work.letArrive();

    const pictures = await work.posted();
    // Pictures of earlier passes stay at the server, so the pass number in the signer's name picks
    // out those of this one.
    const own = pictures.filter(({ VOKL_Label }) => VOKL_Label === `Signer ${calls}`);
    // 'stored 0' would be a signature that was reported as taken and then lost, and 'killed 2' one
    // that the restart has doubled. Both fail the pattern.
    expect(`${end} ${own.length}`).toMatch(/^(killed [01]|stored 1)$/);
    // Compares the whole store, not just this pass: a picture without its document, or a document
    // without its picture, makes the lists differ.
    expect(work.signedOnServer().map(({ GUVIdentifier }) => GUVIdentifier)).toEqual(
      pictures.map(({ VOKL_Fieldtxt }) => VOKL_Fieldtxt),
    );
    ends.add(`${end} ${own.length}`);
  }
  // A set keeps the order of first insertion. So an early kill leaves nothing, a later one leaves
  // a signature that the restart completes, and both cases have really occurred.
  expect([...ends]).toEqual(['killed 0', 'killed 1', 'stored 1']);
});

test('offline, with a gateway token that has expired, a signature is still taken', async () => {
  const work = await withDocuments();
  const { signInAtGateway } = await import('tavrin-common/services/testing/app');
  const { SettingsService } = await import('tavrin-common/services/SettingsService');
  await signInAtGateway(work.server, 1000);
  await SettingsService.setOrrexApiUrl('https://server.test/gateway');
  await SettingsService.setOrrexApiTenantID('demo');
  await SettingsService.setConnectionType('ORREXAPI');
  work.device.setConnection('none');
  // Time passes while the device is offline, so the token has ended before anyone signs and cannot
  // be renewed at that moment.
  await work.device.advance(60_000);
  await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Ines'));
  work.device.setConnection('wifi');
  await work.letArrive();
  // The path holds the gateway and the tenant set above: the upload has gone through the gateway
  // once the connection was back.
  expect(work.writes()).toContain('POST /gateway/demo/KABRO/api/items?%24checkout=false');
  expect(work.signedOnServer()).toHaveLength(1);
});

test('a picture that the server refuses holds its document back, and shows as failed', async () => {
  const work = await withDocuments();
  await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('fault517'));
  await work.letArrive();
  // For this signer signatureItem puts the name under WRONG_ATTRIBUTE in place of VOKL_Label,
  // which is why the label is null and the server refuses the item.
  expect(await work.posted()).toMatchObject([{ VOKL_Label: null, WRONG_ATTRIBUTE: 'fault517' }]);
  expect(work.signedOnServer()).toEqual([]);
  expect(await work.signaturesOf(work.id)).toMatchObject([{ standing: 'refused' }]);

  await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Ines'));
  const { QmListenerService } = await import('tavrin-common/services/QmListenerService');
  // Sends again whatever has failed. The refused signature would go out here if the new one had
  // not replaced it.
  await QmListenerService.syncAllWithSyncStatusError();
  await work.letArrive();
  // The null is the first attempt. A second null would show that the refused picture was sent
  // again.
  expect((await work.posted()).map(({ VOKL_Label }) => VOKL_Label)).toEqual([null, 'Ines']);
  expect(work.signedOnServer()).toHaveLength(1);
});

test.each(['is', 'is no longer'])(
  'a signature whose picture %s at the document server is deleted while its document waits',
  async (state) => {
    const work = await withDocuments();
    // Refuses the document but not the picture, so the signature is half arrived: its picture is
    // at the server and its document is still on the device.
    work.server.failures.order({
      on: '/ServiceAssignmentDocument/Save',
      failure: { kind: 'error', status: 400, text: 'No' },
    });
    await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Mara', 'technician'));
    await work.letArrive();
    const [given] = await work.signaturesOf(work.id);
    if (!given) throw new Error('Nobody has signed');
    work.device.setConnection('none');
    // The picture is no longer unsent, so the withdrawal has to ask the server. Offline it fails
    // before it removes anything, and the same `given` serves for the second try.
    expect(await work.KabroActionCreators.withdrawSignature(work.id, given)).toMatchObject({ ok: false });
    work.device.setConnection('wifi');
    const pictures = work.server.store.table('Document');
    // With the picture gone, the search ends in NO_ITEM_FOUND. The withdrawal takes that for a
    // deletion that was cut off, and goes on to remove the records.
    if (state === 'is no longer') for (const { PrimaryKey } of pictures.all()) pictures.remove(PrimaryKey);
    expect(await work.KabroActionCreators.withdrawSignature(work.id, given)).toMatchObject({ ok: true });
    await work.uploadPendingChanges([work.id]);
    await work.letArrive();
    expect(work.signedOnServer()).toEqual([]);
    const found = await work.KabroActionCreators.getKabroDocs(DOCS);
    expect(found.ok && Object.keys(found.result.idStatusMap)).toEqual([]);
  },
);

test.each(['single', 'batch'])(
  'a withdrawn signature (%s) is never sent, and the one beside it is',
  async (road) => {
    const work = await withDocuments();
    work.device.setConnection('none');
    for (const given of ['Withdrawn', 'Kept'].map((name) => signatureOf(name, 'technician'))) {
      if (road === 'single') await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, given);
      else
        await work.SignatureUploadAPI.uploadMultipleSignature(
          [selected({ ServiceAssignmentID: work.id })],
          given,
        );
    }
    for (const waiting of await work.waitingSignatures(work.id))
      if (waiting.signee === 'Withdrawn') await work.KabroActionCreators.withdrawSignature(work.id, waiting);
    work.device.setConnection('wifi');
    await work.uploadPendingChanges([work.id]);
    await work.letArrive();
    expect(await work.posted()).toMatchObject([{ VOKL_Label: 'Kept' }]);
    expect(work.signedOnServer()).toHaveLength(1);
  },
);

test('a batch signs each assignment that it can, and fails only when it has signed none', async () => {
  const work = await withDocuments();
  const selection = [2, 3, 4].map((n) =>
    selected({ ServiceAssignmentID: job(n), AssignmentNumber: `${n}0` }),
  );
  const upload = () => work.SignatureUploadAPI.uploadMultipleSignature(selection, signatureOf('Ines'));
  // Just the first store fails; later calls reach the real method. So job(2) fails, while job(3)
  // and job(4) are signed.
  const store = vi.spyOn(work.LocalCache, 'storeEntitiesUpload').mockRejectedValueOnce(new Error('Full'));
  expect(await upload()).toEqual({ failed: selection.slice(0, 1), done: selection.slice(1) });
  // From here on each store fails, so the second batch signs none and rejects with the error in
  // place of a list of failures.
  store.mockRejectedValue(new Error('Full'));
  await expect(upload()).rejects.toThrow('Full');
  await work.letArrive();
  const pictures = await work.posted();
  const operationOf = (guv: unknown) => pictures.find(({ VOKL_Fieldtxt }) => VOKL_Fieldtxt === guv)?.WO_OpNum;
  expect(pictures).toHaveLength(2);
  // Follows each document through its identifier to its picture, and reads the operation there.
  // For job(3) this gives '30', which shows that an assignment gets a picture of its own and not
  // its neighbour's.
  expect(
    Object.fromEntries(
      work.signedOnServer().map((d) => [d.ServiceAssignmentID, operationOf(d.GUVIdentifier)]),
    ),
  ).toEqual({
    [job(3)]: '30',
    [job(4)]: '40',
  });
});

test('a completion that has not been sent yet admits the batch', async () => {
  const { SignatureUploadAPI, LocalCache, id, elementId, user } = await withDocuments();
  const selection = [
    selected({ ServiceAssignmentID: id, ServiceAssignmentElementID: elementId, Status: '145' }),
  ];
  expect(await SignatureUploadAPI.validateForSignOff('customer', selection)).toEqual({
    reason: 'not allowed',
  });
  // Saved on the device alone. The selection still says '145', so the changed answer below can
  // come from nothing but this record.
  await LocalCache.saveServiceAssignmentTime('T', id, elementId, user, 189, '2026-01-05T08:00:00Z', false);
  expect(await SignatureUploadAPI.validateForSignOff('customer', selection)).toBeUndefined();
});

test('a signature that has not been sent yet refuses a second batch of its kind', async () => {
  const { SignatureUploadAPI, device, id } = await withDocuments();
  const selection = [selected({ ServiceAssignmentID: id, Status: '189' })];
  device.setConnection('none');
  await SignatureUploadAPI.uploadMultipleSignature(selection, signatureOf('Ines', 'customer'));
  expect(await SignatureUploadAPI.validateForSignOff('customer', selection)).toMatchObject({
    reason: 'exists',
  });
  // The check goes by kind: the customer's waiting signature does not stand in the way of the
  // technician's. Undefined means that there is no objection.
  expect(await SignatureUploadAPI.validateForSignOff('technician', selection)).toBeUndefined();
});

test('deleting a listed signature also takes it off its assignment and off the device', async () => {
  const work = await withDocuments();
  await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Mara', 'technician'));
  await work.letArrive();
  const found = await work.KabroActionCreators.getKabroDocs(DOCS);
  const [id = ''] = Object.keys(found.ok ? found.result.idStatusMap : {});
  expect(await work.KabroActionCreators.deleteKABROFile(work.id, id)).toMatchObject({ ok: true });
  await work.letArrive();
  expect(work.signedOnServer()).toEqual([]);
  expect(await work.signaturesOf(work.id)).toEqual([]);
  // The document is gone by now, so a repeated deletion has nothing to find and reports a failure.
  expect(await work.KabroActionCreators.deleteKABROFile(work.id, id)).toMatchObject({ ok: false });
});

test('ended at any write, the deletion of a listed signature leaves both its records or none', {
  timeout: 240_000,
}, async () => {
  const work = await withDocuments();
  const [pictures, documents] = (['Document', 'ServiceAssignmentDocument'] as const).map((name) =>
    work.server.store.table(name),
  );
  const ends = new Set<string>();
  for (let calls = 1; !ends.has('deleted 0 0'); calls++) {
    // Both tables are emptied first, so that the counts at the end of a pass are those of its one
    // signature.
    for (const table of [pictures, documents])
      for (const { PrimaryKey } of table?.all() ?? []) table?.remove(PrimaryKey);
    const { KabroActionCreators } = await modules();
    await KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Mara', 'technician'));
    await work.letArrive();
    const found = await KabroActionCreators.getKabroDocs(DOCS);
    const [id = ''] = Object.keys(found.ok ? found.result.idStatusMap : {});
    let end = 'ended';
    // Set once the signature has arrived, so that the calls counted are those of the deletion.
    work.device.killAfter(calls);
    void KabroActionCreators.deleteKABROFile(work.id, id).then(() => {
      end = 'deleted';
    });
    await work.device.advance(1_000);
    await work.start();
    await (await modules()).uploadPendingChanges([work.id]);
    await work.letArrive();
    ends.add(`${end} ${pictures?.all().length} ${documents?.all().length}`);
  }
  // The numbers are the pictures and documents left. Ended early, the deletion leaves both; ended
  // later, the restart finishes it from the kept removals. An 'ended 0 1' would be an assignment
  // that counts as signed without a picture.
  expect([...ends]).toEqual(['ended 1 1', 'ended 0 0', 'deleted 0 0']);
});

test('a signature that was deleted here is none, whatever an older list of the office says', async () => {
  const work = await withDocuments();
  const { removeSignature } = await import('./jobSignatures');
  // The office's list names a signature of each kind, though none was given on this device.
  const listed = { customer: other(1), technician: other(2) };
  const kinds = async () => (await (await modules()).signaturesOf(work.id, listed)).map(({ kind }) => kind);
  expect(await kinds()).toEqual(['customer', 'technician']);
  await removeSignature(work.id, other(1));
  expect(await kinds()).toEqual(['technician']);
  await work.letArrive();
  await work.start();
  // Asked again after the removal had time to be sent and the app was restarted, with the same old
  // list: the deletion must still be known.
  expect(await kinds()).toEqual(['technician']);
});

test('a signature whose document the office refuses is refused, and the next one takes its place whole', async () => {
  const work = await withDocuments();
  const refused = {
    on: '/ServiceAssignmentDocument/Save',
    failure: { kind: 'error', status: 400, text: 'No' },
  };
  // The failure meets one request: the document of Ines is refused, and that of Olga passes.
  work.server.failures.order(refused as Parameters<typeof work.server.failures.order>[0]);
  const sign = async (name: string) => {
    await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf(name));
    await work.letArrive();
    return (await work.signaturesOf(work.id)).map(({ signee, standing }) => `${signee} ${standing}`);
  };
  expect(await sign('Ines')).toEqual(['Ines refused']);
  expect(await sign('Olga')).toEqual(['Olga arrived']);
  const found = await work.KabroActionCreators.getKabroDocs(DOCS);
  // The picture of Ines had already arrived, so taking her place also means deleting it at the
  // server. Two entries here would show that it was left behind.
  expect(found.ok && Object.keys(found.result.idStatusMap)).toHaveLength(1);
});

test('where several customers may sign, a refused signature gives way to its own signer alone', async () => {
  const work = await withDocuments({ features: { HandlingMultipleSignatures: true } });
  const { StatusFlowLocalStorage } = await import('../base/state/StatusFlowLocalStorage');
  StatusFlowLocalStorage.saveCustomerSignatureMultipleEnabledStorage(true);
  const failure = { kind: 'error', status: 400, text: 'No' } as const;
  work.server.failures.order({ on: '/api/items?', failure });
  // Olga signs under another name, so the refused signature of Ines stays. When Ines signs again,
  // her own refused one is withdrawn, and her new one is listed after Olga's.
  for (const [name, expected] of [
    ['Ines', ['Ines refused']],
    ['Olga', ['Ines refused', 'Olga arrived']],
    ['Ines', ['Olga arrived', 'Ines arrived']],
  ] as const) {
    await work.KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf(name));
    await work.letArrive();
    const signatures = await work.signaturesOf(work.id);
    expect(signatures.map(({ signee, standing }) => `${signee} ${standing}`)).toEqual(expected);
  }
});
