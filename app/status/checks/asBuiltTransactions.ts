// Components that were taken out of a machine or put in must have reached the back office. Only its present word refuses an
// approval: a kept answer may be hours old.
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { AsBuiltService } from 'tavrin-common/services/AsBuiltService';
import { tolerant } from './CheckRun';

const mainEquipmentOf = ({ ServiceAssignment }: EntityMap): string =>
  IsFeatureEnabled('AsBuiltRemoveAndInstall') ? String(ServiceAssignment?.MainEquipmentID ?? '') : '';

export const asBuiltPending = tolerant(
  'checkPendingAsBuiltTransactions',
  'Checking of pending asbuilt transaction fails:',
  async ({ record, flags }) => {
    const equipmentId = mainEquipmentOf(await record);
    if (equipmentId && (await AsBuiltService.getHasPendingTransactions(equipmentId, 'ONLY_FROM_NETWORK')))
      flags.add('HAS_PENDING_ASBUILT_TRANSACTIONS');
  },
);

export const asBuiltFailed = tolerant(
  'checkFailedAsBuiltTransactions',
  'Checking of failed asbuilt transaction fails:',
  async ({ record, flags }) => {
    const equipmentId = mainEquipmentOf(await record);
    if (!equipmentId) return;
    const parts = await AsBuiltService.getAsBuiltData(equipmentId, 'ONLY_FROM_NETWORK');
    if (parts.some(({ HasFailed }) => HasFailed)) flags.add('HAS_FAILED_ASBUILT_TRANSACTIONS');
  },
);
