// The delete button: it removes a record, cancels its failed request, or takes back work that was made on this device.
import { announce, type Outcome, resultOf } from 'tavrin-common/actions/announce';
import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { ServiceAssignmentReportedTimeActionCreator } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { ServiceLineActionCreator } from 'tavrin-common/actions/ServiceLineActionCreator';
import { ServiceMiscCostLineActionCreator } from 'tavrin-common/actions/ServiceMiscCostLineActionCreator';
import { TransactionActionCreator } from 'tavrin-common/actions/TransactionActionCreator';
import { whatGoesAlong } from 'tavrin-common/api/cancel/newWork';
import { refusalsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnsent } from 'tavrin-common/common/cache/recordLife';
import { linksToMeterReading } from 'tavrin-common/common/constants';
import { isDraftStatus } from 'tavrin-common/common/constants/syncStatuses';
import { isNumbered } from 'tavrin-common/common/entities/isNumbered';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { isRefused } from 'tavrin-common/common/lists/transactionStatus';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { AppConstants } from '../../base/AppConstants';
import { ask, type Question } from '../../base/dialogs/ask';
import { yesOrNo } from '../../base/dialogs/yesOrNo';
import { sayDeletionWaits } from '../../base/kit/sayUploading';
import { REPORT } from '../../rules/time/reportedTime';
import { technicianName } from '../../status/technicianName';
import type { OpenRecord } from '../OpenRecord';
import { isShown, leaveDetail } from '../records/leaveDetail';
import { ASSIGNMENT } from '../save/assignment';
import { changeOf } from '../save/changeOf';
import { endWith } from '../save/Save';
import { isCostSyncPoint, isLineSyncPoint, uploadIfDue } from '../save/syncPoints';

type Removal = (record: OpenRecord, key: string) => Promise<Outcome<unknown>>;

/** Whether the record is new work to take back: the server may lack it, or the office has refused it before it was begun. */
export function isToTakeBack({ table, loaded, newWork, summary }: OpenRecord): boolean {
  if (newWork || table !== ASSIGNMENT || !summary) return newWork !== undefined;
  const { ServiceOrderHead: order, ServiceAssignment: job, ServiceAssignmentElement: element } = loaded;
  if (!order || !job || !element) return false;
  const numbers = [order.OrderNumber, job.ServiceAssignmentNumber, element.ElementNumber];
  const isUntouched = [0, Number(AppConstants.initialStatusCode)].includes(Number(element.Status) || 0);
  return isUntouched && !numbers.every(isNumbered) && isRefused(summary);
}

/** Asks whether new work is to be taken back, and says what goes with it and what stays. */
export async function questionOfWork({ route, loaded }: OpenRecord): Promise<Question> {
  const { OrderNumber, InternalOrderNumber } = loaded.ServiceOrderHead ?? {};
  const about = loaded.ServiceAssignment?.Description ?? '';
  const message = isNumbered(OrderNumber)
    ? text('MessageBox_CancelAssignment', undefined, OrderNumber, about)
    : text('MessageBox_CancelWorkOrderOrWorkRequest', undefined, InternalOrderNumber ?? '', about);
  return { message, details: await whatGoesAlong(route.primaryKey ?? '') };
}

async function questionOf(record: OpenRecord, key: string): Promise<Question> {
  if (isToTakeBack(record)) return questionOfWork(record);
  const stored = await LocalCache.getEntityUpload(key).catch(() => null);
  const usual = text('MessageBox_DeleteServiceLineConfirmation');
  const { refused, isAccepted } = record.standing;
  if (isDraftStatus(stored?.status)) return { message: text('MessageBox_DeleteCachedTransaction') };
  const message = refused.length && !isAccepted ? text('MessageBox_DeleteRefusedEntry', usual) : usual;
  return { message, details: colleagueOf(record) };
}

/** Names the colleague whose hours the record has; undefined for one's own. */
function colleagueOf({ loaded }: OpenRecord): string | undefined {
  const technician = loaded[REPORT]?.TechnicianCRMUserID;
  return StringUtils.equalsIgnoreCase(String(technician ?? ''), UserLocalStorage.getCrmUserId())
    ? undefined
    : technicianName(String(technician ?? ''));
}

const jobOf = ({ summary }: OpenRecord): string | null | undefined => summary?.serviceAssignmentID;

/** Removes the record alone, as it is saved: what was typed into the form since is not wanted. */
export const removeAlone: Removal = (record, key) => {
  const { table, route, standing } = record;
  const change = changeOf(record, record.loaded);
  if (table === 'ServiceLine') {
    // One that the office never accepted goes at once; an accepted one is saved as deleted for the next sync point.
    const { entityRemove, entityRemoveInTvrCore } = ServiceLineActionCreator;
    return (standing.refused.length && !standing.isAccepted ? entityRemoveInTvrCore : entityRemove)(change);
  }
  if (table === 'ServiceMiscCostLine' && IsFeatureEnabled('UseTkw402MiForMiscCost'))
    return ServiceMiscCostLineActionCreator.entityRemove(change);
  if (table === REPORT) return ServiceAssignmentReportedTimeActionCreator.entityRemove(change);
  // Of a meter only the unsent reading goes.
  return EntityActionCreator.remove(table, key, linksToMeterReading(route.rowLink));
};

/** Removes the record once its refused request has gone: either alone would leave the other. */
export const removeWithRequest: Removal = async (record, key) => {
  const [failed] = await refusalsOf(key, record.standing.refused, record.summary);
  if (failed?.id) resultOf(await TransactionActionCreator.cancelTransaction(failed.id, key, jobOf(record)));
  return removeAlone(record, key);
};

const alone = oneAtATime(false);

/** Asks, deletes the open record and leaves it. False: it is still there. Never rejects. */
export function deleteRecord(record: OpenRecord): Promise<boolean> {
  return alone(async () => {
    const key = record.route.primaryKey;
    if (!key) return false;
    const isNewWork = isToTakeBack(record);
    const { cancelWorkOrderOrWorkRequest: takeBack } = TransactionActionCreator;
    const outcome = await announce('deleteRecord', async () => {
      const question = await questionOf(record, key);
      if (!(await ask({ ...question, ...yesOrNo(), isDeletion: true }))) return false;
      resultOf(await (isNewWork ? takeBack(key) : removeWithRequest(record, key)));
      return true;
    });
    if (!outcome.ok) {
      const wayOn = text('Label_TryAgainOrAsk', 'Try again, or ask your administrator.');
      if (isNewWork) await endWith(record, outcome);
      else ToastActionCreator.displayToast(text('MessageBox_FailedDelete', undefined, wayOn));
      return false;
    }
    if (!outcome.result) return false;
    const isDue = { ServiceLine: isLineSyncPoint, ServiceMiscCostLine: isCostSyncPoint }[record.table];
    uploadIfDue(isDue?.(record.current) ?? false, jobOf(record));
    // A deleted line stays on the device as a change until the office has heard of it.
    const left = await LocalCache.getEntityUpload(key).catch(() => null);
    if (left && isUnsent(left)) sayDeletionWaits(key);
    else ToastActionCreator.displayToast(text('MessageBox_RequestSuccess'));
    if (isShown(record.route)) leaveDetail();
    return true;
  });
}
