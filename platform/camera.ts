import { CAMERA_TEXTS, type CameraOverlay, type CameraTexts, withCamera } from './cameraOverlay';
import { files } from './files';

export { CameraCancelledError } from './cameraOverlay';

const JPEG_QUALITY = 0.85;
const LONGEST_CLIP_MS = 60_000;
const CLOCK_MS = 200;
/** The longest clip stays well under the 25 MB that an upload may have. */
const VIDEO_BITS_PER_SECOND = 2_500_000;
/**
 * The formats of a clip, the most widely playable first. The codec is named: asked for a plain MP4, Chromium may take
 * VP9, which is slow to encode. On a busy device a short clip then has sound and no picture.
 */
const CLIP_FORMATS = ['video/mp4;codecs=avc1,mp4a.40.2', 'video/mp4;codecs=avc1', 'video/webm'];

export interface PhotoTexts extends CameraTexts {
  take: string;
}
export interface VideoTexts extends CameraTexts {
  record: string;
  stop: string;
}

/** A recording, which is a stored file under its `fullPath`. */
export interface Recording {
  name: string;
  fullPath: string;
  localURL: string;
  type: string;
  size: number;
}

/** Takes a JPEG picture and gives it in base64, without the prefix of a data address. Rejects when there is none. */
export function photo(texts: Partial<PhotoTexts> = {}): Promise<string> {
  const all: PhotoTexts = { ...CAMERA_TEXTS, title: 'Photo', take: 'Take picture', ...texts };
  return withCamera(all, async (camera) => {
    await camera.next(all.take);
    const picture = camera.frame().canvas.toDataURL('image/jpeg', JPEG_QUALITY);
    return picture.slice(picture.indexOf(',') + 1);
  });
}

/** Records one clip of a minute at most, and stores it. */
export const video = (texts?: Partial<VideoTexts>): Promise<Recording> => recordClip(texts).then(storeClip);

/** Records one clip of a minute at most. It is in memory only, so a full device does not lose it. */
export async function recordClip(texts: Partial<VideoTexts> = {}): Promise<Blob> {
  const all: VideoTexts = { ...CAMERA_TEXTS, title: 'Video', record: 'Record', stop: 'Stop', ...texts };
  const clip = await withCamera(all, (camera) => record(camera, all), true);
  if (clip.size === 0) throw new Error('Error media file empty');
  return clip;
}

export async function storeClip(clip: Blob): Promise<Recording> {
  const url = await files.writeRecording(clip);
  const name = url.slice(url.lastIndexOf('/') + 1);
  return { name, fullPath: url, localURL: url, type: clip.type, size: clip.size };
}

async function record(camera: CameraOverlay, texts: VideoTexts): Promise<Blob> {
  await camera.next(texts.record);
  const mimeType = CLIP_FORMATS.find((format) => MediaRecorder.isTypeSupported(format)) ?? 'video/mp4';
  const recorder = new MediaRecorder(camera.stream, { mimeType, videoBitsPerSecond: VIDEO_BITS_PER_SECOND });
  const parts: Blob[] = [];
  recorder.addEventListener('dataavailable', ({ data }) => parts.push(data));
  // The recording also ends by itself when the camera is taken away, by a call for example.
  const ended = new Promise((resolve, reject) => {
    recorder.addEventListener('stop', resolve);
    recorder.addEventListener('error', reject);
  });
  recorder.start();
  const start = Date.now();
  const clock = camera.showClock();
  const tick = setInterval(() => {
    const elapsedMs = Date.now() - start;
    clock.textContent = `${minutes(elapsedMs)} / ${minutes(LONGEST_CLIP_MS)}`;
    if (elapsedMs >= LONGEST_CLIP_MS) recorder.stop();
  }, CLOCK_MS);
  try {
    await Promise.race([camera.next(texts.stop), ended]);
    if (recorder.state !== 'inactive') recorder.stop();
    await ended;
  } finally {
    clearInterval(tick);
  }
  return new Blob(parts, { type: mimeType.replace(/;.*/, '') });
}

const minutes = (ms: number): string =>
  `${Math.floor(ms / 60_000)}:${String(Math.floor(ms / 1000) % 60).padStart(2, '0')}`;
