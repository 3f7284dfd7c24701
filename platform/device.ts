export type DevicePlatform = 'Android' | 'iOS' | 'windows';

export interface Device {
  readonly platform: DevicePlatform;
  readonly isTablet: boolean;
  readonly language: string;
  readonly timeZone: string;
}

const TABLET_SHORTER_SIDE_PX = 600;

function platformOf(userAgent: string, maxTouchPoints: number): DevicePlatform {
  if (userAgent.includes('Android')) return 'Android';
  if (/iPhone|iPad|iPod/.test(userAgent)) return 'iOS';
  // A tablet of this family calls itself a desktop; only its touch screen tells.
  if (userAgent.includes('Macintosh') && maxTouchPoints > 1) return 'iOS';
  return 'windows'; // every desktop: what is made for it works on all of them
}

/** Describes the device. It is read anew each time, since the language and the screen can change while the app runs. */
export const device: Device = {
  get platform() {
    const browser = globalThis.navigator;
    return platformOf(browser?.userAgent ?? '', browser?.maxTouchPoints ?? 0);
  },
  get isTablet() {
    const { width, height } = globalThis.screen ?? { width: 0, height: 0 };
    return Math.min(width, height) >= TABLET_SHORTER_SIDE_PX;
  },
  get language() {
    return globalThis.navigator?.language ?? 'en';
  },
  get timeZone() {
    return Intl.DateTimeFormat().resolvedOptions().timeZone;
  },
};
