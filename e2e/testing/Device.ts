import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { onTestFinished } from 'vitest';
import { chromiumPath } from '../../tools/setup.mjs';

const SCREENS = {
  phone: { width: 390, height: 844 },
  tablet: { width: 820, height: 1180 },
  desktop: { width: 1440, height: 900 },
} as const;

export interface DeviceOptions {
  readonly screen?: keyof typeof SCREENS;
  /** The look that the technician has chosen earlier. Absent: none was chosen. */
  readonly look?: 'modern' | 'classic';
}

/** A technician's device: a browser that keeps its files when it is switched off and on again. */
export class Device {
  readonly #folder: string;
  readonly #address: string;
  readonly #options: DeviceOptions;
  #browser: BrowserContext | undefined;

  private constructor(folder: string, address: string, options: DeviceOptions) {
    this.#folder = folder;
    this.#address = address;
    this.#options = options;
  }

  /** An empty device for the app at that address. It is thrown away when the running test has ended. */
  static async unpack(address: string, options: DeviceOptions = {}): Promise<Device> {
    const folder = await mkdtemp(join(tmpdir(), 'device-'));
    const device = new Device(folder, address, options);
    onTestFinished(async () => {
      await device.switchOff();
      await rm(folder, { recursive: true, force: true });
    });
    return device;
  }

  /** Opens the app in a new window, after switching the device on if it is off. */
  async openApp(): Promise<Page> {
    this.#browser ??= await this.#switchOn();
    const page = await this.#browser.newPage();
    await page.goto(this.#address);
    return page;
  }

  async setOffline(isOffline: boolean): Promise<void> {
    await this.#browser?.setOffline(isOffline);
  }

  async switchOff(): Promise<void> {
    await this.#browser?.close();
    this.#browser = undefined;
  }

  async #switchOn(): Promise<BrowserContext> {
    const { screen = 'phone', look } = this.#options;
    const browser = await chromium.launchPersistentContext(this.#folder, {
      executablePath: chromiumPath(),
      args: ['--no-sandbox'],
      viewport: SCREENS[screen],
      screen: SCREENS[screen],
      hasTouch: screen !== 'desktop',
    });
    browser.setDefaultTimeout(45_000); // a busy machine is no fault
    if (look)
      await browser.addInitScript((isModern) => {
        const key = 'KEY_USE_MODERN_UI';
        if (origin !== 'null' && localStorage.getItem(key) === null)
          localStorage.setItem(key, String(isModern));
      }, look === 'modern');
    return browser;
  }
}
