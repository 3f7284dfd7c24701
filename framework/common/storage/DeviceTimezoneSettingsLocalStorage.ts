import { storedText } from './LocalStore';

/** "false" when the user does not want the device's time zone; null when nothing was chosen. */
export const DeviceTimezoneSettingsLocalStorage = storedText('KEY_USE_DEVICE_TIMEZONE_SETTINGS');
