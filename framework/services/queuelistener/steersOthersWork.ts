import { assignmentOf, isKeptInRecords, unsentRecordsOf } from '../../common/cache/overtaking';
import type { EntityRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { environment } from '../../core/environment';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { isTaken, steersWork, takenAway } from '../assignments/takenAway';
import { recordRequest } from '../entities/preRead';
import { refusalStatus } from '../executor/errorText';
import { FilterListService } from '../FilterListService';
import { startOfToday } from '../filterlists/contentRequest';
import { WebAPIExecutor } from '../WebAPIExecutor';

/** Whoever has just changed a job has it: the server is asked only about what has waited longer, or is in doubt. */
const SURE_FOR_MS = 60_000;

/**
 * Whether an event would steer work that is somebody else's by now, and its records can wait on. A server that refuses to
 * say whose the work is judges the event itself. Gives 'UNANSWERED' when it says nothing.
 */
export async function steersOthersWork(event: StoredEvent): Promise<boolean | 'UNANSWERED'> {
  const change = (await unsentRecordsOf(event)).find(steersWork);
  if (!change || !(await isKeptInRecords(event))) return false;
  const { createDate } = event;
  const assignmentId = assignmentOf(change);
  const isSure = environment.now() - Date.parse(createDate) < SURE_FOR_MS && !takenAway.has(assignmentId);
  const elementId = String(change.entityMap.ServiceAssignmentElement?.PrimaryKey ?? '');
  if (!isSure && elementId && change.filterGroupId) {
    try {
      const element = await elementSince(elementId, createDate);
      const isGone = element && isTaken(element) && !(await isListed(elementId, change.filterGroupId));
      takenAway[isGone ? 'add' : 'remove'](assignmentId);
    } catch (error) {
      if (refusalStatus(error) === undefined) return 'UNANSWERED';
    }
  }
  return takenAway.has(assignmentId);
}

/** Whether the list from which the technician has taken the work still holds it for him. */
async function isListed(elementId: string, filterGroupId: string): Promise<boolean> {
  const mode = 'WAIT_FOR_NETWORK';
  const list = await FilterListService.getContentAsShown(filterGroupId, { P8: startOfToday() }, { mode });
  const names = ({ Value }: { Value: unknown }) => StringUtils.equalsIgnoreCase(String(Value), elementId);
  return list.FilterRow.some(({ Row }) => Row.some(names));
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
