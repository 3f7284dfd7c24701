import { startWork } from 'tavrin-common/services/testing/work';
import { expect, test, vi } from 'vitest';

let year = 0;
const opened = vi.hoisted(() => [] as string[]);
vi.mock('platform/openFile', () => ({ openFile: async (url: string) => Boolean(opened.push(url)) }));
vi.mock('platform/files', () => ({
  files: { file: async (url: string) => new File([url], '', { lastModified: Date.UTC(year, 0) }) },
  mimeType: () => '',
}));

test.each([
  ['%PDF-1.7', 2026, true],
  ['<table>', 2026, false], // it may be a page of the network
  ['<table>', 2027, true],
])('a copy that begins with %s, and was kept in %s, is opened: %s', async (content, kept, isOpened) => {
  year = kept;
  await startWork();
  const { LocalCache } = await import('tavrin-common/common/cache/LocalCache');
  const { openDocument } = await import('./downloadDocument');
  await LocalCache.storeAttachment('D', '1', 'plan', 'application/vnd.ms-excel', content);
  opened.length = 0;
  expect([await openDocument('D'), opened.length]).toEqual([isOpened, Number(isOpened)]);
});
