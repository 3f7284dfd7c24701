/*
 * Runs the as-built selection and its save against a test server, first offline, then online. The
 * steps share one store and depend on their order: the selection made offline is made again
 * online, serves to list items, outlasts a failed save and is cleared by a successful one.
 */
import { asBuiltPart, other } from 'tavrin-server/data/keys';
import { van1 } from 'tavrin-server/data/people';
import { expect, test } from 'vitest';
import { withChanges } from './testing/withChanges';

test('the selection comes with its defaults if they can be read, and stays until its record is saved', async () => {
  const { during, device, server, sent, actions } = await withChanges();
  const { AsBuiltRemoveInstallActionCreator: asBuilt } = await import('./AsBuiltRemoveInstallActionCreator');
  const { AsBuiltRemoveInstallStore: store } = await import('../stores/AsBuiltRemoveInstallStore');
  const asBuiltStructure = server.store.table('AsBuiltStructure').get(asBuiltPart(2)) ?? {};
  const selection = { transactionCode: 2, asBuiltStructure, serviceAssignment: {} } as const;
  // Offline the defaults cannot be read, so the store must end up with the bare selection, without
  // a warehouse.
  device.setConnection('none');
  await during(asBuilt.setRemoveInstallComponent(selection));
  expect(store.getSelectedAsBuiltStructure()).toEqual(selection);
  device.setConnection('wifi');
  await during(asBuilt.setRemoveInstallComponent(selection));
  expect(store.getSelectedAsBuiltStructure()?.warehouseID).toBe(van1);
  expect(await during(asBuilt.fetchAsBuiltListItemsForInstall(selection))).toMatchObject({
    result: [{ SerialNumber: expect.any(String) }],
  });

  const entityMap = {
    AsBuiltRemoveInstall: { PrimaryKey: other(9001), RemovalAsBuiltStructureID: asBuiltPart(2) },
  };
  // With an empty `entityId` and no `entityName` this save must fail, and transaction code 2 must
  // still be in the store for the second try.
  await asBuilt.saveAsBuiltRemoveInstall({ entityId: '', entityMap });
  expect([actions.at(-1), store.getTransactionCode()]).toEqual(['SAVE_MULTIPLE_ENTITY_FAILED', 2]);
  await asBuilt.saveAsBuiltRemoveInstall({
    entityId: other(9001),
    entityName: 'AsBuiltRemoveInstall',
    entityMap,
  });
  expect([actions.at(-1), store.getSelectedAsBuiltStructure()]).toEqual(['SAVE_MULTIPLE_ENTITY_DONE', null]);
  // One request for two saves: the failed one never reached the server.
  expect(await sent()).toEqual(['POST /AsBuiltRemoveInstall/Save']);
});
