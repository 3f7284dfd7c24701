import { FeatureActionCreator } from 'tavrin-common/actions/FeatureActionCreator';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { storedText } from 'tavrin-common/common/storage/LocalStore';
import { zelk } from 'tavrin-common/core/zelk';
import { applyDeviceSettings } from './prefetchBeside';
import { readBaseData } from './prefetchChain';
import { fetchStartMenu } from './startMenu';

/** Who has everything on the device since the last sign-in. */
const complete = storedText('KEY_PREFETCH_COMPLETE_FOR');

export const keptDay = {
  isComplete: ({ PrimaryKey }: CrmUser): boolean => complete.get() === PrimaryKey,
  setComplete: ({ PrimaryKey }: CrmUser): void => complete.set(PrimaryKey),
  forget: complete.clear,

  /** The home screen as it was, at once and without a request. False: something is missing after all. */
  async open(): Promise<boolean> {
    const isOnline = zelk.isOnline();
    zelk.setOfflineMode(true); // now all reads give what is kept
    try {
      await FeatureActionCreator.getFeatureList();
      await fetchStartMenu();
    } catch (error) {
      LoggerUtils.warn(`[keptDay - open] ${error}`);
      return false;
    } finally {
      if (isOnline) zelk.setOfflineMode(false);
    }
    applyDeviceSettings();
    void readBaseData();
    return true;
  },
};
