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
    const { online, offline } = zelk.events.network;
    const onBaseData = (): void => this.#readLoad();
    const onVoklData = (): void => {
      if (VoklOnlyBaseDataStore.getError()) this.#show(OfflineSyncStatus.failed);
    };
    const ends = [
      listen(NavigationStore, { SELECTED_MENU_CHANGED: () => this.#change() }),
      listen(zelk.eventEmitter, { [online]: () => this.#checkData(), [offline]: () => this.#checkData() }),
    ];
    BaseDataLoadingStore.addChangeListener(onBaseData);
    VoklOnlyBaseDataStore.addChangeListener(onVoklData);
    this.#enter();
    this.#checkData();
    return () => {
      for (const end of ends) end();
      BaseDataLoadingStore.removeChangeListener(onBaseData);
      VoklOnlyBaseDataStore.removeChangeListener(onVoklData);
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
    if (zelk.isOnline()) this.#readLoad();
    else this.#show(OfflineSyncStatus.offline);
    if (this.syncStatus !== OfflineSyncStatus.ongoing) return;
    this.#endOfWait();
    this.#endOfWait = environment.schedule(() => this.#show(OfflineSyncStatus.cancelled), SYNC_SHOWN_MS);
  }
  #readLoad(): void {
    if (BaseDataLoadingStore.getError()) {
      this.#endOfWait();
      this.#show(OfflineSyncStatus.failed);
      if (isSignInOver()) void saySignInOver();
    } else if (BaseDataLoadingStore.isFetchingData()) this.#show(OfflineSyncStatus.ongoing);
    else {
      this.#endOfWait();
      this.#show(OfflineSyncStatus.success);
      void CRMUserAPI.saveCRMUserGlobalFacility();
    }
  }
}
