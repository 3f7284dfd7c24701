// Components that were taken out of a machine or put in must have reached the back office.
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
    const equipmentId = mainEquipmentOf(record);
    if (equipmentId && (await AsBuiltService.getHasPendingTransactions(equipmentId)))
      flags.add('HAS_PENDING_ASBUILT_TRANSACTIONS');
  },
);

export const asBuiltFailed = tolerant(
  'checkFailedAsBuiltTransactions',
  'Checking of failed asbuilt transaction fails:',
  async ({ record, flags }) => {
    const equipmentId = mainEquipmentOf(record);
    if (equipmentId && (await AsBuiltService.getAsBuiltData(equipmentId)).some(({ HasFailed }) => HasFailed))
      flags.add('HAS_FAILED_ASBUILT_TRANSACTIONS');
  },
);
