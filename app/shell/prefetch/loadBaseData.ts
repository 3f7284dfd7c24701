import { BaseDataLoadingActionCreator } from 'tavrin-common/actions/BaseDataLoadingActionCreator';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { BaseDataLoadingLocalStorage } from 'tavrin-common/common/storage/BaseDataLoadingLocalStorage';

/** What is missing, or only what has changed where the server offers differences. `BaseDataLoadingStore` tells the outcome. */
export const loadBaseData = (user: CrmUser): Promise<void> =>
  BaseDataLoadingLocalStorage.retrieveDeltaUpdateSettingStorage()
    ? BaseDataLoadingActionCreator.fetchOrReloadBaseData(user, 'VOKL')
    : BaseDataLoadingActionCreator.fetchBaseData(user);
