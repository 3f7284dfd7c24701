import { EquipmentServiceHistoryService } from '../services/EquipmentServiceHistoryService';

export const EquipmentServiceHistoryAPI = {
  // This app uses nothing of what follows.

  /** Earlier work on the equipment; once read, it can be read without a network. */
  getEquipmentServiceHistoryForOffline: EquipmentServiceHistoryService.listByEquipmentID,
};
