import { dispatch } from '../common/dispatch/CommonDispatcher';
import { DeviceTimezoneSettingsLocalStorage } from '../common/storage/DeviceTimezoneSettingsLocalStorage';

export const DeviceTimezoneSettingsActionCreator = {
  /** Whether times are those of the device's own time zone. */
  setUseDeviceTimezoneSettings(isWanted: boolean): void {
    DeviceTimezoneSettingsLocalStorage.set(String(isWanted));
    dispatch('USE_DEVICE_TIMEZONE_SETTINGS_CHANGED', isWanted);
  },
};
