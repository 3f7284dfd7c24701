import 'tavrin-common/ui/testing/jsdom';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { zelk } from 'tavrin-common/core/zelk';
import { KabroService } from 'tavrin-common/services/KabroService';
import { afterEach, expect, test, vi } from 'vitest';
import { AttachedFileDialog } from './capture/AttachedFileDialog';
import { CaptureImageDialog } from './capture/CaptureImageDialog';
import { takePhoto } from './capture/camera';
import { ImgCaptureLocalStorage } from './capture/ImgCaptureLocalStorage';
import { EquipmentImageDisplay } from './EquipmentImageDisplay';
import { KabroActionCreators } from './KabroActionCreators';

// The other exports of the camera module stay real; only taking the photo is replaced, so
// takePhoto itself runs.
vi.mock('platform/camera', async (original) => ({
  ...(await original<object>()),
  photo: async () => 'SlBH',
}));
afterEach(cleanup);

test('a photo is filed under its own order, whatever a killed app has left behind', async () => {
  // This leftover belongs to order 1, while the photo below is taken for order 2. If takePhoto did
  // not replace it, the upload would carry the wrong order and the description "Old".
  ImgCaptureLocalStorage.store({
    filename: 'old',
    workOrderNo: '1',
    workOrderOperationNo: '1',
    description: 'Old',
  });
  const upload = vi
    .spyOn(KabroActionCreators, 'uploadImageToKabro')
    .mockResolvedValue({ ok: true, result: undefined });
  const onClose = vi.fn();
  const picture = await takePhoto({ workOrderNo: '2', workOrderOperationNo: '20' });
  render(<CaptureImageDialog imageData={picture ?? ''} onClose={onClose} />);
  fireEvent.click(screen.getByText('Button_Upload'));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  // The null description and the new name of 36 characters show that nothing of the old record was
  // mixed in.
  expect(upload.mock.calls).toMatchObject([
    [
      {
        workOrderNo: '2',
        workOrderOperationNo: '20',
        description: null,
        filename: expect.stringMatching(/^.{36}$/),
      },
    ],
  ]);
  // The stored record must be gone after the upload, or it would be the next leftover.
  expect(localStorage.getItem('KEY_IMAGE_CAPTURE_STORAGE')).toBeNull();
});

test('the picture of an item that was asked for earlier does not replace that of the present one', async () => {
  vi.spyOn(KabroService, 'getKabroIsLogIn').mockResolvedValue(true);
  vi.spyOn(ZelkUtils, 'isOnline').mockReturnValue(true);
  // Holds the resolver of each search by item, so the test decides when and in which order the
  // answers come.
  const answers = new Map<string, () => void>();
  vi.spyOn(KabroActionCreators, 'getEquipmentImageKabro').mockImplementation(
    (item) =>
      new Promise((resolve) =>
        answers.set(item, () => resolve({ ok: true, result: { url: `/${item}`, pid: '', signedDate: '' } })),
      ),
  );
  const { rerender } = render(<EquipmentImageDisplay productNumber="PUMP" />);
  await screen.findByText('MessageBox_Retrieving');
  rerender(<EquipmentImageDisplay productNumber="HOIST" />);
  await screen.findByText('MessageBox_Retrieving');
  // The present item is answered first and the earlier one last. A component that took whichever
  // answer came last would end with /PUMP.
  for (const item of ['HOIST', 'PUMP']) await act(async () => answers.get(item)?.());
  expect(screen.getByRole('img').getAttribute('src')).toBe('/HOIST');
});

test('the picture of an item comes once the server is back, whether its search or its file has failed', async () => {
  vi.spyOn(KabroService, 'getKabroIsLogIn').mockResolvedValue(true);
  vi.spyOn(ZelkUtils, 'isOnline').mockReturnValue(true);
  // Only the first search fails; later ones find the picture.
  vi.spyOn(KabroActionCreators, 'getEquipmentImageKabro')
    .mockResolvedValueOnce({ ok: false, error: new Error('No answer') })
    .mockResolvedValue({ ok: true, result: { url: '/PUMP', pid: '', signedDate: '' } });
  // The async act also lets the promises started by the event settle before the next check.
  const serverIsBack = () => act(async () => void zelk.eventEmitter.emit(zelk.events.network.answersAgain));
  render(<EquipmentImageDisplay productNumber="PUMP" />);
  await screen.findByText('MessageBox_FailedDownload');
  await serverIsBack();
  // The search has succeeded by now, so this error event plays the second case, a file that does
  // not load. The event after it must bring the image back.
  fireEvent.error(screen.getByRole('img'));
  screen.getByText('MessageBox_FailedDownload');
  await serverIsBack();
  screen.getByRole('img');
});

test.each([
  [0, 'This file is empty.'],
  [60_000_000, 'MessageBox_ErrorFileSizeExceedLimit'],
])('a file of %s bytes cannot be attached, and the dialog says why', async (size, reason) => {
  render(<AttachedFileDialog order={{ workOrderNo: '1', workOrderOperationNo: '10' }} onClose={vi.fn()} />);
  // An own property hides the size that File inherits, so 60,000,000 bytes can be claimed without
  // allocating them.
  const file = Object.defineProperty(new File([], 'plan.txt', { type: 'text/plain' }), 'size', {
    value: size,
  });
  fireEvent.change(document.querySelector('input[type=file]') as HTMLElement, { target: { files: [file] } });
  await screen.findByText(reason);
});
