/*
 * Remembers for which user a prefetch has been completed, and opens that user's kept data from the
 * device. `open` fills features, texts, rights and status flow side by side, then the start menu,
 * then the device settings. Base data is read only after the first cards, and `open` does not wait
 * for it.
 */
import { resultOf } from 'tavrin-common/actions/announce';
import { FeatureActionCreator } from 'tavrin-common/actions/FeatureActionCreator';
import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { StringTableActionCreator } from 'tavrin-common/actions/StringTableActionCreator';
import { FORM_FACTOR } from 'tavrin-common/common/constants';
import { hasTexts } from 'tavrin-common/common/facts/texts';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { storedText } from 'tavrin-common/common/storage/LocalStore';
import { PrefetchActionCreator } from '../../base/access/PrefetchActionCreator';
import { VoklOnlyBaseDataActionCreators } from '../../base/basedata/VoklOnlyBaseDataActionCreators';
import { afterFirstCards } from '../../base/state/afterFirstCards';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import { KEPT_DAY_KEY } from './hasKeptDay';
import { applyDeviceSettings } from './prefetchBeside';
import { readBaseData } from './readBaseData';

const complete = storedText(KEPT_DAY_KEY);

export const keptDay = {
  // The key must match: with ANN's key kept, a start by BEN is not complete.
  isComplete: ({ PrimaryKey }: CrmUser): boolean => complete.get() === PrimaryKey,
  setComplete: ({ PrimaryKey }: CrmUser): void => complete.set(PrimaryKey),
  forget: complete.clear,

  /** Fills the stores from the device, at once and without a request. Rejects when something is missing after all. */
  async open({ PrimaryKey }: CrmUser): Promise<void> {
    // `hasTexts()` and `isKnown()` spare a second reading when the store is filled already. One
    // rejection rejects the whole `open`, upon which `prefetch` falls back to waiting for its
    // running fetch.
    await Promise.all([
      FeatureActionCreator.getFeatureList('ONLY_FROM_CACHE'),
      hasTexts() || StringTableActionCreator.fetchStringTable(),
      // Unknown rights grant nothing, and a silent server would leave them unknown for seconds.
      PrefetchActionCreator.getEntityPermissionForUser(PrimaryKey, 'ONLY_FROM_CACHE'),
      StatusFlowLocalStorage.isKnown() || VoklOnlyBaseDataActionCreators.restoreStatusFlow(),
    ]);
    resultOf(await NavigationActionCreator.openKeptStartMenu(FORM_FACTOR));
    // Has to follow the features, because `applyDeviceSettings` looks at them to decide whether
    // the user's choice counts.
    applyDeviceSettings();
    void afterFirstCards().then(readBaseData);
  },
};
