import { EquipmentServiceHistoryActionCreator } from 'tavrin-common/actions/EquipmentServiceHistoryActionCreator';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import {
  EquipmentServiceHistoryStore,
  type HistoryEntry,
} from 'tavrin-common/stores/EquipmentServiceHistoryStore';
import { ScreenModel } from 'tavrin-common/ui/kit/follow';
import type { ServiceHistoryTab } from '../base/AppConstants';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { type Fields, fieldOf } from './historyFields';

/** One past operation on a piece of equipment. Only its service report has to be fetched; the list has the rest. */
export class HistoryModel extends ScreenModel {
  readonly entry: HistoryEntry | undefined;
  selectedTab: ServiceHistoryTab = 'DETAILS';
  isLoading = false;
  hasFailed = false;
  /** It failed while the server was out of reach: this device has never read the report. */
  isNotDownloaded = false;
  /** The operation's report; undefined when the operation has none, and until it is fetched. */
  report: Fields | undefined;

  constructor(primaryKey: string) {
    super();
    this.entry = EquipmentServiceHistoryStore.equipmentServiceHistoryList.find(
      ({ PrimaryKey }) => PrimaryKey.toUpperCase() === primaryKey.toUpperCase(),
    );
  }

  override start(): () => void {
    void this.fetchReport();
    return () => undefined;
  }

  /** Each visit to the report's tab asks again for a report that has not come. */
  async selectTab(tab: ServiceHistoryTab): Promise<void> {
    this.selectedTab = tab;
    this.changed();
    if (tab === 'SERVICE_REPORTS') await this.fetchReport();
  }

  goBack(): void {
    if (RouterAPI.lastLocation?.includes('childdetail'))
      EquipmentServiceHistoryStore.setIsFromEquipmentServiceHistory(true);
    RouterAPI.goBackFromDetail();
  }

  async fetchReport(): Promise<void> {
    if (!this.entry || this.isLoading || this.report) return;
    this.isLoading = true;
    this.changed();
    const outcome = await EquipmentServiceHistoryActionCreator.fetchServiceErrorReport(
      fieldOf(this.entry.MappedHistoryData, 'WorkOrderNumber').Value,
      this.entry.OperationNumber,
    );
    this.isLoading = false;
    this.hasFailed = !outcome.ok;
    this.isNotDownloaded = this.hasFailed && !ZelkUtils.isServerUsable();
    if (outcome.ok && !StringUtils.isEmpty(outcome.result)) this.report = outcome.result;
    this.changed();
  }
}
