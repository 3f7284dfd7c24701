import type { StoredEvent } from './queueTables';
import { type Outcome, request } from './request';

const TRANSACTION_HEADER = 'TavrinCore-TransactionID';

/** Without a transaction to follow, the answer says that all is done. */
export function sendEvent(event: StoredEvent): Promise<Outcome> {
  return request(event, event.ajaxOptions, ({ headers }) => {
    const transactionId = headers.get(TRANSACTION_HEADER);
    return transactionId ? { is: 'TAKEN', transactionId } : { is: 'COMPLETED' };
  });
}
