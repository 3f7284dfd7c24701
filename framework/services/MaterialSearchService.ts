import type { EntityRecord } from '../common/records/uploads';
import { WebAPIExecutor } from './WebAPIExecutor';

export interface MaterialPage {
  /** The number of records on all pages together. */
  readonly Total: number;
  /** Flat records: "Product_ProductNo". */
  readonly ItemList: readonly EntityRecord[];
}

const search = (where: string, data: object): Promise<MaterialPage> =>
  WebAPIExecutor.getRequest({ urlResource: `/Material/${where}`, data });

/** Material beyond the technician's van. Pages count from 1. */
export const MaterialSearchService = {
  searchMaterialByWarehouse: (text: string, pageNumber: number, pageSize: number, warehouseId: string) =>
    search('SearchByWarehouse', {
      SearchText: text,
      WarehouseID: warehouseId,
      PageNumber: pageNumber,
      PageSize: pageSize,
    }),
  searchItemMaster: (text: string, pageNumber: number, pageSize: number) =>
    search('SearchItemMaster', { SearchText: text, PageNumber: pageNumber, PageSize: pageSize }),
};
