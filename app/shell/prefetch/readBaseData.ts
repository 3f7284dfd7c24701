import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import { CRMUserActionCreator } from 'tavrin-common/actions/CRMUserActionCreator';
import { CRMUserAPI } from 'tavrin-common/api/CRMUserAPI';

/** What later screens read of the base data; then the tables that could wait until now. */
export async function readBaseData(): Promise<void> {
  await Promise.all([
    CRMUserActionCreator.getCRMUserList(),
    CRMUserAPI.saveCRMUserGlobalFacility(),
    BaseDataActionCreator.getWarehouseList(),
  ]);
  await BaseDataActionCreator.fetchDeferredBaseData();
}
