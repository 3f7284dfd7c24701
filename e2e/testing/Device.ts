import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { onTestFinished } from 'vitest';
import { chromiumPath } from '../../tools/setup.mjs';
import { watchForFaults } from './faults';

const SCREENS = {
  phone: { width: 390, height: 844 },
  tablet: { width: 820, height: 1180 },
  desktop: { width: 1440, height: 900 },
} as const;

export interface DeviceOptions {
  readonly screen?: keyof typeof SCREENS;
  /** The look that the technician has chosen earlier. Absent: none was chosen. */
  readonly look?: 'modern' | 'classic';
  /** Whether `faults` are collected. That costs time in the page, so it is not for benchmarks. */
  readonly isWatched?: boolean;
}

/** A technician's device: a browser that keeps its files when it is switched off and on again. */
export class Device {
  /** What has gone wrong in any window since the device was unpacked. */
  readonly faults: string[] = [];
  /** Windows that are opened from now on have a processor so many times slower than this machine's. */
  slowdown = 1;
  readonly #folder: string;
  readonly #address: string;
  readonly #options: DeviceOptions;
  #browser: BrowserContext | undefined;
  #isOffline = false;

  private constructor(folder: string, address: string, options: DeviceOptions) {
    this.#folder = folder;
    this.#address = address;
    this.#options = options;
  }

  /** An empty device for the app at that address. It is thrown away when the running test has ended. */
  static async unpack(address: string, options: DeviceOptions = {}): Promise<Device> {
    const folder = await mkdtemp(join(tmpdir(), 'device-'));
    const device = new Device(folder, address, options);
    onTestFinished(async ({ task }) => {
      if (task.result?.state === 'fail') console.error(await device.#describe());
      await device.switchOff();
      await rm(folder, { recursive: true, force: true });
    });
    return device;
  }

  /** Opens the app in a new window, after switching the device on if it is off. */
  async openApp(): Promise<Page> {
    this.#browser ??= await this.#switchOn();
    const page = await this.#browser.newPage();
    if (this.slowdown > 1) {
      const devTools = await this.#browser.newCDPSession(page);
      await devTools.send('Emulation.setCPUThrottlingRate', { rate: this.slowdown });
    }
    await page.goto(this.#address);
    return page;
  }

  /** The device stays so when it is switched off and on again. */
  async setOffline(isOffline: boolean): Promise<void> {
    this.#isOffline = isOffline;
    await this.#browser?.setOffline(isOffline);
  }

  /** Ends the browser's processes as the system would, with no time to finish anything or to write what they hold. */
  async kill(): Promise<void> {
    const browser = this.#browser?.browser();
    if (!browser) throw new Error('The device is switched off');
    const session = await browser.newBrowserCDPSession();
    const { processInfo } = await session.send('SystemInfo.getProcessInfo');
    const hasEnded = new Promise((resolve) => browser.once('disconnected', resolve));
    for (const { id } of processInfo) process.kill(id, 'SIGKILL');
    await hasEnded;
    this.#browser = undefined;
  }

  async switchOff(): Promise<void> {
    await this.#browser?.close();
    this.#browser = undefined;
  }

  /** What stands on the screen, for whoever has to understand a story that has failed. */
  async #describe(): Promise<string> {
    const screen = this.#browser?.pages().at(-1)?.locator('body').ariaSnapshot({ timeout: 10_000 });
    return [...this.faults, await screen?.catch(String)].join('\n');
  }

  async #switchOn(): Promise<BrowserContext> {
    const { screen = 'phone', look, isWatched } = this.#options;
    const browser = await chromium.launchPersistentContext(this.#folder, {
      executablePath: chromiumPath(),
      args: [
        '--no-sandbox',
        // Its camera shows a moving pattern.
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        // A reload in a frame of its own forgets that the device is offline.
        '--enable-features=RenderDocument:level/crashed-frame',
      ],
      viewport: SCREENS[screen],
      screen: SCREENS[screen],
      hasTouch: screen !== 'desktop',
      offline: this.#isOffline,
    });
    browser.setDefaultTimeout(45_000); // a busy machine is no fault
    if (isWatched) await watchForFaults(browser, this.faults);
    if (look)
      await browser.addInitScript((isModern) => {
        const key = 'KEY_USE_MODERN_UI';
        if (origin !== 'null' && localStorage.getItem(key) === null)
          localStorage.setItem(key, String(isModern));
      }, look === 'modern');
    return browser;
  }
}
