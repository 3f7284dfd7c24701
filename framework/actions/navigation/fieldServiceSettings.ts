import { SettingsKeys } from '../../common/constants';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { zelk } from '../../core/zelk';
import type { SettingsFile } from '../../services/NavigationService';
import { readSettingsDocument, type SettingsDocument } from '../../stores/settings/serverSettings';

/** Wanted before the document is there, so they are kept as settings of the device. */
const KEPT = [
  SettingsKeys.techniciansignaturemandatory,
  SettingsKeys.customersignaturemandatory,
  SettingsKeys.hidedatepickeronstatuschange,
  SettingsKeys.repstosignoffmultipletimes,
  SettingsKeys.techtosignoffmultipletimes,
];

const read = ({ FileData }: SettingsFile): SettingsDocument =>
  readSettingsDocument(FileData, 'fieldservicesettings');

/** How the field service works. */
export async function processFsSettings(file: SettingsFile): Promise<void> {
  const document = read(file);
  await Promise.all(KEPT.map((key) => zelk.settings.set(key, document[key] ?? '')));
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', document);
}
/** Shows the settings of the last start; those kept as settings of the device are there already. */
export const showKeptFieldServiceSettings = (file: SettingsFile): void =>
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', read(file));
