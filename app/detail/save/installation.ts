import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import type { OpenRecord } from '../OpenRecord';

/** Puts the installed part into the record that is sent. The form enters it on the position, which is not sent. */
export function linkInstalledPart(
  change: EntityUpload,
  { changes }: Pick<OpenRecord, 'changes'>,
): EntityUpload {
  const installation = change.entityMap?.AsBuiltRemoveInstall;
  if (!installation?.InstallAsBuiltStructureID || !('AsBuiltStructure.ComponentSerialNumber' in changes))
    return change;
  const part = {
    InstallComponentProductNo: changes['AsBuiltStructure.ComponentProductNo'],
    InstallComponentSerialNumber: changes['AsBuiltStructure.ComponentSerialNumber'],
  };
  return {
    ...change,
    entityMap: { ...change.entityMap, AsBuiltRemoveInstall: { ...installation, ...part } },
  };
}
