import { CRMUserAPI } from 'tavrin-common/api/CRMUserAPI';
import { OfflineSyncStatus } from 'tavrin-common/common/utils/OfflineSyncStatus';
import { areAuthenticatedRequestsLocked } from 'tavrin-common/core/auth/authenticatedRequests';
import { environment } from 'tavrin-common/core/environment';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataLoadingStore } from 'tavrin-common/stores/BaseDataLoadingStore';
import { DayFactsStore } from 'tavrin-common/stores/DayFactsStore';
import { NavigationStore, type SelectedStartMenu } from 'tavrin-common/stores/NavigationStore';
import { UXSettingsStore } from 'tavrin-common/stores/UXSettingsStore';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { VoklOnlyBaseDataStore } from '../base/basedata/VoklOnlyBaseDataStore';
import { sayLoadFailed } from './notices';
import { enterScreen, leaveScreen } from './screenChange';

/** How long a load is shown as running. After that it goes on unseen. */
const SYNC_SHOWN_MS = 60_000;
const OVERLAY_MS = 500;

/** Whether the alert for the last failed load was shown. It outlives the screen, which is left for every open job. */
let isFailureTold = false;

/** The menu, what is chosen in it, and how the base data stands. */
export class HomeModel extends ScreenModel {
  selected: SelectedStartMenu | null = null;
  /** Counts the choices in the menu. Each makes its screen anew, also that of the same entry. */
  visit = 0;
  isMenuOpen = false;
  isSignOutAsked = false;
  /** Several jobs are being picked from the agenda. */
  isSelecting = false;
  /** The chosen screen still loads. */
  isScreenLoading = false;
  syncStatus: OfflineSyncStatus | '' = '';
  /** The screen is covered for a moment while it takes on another look. */
  isCovered = false;
  #endOfWait = (): void => undefined;
  #endOfCover = (): void => undefined;

  override start(): () => void {
    const { online, offline, silent, answersAgain } = zelk.events.network;
    const onNetwork = (): void => this.#checkData();
    const onConnection = (): void => {
      this.#checkData();
      if (UXSettingsStore.useModernUi) this.#cover();
    };
    const onLook = (): void => {
      this.isMenuOpen = false;
      this.#cover();
    };
    const ends = [
      listen(NavigationStore, { SELECTED_MENU_CHANGED: () => this.#change() }),
      listen(BaseDataLoadingStore, { CHANGE_EVENT: () => this.#readLoad() }),
      listen(VoklOnlyBaseDataStore, { CHANGE_EVENT: () => this.#readLoad() }),
      listen(DayFactsStore, { CHANGE_EVENT: () => this.#readLoad() }),
      listen(UXSettingsStore, { CHANGE_EVENT: onLook }),
      listen(zelk.eventEmitter, {
        [online]: onConnection,
        [offline]: onConnection,
        [silent]: onNetwork,
        [answersAgain]: onNetwork,
      }),
    ];

    this.#enter();
    this.#checkData();
    return () => {
      for (const end of ends) end();
      this.#endOfWait();
      this.#endOfCover();
    };
  }

  set(state: Partial<Pick<HomeModel, 'isMenuOpen' | 'isSignOutAsked' | 'isSelecting'>>): void {
    Object.assign(this, state);
    this.changed();
  }
  /** Notes whether the chosen screen still loads. The open menu alone shows that, and is drawn anew for it. */
  noteLoading(isScreenLoading: boolean): void {
    this.isScreenLoading = isScreenLoading;
    if (this.isMenuOpen) this.changed();
  }
  /** The device's own button: there is no screen to go back to. */
  back(): void {
    this.set(this.isSelecting ? { isSelecting: false } : { isSignOutAsked: true });
  }

  #change(): void {
    leaveScreen();
    this.visit++;
    this.isSelecting = false;
    this.isScreenLoading = false;
    this.#enter();
  }
  #enter(): void {
    this.selected = NavigationStore.getSelectedStartMenu();
    if (this.selected) enterScreen(this.selected);
    this.changed();
  }

  #cover(): void {
    this.#endOfCover();
    this.#endOfCover = environment.schedule(() => {
      this.isCovered = false;
      this.changed();
    }, OVERLAY_MS);
    this.isCovered = true;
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
  /**
   * Shows how the load stands. The data counts as synced only when a load of this run has ended well, and the server has
   * told all else that the day's work goes by. A failure that lasts is told once.
   */
  #readLoad(): void {
    if (!zelk.isServerUsable()) {
      this.#endOfWait();
      this.#show(OfflineSyncStatus.offline);
      // A load that has failed for want of a server is tried again when that is back: no alert is due then.
      isFailureTold ||= Boolean(BaseDataLoadingStore.getError());
    } else if (BaseDataLoadingStore.getError()) {
      this.#endOfWait();
      this.#show(OfflineSyncStatus.failed);
      // A sign-out that is under way says itself why.
      if (!isFailureTold && !areAuthenticatedRequestsLocked()) void sayLoadFailed();
      isFailureTold = true;
    } else if (!BaseDataLoadingStore.hasEnded()) {
      this.#show(OfflineSyncStatus.ongoing);
    } else if (VoklOnlyBaseDataStore.getError() || DayFactsStore.hasUnanswered()) {
      this.#endOfWait();
      this.#show(OfflineSyncStatus.failed);
    } else {
      isFailureTold = false;
      this.#endOfWait();
      this.#show(OfflineSyncStatus.success);
      void CRMUserAPI.saveCRMUserGlobalFacility();
    }
  }
}
