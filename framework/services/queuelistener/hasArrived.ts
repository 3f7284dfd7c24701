import { LocalCache } from '../../common/cache/LocalCache';
import { TableIDs, TransactionStatus } from '../../common/constants';
import { isReceivedInParts } from '../../common/entities/receipt';
import type { EntityRecord } from '../../common/records/uploads';
import { base64 } from '../../core/codec/base64';
import { RequestError } from '../../core/errors';
import { deliverOutcomes } from '../../core/queue/outcomes';
import { UNAUTHORIZED } from '../../core/queue/request';
import { keyOf, rowsIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { QmEvent } from '../../core/types';
import { EntityService } from '../EntityService';
import { isDocumentUpload } from '../kabro/addresses';
import { isFiled } from '../kabro/isFiled';
import { ServiceAssignmentService } from '../ServiceAssignmentService';
import { mendedBy, ViewTransactionService } from '../ViewTransactionService';
import { becomesFinal, isApproved } from './finalStatuses';
import { saysNothingNew } from './ofFinal';
import { NEW_ASSIGNMENT, NEW_ORDER } from './outcomeTables';
import { recordsOfEvent } from './recordsOfEvent';

/** Statuses by which the server says that it has no such record for this user. */
const NO_SUCH_RECORD: readonly number[] = [400, 403, 404];

/**
 * Whether the server already holds what an event is to create, has counted the goods that it tells of, has passed on what it
 * corrects, or has added the sign-offs that it asks for; 'UNCLEAR' when it answers with an error of its own. Rejects without
 * an answer.
 */
export async function hasArrived(creation: StoredEvent): Promise<boolean | 'UNCLEAR'> {
  const readCreated = readerOf(creation);
  try {
    if (isDocumentUpload(creation.ajaxOptions)) return await isFiled(creation);
    // What the server holds may come from the event that this one has replaced, and then lacks the correction.
    if (creation.inheritedPosts > 0) return false;
    if (isReceivedInParts(tableOf(creation))) return await isReceived(creation);
    if (creation.type !== 'CREATE') return false;
    if (CORRECTION.test(creation.url)) return await isCorrected(creation);
    if (SIGN_OFFS.test(creation.url)) return await areSignedOff(creation);
    if (!readCreated || !(await isFirstOfItsRecords(creation))) return false;
    return Boolean((await readCreated())?.PrimaryKey);
  } catch (error) {
    const status = error instanceof RequestError ? error.status : undefined;
    if (!status || status === UNAUTHORIZED) throw error;
    return NO_SUCH_RECORD.includes(status) ? false : 'UNCLEAR';
  }
}

const tableOf = ({ url }: QmEvent): string => url.split('/')[1] ?? '';

/** Whether the line tells of the same receipt: the goods would be counted again. */
async function isReceived(receipt: QmEvent): Promise<boolean> {
  const [line] = rowsIn(receipt) as EntityRecord[];
  const present = await EntityService.getFromServer(tableOf(receipt), keyOf(line) ?? '');
  return Boolean(line?.TransactionDATE) && line?.TransactionDATE === present?.TransactionDATE;
}

const CORRECTION = /\/Correction\?/;
/** Whether what is corrected is refused no more. Corrected once more, the same goods would be counted again. */
async function isCorrected(correction: QmEvent): Promise<boolean> {
  const key = keyOf(rowsIn(correction)[0]) ?? '';
  const table = correction.ajaxOptions.zelk?.whole?.[key] as keyof typeof TableIDs | undefined;
  if (!table) return false;
  const failed = await ViewTransactionService.getORREXRequestIDOfFailedTimeReport(
    TableIDs[table],
    key,
    TransactionStatus.failed.value,
    'ONLY_FROM_NETWORK',
  );
  const refused = failed?.ORREXRequestTableID;
  const own = mendedBy(correction)?.requestId;
  if (!refused || refused === own) return !refused;
  // Another request of the record is refused too. The log has them all, if it has that one.
  const { TransactionList } = await ViewTransactionService.getAllFailed('ONLY_FROM_NETWORK');
  const ids = TransactionList.map(({ ORREXRequestTableID }) => ORREXRequestTableID);
  return ids.includes(refused) && !ids.includes(own);
}

const SIGN_OFFS = /[?&]AppendSignOff=true/;
/** Whether the notes go on below the text with which they were posted: the server has added who has signed. */
async function areSignedOff({ ajaxOptions, openPosts, stoppedBy }: StoredEvent): Promise<boolean> {
  const posted = ajaxOptions.zelk?.posted as EntityRecord | undefined;
  if (!posted || (openPosts === 1 && stoppedBy === 'REFUSED')) return false;
  const present = await EntityService.getFromServer('ServiceRepairNotebook', String(posted.PrimaryKey));
  const [before = '', now = ''] = [posted, present].map((notes) =>
    base64.read(String(notes?.TextData ?? '')),
  );
  return now !== before && now.startsWith(before);
}

/**
 * Reads hours, a cost or a part that the office has worked on since it arrived. One that stands there as it was sent can be
 * posted again, and its transaction then tells what becomes of it.
 */
async function readTouched(table: string, sent: EntityRecord): Promise<EntityRecord | null> {
  const present = await EntityService.getFromServer(table, String(sent.PrimaryKey));
  if (!present) return null;
  // The server fills in what was sent empty.
  const entered = Object.fromEntries(Object.entries(sent).filter(([, value]) => Number(value) !== 0));
  const isBooked = Number(present.ReportedQty ?? 0) !== Number(sent.ReportedQty ?? 0);
  return isBooked || isApproved(table, present) || !saysNothingNew(entered, present) ? present : null;
}

/** The read that finds what the event creates; undefined for a creation that the server takes twice without harm. */
function readerOf(event: QmEvent): (() => Promise<EntityRecord | null>) | undefined {
  const [first] = rowsIn(event) as EntityRecord[];
  if (!first) return undefined;
  const [url, table] = [event.url, tableOf(event)];
  if (becomesFinal(table)) return () => readTouched(table, first);
  const { getWorkOrder, getServiceAssignment } = ServiceAssignmentService;
  if (NEW_ORDER.test(url)) return () => getWorkOrder(String(first.ServiceOrderHeadID));
  return NEW_ASSIGNMENT.test(url) ? () => getServiceAssignment(String(first.PrimaryKey)) : undefined;
}

/** Whether no earlier event can have made the record. Otherwise finding it proves nothing about this one, a correction. */
async function isFirstOfItsRecords(creation: QmEvent): Promise<boolean> {
  await deliverOutcomes();
  const records = await Promise.all((await recordsOfEvent(creation)).map(LocalCache.getEntityUpload));
  return records.every(
    (record) =>
      !record || (record.revision ? record.serverHasIt === 'NO' : record.status !== 'CACHED_SERVICE_REPORT'),
  );
}
