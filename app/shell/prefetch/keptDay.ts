import { resultOf } from 'tavrin-common/actions/announce';
import { FeatureActionCreator } from 'tavrin-common/actions/FeatureActionCreator';
import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { StringTableActionCreator } from 'tavrin-common/actions/StringTableActionCreator';
import { FORM_FACTOR } from 'tavrin-common/common/constants';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { storedText } from 'tavrin-common/common/storage/LocalStore';
import { PrefetchActionCreator } from '../../base/access/PrefetchActionCreator';
import { applyDeviceSettings } from './prefetchBeside';
import { readBaseData } from './readBaseData';

/** The id of the user whose prefetch has ended well since the last sign-in. */
const complete = storedText('KEY_PREFETCH_COMPLETE_FOR');

export const keptDay = {
  exists: (): boolean => Boolean(complete.get()),
  isComplete: ({ PrimaryKey }: CrmUser): boolean => complete.get() === PrimaryKey,
  setComplete: ({ PrimaryKey }: CrmUser): void => complete.set(PrimaryKey),
  forget: complete.clear,

  /** Fills the stores from the device, at once and without a request. Rejects when something is missing after all. */
  async open({ PrimaryKey }: CrmUser): Promise<void> {
    await Promise.all([
      FeatureActionCreator.getFeatureList('ONLY_FROM_CACHE'),
      StringTableActionCreator.fetchStringTable(),
      // Unknown rights grant nothing, and a silent server would leave them unknown for seconds.
      PrefetchActionCreator.getEntityPermissionForUser(PrimaryKey, 'ONLY_FROM_CACHE'),
    ]);
    resultOf(await NavigationActionCreator.openKeptStartMenu(FORM_FACTOR));
    applyDeviceSettings();
    void readBaseData();
  },
};
