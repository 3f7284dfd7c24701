import { storedText } from './LocalStore';

/** "false" when the user does not want the device's regional settings; null when nothing was chosen. */
export const DeviceRegionalSettingsLocalStorage = storedText('KEY_USE_DEVICE_REGIONAL_SETTINGS');
