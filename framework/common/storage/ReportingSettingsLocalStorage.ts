/*
 * Keeps the reporting settings as one JSON object; parallel operation counts as
 * ALLOWED_PARALLEL_OPERATION while nothing is stored or the stored object lacks that setting.
 */
import { ReportingSettingConstants } from '../constants';
import { storedJson } from './LocalStore';

export interface ReportingSettings {
  readonly AllowParallelOperation?: ReportingSettingConstants;
  readonly [name: string]: unknown;
}

const settings = storedJson<ReportingSettings | null>('REPORTING_SETTINGS', null);

export const ReportingSettingsLocalStorage = {
  settings,
  getAllowParallelOperation: (): ReportingSettingConstants =>
    settings.get()?.AllowParallelOperation ?? ReportingSettingConstants.ALLOWED_PARALLEL_OPERATION,
};
