import { dispatch } from '../common/dispatch/CommonDispatcher';
import { DeviceRegionalSettingsLocalStorage } from '../common/storage/DeviceRegionalSettingsLocalStorage';

export const DeviceRegionalSettingsActionCreator = {
  /** Whether numbers and dates look as on the rest of the device. */
  setUseDeviceRegionalSettings(isWanted: boolean): void {
    DeviceRegionalSettingsLocalStorage.set(String(isWanted));
    dispatch('USE_DEVICE_REGIONAL_SETTINGS_CHANGED', isWanted);
  },
};
