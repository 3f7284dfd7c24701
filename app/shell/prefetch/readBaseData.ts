import { resultOf } from 'tavrin-common/actions/announce';
import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import { CRMUserActionCreator } from 'tavrin-common/actions/CRMUserActionCreator';
import { CRMUserAPI } from 'tavrin-common/api/CRMUserAPI';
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
 * Loads the tables that could wait until now. Those that the server has named before do until it names them again. That it
 * names none may be the word of something on the way, so it is asked again.
 */
export async function loadDeferredTables(): Promise<void> {
  const [named] = await Promise.allSettled([
    BaseDataService.fetchDeferredTableId('VOKL', 'WAIT_FOR_NETWORK'),
  ]);
  resultOf(await BaseDataActionCreator.fetchDeferredBaseData());
  if (named.status === 'rejected') throw named.reason;
  if (!Object.keys(named.value ?? {}).length) throw new Error('The server names no tables that come later');
}
