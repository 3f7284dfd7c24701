// What can be done with a record whose request has failed, beside correcting it. Each asks first; `afterSave` takes its end.
import type { Outcome } from 'tavrin-common/actions/announce';
import { CancelEntityActionCreator } from 'tavrin-common/actions/CancelEntityActionCreator';
import {
  isCreationMode,
  ServiceAssignmentEntityActionCreator,
} from 'tavrin-common/actions/ServiceAssignmentEntityActionCreator';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { whatStays } from 'tavrin-common/api/newwork/moveEntries';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isWaiting } from 'tavrin-common/common/cache/recordLife';
import { makesNewWork } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask, type Question } from '../../base/dialogs/ask';
import { mayDropEntries } from '../goBack';
import { type OpenRecord, transactionTypeOf } from '../OpenRecord';
import { changeOf } from '../save/changeOf';
import { resend } from '../save/correction';
import { endWith, type SaveEnd, saveAlone } from '../save/Save';
import { questionOfWork, removeAlone } from './deleteRecord';
import { fateOf, fateOfIgnored, questionOf, usualQuestion } from './fate';

const afterQuestion = (
  record: OpenRecord,
  question: Question | Promise<Question>,
  work: () => Promise<SaveEnd>,
): Promise<SaveEnd> => saveAlone(record, async () => ((await ask(await question)) ? work() : 'stopped'));

/** Has the server pass on the request that the transaction manager has opened, as it is. */
export const resendTransaction = (record: OpenRecord): Promise<SaveEnd> =>
  saveAlone(record, () =>
    resend(
      record,
      { id: record.route.orrexRequestTableId },
      ViewTransactionStore.getSelectedTransactionRow().ServiceAssignmentID,
    ),
  );

async function remove(record: OpenRecord, isKept: boolean): Promise<Outcome<unknown>> {
  const { isFromTransaction, orrexRequestTableId: id, primaryKey = '' } = record.route;
  const type = transactionTypeOf(record);
  const row = isFromTransaction ? ViewTransactionStore.getSelectedTransactionRow() : undefined;
  if (!id)
    return makesNewWork(type)
      ? CancelEntityActionCreator.removeCachedEntities(primaryKey)
      : ViewTransactionActionCreator.deleteCachedTransaction({ ChangeID: row?.ChangeID ?? primaryKey });
  const { deleteTransaction: cancel } = ViewTransactionActionCreator;
  const cancelled = await cancel(id, primaryKey, type, row?.ServiceAssignmentID);
  // What the office has never accepted would go on showing, and counting.
  return cancelled.ok && !record.standing.isAccepted && !isKept ? removeAlone(record, primaryKey) : cancelled;
}

/** Gives up what the server has refused of the open record, or a change that was never sent. */
export async function deleteTransaction(record: OpenRecord): Promise<SaveEnd> {
  const { orrexRequestTableId: id, primaryKey = '' } = record.route;
  // A change that waits on the device is no part of the request that was refused before.
  const stored = id ? await LocalCache.getEntityUpload(primaryKey).catch(() => null) : null;
  const isKept = stored !== null && isWaiting(stored);
  const usual = isKept ? { message: usualQuestion() } : questionOf(fateOf(record));
  const question = makesNewWork(transactionTypeOf(record)) ? questionOfWork(record) : usual;
  return afterQuestion(record, question, async () => endWith(record, await remove(record, isKept), 'leave'));
}

/** Lets the server forget the failed request of a service line, which closes the line. A change that waits there stays. */
export function ignoreEntityError(record: OpenRecord): Promise<SaveEnd> {
  const usual = text('MessageBox_IgnoreERPTransactionError');
  const fate = fateOfIgnored(record);
  return afterQuestion(record, questionOf(fate, usual), async () => {
    // Whoever gives the change up has answered for what he has typed over it, too.
    if (fate === 'KEPT' && !(await mayDropEntries(record))) return 'stopped';
    const change = changeOf(record, record.loaded);
    const { refused } = record.standing;
    return endWith(record, await ServiceAssignmentEntityActionCreator.ignoreEntityError(change, refused));
  });
}

/** Whether a refused order was given another equipment or service, and still has the records that cannot take them. */
export const needsNewEntities = ({ route }: OpenRecord): boolean =>
  Boolean(route.orrexRequestTableId) &&
  IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions') &&
  ViewTransactionStore.isDeleteAndCreateNewEntities &&
  !ViewTransactionStore.isDeleteAndCreateNewEntitiesConfirmed;

const recreationQuestion = (): string =>
  ViewTransactionStore.editedFieldName === 'ServiceAssignment.EquipmentID'
    ? text(
        'MessageBox_ConfirmDeleteAndCreateNewTransactionEquipment',
        'Changing the equipment will cancel previous transaction.',
      )
    : text(
        'MessageBox_ConfirmDeleteAndCreateNewTransactionService',
        'Changing the service will cancel previous transaction.',
      );

/** Puts new records with what was entered into the form. False: the form is as it was, and the next save asks again. */
export async function createNewEntities(record: OpenRecord): Promise<boolean> {
  const { rowLink } = record.route;
  const details = await whatStays(record.loaded);
  if (!isCreationMode(rowLink) || !(await ask({ message: recreationQuestion(), details }))) {
    ViewTransactionStore.resetIsDeleteAndCreateNewEntities();
    return false;
  }
  const created = await ServiceAssignmentEntityActionCreator.createEntityFromTransaction(
    rowLink,
    record.table,
  );
  if ((await endWith(record, created)) === 'stopped') return false;
  ViewTransactionStore.setIsDeleteAndCreateNewEntitiesConfirmed(true);
  DetailStore.reCreateEntitiesAndUpdateDeltaEntityValueMap();
  return true;
}
