import { announce } from 'tavrin-common/actions/announce';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { BaseDataLoadingLocalStorage } from 'tavrin-common/common/storage/BaseDataLoadingLocalStorage';
import { CRMUserLocalStorage } from 'tavrin-common/common/storage/CRMUserLocalStorage';
import { InternalOrderNumberLocalStorage } from 'tavrin-common/common/storage/InternalOrderNumberLocalStorage';
import {
  type StatusSwitches,
  type VoklOnlyBaseDataDownload,
  VoklOnlyBaseDataService,
} from 'tavrin-common/services/VoklOnlyBaseDataService';
import { DayFactsStore } from 'tavrin-common/stores/DayFactsStore';
import { StatusFlowLocalStorage } from '../state/StatusFlowLocalStorage';
import { BaseDataLocalStorage } from './BaseDataLocalStorage';

/** "OperationClosed" is the application's own status: the server neither lists it nor says what leads to it. */
const CLOSED = 'OperationClosed';
const CLOSED_NUMBER = 210;

type Answers = VoklOnlyBaseDataDownload['answers'];

function keepStatusFlow({
  statusRevertFlow,
  statusFlow,
  statusList,
}: Pick<Answers, 'statusRevertFlow' | 'statusFlow' | 'statusList'>): void {
  if (statusRevertFlow) StatusFlowLocalStorage.saveRevertStatusFlowStorage(statusRevertFlow);
  if (statusFlow)
    StatusFlowLocalStorage.saveStatusFlowStorage({ ...statusFlow, WorkApprovedByCustomer: [CLOSED] });
  if (statusList) StatusFlowLocalStorage.saveStatusListStorage({ ...statusList, [CLOSED]: CLOSED_NUMBER });
}

/** What a status change asks for is a part of the settings, and stays as it is while nobody knows those. */
function keepSwitches(switches: StatusSwitches): void {
  if (DayFactsStore.isMissing('settings')) return;
  StatusFlowLocalStorage.saveTechnicianSignatureMandatoryStorage(switches.technicianSignatureMandatory);
  StatusFlowLocalStorage.saveCustomerSignatureMandatoryStorage(switches.customerSignatureMandatory);
  StatusFlowLocalStorage.saveHideDatePickerOnStatusChange(switches.hideDatePickerOnStatusChange);
  StatusFlowLocalStorage.saveCustomerSignatureMultipleEnabledStorage(switches.repstosignoffmultipletimes);
  StatusFlowLocalStorage.saveTechnicianSignatureMultipleEnabledStorage(switches.techtosignoffmultipletimes);
}

/** Keeps what has come. The copies of the last load stay for the rest. */
function keep(answers: Answers): void {
  keepStatusFlow(answers);
  const { techniciansInOwnOrgAndChildUnit, latestOrderNumber, allBaseDataTable, offlineSettings } = answers;
  if (techniciansInOwnOrgAndChildUnit)
    CRMUserLocalStorage.techniciansInOwnOrgAndChildUnits.set(techniciansInOwnOrgAndChildUnit);
  const orderNumber = latestOrderNumber?.LatestOrderNumber;
  if (orderNumber) InternalOrderNumberLocalStorage.saveLastInternalOrderNumberStorage(orderNumber);
  if (allBaseDataTable) BaseDataLocalStorage.saveAllBaseDataTableCountStorage(allBaseDataTable.length);
  if (offlineSettings) BaseDataLoadingLocalStorage.saveDeltaUpdateSettingStorage(offlineSettings.deltaupdate);
  keepSwitches(answers);
}

export const VoklOnlyBaseDataActionCreators = {
  /** Brings the status flow back after the browser was killed before it had written its local storage. */
  restoreStatusFlow: async (): Promise<void> =>
    keepStatusFlow(await VoklOnlyBaseDataService.readKeptStatuses()),
  /** Keeps what the settings say about status changes, once they have come. */
  keepSwitches: async (): Promise<void> => keepSwitches(await VoklOnlyBaseDataService.readSwitches()),
  /**
   * Status flow, technicians, signature rules and the like. It fails when another try may bring more; given the same
   * `settled`, that one asks only for what is left. Its result is false when the office has had nothing to say on something.
   */
  downloadVoklOnlyBaseData: (settled?: Set<string>, sideBySide?: number) =>
    announce(
      'VoklOnlyBaseDataActionCreators - downloadVoklOnlyBaseData',
      async () => {
        const download = await VoklOnlyBaseDataService.downloadVoklOnlyBaseData(settled, sideBySide);
        keep(download.answers);
        if (download.failure) throw download.failure;
        return download.isWhole;
      },
      () => dispatch('DOWNLOAD_VOKL_ONLY_BASE_DATA_DONE'),
      (error) => dispatch('DOWNLOAD_VOKL_ONLY_BASE_DATA_FAILED', { error }),
    ),
};
