import { MeterAPI } from '../api/MeterAPI';
import type { EntityUpload } from '../common/records/uploads';
import type { Outcome } from './announce';
import { announceWrite } from './entities/announceWrite';

const update = (operation: string, write: () => Promise<void>): Promise<Outcome> =>
  announceWrite('UPDATE', `MeterActionCreator - ${operation}`, write);

/** Sends the reading of a form. It takes the place of the meter's last one, if that is not posted yet. */
export const MeterActionCreator = {
  // This app uses nothing of what follows.
  updateEquipmentMeterEntity: (change: EntityUpload) =>
    update('updateEquipmentMeterEntity', () => MeterAPI.updateEquipmentMeterEntity(change)),
  updateAssignmentMeterEntity: (assignmentId: string, change: EntityUpload) =>
    update('updateAssignmentMeterEntity', () => MeterAPI.updateAssignmentMeterEntity(assignmentId, change)),
  updateAsBuiltMeterEntity: (assignmentId: string, change: EntityUpload) =>
    update('updateAsBuiltMeterEntity', () => MeterAPI.updateAsBuiltMeterEntity(assignmentId, change)),
};
