/*
 * Runs the file storage on an IndexedDB in memory, which the first import sets up as a global. The
 * tests share that one database, so what one leaves behind is there for the next.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { files, mimeType } from './files';

test('a stored file comes back with its name, type and content until it is removed', async () => {
  // In UTF-8 this letter takes two bytes, C3 BC: hence the size 2 and the base64 text w7w=.
  const url = await files.write('device:/data/base64text/A1.txt', 'ü');
  const file = await files.file(url);
  expect([file.name, file.type, file.size]).toEqual(['A1.txt', 'text/plain', 2]);
  expect(await files.asDataUrl(url)).toBe('data:text/plain;base64,w7w=');
  await files.remove(url);
  await expect(files.file(url)).rejects.toThrow('There is no file device:/data/base64text/A1.txt');
  await expect(files.remove(url)).rejects.toThrow('There is no file');
});

test('a folder is emptied with all that lies below it, and nothing beside it', async () => {
  // The second name also begins with "device:/data/kabro", but "2" sorts after "/", so it lies
  // beyond the range that `removeFolder` deletes.
  const [plan, note] = ['device:/data/kabro/7/plan.pdf', 'device:/data/kabro2.txt'];
  for (const url of [plan, note]) await files.write(url, 'text');
  await files.removeFolder('device:/data/kabro/');
  await expect(files.file(plan)).rejects.toThrow('There is no file');
  expect((await files.file(note)).size).toBe(4);
});

test('only recordings of earlier runs that nothing names are cleaned away', async () => {
  const clip = () => new Blob(['film'], { type: 'video/mp4' });
  // A recording's name holds its time, and the start of the run was taken from the real clock when
  // the module loaded, so names from 2020 sort before it. Without fake timers only the date is
  // mocked.
  vi.setSystemTime('2020-01-01T08:00Z');
  const waiting = await files.writeRecording(clip());
  vi.setSystemTime('2020-01-02T08:00Z');
  const forgotten = await files.writeRecording(clip());
  vi.useRealTimers();
  const ofThisRun = await files.writeRecording(clip());
  const other = await files.write('device:/data/kabro/plan.pdf', 'plan');

  await files.removeRecordingsExcept([waiting]);
  for (const kept of [waiting, ofThisRun, other]) expect((await files.file(kept)).size).toBe(4);
  await expect(files.file(forgotten)).rejects.toThrow('There is no file');
});

test.each([
  ['device:/data/kabro/Plan.PDF', 'application/pdf'],
  [new File([], 'picture.bin', { type: 'image/png' }), 'image/png'],
  ['device:/data/kabro/readme', ''],
])('the media type of %s is "%s"', (file, type) => {
  expect(mimeType(file)).toBe(type);
});
