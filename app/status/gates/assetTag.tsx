import { announce } from 'tavrin-common/actions/announce';
import { storedJson } from 'tavrin-common/common/storage/LocalStore';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { askAbout } from '../../base/dialogs/askAbout';
import { showRefusal } from '../answers/StatusMessage';
import { AssetTagValidationForm } from './AssetTagValidationForm';
import type { Gate } from './StatusChoice';

interface Equipment {
  readonly AssetTag: string | number | null;
  readonly ManufacturerSerialNumber: string | number | null;
}

const applicationSettings = storedJson<Readonly<Record<string, unknown>>>('application_settings', {});

/** The server's settings ask for the scan, or a record that whoever sets up the device has put there. */
const isScanMandatory = (): boolean =>
  SettingsStore.getScanAssetTagMandatory() || applicationSettings.get().scanassettagmandatory === 'true';

/** Reads what stands on the equipment's plates, in lower case. */
async function readTags(equipmentId = ''): Promise<string[]> {
  const [equipment] = await BaseDataDbService.query<Equipment>(
    'SELECT AssetTag, ManufacturerSerialNumber FROM Equipment WHERE PrimaryKey = ? COLLATE NOCASE',
    [equipmentId],
  );
  return [equipment?.AssetTag, equipment?.ManufacturerSerialNumber]
    .map((tag) => String(tag ?? '').toLowerCase())
    .filter(Boolean);
}

/** Where the settings say so, work starts only at the equipment whose tag or serial number the technician gives. */
export const assetTag: Gate = async (choice) => {
  if (choice.newStatus !== 'WorkStarted' || !isScanMandatory()) return choice;
  const read = await announce('assetTag - readTags', () => readTags(choice.assignment.equipmentId));
  if (!read.ok || !read.result.length) {
    await showRefusal(
      choice.assignment,
      text(read.ok ? 'MessageBox_ErrorAssetTagNotDefined' : 'MessageBox_ErrorEncountered'),
    );
    return undefined;
  }
  return askAbout(choice.assignment, (answer) => (
    <AssetTagValidationForm tags={read.result} onMatch={() => answer(choice)} onCancel={() => answer()} />
  ));
};
