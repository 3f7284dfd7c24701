import { DialogLocalStorage } from '../../common/storage/DialogLocalStorage';
import { DetailStore } from '../../stores/DetailStore';

/** The name of the tab that the open form shows. A list in that tab goes by it. */
export const currentTabName = (): string | null =>
  DetailStore.getCurrentTabTranslatedName(
    DialogLocalStorage.getState(DetailStore.getDialogId())?.selectedTabIndex ?? 0,
  );
