import { type DevicePlatform, device } from 'platform/device';
import { call, openSystem } from 'platform/links';
import { decodePicture, type Scan, scan } from 'platform/scanner';
import { pickedContent } from '../../common/device/withoutPlace';
import { text } from './text';

export { packageUrl } from 'platform/packageFiles';
export type { Scan } from 'platform/scanner';

/** The text of the first code that the camera sees. Rejects when the camera cannot be used. */
export const scanCode = (): Promise<Scan> =>
  scan({
    title: text('Label_ScanCode', 'Hold the code in front of the camera'),
    cancel: text('Button_Cancel', 'Cancel'),
    close: text('Button_Close', 'Close'),
  });

/** Reads the code in a picture; null when there is none. */
export const readCodeFromPicture: (picture: Blob) => Promise<string | null> = decodePicture;

/** A web or mail address, outside the app. */
export const openLink: (url: string) => void = openSystem;
export const callNumber: (phoneNumber: string) => void = call;
/** The address is encoded: it comes from data, and must add no recipients, subject or body. */
export const writeMail = (address: string): void =>
  openSystem(`mailto:${encodeURIComponent(address.trim()).replace('%40', '@')}`);
export const writeMessage = (phoneNumber: string): void =>
  openSystem(`sms:${phoneNumber.replace(/[^\d+]/g, '')}`);

const MAP_LINKS: Readonly<Record<DevicePlatform, string>> = {
  iOS: 'maps:q=',
  Android: 'geo:0,0?q=',
  windows: 'bingmaps:?q=',
};
/** The address in the device's own map. */
export function openMap(address: string): void {
  if (address) openSystem(MAP_LINKS[device.platform] + encodeURIComponent(address));
}

/** The content of a picked file as base64. */
export const base64Of = async (file: File): Promise<string> =>
  (await pickedContent(file)).replace(/^.*,/, '');
