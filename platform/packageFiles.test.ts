/*
 * `packageText` must give a file's text, but reject on a 404 and also on a successful answer that
 * holds an HTML page.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { packageText } from './packageFiles';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['a file', new Response('<svg></svg>'), '<svg></svg>'],
  ['an unknown path', new Response('no', { status: 404 }), undefined],
  ['the start page in its place', new Response('\n<!DOCTYPE html><title>App</title>'), undefined],
])('%s', async (_, answer, text) => {
  vi.stubGlobal('fetch', async () => answer);
  const read = packageText('www/icons.html');
  // A row without a text is one that must reject.
  if (text) expect(await read).toBe(text);
  else await expect(read).rejects.toThrow('The app has no file www/icons.html');
});
