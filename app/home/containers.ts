import type { SelectedStartMenu } from 'tavrin-common/stores/NavigationStore';
import { LaterScreen } from './Later';

/** What the home screen hands to the screen that is chosen in its menu. */
export interface ContainerProps {
  menu: SelectedStartMenu;
  /** The first button in the header was pressed: opens the menu, or ends the selection. */
  onActionButtonClick: () => void;
  /** Several jobs are being picked from the agenda. */
  isSelecting: boolean;
  onSelectingChange: (isSelecting: boolean) => void;
  /** Meanwhile the menu does nothing. */
  onLoadingChange: (isLoading: boolean) => void;
  /** How the base data stands: one of `OfflineSyncStatus`. */
  syncStatus: string;
  /** Says why the base data cannot be refreshed. */
  onSyncNotify: () => void;
}

/** The screen for each type of menu entry. */
export const containers: Readonly<Record<string, LaterScreen<ContainerProps> | undefined>> = {
  basedata: new LaterScreen<ContainerProps>(
    async () => (await import('./basedata/BaseDataContainer')).BaseDataContainer,
  ),
  calendarfilter: new LaterScreen<ContainerProps>(
    async () => (await import('../agenda/AgendaContainer')).AgendaContainer,
  ),
  filter: new LaterScreen<ContainerProps>(
    async () => (await import('./lists/GenericListContainer')).GenericListContainer,
  ),
  transactionmanager: new LaterScreen<ContainerProps>(
    async () => (await import('../transactions/TransactionViewerContainer')).TransactionViewerContainer,
  ),
};
