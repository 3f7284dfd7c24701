// The delete button: it removes a record, cancels its failed request, or takes back work that was made on this device.
import { announce, type Outcome, resultOf } from 'tavrin-common/actions/announce';
import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { ServiceAssignmentReportedTimeActionCreator } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { ServiceLineActionCreator } from 'tavrin-common/actions/ServiceLineActionCreator';
import { ServiceMiscCostLineActionCreator } from 'tavrin-common/actions/ServiceMiscCostLineActionCreator';
import { TransactionActionCreator } from 'tavrin-common/actions/TransactionActionCreator';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { refusalsOf, refusalsOfJob } from 'tavrin-common/api/transactions/failedTransactions';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnsent } from 'tavrin-common/common/cache/recordLife';
import { linksToMeterReading, makesNewWork } from 'tavrin-common/common/constants';
import { isDraftStatus } from 'tavrin-common/common/constants/syncStatuses';
import { isNumbered } from 'tavrin-common/common/entities/isNumbered';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { NewWorkKind } from 'tavrin-common/common/records/uploads';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { AppConstants } from '../../base/AppConstants';
import { ask } from '../../base/dialogs/ask';
import { yesOrNo } from '../../base/dialogs/yesOrNo';
import { sayDeletionWaits } from '../../base/kit/sayUploading';
import { REPORT } from '../../rules/time/reportedTime';
import type { OpenRecord } from '../OpenRecord';
import { isShown, leaveDetail } from '../records/leaveDetail';
import { changeOf } from '../save/changeOf';
import { isCostSyncPoint, isLineSyncPoint, uploadIfDue } from '../save/syncPoints';

type Removal = (record: OpenRecord, key: string) => Promise<Outcome<unknown>>;

const whole = ParseUtils.parseInt;

/** Says what can be taken back of work that was made on this device: what the server may lack, or has not numbered yet. */
export function cancellationKind({ table, loaded, newWork }: OpenRecord): NewWorkKind | undefined {
  if (newWork) return newWork;
  const {
    ServiceOrderHead: order,
    ServiceAssignment: assignment,
    ServiceAssignmentElement: element,
  } = loaded;
  if (table !== 'ServiceAssignment' || !order || !assignment || !element) return undefined;
  const status = whole(element.Status);
  const isUntouched = status === Number(AppConstants.initialStatusCode);
  if (!isNumbered(order.OrderNumber)) return isUntouched || !status ? 'order' : undefined;
  return isUntouched && ![assignment.ServiceAssignmentNumber, element.ElementNumber].every(isNumbered)
    ? 'operation'
    : undefined;
}

async function questionOf(record: OpenRecord, key: string): Promise<string> {
  const { OrderNumber, InternalOrderNumber } = record.loaded.ServiceOrderHead ?? {};
  const about = record.loaded.ServiceAssignment?.Description ?? '';
  const kind = cancellationKind(record);
  if (kind === 'operation') return text('MessageBox_CancelAssignment', undefined, OrderNumber, about);
  if (kind === 'order')
    return text('MessageBox_CancelWorkOrderOrWorkRequest', undefined, InternalOrderNumber ?? '', about);
  const stored = await LocalCache.getEntityUpload(key).catch(() => null);
  if (isDraftStatus(stored?.status)) return text('MessageBox_DeleteCachedTransaction');
  const usual = text('MessageBox_DeleteServiceLineConfirmation');
  const { refused, isAccepted } = record.standing;
  return refused.length && !isAccepted ? text('MessageBox_DeleteRefusedEntry', usual) : usual;
}

/** Deletes the request with which the server has tried to create the work. */
async function deleteCreation({ summary }: OpenRecord, key: string): Promise<Outcome<unknown>> {
  const refused = summary ? await refusalsOfJob(summary) : [];
  const creation = refused.find(({ type }) => makesNewWork(type));
  if (!creation?.id) throw new Error(`There is no transaction of ${key}`);
  return ViewTransactionActionCreator.deleteTransaction(creation.id, key, creation.type, key);
}

