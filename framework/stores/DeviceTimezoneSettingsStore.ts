/*
 * Keeps the choice between the device's time zone and the server's in the shared `regional`
 * object, with no copy of its own. The constructor fills it from local storage, and the action
 * later overwrites it.
 */
import { regional } from '../common/facts/regional';
import { DeviceTimezoneSettingsLocalStorage } from '../common/storage/DeviceTimezoneSettingsLocalStorage';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    USE_DEVICE_TIMEZONE_SETTINGS_CHANGED: boolean;
  }
}

class DeviceTimezoneSettings extends Store {
  constructor() {
    super();
    // Just the stored text 'false' switches this off, so any other result leaves it on.
    regional.useDeviceTimeZone = DeviceTimezoneSettingsLocalStorage.get() !== 'false';
  }

  /** The device's time zone rather than that of the server's configuration. */
  get useDeviceTimezoneSettings(): boolean {
    return regional.useDeviceTimeZone;
  }

  protected override readonly handlers: ActionHandlers = {
    USE_DEVICE_TIMEZONE_SETTINGS_CHANGED: (isWanted) => {
      regional.useDeviceTimeZone = isWanted;
      this.emitChange();
    },
  };
}
export const DeviceTimezoneSettingsStore = new DeviceTimezoneSettings();
