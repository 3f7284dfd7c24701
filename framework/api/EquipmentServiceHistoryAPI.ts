import { EquipmentServiceHistoryService } from '../services/EquipmentServiceHistoryService';

export const EquipmentServiceHistoryAPI = {
  /** Earlier work on the equipment; once read, it can be read without a network. */
  getEquipmentServiceHistoryForOffline: EquipmentServiceHistoryService.listByEquipmentID,
};
