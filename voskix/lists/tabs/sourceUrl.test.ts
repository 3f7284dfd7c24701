/*
 * Checks that the tab's key goes first in the query, ahead of any fragment and encoded, and is not
 * added twice.
 */
import { expect, test } from 'vitest';
import { sourceUrl } from './sourceUrl';

test.each([
  ['page', '#b', 'page?tab=b'],
  ['page#x', '#b', 'page?tab=b#x'],
  ['page?x=1', '#b', 'page?tab=b&x=1'],
  ['page/b', '#b', 'page/b'],
  ['page', '#b&all=1', 'page?tab=b%26all%3D1'],
])('%s for %s is %s', (source, href, url) => expect(sourceUrl(source, href)).toBe(url));
