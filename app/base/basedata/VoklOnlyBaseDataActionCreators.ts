import { announce } from 'tavrin-common/actions/announce';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { BaseDataLoadingLocalStorage } from 'tavrin-common/common/storage/BaseDataLoadingLocalStorage';
import { CRMUserLocalStorage } from 'tavrin-common/common/storage/CRMUserLocalStorage';
import { InternalOrderNumberLocalStorage } from 'tavrin-common/common/storage/InternalOrderNumberLocalStorage';
import { isRecord } from 'tavrin-common/core/isRecord';
import {
  type VoklOnlyBaseDataResult,
  VoklOnlyBaseDataService,
} from 'tavrin-common/services/VoklOnlyBaseDataService';
import { StatusFlowLocalStorage } from '../state/StatusFlowLocalStorage';
import { BaseDataLocalStorage } from './BaseDataLocalStorage';

/** "OperationClosed" is the application's own status: the server neither lists it nor says what leads to it. */
const CLOSED = 'OperationClosed';
const CLOSED_NUMBER = 210;

/** What is no record counts as not sent: the copy of the last load then stays. */
const asRecord = <T>(value: unknown): Readonly<Record<string, T>> | undefined =>
  isRecord(value) ? (value as Record<string, T>) : undefined;

function keepStatusFlow(result: VoklOnlyBaseDataResult): void {
  const revertFlow = asRecord<readonly string[]>(result.statusRevertFlow);
  const flow = asRecord<readonly string[]>(result.statusFlow);
  const list = asRecord<number>(result.statusList);
  if (revertFlow) StatusFlowLocalStorage.saveRevertStatusFlowStorage(revertFlow);
  if (flow) StatusFlowLocalStorage.saveStatusFlowStorage({ ...flow, WorkApprovedByCustomer: [CLOSED] });
  if (list) StatusFlowLocalStorage.saveStatusListStorage({ ...list, [CLOSED]: CLOSED_NUMBER });
}

function keep(result: VoklOnlyBaseDataResult): void {
  keepStatusFlow(result);
  CRMUserLocalStorage.techniciansInOwnOrgAndChildUnits.set(result.techniciansInOwnOrgAndChildUnit);
  const orderNumber = result.latestOrderNumber?.LatestOrderNumber;
  if (orderNumber) InternalOrderNumberLocalStorage.saveLastInternalOrderNumberStorage(orderNumber);

  const tables: unknown = result.allBaseDataTable;
  BaseDataLocalStorage.saveAllBaseDataTableCountStorage(Array.isArray(tables) ? tables.length : 0);
  const deltaUpdate = asRecord<string | boolean>(result.offlineSettings)?.deltaupdate;
  BaseDataLoadingLocalStorage.saveDeltaUpdateSettingStorage(deltaUpdate);

  StatusFlowLocalStorage.saveTechnicianSignatureMandatoryStorage(result.technicianSignatureMandatory);
  StatusFlowLocalStorage.saveCustomerSignatureMandatoryStorage(result.customerSignatureMandatory);
  StatusFlowLocalStorage.saveHideDatePickerOnStatusChange(result.hideDatePickerOnStatusChange);
  StatusFlowLocalStorage.saveCustomerSignatureMultipleEnabledStorage(result.repstosignoffmultipletimes);
  StatusFlowLocalStorage.saveTechnicianSignatureMultipleEnabledStorage(result.techtosignoffmultipletimes);
}

export const VoklOnlyBaseDataActionCreators = {
  /** Status flow, technicians, signature rules and the like. When it fails, what the last load brought stays. */
  downloadVoklOnlyBaseData: () =>
    announce(
      'VoklOnlyBaseDataActionCreators - downloadVoklOnlyBaseData',
      async () => keep(await VoklOnlyBaseDataService.downloadVoklOnlyBaseData()),
      () => dispatch('DOWNLOAD_VOKL_ONLY_BASE_DATA_DONE'),
      (error) => dispatch('DOWNLOAD_VOKL_ONLY_BASE_DATA_FAILED', { error }),
    ),
};
