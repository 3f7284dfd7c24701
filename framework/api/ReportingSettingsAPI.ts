import {
  type ReportingSettings,
  ReportingSettingsLocalStorage,
} from '../common/storage/ReportingSettingsLocalStorage';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import type { ReadMode } from '../core/types';
import { ReportingSettingsService } from '../services/ReportingSettingsService';

export const ReportingSettingsAPI = {
  getReportingSettings: ReportingSettingsService.getReportingSettings,

  /** Keeps those of the signed-in user's facility until a newer answer comes. Without any, the defaults count. */
  async getReportingSettingsFromDB(mode?: ReadMode): Promise<ReportingSettings | null> {
    const facilityId = UserLocalStorage.crmUser.get()?.FacilityID;
    const settings = facilityId ? await ReportingSettingsAPI.getReportingSettings(facilityId, mode) : null;
    ReportingSettingsLocalStorage.settings.set(settings);
    return settings;
  },
};
