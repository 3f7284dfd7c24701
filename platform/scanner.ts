import { CAMERA_TEXTS, CameraCancelledError, type CameraTexts, withCamera } from './cameraOverlay';
import type { Code } from './decoder';

const BETWEEN_LOOKS_MS = 100;

export interface Scan extends Code {
  cancelled: boolean;
}

/** Reads the first QR code or barcode that the camera sees. Rejects when the camera cannot be used. */
export async function scan(texts: Partial<CameraTexts> = {}): Promise<Scan> {
  const all = { ...CAMERA_TEXTS, title: 'Hold the code in front of the camera', ...texts };
  const decoder = import('./decoder'); // while the camera starts
  try {
    const code = await withCamera(all, async (camera) => {
      const { decode } = await decoder;
      camera.aim();
      while (!camera.hasEnded) {
        const frame = camera.frame();
        const seen = await decode(frame.getImageData(0, 0, frame.canvas.width, frame.canvas.height));
        if (seen) return seen;
        await new Promise((resolve) => setTimeout(resolve, BETWEEN_LOOKS_MS));
      }
      throw new CameraCancelledError('The camera was closed');
    });
    return { cancelled: false, ...code };
  } catch (error) {
    if (error instanceof CameraCancelledError) return { cancelled: true, text: '', format: '' };
    throw error;
  }
}

/** The text of the first code in a picture, or null without one. */
export async function decodePicture(picture: Blob | ImageData): Promise<string | null> {
  const { decode } = await import('./decoder');
  return (await decode(picture))?.text ?? null;
}
