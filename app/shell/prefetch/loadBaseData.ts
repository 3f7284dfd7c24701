import { BaseDataLoadingActionCreator } from 'tavrin-common/actions/BaseDataLoadingActionCreator';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { BaseDataLoadingLocalStorage } from 'tavrin-common/common/storage/BaseDataLoadingLocalStorage';

const hasDifferences = BaseDataLoadingLocalStorage.retrieveDeltaUpdateSettingStorage;

/** Whether the data of an earlier day can be used while `loadBaseData` runs. */
export const needsOnlyDifferences = async (user: CrmUser): Promise<boolean> =>
  hasDifferences() && BaseDataLoadingActionCreator.needsOnlyDifferences(user);

/** Loads what is missing, or only what has changed where the server offers differences. */
export const loadBaseData = (user: CrmUser) =>
  hasDifferences()
    ? BaseDataLoadingActionCreator.fetchOrReloadBaseData(user, 'VOKL')
    : BaseDataLoadingActionCreator.fetchBaseData(user);
