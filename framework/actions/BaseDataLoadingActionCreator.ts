import { LoggerUtils } from '../common/device/LoggerUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { ApplicationId } from '../common/facts/application';
import type { CrmUser } from '../common/records/session';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { BaseDataService } from '../services/basedata/BaseDataService';
import { announce } from './announce';

type User = Pick<CrmUser, 'LoginName'>;

const load = (run: () => Promise<unknown>): Promise<void> =>
  announce(
    'BaseDataLoadingActionCreator',
    run,
    (result) => dispatch('FETCH_BASE_DATA_DONE', result),
    (error) => dispatch('FETCH_BASE_DATA_FAILED', { error }),
  );

/** Without an answer the data of the last time do for today. A refusal has ended the sign-in. */
async function loadChanges(application: ApplicationId, lastUpdate: string): Promise<void> {
  try {
    await BaseDataService.reloadAllDeltaUpdate(application, lastUpdate);
  } catch (error) {
    if (!UserLocalStorage.authToken.get()) throw error;
    LoggerUtils.logZelkError('[BaseDataLoadingActionCreator - loadChanges]', error);
  }
}

/** `BaseDataLoadingStore` tells how far the load is. */
export const BaseDataLoadingActionCreator = {
  fetchBaseData({ LoginName }: User): Promise<void> {
    dispatch('FETCH_BASE_DATA');
    return load(() => BaseDataService.fetchBaseData(LoginName));
  },
  /** Where the server offers differences: only what has changed since the last load, when there was one. */
  async fetchOrReloadBaseData(user: User, applicationType: ApplicationId): Promise<void> {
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
};
