import type { EntityRecord } from '../common/records/uploads';
import type { ReadMode } from '../core/types';
import type { HistoryEntry } from '../stores/EquipmentServiceHistoryStore';
import { WebAPIExecutor } from './WebAPIExecutor';

/** Earlier work on an equipment. */
export const EquipmentServiceHistoryService = {
  listByEquipmentID: (equipmentId: string, mode?: ReadMode): Promise<readonly HistoryEntry[]> =>
    WebAPIExecutor.getList({
      urlResource: '/EquipmentServiceHistory/GetEquipmentServiceHistoryListByEquipmentID',
      data: { EquipmentID: equipmentId },
      zelk: { mode },
    }),
  /** Gives the main error report of an order line of that history. */
  fetchServiceErrorReport: (
    referenceOrderNumber: string,
    referenceOrderLine: string | number,
  ): Promise<EntityRecord> =>
    WebAPIExecutor.getRequest({
      urlResource: '/EquipmentServiceHistory/MainServiceErrorReport',
      data: { ReferenceOrderNumber: referenceOrderNumber, ReferenceOrderLine: referenceOrderLine },
    }),
};
