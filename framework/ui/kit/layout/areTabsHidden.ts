import { FeatureConstants, ScreenTypes, TableIDs } from '../../../common/constants';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { CurrentScreenLocalStorage } from '../../../common/storage/CurrentScreenLocalStorage';
import { FilterListStore } from '../../../stores/FilterListStore';

/** The form beside a tablet's time log shows no tabs when the log also lists drafts. */
export function areTabsHidden(): boolean {
  if (!IsFeatureEnabled(FeatureConstants.CacheAndDraftsInTimeLogSummaryScreen)) return false;
  if (CurrentScreenLocalStorage.getCurrentScreen() !== ScreenTypes.GENERIC_FILTER_TABLET_SCREEN) return false;
  const layout = FilterListStore.getLayout(CurrentScreenLocalStorage.getCurrentScreenId() ?? '');
  return layout?.MainTableID?.toUpperCase() === TableIDs.ServiceAssignmentReportedTime;
}
