import { ReportingSettingsAPI } from '../api/ReportingSettingsAPI';
import { ReportingSettingsLocalStorage } from '../common/storage/ReportingSettingsLocalStorage';
import type { ReadMode } from '../core/types';
import { announceFact } from './announceFact';

export const ReportingSettingsActionCreator = {
  /** Whether several jobs may run at once at the user's facility. */
  fetchReportingSettings: (mode?: ReadMode) =>
    announceFact(
      'reporting',
      () => ReportingSettingsAPI.getReportingSettingsFromDB(mode),
      undefined,
      ReportingSettingsLocalStorage.settings.clear,
    ),
};
