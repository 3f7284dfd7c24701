/*
 * Holds two independent choices, formats and time zone, as flags on the shared `regional` object,
 * which the getters read directly. Construction takes both from local storage; afterwards actions
 * overwrite them, and each handler writes before it emits, so a listener that reads a getter gets
 * the new value.
 */
import { regional } from '../common/facts/regional';
import { DeviceRegionalSettingsLocalStorage } from '../common/storage/DeviceRegionalSettingsLocalStorage';
import { DeviceTimezoneSettingsLocalStorage } from '../common/storage/DeviceTimezoneSettingsLocalStorage';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    USE_DEVICE_REGIONAL_SETTINGS_CHANGED: boolean;
    USE_DEVICE_TIMEZONE_SETTINGS_CHANGED: boolean;
  }
}

/** Whether the device's own ways count rather than those of the server's configuration. */
class DeviceSettings extends Store {
  constructor() {
    super();
    regional.useDeviceLocale = DeviceRegionalSettingsLocalStorage.get() !== 'false';
    // As with the locale, anything but the stored text 'false' counts as true.
    regional.useDeviceTimeZone = DeviceTimezoneSettingsLocalStorage.get() !== 'false';
  }

  get useDeviceRegionalSettings(): boolean {
    return regional.useDeviceLocale;
  }
  get useDeviceTimezoneSettings(): boolean {
    return regional.useDeviceTimeZone;
  }

  protected override readonly handlers: ActionHandlers = {
    // The new user has chosen nothing yet, which means: as on the rest of the device.
    USER_CHANGED: () => {
      // Both flags change before the single emit, so no listener meets a mix of the old user's
      // choice and the new one's.
      Object.assign(regional, { useDeviceLocale: true, useDeviceTimeZone: true });
      this.emitChange();
    },
    USE_DEVICE_REGIONAL_SETTINGS_CHANGED: (isWanted) => {
      regional.useDeviceLocale = isWanted;
      this.emitChange();
    },
    USE_DEVICE_TIMEZONE_SETTINGS_CHANGED: (isWanted) => {
      regional.useDeviceTimeZone = isWanted;
      this.emitChange();
    },
  };
}
export const DeviceSettingsStore = new DeviceSettings();
