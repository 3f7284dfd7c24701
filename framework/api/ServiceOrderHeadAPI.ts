import { queueAndMark, type Send } from '../common/cache/queueAndMark';
import { logged } from '../common/device/logged';
import { changedIn } from '../common/entities/news';
import type { EntityUpload } from '../common/records/uploads';
import { RequestError } from '../core/errors';
import { EntityService } from '../services/EntityService';

/** Sends the order of an assignment's record, of which the technician may change the customer's number. */
export const sendOrderNumber: Send = (record, write) => {
  const { ServiceAssignment, ServiceAssignmentElement } = record.entityMap;
  const ServiceOrderHead = changedIn(record).ServiceOrderHead ?? record.entityMap.ServiceOrderHead;
  if (!ServiceOrderHead) throw new RequestError('The change holds no order');
  return EntityService.updateToQM('ServiceOrderHead', ServiceOrderHead, {
    ...write,
    path: ['CustomerOrderNumber'],
    query: {
      ServiceAssignmentID: ServiceAssignment?.PrimaryKey,
      ServiceAssignmentElementID: ServiceAssignmentElement?.PrimaryKey,
    },
  });
};

export const ServiceOrderHeadAPI = {
  /** Sends the customer's order number. `change` is a record of the assignment from which the order was edited. */
  updateCustomerOrderNumber: (change: EntityUpload): Promise<void> =>
    logged('ServiceOrderHeadAPI - updateCustomerOrderNumber - EntityService.updateToQM', () =>
      queueAndMark(change, sendOrderNumber),
    ),
};
