import './cameraOverlay.css';

export interface CameraTexts {
  title: string;
  cancel: string;
  close: string;
  noCamera: string;
  refused: string;
}

export const CAMERA_TEXTS: Omit<CameraTexts, 'title'> = {
  cancel: 'Cancel',
  close: 'Close',
  noCamera: 'No camera can be used on this device.',
  refused: 'The camera is not allowed. Allow it in the settings of the browser, then try again.',
};

/** The user went back without a result. */
export class CameraCancelledError extends Error {
  override name = 'CameraCancelledError';
}

const REAR_CAMERA: MediaTrackConstraints = {
  facingMode: 'environment',
  width: { ideal: 1920 },
  height: { ideal: 1080 },
};

/**
 * The camera over the whole screen. `use` takes what it wants from it; whatever happens, the overlay is gone and
 * the camera off when the promise settles. The button, Escape and the device's back button cancel.
 */
export async function withCamera<T>(
  texts: CameraTexts,
  use: (camera: CameraOverlay) => Promise<T>,
  withSound = false,
): Promise<T> {
  const overlay = new CameraOverlay(texts);
  try {
    const ready = overlay.turnOn(withSound).then(() => use(overlay));
    return await Promise.race([ready, overlay.closed]);
  } finally {
    overlay.end();
  }
}

export class CameraOverlay {
  readonly video = document.createElement('video');
  /** Rejects when the overlay is closed: with the camera's error once the user has read it, else as cancelled. */
  readonly closed: Promise<never>;
  readonly #texts: CameraTexts;
  readonly #dialog = document.createElement('dialog');
  readonly #stage = document.createElement('div');
  readonly #buttons = document.createElement('div');
  readonly #end = new AbortController();
  #stream: MediaStream | undefined;
  #reason: unknown = new CameraCancelledError('The camera was closed');

  constructor(texts: CameraTexts) {
    this.#texts = texts;
    const title = document.createElement('h2');
    title.textContent = texts.title;
    title.id = 'camera-overlay-title';
    this.#dialog.className = 'camera-overlay';
    this.#dialog.setAttribute('aria-labelledby', title.id);
    this.#stage.className = 'stage';
    this.#buttons.className = 'buttons';
    this.#dialog.append(title, this.#stage, this.#buttons);
    this.button(texts.cancel).addEventListener('click', () => this.#dialog.close());
    this.closed = new Promise((_, reject) => {
      this.#dialog.addEventListener('close', () => reject(this.#reason)); // Escape closes it too
    });
    this.closed.catch(() => undefined);
    const back = (event: Event) => {
      event.stopPropagation(); // the screen beneath must not go back as well
      this.#dialog.close();
    };
    addEventListener('backbutton', back, { capture: true, signal: this.#end.signal });
    document.body.append(this.#dialog);
    this.#dialog.showModal();
  }

  get stream(): MediaStream {
    if (!this.#stream) throw new Error('The camera is off');
    return this.#stream;
  }

  async turnOn(withSound: boolean): Promise<void> {
    try {
      const stream = await openCamera(withSound);
      this.#stream = stream;
      if (this.#end.signal.aborted) this.end(); // closed before the camera had answered
      this.video.srcObject = stream;
      this.video.muted = true; // or it would hear itself
      this.video.playsInline = true;
      this.#stage.replaceChildren(this.video);
      await this.video.play();
    } catch (error) {
      this.#reason = error;
      const isRefused = error instanceof DOMException && error.name === 'NotAllowedError';
      const sentence = document.createElement('p');
      sentence.role = 'alert';
      sentence.textContent = isRefused ? this.#texts.refused : this.#texts.noCamera;
      this.#stage.replaceChildren(sentence);
      this.#buttons.replaceChildren();
      const close = this.button(this.#texts.close);
      close.addEventListener('click', () => this.#dialog.close());
      close.focus();
      await this.closed;
    }
  }

  button(label: string): HTMLButtonElement {
    const button = document.createElement('button');
    button.type = 'button';
    button.textContent = label;
    this.#buttons.append(button);
    return button;
  }

  /** Shows the next step as the filled button, with the focus. Resolves when it is tapped. */
  next(label: string): Promise<void> {
    const button = this.button(label);
    button.className = 'is-next';
    button.focus();
    return new Promise((resolve) => {
      button.addEventListener('click', () => {
        button.remove();
        resolve();
      });
    });
  }

  /** What the camera sees right now. */
  frame(): CanvasRenderingContext2D {
    const canvas = document.createElement('canvas');
    canvas.width = this.video.videoWidth;
    canvas.height = this.video.videoHeight;
    const context = canvas.getContext('2d', { willReadFrequently: true });
    if (!context) throw new Error('The device has no memory left for a picture');
    context.drawImage(this.video, 0, 0);
    return context;
  }

  /** A frame in which the code should lie. */
  aim(): void {
    this.#stage.classList.add('is-aim');
  }

  /** A lamp and the time, while a clip is recorded. */
  showClock(): HTMLElement {
    const clock = document.createElement('span');
    clock.className = 'clock';
    clock.role = 'timer';
    this.#stage.append(clock);
    return clock;
  }

  get hasEnded(): boolean {
    return this.#end.signal.aborted;
  }

  end(): void {
    this.#end.abort();
    for (const track of this.#stream?.getTracks() ?? []) track.stop();
    this.#dialog.remove();
  }
}

async function openCamera(withSound: boolean): Promise<MediaStream> {
  const { mediaDevices } = navigator;
  if (!mediaDevices) throw new Error('The browser gives no camera');
  if (withSound) {
    // A device without a microphone still films.
    const stream = await mediaDevices
      .getUserMedia({ video: REAR_CAMERA, audio: true })
      .catch(() => undefined);
    if (stream) return stream;
  }
  return mediaDevices.getUserMedia({ video: REAR_CAMERA });
}
