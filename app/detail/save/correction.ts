// A save that corrects a request which the back office has refused.
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { type CorrectedRequest, correctedBy } from 'tavrin-common/api/transactions/corrections';
import { knownRefusals, refusalsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { makesNewWork, TransactionType } from 'tavrin-common/common/constants';
import { isHeldBack, type RefusedRequest } from 'tavrin-common/common/entities/standing';
import { forcingField } from 'tavrin-common/stores/detail/recreation';
import { text } from 'tavrin-common/ui/kit/text';
import { type OpenRecord, transactionTypeOf } from '../OpenRecord';
import { ASSIGNMENT, changesOrder } from './assignment';
import { changeOf } from './changeOf';
import { endWith, refuse, type Save, type SaveEnd, type SaveStep } from './Save';

const K = TransactionType;
const OF_ORDER: readonly string[] = [K.UpdateMCO.Value];
const OF_REPORT = [K.AddServiceReport, K.UpdateServiceReport, K.UpdateServiceRepairNotebook].map(
  ({ Value }) => Value,
);

/**
 * Finds which refused request of a job a save of its own record corrects. Its creation, its report and its order's number
 * have one each, and stand in different tabs.
 */
function ofJob(record: OpenRecord): RefusedRequest | undefined {
  const { refused } = record.standing;
  const creation = refused.find(({ type }) => makesNewWork(type));
  if (creation && !record.view.hasNotebookField) return creation;
  const kinds = changesOrder(record) ? OF_ORDER : OF_REPORT;
  return refused.find(({ type = '' }) => kinds.includes(type));
}

/** Asks the job's log what was refused of the record, unless its row has told. */
export const readRefusal: SaveStep = async (save) => {
  const { record } = save;
  const { route, table, standing, summary } = record;
  if (route.isFromTransaction || !route.primaryKey) return undefined;
  const refused = await (table === ASSIGNMENT
    ? knownRefusals(summary)
    : refusalsOf(route.primaryKey, standing.refused, summary));
  save.record = { ...record, standing: { ...standing, refused } };
  return undefined;
};

/** Another machine or service takes new work, into which the transaction manager takes along what was entered for the refused one. */
export const replacedWork: SaveStep = ({ record }) => {
  if (record.table !== ASSIGNMENT || record.route.isFromTransaction) return undefined;
  if (!forcingField(ofJob(record)?.type, record.changes, record.loaded)) return undefined;
  return refuse(
    text(
      'MessageBox_ReplaceRefusedWork',
      'The office has refused this work. To give it another machine or service, open its failed request in the transaction manager.',
    ),
  );
};

/** Gives the refused request that a save of these entities corrects, wherever the record's form was opened. A draft corrects none. */
export function correctedRequest(
  record: OpenRecord,
  entities = record.current,
): CorrectedRequest | undefined {
  const { isFromTransaction, orrexRequestTableId: id } = record.route;
  if (isFromTransaction)
    return id && isHeldBack(record.table, entities) ? undefined : { id, type: transactionTypeOf(record) };
  const request = record.table === ASSIGNMENT ? ofJob(record) : record.standing.refused[0];
  return request && correctedBy(changeOf(record, entities), request);
}

/** Saves the record as the correction of its failed request, and queues that at once. */
export async function correctTransaction(
  { record, entities }: Save,
  { id, type }: CorrectedRequest,
): Promise<SaveEnd> {
  const outcome = await ViewTransactionActionCreator.editTransaction(
    id,
    type,
    changeOf(record, entities),
    record.changes,
  );
  return endWith(record, outcome, record.route.isFromTransaction ? 'leave' : 'saved');
}
