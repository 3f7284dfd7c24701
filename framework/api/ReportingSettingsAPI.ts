import { LoggerUtils } from '../common/device/LoggerUtils';
import { ReportingSettingsLocalStorage } from '../common/storage/ReportingSettingsLocalStorage';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { ReportingSettingsService } from '../services/ReportingSettingsService';

export const ReportingSettingsAPI = {
  getReportingSettings: ReportingSettingsService.getReportingSettings,

  /**
   * Keeps those of the signed-in user's facility; without any, the defaults count. A read fails only where no earlier answer
   * is kept: what stands here then may be another facility's.
   */
  async getReportingSettingsFromDB(): Promise<void> {
    const facilityId = UserLocalStorage.crmUser.get()?.FacilityID;
    if (!facilityId) return;
    try {
      ReportingSettingsLocalStorage.settings.set(await ReportingSettingsAPI.getReportingSettings(facilityId));
    } catch (error) {
      ReportingSettingsLocalStorage.settings.clear();
      LoggerUtils.error(`[ReportingSettingsAPI - getReportingSettingsFromDB] ${error}`);
    }
  },
};
