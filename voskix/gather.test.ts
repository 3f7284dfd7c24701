/*
 * Runs gather over two temporary folders that share their keys, and compares the merged entries
 * and the conflict sentences.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { expect, onTestFinished, test } from 'vitest';
import { gather } from './gather.mjs';

test('a key may stand in two folders with one text, but not with two', () => {
  const root = mkdtempSync(`${tmpdir()}/gather-`);
  onTestFinished(() => rmSync(root, { recursive: true }));
  const folders = { 'a/deep': { Close: 'Close', Next: 'Next' }, b: { Close: 'Close', Next: 'Forward' } };
  for (const [folder, texts] of Object.entries(folders)) {
    mkdirSync(`${root}/${folder}`, { recursive: true });
    writeFileSync(`${root}/${folder}/texts.json`, JSON.stringify(texts));
  }
  // The sorted paths put a/deep before b, so its "Next" is kept and "Forward" appears only in the
  // conflict. "Close" is equal in both.
  expect(gather('texts.json', String, root)).toEqual({
    entries: { Close: 'Close', Next: 'Next' },
    conflicts: ['Next is "Next" in a/deep/texts.json, but "Forward" in b/texts.json'],
  });
});
