/*
 * Checks how a queued upload's file gets into its request as base64, that an unreadable file stops
 * the request, and which recordings clearing up spares. The first two tests share one request
 * object, so no call may change it. The last works on a device without connection, where what is
 * queued stays waiting.
 */
import 'fake-indexeddb/auto';
import { files } from 'platform/files';
import { expect, test, vi } from 'vitest';
import { createDevice } from '../../core/testing/device';
import type { FileInformation } from '../../core/types';
import { DeviceUtils } from './DeviceUtils';
import { updateOptionsViaInterceptor } from './uploadContent';

const item = { attrs: {}, resrs: { res: [{ filename: 'photo.png' }] } };
const options = { urlResource: '/items', data: { item } };
const upload = async (file: FileInformation | null) =>
  (await updateOptionsViaInterceptor(options, file))?.data;
const withContent = (base64: string) => ({
  item: { attrs: {}, resrs: { res: [{ filename: 'photo.png', base64 }] } },
});

test('a recording and an attached file go into the request that waits for them', async () => {
  // The recording holds raw bytes, and "abc" is YWJj in base64. The attached file holds the data
  // URL itself as text, so its eHl6 comes through as written.
  const fullPath = await files.write('device:/recordings/clip.mp4', new Blob(['abc']));
  const attached = await DeviceUtils.writeDataURLAsTextFile('data:image/png;base64,eHl6');
  expect(await upload({ type: 'KABRO_FILE_TO_BASE64', info: { fullPath } })).toEqual(withContent('YWJj'));
  expect(await upload({ type: 'KABRO_FILE_TO_ATTACHED', info: attached })).toEqual(withContent('eHl6'));
  // The content goes into a copy; the queued request keeps its resource without base64.
  expect(options.data.item.resrs.res[0]).toEqual({ filename: 'photo.png' });
});

test('nothing is sent without its content', async () => {
  // Without "base64," in the text, the split yields no second part, which counts as no content.
  const lost = await DeviceUtils.writeDataURLAsTextFile('data:,');
  await expect(upload({ type: 'KABRO_FILE_TO_ATTACHED', info: lost })).rejects.toThrow('no content');
  await DeviceUtils.deleteFile(lost);
  await expect(upload({ type: 'KABRO_FILE_TO_ATTACHED', info: lost })).rejects.toThrow('no file');
  expect(await upload(null)).toBe(options.data);
});

test('recordings stay until their changes are sent, whoever has made them', async () => {
  vi.setSystemTime('2020-01-01T08:00Z');
  const waiting = await files.writeRecording(new Blob(['a']));
  vi.setSystemTime('2020-01-01T09:00Z');
  const withoutEvent = await files.writeRecording(new Blob(['c']));
  vi.setSystemTime('2020-01-02T08:00Z');
  const sent = await files.writeRecording(new Blob(['b']));
  vi.useRealTimers();
  const device = await createDevice();
  device.setConnection('none');
  const { zelk, removeSentRecordings, LocalCache } = await device.start(async () => ({
    ...(await import('../../core/zelk')),
    ...(await import('./uploadContent')),
    ...(await import('../cache/LocalCache')),
  }));
  await zelk.init();
  await zelk.auth.setOwner('ANN', 'https://server.test/REST');
  const upload: FileInformation = { type: 'KABRO_FILE_TO_BASE64', info: { fullPath: waiting } };
  await zelk.update({ urlResource: '/items', data: {} }, 'video', '', upload);
  // Stands for a request whose event is gone: only the cached record still names its file, so the
  // queue alone would not protect it.
  const keptByRecord = { request: { upload: { file: { ...upload, info: { fullPath: withoutEvent } } } } };
  await LocalCache.upsertEntityAndMergeEntityMap({ entityId: 'LOST', linkEntityParams: keptByRecord });
  // The clearing up runs for BEN while ANN's upload waits; it has to spare her files too.
  await zelk.auth.setOwner('BEN', 'https://server.test/REST');
  await removeSentRecordings();
  for (const kept of [waiting, withoutEvent]) expect((await files.file(kept)).size).toBe(1);
  await expect(files.file(sent)).rejects.toThrow('There is no file');
});
