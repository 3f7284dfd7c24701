import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import type { Entities } from 'tavrin-common/api/transactions/correctionRequests';
import { transactionTypeOf } from '../OpenRecord';
import { changeOf } from './changeOf';
import { endWith, type Save, type SaveEnd } from './Save';

/** Saves a record that the transaction manager has opened as the correction of its request, whose body is `body`. */
export async function correctTransaction({ record, entities }: Save, body: Entities): Promise<SaveEnd> {
  const outcome = await ViewTransactionActionCreator.editTransaction(
    record.route.orrexRequestTableId,
    body,
    transactionTypeOf(record),
    changeOf(record, entities),
  );
  return endWith(record, outcome, 'leave');
}
