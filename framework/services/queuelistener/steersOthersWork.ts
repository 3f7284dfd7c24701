import { assignmentOf, isKeptInRecords, unsentRecordsOf } from '../../common/cache/overtaking';
import type { EntityRecord, EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { environment } from '../../core/environment';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { isTaken, steersWork, takenAway } from '../assignments/takenAway';
import { recordRequest } from '../entities/preRead';
import { refusalStatus } from '../executor/errorText';
import { FilterListService } from '../FilterListService';
import { startOfToday } from '../filterlists/contentRequest';
import { WebAPIExecutor } from '../WebAPIExecutor';

/** Whoever has just changed a job has it: the server is asked only about what has waited longer. */
const SURE_FOR_MS = 60_000;

/**
 * Whether an event would steer work that has become somebody else's while it waited, and its records can wait on. A server
 * that refuses to say whose the work is judges the event itself. Gives 'UNANSWERED' when it says nothing.
 */
export async function steersOthersWork(event: StoredEvent): Promise<boolean | 'UNANSWERED'> {
  const change = (await unsentRecordsOf(event)).find(steersWork);
  if (!change || !(await isKeptInRecords(event))) return false;
  const assignmentId = assignmentOf(change);
  if (takenAway.has(assignmentId)) return true;
  if (environment.now() - Date.parse(event.createDate) < SURE_FOR_MS) return false;
  try {
    if (!(await isTakenSince(change, event.createDate))) return false;
  } catch (error) {
    return refusalStatus(error) === undefined && 'UNANSWERED';
  }
  takenAway.add(assignmentId);
  return true;
}

/** Work is gone when its element is somebody else's, and the technician's list lacks it. */
async function isTakenSince(
  { entityMap, filterGroupId }: EntityUploadRecord,
  date: string,
): Promise<boolean> {
  const elementId = String(entityMap.ServiceAssignmentElement?.PrimaryKey ?? '');
  if (!elementId || !filterGroupId || !isTaken((await elementSince(elementId, date)) ?? {})) return false;
  const list = await FilterListService.getContentAsShown(
    filterGroupId,
    { P8: startOfToday() },
    { mode: 'WAIT_FOR_NETWORK' },
  );
  const names = ({ Value }: { Value: unknown }) => StringUtils.equalsIgnoreCase(String(Value), elementId);
  return !list.FilterRow.some(({ Row }) => Row.some(names));
}

/** The element as the server has given it since that date. One answer serves all changes of a job. */
async function elementSince(elementId: string, date: string): Promise<EntityRecord | null> {
  const request = recordRequest('ServiceAssignmentElement', elementId);
  const read = (mode: 'ONLY_FROM_CACHE' | 'WAIT_FOR_NETWORK') =>
    WebAPIExecutor.getRequestWithTimestamp<EntityRecord | null>({
      ...request,
      zelk: { ...request.zelk, mode },
    });
  const kept = await read('ONLY_FROM_CACHE').catch(() => undefined);
  return (kept && kept.timestamp > date ? kept : await read('WAIT_FOR_NETWORK')).body;
}
