import type { Device } from 'tavrin-common/core/testing/device';

/** How long after a tap a browser lets the page open one window. */
const TAP_COUNTS_MS = 5_000;
const LOOK_MS = 100;

/** The other windows of a page, which has none itself: those in which the gateway asks who is there. */
export class SignInWindows {
  /** The address that the open window shows. */
  address: URL | undefined;
  /** How often one has shown the gateway's page. */
  shown = 0;
  readonly #device: Device;
  readonly #listeners = new Set<(event: { data: string }) => void>();
  #lastTap = Number.NEGATIVE_INFINITY;
  #open: { closed: boolean } | undefined;

  constructor(device: Device) {
    this.#device = device;
  }

  tapped(): void {
    this.#lastTap = this.#device.now;
  }

  /** What the page's own script finds in its window. */
  globals() {
    const listeners = this.#listeners;
    return {
      open: () => this.#openWindow(),
      fetch: (url: string) => this.#device.fetch(new Request(url)),
      BroadcastChannel: class {
        #own: (event: { data: string }) => void = () => undefined;
        addEventListener(_: string, listener: (event: { data: string }) => void): void {
          this.#own = listener;
          listeners.add(listener);
        }
        close(): void {
          listeners.delete(this.#own);
        }
      },
    };
  }

  #openWindow() {
    if (this.#device.now - this.#lastTap > TAP_COUNTS_MS) return null;
    this.#lastTap = Number.NEGATIVE_INFINITY;
    const show = (address: string): void => {
      this.address = new URL(address);
      this.shown++;
    };
    const opened = {
      closed: false,
      close: () => {
        opened.closed = true;
        this.address = undefined;
      },
      location: {
        set href(address: string) {
          show(address);
        },
      },
    };
    this.#open = opened;
    return opened;
  }

  /** Signs in on the page that the window shows. */
  async signIn(user: string): Promise<void> {
    const body = new URLSearchParams({ user, password: 'demo' });
    let isAnswered = false;
    const answering = this.#device
      .fetch(new Request(String(this.address), { method: 'POST', body }))
      .finally(() => {
        isAnswered = true;
      });
    while (!isAnswered) await this.#device.advance(LOOK_MS); // the answer comes on the device's clock
    const answer = await answering;
    const data = answer.headers.get('Location') ?? '';
    for (const listener of this.#listeners) listener({ data });
    await this.#device.advance();
  }

  /** Closes the window without an answer. */
  async close(): Promise<void> {
    if (this.#open) this.#open.closed = true;
    this.address = undefined;
    await this.#device.advance(1_000); // the app looks after it now and then
  }
}
