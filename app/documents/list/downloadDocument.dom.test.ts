import { startWork } from 'tavrin-common/services/testing/work';
import { expect, test, vi } from 'vitest';

const opened = vi.hoisted(() => [] as string[]);
vi.mock('platform/openFile', () => ({ openFile: async (url: string) => Boolean(opened.push(url)) }));
vi.mock('platform/files', () => ({
  files: { file: (url: string) => new Response(url).blob() },
  mimeType: () => '',
}));

test.each([
  ['%PDF-1.7', 'application/pdf', true],
  ['<html>Hotel</html>', 'application/pdf', false],
  ['<svg/>', 'image/svg+xml', true],
])('a copy that begins with %s, kept as %s, is opened: %s', async (content, type, isOpened) => {
  await startWork();
  const { LocalCache } = await import('tavrin-common/common/cache/LocalCache');
  const { openDocument } = await import('./downloadDocument');
  await LocalCache.storeAttachment('D', '1', 'plan', type, content);
  opened.length = 0;
  expect([await openDocument('D'), opened.length]).toEqual([isOpened, Number(isOpened)]);
});
