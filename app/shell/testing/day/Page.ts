import { createHash } from 'node:crypto';
import type { Script } from 'node:vm';
import { IDBKeyRange } from 'fake-indexeddb';
import { JSDOM, VirtualConsole } from 'jsdom';
import type { Device, Sockets } from 'tavrin-common/core/testing/device';
import { SignInWindows } from './SignInWindows';

/** Sees nothing: this page has no sizes. */
class Observer {
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
}
/** Reads the files of Node, which this page's own reader refuses. */
class Reader {
  result = '';
  onload = () => undefined;
  async readAsDataURL(blob: Blob): Promise<void> {
    const content = Buffer.from(await blob.arrayBuffer()).toString('base64');
    this.result = `data:${blob.type};base64,${content}`;
    this.onload();
  }
}
// Node hashes in a thread of its own, and the device's time would run on meanwhile.
crypto.subtle.digest = async (_, data) =>
  Uint8Array.from(
    createHash('sha256')
      .update(data as Uint8Array)
      .digest(),
  ).buffer;

/** What a page of Node's has to borrow: jsdom has none of these, or some of its own that the databases don't take. */
const borrowed = {
  ...{ Request, Response, Headers, TextEncoder, TextDecoder, Uint8Array, ArrayBuffer },
  ...{ AbortController, AbortSignal, structuredClone, setImmediate, clearImmediate },
  ...{ Blob, FileReader: Reader },
  ...{ URL, URLSearchParams, IDBKeyRange },
  ...{ IntersectionObserver: Observer, ResizeObserver: Observer },
};
/** What the app fetches for a new user takes minutes where each answer is late. */
export const LONG_PATIENCE_MS = 600_000;
const PATIENCE_MS = 60_000;
const LOOK_MS = 100;
const PRESSED = 'button, a, [role=button], [role=menuitem], [role=tab], [role=option], input[type=checkbox]';
const TYPED = 'input:not([type=checkbox]), textarea';

/** The screens of a phone and of a tablet. The app has another layout on each. */
const SCREENS = { phone: { width: 390, height: 844 }, tablet: { width: 820, height: 1180 } };
export type Screen = keyof typeof SCREENS;

interface Loaded extends Sockets {
  openApp(container: Element): void;
}

/** Thrown to whoever waits for a page that has been closed, or whose device has ended it. */
export class PageIsGone extends Error {}

/** The whole app in a page, pressed and read as people do it. Its clock and timers are the device's. */
export class Page {
  /** What the app has told the console. */
  readonly errors: string[] = [];
  readonly windows: SignInWindows;
  /** What the technician does in place of waiting for an answer. */
  inPlaceOfWaiting: () => Promise<void> = async () => undefined;
  readonly #dom: JSDOM;
  readonly #device: Device;
  #isOpen = true;

