import 'fake-indexeddb/auto';
import { files } from 'platform/files';
import { expect, test } from 'vitest';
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
  const fullPath = await files.write('device:/recordings/clip.mp4', new Blob(['abc']));
  const attached = await DeviceUtils.writeDataURLAsTextFile('data:image/png;base64,eHl6');
  expect(await upload({ type: 'KABRO_FILE_TO_BASE64', info: { fullPath } })).toEqual(withContent('YWJj'));
  expect(await upload({ type: 'KABRO_FILE_TO_ATTACHED', info: attached })).toEqual(withContent('eHl6'));
  expect(options.data.item.resrs.res[0]).toEqual({ filename: 'photo.png' });
});

test('nothing is sent without its content', async () => {
  const lost = await DeviceUtils.writeDataURLAsTextFile('data:,');
  await expect(upload({ type: 'KABRO_FILE_TO_ATTACHED', info: lost })).rejects.toThrow('no content');
  await DeviceUtils.deleteFile(lost);
  await expect(upload({ type: 'KABRO_FILE_TO_ATTACHED', info: lost })).rejects.toThrow('no file');
  expect(await upload(null)).toBe(options.data);
});
