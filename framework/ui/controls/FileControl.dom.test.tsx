/*
 * Drives `FileControl` through change events and lets `valuesHaveCome` stand for the wait of a
 * Save. Each test then checks which base64 contents reached the owner.
 */
import { cleanup, fireEvent } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { valuesHaveCome } from '../kit/fields/valuesOnTheirWay';
import { FileControl } from './FileControl';
import { field, shown } from './testing/shown';

afterEach(cleanup);

test('a Save right after a photo was chosen waits for it, and the photo tells no place', async () => {
  const { values } = shown(FileControl, { controlName: 'PackageLine.DeliveryNote' });
  // A JPEG segment: marker FF E1, then the length 4, which counts its own two bytes and the two
  // that follow.
  const place = Uint8Array.of(0xff, 0xe1, 0, 4, 59, 18);
  const photo = [Uint8Array.of(0xff, 0xd8), Uint8Array.of(0xff, 0xda, 1, 2)];
  // `toSpliced` returns a copy with the segment between the two parts, so `photo` itself stays
  // without it and serves as the expected result.
  const files = [new File(photo.toSpliced(1, 0, place), 'note.jpg', { type: 'image/jpeg' })];
  fireEvent.change(field(), { target: { files } });
  expect(await valuesHaveCome()).toBe(true);
  expect(values()).toEqual([Buffer.concat(photo).toString('base64')]);
});

test('of two files the one that was chosen last is taken, however long the first one is read', async () => {
  const { values } = shown(FileControl, { controlName: 'PackageLine.DeliveryNote' });
  const [first, last] = ['first', 'last'].map(
    (content) => new File([content], `${content}.txt`, { type: 'text/plain' }),
  );
  const readLate = () => new Promise((resolve) => setTimeout(resolve, 50, new ArrayBuffer(2)));
  // Only this one file is read late, 50 ms after the request, so its content arrives when the
  // second file has long been chosen.
  Object.assign(first as File, { slice: () => ({ arrayBuffer: readLate }) });
  for (const file of [first, last]) fireEvent.change(field(), { target: { files: [file] } });
  expect(await valuesHaveCome()).toBe(true);
  expect(values()).toEqual([btoa('last')]);
});

test('a file that is read after its record was left reaches no other one, and neither does its Save', async () => {
  const { values } = shown(FileControl, { controlName: 'PackageLine.DeliveryNote' });
  fireEvent.change(field(), { target: { files: [new File(['note'], 'note.txt', { type: 'text/plain' })] } });
  // The wait begins before the record is left, with no `await` in between; otherwise the file
  // could be reported first.
  const isToBeSaved = valuesHaveCome();
  dispatch('DETAIL_LEFT');
  expect([await isToBeSaved, values()]).toEqual([false, []]);
});
