/*
 * Checks how the connection settings take an address or a code, what they store and when they
 * close. Each test opens its own model on a new device, with the camera and the toasts replaced by
 * plain objects that the test fills and reads. Expectations look at the stored settings as well as
 * at the model, since a refused address must not reach the store.
 */
import { managedConfig } from 'tavrin-server/access/managedConfig';
import { beforeEach, expect, test, vi } from 'vitest';
import { ENDPOINT, newDevice } from '../../actions/testing/newDevice';
import type { ConnectionPresets } from './ConnectionSettings';

const toasts: string[] = [];
const camera = { sees: '' };
vi.mock('../kit/notices/ToastActionCreator', () => ({
  ToastActionCreator: { displayToast: (text: string) => toasts.push(text) },
}));
// Reads camera.sees at the time of the scan, so a test can show one code after another.
vi.mock('../kit/device', () => ({ scanCode: async () => ({ cancelled: false, text: camera.sees }) }));
beforeEach(() => {
  // Empties the same array that the mocked toast writes to.
  toasts.length = 0;
});

/**
 * Starts the device before the modules are imported and the model is built. The model's start does
 * not wait for its loading, so the device is advanced until the stored address is there.
 */
async function opened(usesGateway: boolean, presets?: ConnectionPresets) {
  const { start, device } = await newDevice();
  await start();
  const { ConnectionSettings } = await import('./ConnectionSettings');
  const { SettingsService } = await import('../../services/SettingsService');
  const close = vi.fn();
  const settings = new ConnectionSettings(usesGateway, close, presets);
  settings.start();
  await device.advance();
  const scan = (text: string) => {
    camera.sees = text;
    return settings.scan();
  };
  return { settings, close, scan, SettingsService };
}

test('an address is stored in its one form; one that cannot be right stays open to be corrected', async () => {
  const { settings, close, scan, SettingsService } = await opened(false);
  expect(settings.endpointUrl).toBe(ENDPOINT);
  // A scan takes any text as an address here; the missing scheme is noticed on saving, which shows
  // an error and keeps the old address.
  await scan('other.test/REST');
  await settings.save();
  expect([settings.error !== '', close.mock.calls.length]).toEqual([true, 0]);
  expect(await SettingsService.getEndpointUrl()).toBe(ENDPOINT);

  // Changing the address clears the error. The doubled and the trailing slash are gone once it is
  // stored.
  settings.change({ endpointUrl: 'https://other.test//REST/' });
  expect(settings.error).toBe('');
  await settings.save();
  expect([await SettingsService.getEndpointUrl(), close.mock.calls.length]).toEqual([
    'https://other.test/REST',
    1,
  ]);
});

test('with single sign-on only the code of an administrator sets the server', async () => {
  const { settings, scan, SettingsService } = await opened(true);
  const { SigninStore } = await import('../../stores/SigninStore');
  const heard = vi.fn();
  SigninStore.addListener('QR_SCAN_ERROR', heard);
  await scan('https://other.test');
  // Valid JSON is not enough: a code without the full gateway settings is refused like a plain
  // address.
  await scan('{"iu": "https://other.test"}');
  expect([toasts, settings.endpointUrl]).toEqual([['Invalid QR Code', 'Invalid QR Code'], ENDPOINT]);
  expect(heard).toHaveBeenCalledTimes(2);

  await scan(managedConfig('https://one.test/')['Managed Server'] ?? '');
  await settings.save();
  expect(await SettingsService.getEndpointUrl()).toBe('https://one.test/gateway/demo/K8TVRCORE/REST');
  expect(await SettingsService.getOrrexApiClientId()).toBe('vokaline-demo');
});

test('without its tick the code for single sign-on is not taken for an address', async () => {
  const { settings, scan } = await opened(false);
  // Text that starts with a brace is held back, since the code contains a secret that would
  // otherwise appear in the address field.
  await scan(managedConfig('https://one.test/')['Managed Server'] ?? '');
  expect([toasts, settings.endpointUrl]).toEqual([['Tick "Use Single Sign On." again.'], ENDPOINT]);
});

test('without a server the level of the log can still be set', async () => {
  const { settings, close } = await opened(false);
  settings.change({ endpointUrl: '' });
  expect(settings.canSave).toBe(false);
  // A changed log level alone makes saving possible; the address part is then skipped.
  settings.change({ isTrace: true });
  await settings.save();
  expect(close).toHaveBeenCalledOnce();
  const { LoggingSettingsLocalStorage } = await import('../../common/storage/LoggingSettingsLocalStorage');
  expect(LoggingSettingsLocalStorage.isTraceLogLevelFromLocalStorage()).toBe(true);
});

test('a tick counts only where its choice is offered', async () => {
  const { settings, SettingsService } = await opened(false, {
    showReloadCheckBox: true,
    isReloadChecked: true,
    isClearUserDataChecked: true,
  });
  await settings.save();
  const stored = await SettingsService.getSettings(['forceReloadBaseData', 'isClearUserDataChecked']);
  // Clearing is ticked but not offered, as nobody has signed in on this new device, so it is
  // stored as "FALSE".
  expect(stored).toEqual(['TRUE', 'FALSE']);
});
