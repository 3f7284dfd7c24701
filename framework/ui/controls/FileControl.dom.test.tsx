import { fireEvent } from '@testing-library/react';
import { expect, test } from 'vitest';
import { valuesHaveCome } from '../kit/fields/valuesOnTheirWay';
import { FileControl } from './FileControl';
import { field, shown } from './testing/shown';

test('a Save right after a photo was chosen waits for it, and the photo tells no place', async () => {
  const { values } = shown(FileControl, { controlName: 'PackageLine.DeliveryNote' });
  const place = Uint8Array.of(0xff, 0xe1, 0, 4, 59, 18);
  const photo = [Uint8Array.of(0xff, 0xd8), Uint8Array.of(0xff, 0xda, 1, 2)];
  const files = [new File(photo.toSpliced(1, 0, place), 'note.jpg', { type: 'image/jpeg' })];
  fireEvent.change(field(), { target: { files } });
  expect(await valuesHaveCome()).toBe(true);
  expect(values()).toEqual([Buffer.concat(photo).toString('base64')]);
});
