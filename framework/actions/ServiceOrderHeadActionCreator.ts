import { ServiceOrderHeadAPI } from '../api/ServiceOrderHeadAPI';
import { convertMapToEntityAll, mergeEntityMaps } from '../common/entities/entityMaps';
import type { EntityUpload } from '../common/records/uploads';
import type { Changes } from '../stores/detail/deltaMap';
import { announceWrite } from './entities/announceWrite';

export const ServiceOrderHeadActionCreator = {
  // This app uses nothing of what follows.

  /** Sends what the form has changed of an assignment's order. `change` is the assignment's record, linked to the order. */
  updateOrderHeadEntity(change: EntityUpload, formChanges: Changes = {}) {
    const { ServiceOrderHead } = convertMapToEntityAll(formChanges);
    const entityMap = mergeEntityMaps(change.entityMap, ServiceOrderHead && { ServiceOrderHead });
    return announceWrite('UPDATE', 'ServiceOrderHeadActionCreator - updateOrderHeadEntity', () =>
      ServiceOrderHeadAPI.updateCustomerOrderNumber({ ...change, entityMap }),
    );
  },
};
