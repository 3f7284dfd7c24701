import { enableModernUi, getUiSetting } from '../common/storage/userInterface';
import { StringUtils } from '../common/utils/StringUtils';

export const UXSettingsActionCreator = {
  /** The modern look or the classic one, from now on. */
  enableModernUi,
  /** Applies the look that was chosen on this device; without a choice everything stays as it is. */
  prepareUiSettings(): void {
    const choice = getUiSetting();
    if (choice !== null) enableModernUi(StringUtils.isTrue(choice));
  },
};
