/*
 * Holds whether the modern look is on, read from storage when the store is made and changed by an
 * action after that.
 */
import { getUiSetting } from '../common/storage/userInterface';
import { StringUtils } from '../common/utils/StringUtils';
import { type ActionHandlers, Store } from './Store';

class UXSettings extends Store {
  /**
   * A plain field, not held state, so a change of user leaves it as it is.
   */
  #useModernUi = StringUtils.isTrue(getUiSetting());

  /** The modern look rather than the classic one. */
  get useModernUi(): boolean {
    return this.#useModernUi;
  }

  protected override readonly handlers: ActionHandlers = {
    USE_MODERN_UI_CHANGED: (isModern) => {
      if (isModern === this.#useModernUi) return;
      this.#useModernUi = isModern;
      this.emitChange();
    },
  };
}
export const UXSettingsStore = new UXSettings();
