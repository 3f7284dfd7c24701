import QRCode from 'qrcode';
import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { photo, video } from './camera';
import { files } from './files';
import { decodePicture, scan } from './scanner';

const TEXT = ' {"ru":"https://gateway.test/ü"}\n';

/** A camera that sees a code. */
async function codeInSight(text: string): Promise<MediaStream> {
  const canvas = document.createElement('canvas');
  await QRCode.toCanvas(canvas, text, { width: 480 });
  const stream = canvas.captureStream(10);
  const redraw = setInterval(() => canvas.getContext('2d')?.fillRect(0, 0, 1, 1), 50);
  stream.getVideoTracks()[0]?.addEventListener('ended', () => clearInterval(redraw));
  return stream;
}

function giveCamera(answer: () => Promise<MediaStream>) {
  return vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(answer);
}

const tap = async (name: string): Promise<void> => {
  const button = () => [...document.querySelectorAll('dialog button')].find((b) => b.textContent === name);
  await vi.waitFor(() => expect(button()).toBeDefined());
  await userEvent.click(button() as Element);
};

afterEach(() => {
  expect(document.querySelector('dialog')).toBeNull(); // whatever the outcome, the overlay is gone
  vi.restoreAllMocks();
});

test('a photo shows what the camera saw, and the camera is off afterwards', async () => {
  const stream = await codeInSight(TEXT);
  giveCamera(async () => stream);
  const taken = photo();
  await tap('Take picture');
  const picture = await (await fetch(`data:image/jpeg;base64,${await taken}`)).blob();
  expect(await decodePicture(picture)).toBe(TEXT);
  expect(stream.getTracks().every((track) => track.readyState === 'ended')).toBe(true);
});

test('a clip is stored and can be played', async () => {
  giveCamera(() => codeInSight(TEXT));
  // A busy machine takes its time for the first pictures: the recorder hands over what it has, until that is some.
  let bytes = 0;
  const { start } = MediaRecorder.prototype;
  vi.spyOn(MediaRecorder.prototype, 'start').mockImplementationOnce(function (this: MediaRecorder) {
    this.addEventListener('dataavailable', ({ data }) => {
      bytes += data.size;
    });
    start.call(this, 100);
  });
  const recorded = video();
  await tap('Record');
  await expect.poll(() => bytes).toBeGreaterThan(0);
  await tap('Stop');
  const { name, fullPath, size } = await recorded;
  const file = await files.file(fullPath);
  expect([file.name, file.size]).toEqual([name, size]);
  const player = document.createElement('video');
  player.src = URL.createObjectURL(file);
  await player.play();
  expect(player.videoWidth).toBe(480);
});

test('a code is read exactly as it stands', async () => {
  giveCamera(() => codeInSight(TEXT));
  expect(await scan()).toMatchObject({ cancelled: false, text: TEXT });
});

test('a picture without a code gives null', async () => {
  expect(await decodePicture(new ImageData(200, 200))).toBeNull();
});

test('Escape and the back button cancel, and the screen beneath stays', async () => {
  giveCamera(async () => document.createElement('canvas').captureStream());
  const goBack = vi.fn();
  document.addEventListener('backbutton', goBack);
  const scanned = scan();
  await vi.waitFor(() => expect(document.querySelector('dialog')).not.toBeNull());
  document.dispatchEvent(new Event('backbutton'));
  expect((await scanned).cancelled).toBe(true);
  expect(goBack).not.toHaveBeenCalled();
  document.removeEventListener('backbutton', goBack);

  const taken = expect(photo()).rejects.toThrow('The camera was closed');
  await userEvent.keyboard('{Escape}');
  await taken;
});

test.each([
  ['NotFoundError', 'No camera can be used on this device.'],
  ['NotAllowedError', 'The camera is not allowed.'],
])('%s is explained before it is thrown', async (name, sentence) => {
  giveCamera(() => Promise.reject(new DOMException('refused', name)));
  const scanned = scan();
  await vi.waitFor(() => expect(document.querySelector('[role=alert]')?.textContent).toContain(sentence));
  const refused = expect(scanned).rejects.toMatchObject({ name });
  await tap('Close');
  await refused;
});
