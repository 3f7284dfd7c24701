import { resultOf } from 'tavrin-common/actions/announce';
import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import { CRMUserActionCreator } from 'tavrin-common/actions/CRMUserActionCreator';
import { CRMUserAPI } from 'tavrin-common/api/CRMUserAPI';
import { isRefusedForGood } from 'tavrin-common/services/assignments/requireAll';
import { BaseDataService } from 'tavrin-common/services/basedata/BaseDataService';

/** Reads what later screens need of the base data. */
export async function readBaseData(): Promise<void> {
  await Promise.all([
    CRMUserActionCreator.getCRMUserList(),
    CRMUserAPI.saveCRMUserGlobalFacility(),
    BaseDataActionCreator.getWarehouseList(),
  ]);
}

/**
 * Loads the tables that could wait until now. Those that the server has named before do until it names them again. Gives
 * false when it has named none just now.
 */
export async function loadDeferredTables(): Promise<boolean> {
  const [named] = await Promise.allSettled([
    BaseDataService.fetchDeferredTableId('VOKL', 'WAIT_FOR_NETWORK'),
  ]);
  if (named.status === 'rejected' && isRefusedForGood(named.reason)) return true;
  resultOf(await BaseDataActionCreator.fetchDeferredBaseData());
  if (named.status === 'rejected') throw named.reason;
  return Object.keys(named.value).length > 0;
}
