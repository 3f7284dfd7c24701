import { SettingsKeys } from '../../common/constants';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { zelk } from '../../core/zelk';
import type { SettingsFile } from '../../services/NavigationService';
import { readSettingsDocument } from '../../stores/settings/serverSettings';

/** Wanted before the document is there, so they are kept as settings of the device. */
const KEPT = [
  SettingsKeys.techniciansignaturemandatory,
  SettingsKeys.customersignaturemandatory,
  SettingsKeys.hidedatepickeronstatuschange,
  SettingsKeys.repstosignoffmultipletimes,
  SettingsKeys.techtosignoffmultipletimes,
];

/** How the field service works. */
export async function applyFieldServiceSettings({ FileData }: SettingsFile): Promise<void> {
  const document = readSettingsDocument(FileData, 'fieldservicesettings');
  await Promise.all(KEPT.map((key) => zelk.settings.set(key, document[key] ?? '')));
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', document);
}
