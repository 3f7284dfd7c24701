import { resultOf } from 'tavrin-common/actions/announce';
import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import { CRMUserActionCreator } from 'tavrin-common/actions/CRMUserActionCreator';
import { CRMUserAPI } from 'tavrin-common/api/CRMUserAPI';

/** Reads what later screens need of the base data. */
export async function readBaseData(): Promise<void> {
  await Promise.all([
    CRMUserActionCreator.getCRMUserList(),
    CRMUserAPI.saveCRMUserGlobalFacility(),
    BaseDataActionCreator.getWarehouseList(),
  ]);
}

/** Loads the tables that could wait until now. */
export const loadDeferredTables = async (): Promise<void> =>
  resultOf(await BaseDataActionCreator.fetchDeferredBaseData());
