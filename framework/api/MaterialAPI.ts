import { TableIDs } from '../common/constants';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import * as cart from './material/cart';
import { getMaterialAddress } from './material/deliveryAddress';
import * as localMaterials from './material/localMaterials';
import * as search from './material/searchMaterials';
import { convertToEntityFormat, setupServiceLineEntity } from './material/serviceLineEntities';
import * as warehouses from './material/warehouses';

/** The search for material and the cart of an assignment. What the technician has chosen is in `MaterialStore`. */
export const MaterialAPI = {
  ...search,
  ...localMaterials,
  ...warehouses,
  ...cart,
  getMaterialAddress,

  /** Hands the detail form a new line for the store's current row. It needs no network. */
  fetchTransactionEntity(rowLink: string, entityName: string, lineType: number | string): void {
    const entityData = setupServiceLineEntity([]).map(({ TableID, Value }) => ({
      TableID,
      Value: TableID === TableIDs.ServiceLine ? { ...Value, LineType: lineType } : Value,
    }));
    dispatch('CREATE_MULTIPLE_ENTITY_DONE', { entityName, entityData, rowLink });
  },

  // This app uses nothing of what follows.
  setupServiceLineEntity,
  convertToEntityFormat,
};