  /**
   * `stored` is what the page's local storage holds; a closed page gives it. `managed` is what the company's device
   * management has set.
   */
  constructor(
    device: Device,
    app: Script,
    readonly screen: Screen,
    stored: Readonly<Record<string, string>> = {},
    readonly language = 'en-US',
    readonly managed?: Readonly<Record<string, string>>,
  ) {
    const told = new VirtualConsole();
    for (const kind of ['error', 'jsdomError'])
      told.on(kind, (...words) => void this.errors.push(words.map(String).join(' ').slice(0, 300)));
    this.#device = device;
    this.windows = new SignInWindows(device);
    this.#dom = new JSDOM('<div id="react"></div>', {
      url: 'https://server.test/',
      runScripts: 'outside-only',
      virtualConsole: told,
    });
    const { window } = this.#dom;
    for (const [key, value] of Object.entries(stored)) window.localStorage.setItem(key, value);
    const own = { managedConfig: managed, indexedDB: device.files };
    Object.assign(window, borrowed, this.#timers(), this.windows.globals(), own);
    window.document.hasFocus = () => true;
    Object.defineProperty(window, 'screen', { value: SCREENS[screen] });
    Object.defineProperty(window, 'crypto', { value: crypto });
    Object.defineProperty(window.navigator, 'language', { value: language });
    Object.assign(window.HTMLDialogElement.prototype, {
      showModal(this: HTMLDialogElement) {
        this.open = true;
      },
      close(this: HTMLDialogElement) {
        this.open = false;
      },
    });
    window.Element.prototype.scrollIntoView = () => undefined;
    app.runInContext(this.#dom.getInternalVMContext());
    const { openApp, ...sockets } = (window as unknown as { loaded: Loaded }).loaded;
    device.plugIn(sockets);
    openApp(this.#document.getElementById('react') as Element);
  }

  get #document(): Document {
    return this.#dom.window.document;
  }

  /** Ends the page with no time to finish anything. Gives what its local storage holds. */
  close(): Record<string, string> {
    const stored = { ...this.#dom.window.localStorage };
    this.#isOpen = false;
    this.#device.kill();
    this.#dom.window.close();
    return stored;
  }

  /** Gives the app another part of the device's screen. */
  async resize(innerWidth: number): Promise<void> {
    const { window } = this.#dom;
    Object.assign(window, { innerWidth });
    window.dispatchEvent(new window.Event('resize'));
    await this.idle();
  }

  get body(): Element {
    return this.#document.body;
  }
  /** The part of the page that answers: the dialog that was opened last, if there is one. */
  get front(): Element {
    return this.all('dialog[open]', this.body).at(-1) ?? this.body;
  }
  all = (selector: string, within: Element = this.front): Element[] => [...within.querySelectorAll(selector)];
  text = (within: Element = this.front): string => tidy(within.textContent);
  /** The element with that name, or else the first whose name has it. */
  named(selector: string, name: string): Element | undefined {
    const all = this.all(selector);
    return all.find((element) => nameOf(element) === name) ?? all.find((each) => nameOf(each).includes(name));
  }
  isCalled = (element: Element, name: string | RegExp): boolean =>
    typeof name === 'string' ? nameOf(element) === name : name.test(nameOf(element));
  isReady = (element: Element): boolean =>
    !element.matches(
      '[aria-disabled=true], [aria-busy=true], :disabled, input[readonly], textarea[readonly]',
    );

  /** Looks again and again until `find` gives something. */
  async until<T>(
    what: string,
    find: () => T | undefined | null | false,
    patienceMs = PATIENCE_MS,
  ): Promise<T> {
    for (let waited = 0; waited <= patienceMs; waited += LOOK_MS) {
      if (!this.#isOpen || !this.#device.isRunning) throw new PageIsGone(what);
      const found = find();
      if (found) return found;
      await this.#device.advance(LOOK_MS);
    }
    throw new Error(`There is no ${what}. The page shows: ${this.text()}`);
  }
  see = (words: string): Promise<unknown> => this.until(`"${words}"`, () => this.text().includes(words));
  /** Lets the app do what it does at once. */
  async idle(): Promise<void> {
    await this.#device.advance(LOOK_MS);
    await this.until(
      'end of what the app is busy with',
      () => !this.all('[aria-busy=true], .is-status-changing').length,
    );
  }

  async tap(what: string, find: () => Element | undefined): Promise<void> {
    const isTapped = (found: Element | undefined) => found && this.isReady(found) && found;
    const tapped = (await this.until(what, () => isTapped(find()))) as HTMLElement;
    this.windows.tapped();
    tapped.click();
    await this.#device.advance();
  }
  press = (name: string): Promise<void> => this.tap(`button "${name}"`, () => this.named(PRESSED, name));
  /** Draws a line on the pad for signatures. This page has no measures and no pictures, so they are stood in for. */
  async sign(): Promise<void> {
    const { window } = this.#dom;
    const pad = await this.until('pad', () => this.all('.signature-pad')[0]);
    const pen = { scale: () => undefined, stroke: () => undefined };
    let at = 0;
    class Point {
      matrixTransform = () => ({ x: at, y: at });
    }
    Object.assign(window, { Path2D: Object, DOMPoint: Point });
    Object.assign(window.HTMLCanvasElement.prototype, {
      getContext: () => pen,
      toDataURL: () => 'data:image/png;base64,UE5H',
    });
    Object.assign(pad, {
      getScreenCTM: () => ({ inverse: () => undefined }),
      setPointerCapture: () => undefined,
    });
    for (const type of ['pointerdown', 'pointermove', 'pointerup']) {
      at += 50;
      const event = new window.MouseEvent(type, { bubbles: true, cancelable: true });
      pad.dispatchEvent(Object.assign(event, { pointerId: 1 }));
    }
    await this.#device.advance();
  }
  /** Picks a file. */
  async attach(file: File): Promise<void> {
    const { window } = this.#dom;
    const input = await this.until('choice of a file', () => this.all('input[type=file]')[0]);
    Object.defineProperty(input, 'files', { value: [file] });
    input.dispatchEvent(new window.Event('change', { bubbles: true }));
    await this.#device.advance(LOOK_MS);
  }
  /** Closes an open dialog as a tap beside it does. */
  async escape(): Promise<void> {
    const { Event } = this.#dom.window;
    this.front.dispatchEvent(new Event('cancel', { cancelable: true }));
    await this.#device.advance();
  }
  async pick(field: string, option: string): Promise<void> {
    await this.tap(`choice "${field}"`, () => this.named('[role=combobox]', field));
    await this.idle();
    // A long list shows its first rows. The others are searched for.
    const search = this.all('.tc-dropdown-search input')[0] as HTMLInputElement | undefined;
    if (search && !this.named(PRESSED, option)) await this.type(search, option);
    await this.press(option);
  }
  async enter(field: string, value: string): Promise<void> {
    await this.tap(`field "${field}"`, () => this.named(TYPED, field));
    await this.type(this.named(TYPED, field) as HTMLInputElement, value);
  }
  /** Pastes a text over that of a field, or types it key by key, and leaves the field. */
  async type(input: HTMLInputElement, text: string, isByKeys = false): Promise<void> {
    if (isByKeys) await this.typeKeys(input, text);
    else {
      input.focus();
      this.#put(input, text);
    }
    input.blur();
    await this.#device.advance();
  }
  /** Types a text over that of a field, key by key, and stays in the field. */
  async typeKeys(input: HTMLInputElement, text: string, pauseMs = LOOK_MS): Promise<void> {
    input.focus();
    this.#put(input, '');
    for (const key of text) {
      await this.#device.advance(pauseMs);
      this.#put(input, input.value + key);
    }
  }
  #put(input: HTMLInputElement, value: string): void {
    const { Event, HTMLInputElement, HTMLTextAreaElement } = this.#dom.window;
    const kind = input.tagName === 'TEXTAREA' ? HTMLTextAreaElement : HTMLInputElement;
    // React hears of a value only when it was set past its own property.
    Object.getOwnPropertyDescriptor(kind.prototype, 'value')?.set?.call(input, value);
    input.dispatchEvent(new Event('input', { bubbles: true }));
  }

  /** Timers and a clock that stand still with the device's, and end with the page. */
  #timers() {
    const cancelled = new Set<unknown>();
    let last = 0;
    const after = (run: (...given: unknown[]) => void, ms = 0, ...given: unknown[]): number => {
      const id = ++last;
      void this.#device.wait(Math.max(ms, 0)).then(() => this.#isOpen && !cancelled.has(id) && run(...given));
      return id;
    };
    const every = (run: () => void, ms = 0): number => {
      const id = ++last;
      const again = (): unknown =>
        after(() => {
          if (cancelled.has(id)) return;
          run();
          again();
        }, ms);
      again();
      return id;
    };
    const cancel = (id: unknown): void => void cancelled.add(id);
    const device = this.#device;
    const { Date: PageDate } = this.#dom.window as unknown as { Date: DateConstructor };
    return {
      setTimeout: after,
      clearTimeout: cancel,
      setInterval: every,
      clearInterval: cancel,
      requestAnimationFrame: (run: (time: number) => void) => after(() => run(device.now), 16),
      cancelAnimationFrame: cancel,
      Date: class extends PageDate {
        constructor(...given: [] | [number]) {
          super(...((given.length ? given : [device.now]) as [number]));
        }
        static override now = (): number => device.now;
      },
    };
  }
}

const tidy = (text: string | null | undefined): string => (text ?? '').replace(/\s+/g, ' ').trim();

function nameOf(element: Element): string {
  const { labels } = element as HTMLInputElement;
  const own =
    element.getAttribute('aria-label') ??
    element
      .getAttribute('aria-labelledby')
      ?.split(' ')
      .map((id) => element.ownerDocument.getElementById(id)?.textContent)
      .join(' ') ??
    labels?.[0]?.textContent ??
    (element.textContent || element.getAttribute('title'));
  return tidy(own);
}
