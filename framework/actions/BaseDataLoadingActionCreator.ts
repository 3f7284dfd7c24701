import { LoggerUtils } from '../common/device/LoggerUtils';
import { ZelkUtils } from '../common/device/ZelkUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { ApplicationId } from '../common/facts/application';
import type { CrmUser } from '../common/records/session';
import { RequestError } from '../core/errors';
import { BaseDataService } from '../services/basedata/BaseDataService';
import { staticDataNotices } from '../services/basedata/StaticDataEventRelay';
import { announce, type Outcome } from './announce';

type User = Pick<CrmUser, 'LoginName'>;

const load = (run: () => Promise<unknown>) =>
  announce(
    'BaseDataLoadingActionCreator - Failed to fetch base data',
    run,
    (result) => dispatch('FETCH_BASE_DATA_DONE', result),
    (error) => dispatch('FETCH_BASE_DATA_FAILED', { error }),
  );

/** Loads what has changed. Offline the service has nothing to do, but that must not be announced as a load that is done. */
async function loadChanges(application: ApplicationId, lastUpdate: string): Promise<void> {
  const wasOnline = ZelkUtils.isOnline();
  await BaseDataService.reloadAllDeltaUpdate(application, lastUpdate);
  if (!wasOnline) throw new RequestError('The device is offline');
}

/** Starts loads of the base data. `BaseDataLoadingStore` tells how far one is. */
export const BaseDataLoadingActionCreator = {
  ...staticDataNotices,

  fetchBaseData({ LoginName }: User): Promise<Outcome<unknown>> {
    dispatch('FETCH_BASE_DATA');
    return load(() => BaseDataService.fetchBaseData(LoginName));
  },
  /** Whether `fetchOrReloadBaseData` would fetch differences only, so that the data on the device can be used meanwhile. */
  async needsOnlyDifferences({ LoginName }: User): Promise<boolean> {
    return !(await BaseDataService.isLoadBaseData(LoginName)).reloadBaseData;
  },
  /** Where the server offers differences: only what has changed since the last load, when there was one. */
  async fetchOrReloadBaseData(user: User, applicationType: ApplicationId): Promise<Outcome<unknown>> {
    const { LoginName } = user;
    const { reloadBaseData, lastFullReloadTimestamp } = await BaseDataService.isLoadBaseData(LoginName);
    // A first load that was cut off goes on where it was.
    if (!lastFullReloadTimestamp) return BaseDataLoadingActionCreator.fetchBaseData(user);
    dispatch(reloadBaseData ? 'FETCH_BASE_DATA' : 'FETCH_BASE_DATA_AS_DELTA');
    return load(() =>
      reloadBaseData
        ? BaseDataService.reloadBaseData(LoginName)
        : loadChanges(applicationType, lastFullReloadTimestamp),
    );
  },

  // This app uses nothing of what follows.
  notifyBaseDataInitializing: (): void => dispatch('BASEDATA_INITIALIZING'),
  notifyBaseDataClearDone: (): void => dispatch('BASEDATA_CLEAR_DONE'),
  notifyBaseDataLoadingStarted: (totalFileCount: number): void =>
    dispatch('BASEDATA_LOADING_STARTED', { totalFileCount }),
  notifyBaseDataFileDownloadDone: (): void => dispatch('BASEDATA_FILE_DOWNLOAD_DONE'),
  notifyBaseDataFileDownloadComplete: (): void => dispatch('BASEDATA_LOADING_COMPLETE'),
  notifyBaseDataFileDownloadFailed(error: unknown): void {
    LoggerUtils.logZelkError('[BaseDataLoadingActionCreator] action.error', error);
    dispatch('BASEDATA_LOADING_FAILED', { error });
  },
};
