import type { SelectedStartMenu } from 'tavrin-common/stores/NavigationStore';
import type { LaterScreen } from './Later';

/** What the home screen hands to the screen that is chosen in its menu. */
export interface ContainerProps {
  menu: SelectedStartMenu;
  /** Of the first button in the header: opens the menu, or ends the selection. */
  onActionButtonClick: () => void;
  /** Several jobs are being picked from the agenda. */
  isSelecting: boolean;
  onSelectingChange: (isSelecting: boolean) => void;
  /** Meanwhile the menu does nothing. */
  onLoadingChange: (isLoading: boolean) => void;
  /** Of the base data: one of `OfflineSyncStatus`. */
  syncStatus: string;
  /** Says why the base data cannot be refreshed. */
  onSyncNotify: () => void;
}

/** By the type of the menu's entry. A type without one is not built yet. */
export const containers: Readonly<Record<string, LaterScreen<ContainerProps> | undefined>> = {};
