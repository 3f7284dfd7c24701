/*
 * Takes one notebook through save, update and removal without a connection, then lets the queue
 * run and compares the posts, the server's table and the assignment's cached record.
 */
import { assignment } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { atWork } from './testing/atWork';

const JOB = assignment(3);

test('notes that are saved, changed and removed offline arrive in that order, and nothing brings them back', async () => {
  const { NotebookActionCreator: notes, resultOf, device, posts, server, LocalCache } = await atWork();
  const notebook = { ...resultOf(await notes.createNotebook('')), ServiceAssignmentID: JOB };
  const key = String(Object(notebook).PrimaryKey);
  const change = {
    entityId: JOB,
    queueId: JOB,
    entityName: 'ServiceAssignment',
    childFilterParams: { P0: JOB },
  };
  device.setConnection('none');
  resultOf(await notes.saveNotebook({ ...notebook, TextData: 'Leak' }, change));
  // The update passes just the key and the text. ServiceAssignmentID in the result comes from the
  // notebook that the save before it left in the assignment's record.
  expect(
    resultOf(await notes.updateNotebook({ PrimaryKey: key, TextData: 'Leak mended' }, change)),
  ).toMatchObject({
    ServiceAssignmentID: JOB,
    TextData: 'Leak mended',
  });
  resultOf(await notes.removeNotebook(key, JOB));

  device.setConnection('wifi');
  await device.advance(60_000);
  expect(posts.map(({ address }) => address.replace('/ServiceRepairNotebook/', ''))).toEqual([
    'Save?Overwrite=true',
    'Update',
    `Remove?ServiceRepairNotebookID=${key.toUpperCase()}`,
  ]);
  expect(server.store.table('ServiceRepairNotebook').get(key)).toBeUndefined();
  // The removal blanks the kept notes instead of dropping them, hence null and not undefined.
  expect((await LocalCache.getEntityUpload(JOB))?.entityMap.ServiceRepairNotebook?.TextData).toBeNull();
});
