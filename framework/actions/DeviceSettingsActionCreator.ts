import { dispatch } from '../common/dispatch/CommonDispatcher';
import { DeviceRegionalSettingsLocalStorage } from '../common/storage/DeviceRegionalSettingsLocalStorage';
import { DeviceTimezoneSettingsLocalStorage } from '../common/storage/DeviceTimezoneSettingsLocalStorage';

/** Whether the device's own ways count rather than those of the server's configuration. */
export const DeviceSettingsActionCreator = {
  /** How numbers and dates look. */
  setUseDeviceRegionalSettings(isWanted: boolean): void {
    DeviceRegionalSettingsLocalStorage.set(String(isWanted));
    dispatch('USE_DEVICE_REGIONAL_SETTINGS_CHANGED', isWanted);
  },
  /** Chooses in which zone times are shown. */
  setUseDeviceTimezoneSettings(isWanted: boolean): void {
    DeviceTimezoneSettingsLocalStorage.set(String(isWanted));
    dispatch('USE_DEVICE_TIMEZONE_SETTINGS_CHANGED', isWanted);
  },
};
