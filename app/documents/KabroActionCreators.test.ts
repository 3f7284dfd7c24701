import { expect, test } from 'vitest';
import { DOCS, modules, ORDER, withDocuments } from './testing/withDocuments';

const photo = (n: number) => ({
  ...ORDER,
  workOrderNo: `471${n}`,
  timestamp: '05-01-2026 09:00:00',
  description: `Photo ${n}`,
  base64Image: 'SlBH',
  filename: `photo${n}`,
  mimetype: 'image/jpeg',
});

test('five photos taken while the server is silent outlive the app, and arrive at their own orders', async () => {
  const work = await withDocuments();
  const answering = work.device.fetch;
  work.device.fetch = () => new Promise(() => undefined);
  const numbers = [1, 2, 3, 4, 5];
  await Promise.all(numbers.map((n) => work.KabroActionCreators.uploadImageToKabro(photo(n))));
  await work.device.advance();
  work.device.fetch = answering;
  await work.start();
  await work.device.advance(120_000);
  const arrived = (await work.posted()).map(({ VOKL_Text, WO_Number }) => `${VOKL_Text} ${WO_Number}`);
  expect(arrived.sort()).toEqual(numbers.map((n) => `Photo ${n} 471${n}`));
});

test('on a device that runs full a photo has failed only if nothing of it was kept', async () => {
  const COUNT = 6;
  const { assignment, device, KabroActionCreators, letArrive, posted, start, uploadPendingChanges } =
    await withDocuments();
  const { failureText } = await import('./failureText');
  const kept: string[] = [];
  for (let n = 1; n <= COUNT; n++) {
    let writesLeft = n - 1;
    device.isDiskFull = () => --writesLeft < 0;
    const outcome = await KabroActionCreators.uploadImageToKabro({ ...photo(n), ...assignment });
    await device.advance(2_000);
    device.isDiskFull = () => false;
    if (outcome.ok) kept.push(`Photo ${n}`);
    else expect(failureText(outcome.error)).toMatch(/^There is no space left on this device/);
    await uploadPendingChanges([assignment.serviceAssignmentID]);
  }
  expect(kept.length).toBeGreaterThan(0);
  expect(kept.length).toBeLessThan(COUNT);
  await letArrive();
  await letArrive();
  const { refusedUploads } = await import('./refusedUploads');
  expect(await refusedUploads(assignment.serviceAssignmentID)).toEqual([]);
  await start();
  await (await modules()).uploadPendingChanges([assignment.serviceAssignmentID]);
  await letArrive();
  expect((await posted()).map(({ VOKL_Text }) => VOKL_Text).sort()).toEqual(kept);
});

test('the lists say whether the device has the current version of a document', async () => {
  const { KabroActionCreators, LocalCache, letArrive, server } = await withDocuments();
  await KabroActionCreators.uploadImageToKabro(photo(1));
  await letArrive();
  const uploaded = server.store.table('Document').all().at(-1);
  const [id, pid] = [String(uploaded?.PrimaryKey), uploaded?.pid];
  for (const [keptVersion, status] of [
    [undefined, 'NOT_EXIST'],
    ['older', 'NEED_UPDATE'],
    [pid, 'EXIST'],
  ]) {
    if (keptVersion)
      await LocalCache.storeAttachment(id, String(keptVersion), 'a', 'image/jpeg', 'device:/a');
    expect(await KabroActionCreators.getKabroDocs(DOCS)).toMatchObject({
      result: { idStatusMap: { [id]: status } },
    });
  }
});
