/*
 * Checks when openDocument hands a stored copy to the platform's opener and when it holds it back.
 * Each row records a file as the attachment of document D, then compares the returned flag with
 * the number of calls that the mocked opener has collected.
 */
import 'fake-indexeddb/auto';
import { startWork } from 'tavrin-common/services/testing/work';
import { expect, test, vi } from 'vitest';

const opened = vi.hoisted(() => [] as string[]);
vi.mock('platform/openFile', () => ({ openFile: async (url: string) => Boolean(opened.push(url)) }));

test.each([
  ['%PDF-1.7', 'kept by an earlier version', true],
  ['<table>', 'kept by an earlier version', false], // it may be a page of the network
  ['<table>', 'downloaded', true],
])('a copy that begins with %s, and was %s, is opened: %s', async (content, origin, isOpened) => {
  await startWork();
  const { files } = await import('platform/files');
  const { DocumentFiles } = await import('tavrin-common/common/device/DocumentFiles');
  const { LocalCache } = await import('tavrin-common/common/cache/LocalCache');
  const { openDocument } = await import('./downloadDocument');
  const uri = await (origin === 'downloaded'
    ? DocumentFiles.write('D/plan.xls', new Blob([content]))
    : files.write('device:/data/kabro/D/plan.xls', content));
  await LocalCache.storeAttachment('D', '1', 'plan', 'application/vnd.ms-excel', uri);
  // The hoisted mock keeps pushing to this one array, so it is emptied in place between rows.
  opened.length = 0;
  expect([await openDocument('D'), opened.length]).toEqual([isOpened, Number(isOpened)]);
});