/** Takes back all that hangs on work which the server may lack. What only the back office has refused has a request there. */
const NEW_WORK: Readonly<Record<NewWorkKind, Removal>> = {
  operation: (record, key) =>
    record.newWork ? TransactionActionCreator.cancelAssignment(key) : deleteCreation(record, key),
  order: (record, key) =>
    record.newWork ? TransactionActionCreator.cancelWorkOrderOrWorkRequest(key) : deleteCreation(record, key),
};

const jobOf = ({ summary }: OpenRecord): string | null | undefined => summary?.serviceAssignmentID;
/** A removal carries the record as it is saved: what was typed into the form since is not wanted. */
const asSaved = (record: OpenRecord) => changeOf(record, record.loaded);

/** A line that the office never accepted goes at once; an accepted one is saved as deleted for the next sync point. */
const removeLine: Removal = (record) => {
  const { entityRemove, entityRemoveInTvrCore } = ServiceLineActionCreator;
  const { refused, isAccepted } = record.standing;
  const isGone = refused.length > 0 && !isAccepted;
  return (isGone ? entityRemoveInTvrCore : entityRemove)(asSaved(record));
};
const removeCost: Removal = (record) => ServiceMiscCostLineActionCreator.entityRemove(asSaved(record));
/** Deletes a meter's unsent reading; the meter itself stays. */
const removeAny: Removal = (record, key) =>
  record.table === REPORT
    ? ServiceAssignmentReportedTimeActionCreator.entityRemove(asSaved(record))
    : EntityActionCreator.remove(record.table, key, linksToMeterReading(record.route.rowLink));

/** Gives up the record's refused request before it removes the record: either alone would leave the other. */
const withItsRequest =
  (remove: Removal): Removal =>
  async (record, key) => {
    const [failed] = await refusalsOf(key, record.standing.refused, record.summary);
    if (failed?.id) resultOf(await TransactionActionCreator.cancelTransaction(failed.id, key, jobOf(record)));
    return remove(record, key);
  };

/** Removes the record alone, as its kind asks for. */
export const removeAlone: Removal = (record, key) => {
  if (record.table === 'ServiceLine') return removeLine(record, key);
  return record.table === 'ServiceMiscCostLine' && IsFeatureEnabled('UseTkw402MiForMiscCost')
    ? removeCost(record, key)
    : removeAny(record, key);
};

function removalOf(record: OpenRecord): Removal {
  const kind = cancellationKind(record);
  return kind ? NEW_WORK[kind] : withItsRequest(removeAlone);
}

const isSyncPoint = ({ table, current }: OpenRecord): boolean =>
  (table === 'ServiceLine' && isLineSyncPoint(current)) ||
  (table === 'ServiceMiscCostLine' && isCostSyncPoint(current));

/** A deleted line stays on the device as a change until the office has heard of it. */
async function isDeletionUnsent(key: string): Promise<boolean> {
  const record = await LocalCache.getEntityUpload(key).catch(() => null);
  return record !== null && isUnsent(record);
}

const alone = oneAtATime(false);

/** Asks, deletes the open record and leaves it. False: it is still there. Never rejects. */
export function deleteRecord(record: OpenRecord): Promise<boolean> {
  return alone(async () => {
    const key = record.route.primaryKey;
    if (!key) return false;
    const message = await questionOf(record, key);
    if (!(await ask({ message, ...yesOrNo(), isDeletion: true }))) return false;
    const outcome = await announce('deleteRecord', async () =>
      resultOf(await removalOf(record)(record, key)),
    );
    if (!outcome.ok) {
      const wayOn = text('Label_TryAgainOrAsk', 'Try again, or ask your administrator.');
      ToastActionCreator.displayToast(text('MessageBox_FailedDelete', undefined, wayOn));
      return false;
    }
    uploadIfDue(isSyncPoint(record), jobOf(record));
    if (await isDeletionUnsent(key)) sayDeletionWaits(key);
    else ToastActionCreator.displayToast(text('MessageBox_RequestSuccess'));
    if (isShown(record.route)) leaveDetail();
    return true;
  });
}
