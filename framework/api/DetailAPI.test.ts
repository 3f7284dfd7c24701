/*
 * Runs DetailAPI against the test server from startWork. A change is kept in LocalCache for the
 * first agenda row, which is then read both ways: openDetail merges the change into a row handed
 * to it, while updateFilter asks the list for the row again.
 */
import { expect, test } from 'vitest';
import { getValueFromFilterRow } from '../common/lists/rowValues';
import { startWork } from '../services/testing/work';

test('the open row has the changes of this device, until the list does not hold it any more', async () => {
  const { server, zelk } = await startWork();
  await zelk.staticData.loadOrUpdate();
  const { agenda } = await import('tavrin-server/data/lists/agenda');
  const { LocalCache } = await import('../common/cache/LocalCache');
  const { FilterListService } = await import('../services/FilterListService');
  const { DetailAPI } = await import('./DetailAPI');
  const { Layout, Content } = await FilterListService.getFilterLayoutAndContent(agenda.id, {});
  const content = Content?.FilterRow[0];
  if (!content) throw new Error('The agenda is empty');
  const id = content.PrimaryKey;
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: id,
    entityName: 'ServiceAssignment',
    entityMap: { ServiceAssignment: { PrimaryKey: id, Description: 'Typed here' } },
    status: 'CACHED',
  });
  // Takes undefined too, because openDetail may give null; the expectation then fails instead of
  // the lookup.
  const description = (list: Awaited<ReturnType<typeof DetailAPI.updateFilter>> | undefined) =>
    getValueFromFilterRow(list?.Layout, list?.Content?.FilterRow[0], 'ServiceAssignment.Description');

  const opened = await DetailAPI.openDetail({ primaryKey: id, filter: { layout: Layout, content } });
  expect(description(opened?.mergedFilter)).toBe('Typed here');
  // The lower-case key must still find the row and its change, as keys are compared without regard
  // to case.
  expect(description(await DetailAPI.updateFilter(id.toLowerCase(), agenda.id, {}))).toBe('Typed here');
  // Neither the list nor the open detail has a row with this key, so no row is left to show.
  expect((await DetailAPI.updateFilter('gone', agenda.id, {})).Content).toBeNull();
  // The change was only kept, never queued: the text above can only come from the merge.
  expect(server.store.table('ServiceAssignment').get(id)?.Description).not.toBe('Typed here');
});
