import type { EntityRecord } from '../common/records/uploads';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { byPrimaryKey } from './byPrimaryKey';

export const BaseDataAPI = {
  /** Reads all warehouses, by primary key. */
  getWarehouseList: async (): Promise<Record<string, EntityRecord>> =>
    byPrimaryKey(await BaseDataDbService.fetchTableFromDb('Warehouse')),
  /** Which service can be had at which facility. */
  async getServiceFacilityList(): Promise<EntityRecord[]> {
    const rows = await BaseDataDbService.fetchTableFromDb('ServiceFacility');
    return rows.map(({ ServiceID, FacilityID }) => ({ ServiceID, FacilityID }));
  },
};
