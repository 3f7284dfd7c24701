/*
 * Keeps the choice between the device's formats and the server's in the shared `regional` object,
 * with no copy of its own. The constructor fills it from local storage, and the action later
 * overwrites it.
 */
import { regional } from '../common/facts/regional';
import { DeviceRegionalSettingsLocalStorage } from '../common/storage/DeviceRegionalSettingsLocalStorage';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    USE_DEVICE_REGIONAL_SETTINGS_CHANGED: boolean;
  }
}

class DeviceRegionalSettings extends Store {
  constructor() {
    super();
    // Just the stored text 'false' switches this off, so any other result leaves it on.
    regional.useDeviceLocale = DeviceRegionalSettingsLocalStorage.get() !== 'false';
  }

  /** The device's formats rather than those of the server's configuration. */
  get useDeviceRegionalSettings(): boolean {
    return regional.useDeviceLocale;
  }

  protected override readonly handlers: ActionHandlers = {
    USE_DEVICE_REGIONAL_SETTINGS_CHANGED: (isWanted) => {
      regional.useDeviceLocale = isWanted;
      this.emitChange();
    },
  };
}
export const DeviceRegionalSettingsStore = new DeviceRegionalSettings();
