import { CRMUserAPI } from 'tavrin-common/api/CRMUserAPI';
import { OfflineSyncStatus } from 'tavrin-common/common/utils/OfflineSyncStatus';
import { environment } from 'tavrin-common/core/environment';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataLoadingStore } from 'tavrin-common/stores/BaseDataLoadingStore';
import { NavigationStore, type SelectedStartMenu } from 'tavrin-common/stores/NavigationStore';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { VoklOnlyBaseDataStore } from '../base/basedata/VoklOnlyBaseDataStore';
import { isSignInOver, saySignInOver } from './notices';
import { enterScreen, leaveScreen } from './screenChange';

/** The data comes on; it is only no longer shown as coming. */
const SYNC_SHOWN_MS = 60_000;

/** The menu, what is chosen in it, and how the base data stands. */
export class HomeModel extends ScreenModel {
  selected: SelectedStartMenu | null = null;
  isMenuOpen = false;
  isSignOutAsked = false;
  /** Several jobs are being picked from the agenda. */
  isSelecting = false;
  /** The chosen screen still loads. */
  isScreenLoading = false;
  syncStatus: OfflineSyncStatus | '' = '';
  #endOfWait = (): void => undefined;

  override start(): () => void {
    const { online, offline, silent, answersAgain } = zelk.events.network;
    const onNetwork = (): void => this.#checkData();
    const onVoklData = (): void => {
      if (VoklOnlyBaseDataStore.getError() && zelk.isServerUsable()) this.#show(OfflineSyncStatus.failed);
    };
    const ends = [
      listen(NavigationStore, { SELECTED_MENU_CHANGED: () => this.#change() }),
      listen(BaseDataLoadingStore, { CHANGE_EVENT: () => this.#readLoad() }),
      listen(VoklOnlyBaseDataStore, { CHANGE_EVENT: onVoklData }),
      listen(zelk.eventEmitter, {
        [online]: onNetwork,
        [offline]: onNetwork,
        [silent]: onNetwork,
        [answersAgain]: onNetwork,
      }),
    ];

    this.#enter();
    this.#checkData();
    return () => {
      for (const end of ends) end();
      this.#endOfWait();
    };
  }

  set(
    state: Partial<Pick<HomeModel, 'isMenuOpen' | 'isSignOutAsked' | 'isSelecting' | 'isScreenLoading'>>,
  ): void {
    Object.assign(this, state);
    this.changed();
  }
  /** The device's own button: there is no screen to go back to. */
  back(): void {
    this.set(this.isSelecting ? { isSelecting: false } : { isSignOutAsked: true });
  }

  #change(): void {
    leaveScreen();
    this.isSelecting = false;
    this.isScreenLoading = false;
    this.#enter();
  }
  #enter(): void {
    this.selected = NavigationStore.getSelectedStartMenu();
    if (this.selected) enterScreen(this.selected);
    this.changed();
  }

  #show(status: OfflineSyncStatus): void {
    this.syncStatus = status;
    this.changed();
  }
  #checkData(): void {
    this.#readLoad();
    if (this.syncStatus !== OfflineSyncStatus.ongoing) return;
    this.#endOfWait();
    this.#endOfWait = environment.schedule(() => this.#show(OfflineSyncStatus.cancelled), SYNC_SHOWN_MS);
  }
  /** Shows how the load stands. The data counts as synced only when a load of this run has ended well. */
  #readLoad(): void {
    if (!zelk.isServerUsable()) {
      this.#endOfWait();
      this.#show(OfflineSyncStatus.offline);
    } else if (BaseDataLoadingStore.getError()) {
      this.#endOfWait();
      this.#show(OfflineSyncStatus.failed);
      if (isSignInOver()) void saySignInOver();
    } else if (!BaseDataLoadingStore.hasEnded()) this.#show(OfflineSyncStatus.ongoing);
    else {
      this.#endOfWait();
      this.#show(OfflineSyncStatus.success);
      void CRMUserAPI.saveCRMUserGlobalFacility();
    }
  }
}
