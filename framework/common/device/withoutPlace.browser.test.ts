/*
 * Builds a JPEG whose Exif notes hold an orientation and a place, and checks that cleaning removes
 * the place but keeps the picture turned.
 */
import { expect, test } from 'vitest';
import { withoutPlace } from './withoutPlace';

/** What a camera writes that was held upright: the orientation 6, and the place. */
const NOTES = [
  ...'Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x06\0\0\0\0\0\0\0N 59.3293 E 18.0686',
];

test('a picked photo loses the place where it was taken, and stands upright', async () => {
  const canvas = new OffscreenCanvas(40, 20);
  canvas.getContext('2d')?.fillRect(0, 0, 40, 20);
  const picture = await canvas.convertToBlob({ type: 'image/jpeg' });
  const notes = Uint8Array.from(NOTES, (character) => character.charCodeAt(0));
  // The length counts its own two bytes: 51 bytes of notes give 53. Its high byte is fixed at 0,
  // so the notes must stay below 254 bytes.
  const segment = [Uint8Array.of(0xff, 0xe1, 0, notes.length + 2), notes];
  const taken = new File([picture.slice(0, 2), ...segment, picture.slice(2)], 'a.jpg', {
    type: 'image/jpeg',
  });
  const sizeOf = async (file: Blob) => {
    const { width, height } = await createImageBitmap(file);
    return [width, height];
  };
  // Proves that the browser obeys the notes; otherwise the size after cleaning would show nothing.
  expect([await sizeOf(picture), await sizeOf(taken)]).toEqual([
    [40, 20],
    [20, 40],
  ]);

  const cleaned = await withoutPlace(taken);
  expect([cleaned.name, await sizeOf(cleaned)]).toEqual(['a.jpg', [20, 40]]);
  expect(await cleaned.text()).not.toContain('59.3293');
  const other = new File(['plain'], 'a.txt');
  expect(await withoutPlace(other)).toBe(other);
});
