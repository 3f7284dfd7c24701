// A save that corrects a request which the back office has refused.
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { type CorrectedRequest, correctedBy, overtakenBy } from 'tavrin-common/api/transactions/corrections';
import { isRestatement, makesNewWork, TransactionType } from 'tavrin-common/common/constants';
import { isReceivedInParts } from 'tavrin-common/common/entities/receipt';
import { isHeldBack, type RefusedRequest } from 'tavrin-common/common/entities/standing';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { forcingField } from 'tavrin-common/stores/detail/recreation';
import { text } from 'tavrin-common/ui/kit/text';
import { K8ResponseCodes } from '../../base/AppConstants';
import { ask } from '../../base/dialogs/ask';
import { type OpenRecord, refusalText, transactionTypeOf } from '../OpenRecord';
import { ASSIGNMENT, changesOrder } from './assignment';
import { changeOf } from './changeOf';
import { changedColumns, endWith, refuse, type Save, type SaveEnd, type SaveStep } from './Save';

const K = TransactionType;
const OF_ORDER: readonly string[] = [K.UpdateMCO.Value];
const OF_REPORT = [K.AddServiceReport, K.UpdateServiceReport, K.UpdateServiceRepairNotebook].map(
  ({ Value }) => Value,
);

/**
 * Lists what of a job's refused requests a save of its own record can correct. Its creation, its report and its order's number
 * have one each, and stand in different tabs.
 */
function ofJob(record: OpenRecord): readonly RefusedRequest[] {
  const { standing, view } = record;
  const creation = standing.refused.filter(({ type }) => makesNewWork(type));
  if (creation.length && !view.hasNotebookField) return creation;
  // A tab that is saved as it is means its own.
  const isOfOrder = changedColumns(record).length ? changesOrder(record) : !view.hasNotebookField;
  const kinds = isOfOrder ? OF_ORDER : OF_REPORT;
  return standing.refused.filter(({ type = '' }) => kinds.includes(type));
}

/**
 * Gives the refused request that a save of these entities corrects, wherever the record's form was opened. It is asked anew
 * by each step: a draft corrects none, and neither does what remains of a receipt.
 */
export function correctedRequest({
  record,
  entities,
}: Pick<Save, 'record' | 'entities'>): CorrectedRequest | undefined {
  const { isFromTransaction, orrexRequestTableId: id } = record.route;
  const { refused } = record.standing;
  // A change that never left the device and can't be edited there goes by the road of its kind.
  if (isFromTransaction && (id || IsFeatureEnabled('AllowTechEditCacheInTransactionManager')))
    return id && isHeldBack(record.table, entities)
      ? undefined
      : { id, type: transactionTypeOf(record), overtaken: id ? overtakenBy(id, refused) : [] };
  const own = record.table === ASSIGNMENT ? ofJob(record) : refused;
  return own.length ? correctedBy(changeOf(record, entities), own) : undefined;
}

/** Another machine or service takes new work, into which the transaction manager takes along what was entered for the refused one. */
export const replacedWork: SaveStep = (save) => {
  const { route, changes, loaded } = save.record;
  if (route.isFromTransaction || !forcingField(correctedRequest(save)?.type, changes, loaded))
    return undefined;
  return refuse(
    text(
      'MessageBox_ReplaceRefusedWork',
      'The office has refused this work. To give it another machine or service, open its failed request in the transaction manager.',
    ),
  );
};

function resendQuestion(record: OpenRecord): string {
  const isDeviating =
    IsFeatureEnabled('MeterReadingFlagging') &&
    refusalText(record).includes(K8ResponseCodes.DEVIATING_WARNING_CODE);
  return isDeviating
    ? text(
        'MessageBox_ConfirmResendUpdateMeter',
        'This has been flagged deviating from the average, do you still want to confirm meter value?',
      )
    : text('MessageBox_ConfirmResendTransaction', 'Do you want to resend the old transaction?');
}

/** Has the server pass on a refused request as it is: the technician has saved its record without a change. */
export async function resend(
  record: OpenRecord,
  { id = '' }: Pick<CorrectedRequest, 'id'>,
  assignmentId?: string | null,
): Promise<SaveEnd> {
  if (!(await ask({ message: resendQuestion(record) }))) return 'stopped';
  const outcome = await ViewTransactionActionCreator.resendTransaction(id, assignmentId);
  return endWith(record, outcome, record.route.isFromTransaction ? 'leave' : 'saved');
}

/** Saves the record as the correction of its failed request, and queues that at once. */
export async function correctTransaction(
  { record, entities }: Save,
  request: CorrectedRequest,
): Promise<SaveEnd> {
  const { id, type, overtaken } = request;
  // What the form shows may be newer than the refused request: a kind that says all of its record says that. A receipt is kept
  // with its change, by which the next one of its line knows of it.
  const isResent =
    !record.standing.change &&
    !isReceivedInParts(record.table) &&
    !Object.keys(record.changes).length &&
    !overtaken?.length &&
    !isRestatement(type);
  if (id && isResent) return resend(record, request, record.summary?.serviceAssignmentID);
  const outcome = await ViewTransactionActionCreator.editTransaction(
    id,
    type,
    changeOf(record, entities),
    record.changes,
    overtaken,
  );
  return endWith(record, outcome, record.route.isFromTransaction ? 'leave' : 'saved');
}
