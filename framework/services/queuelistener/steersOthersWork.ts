import { assignmentOf, isKeptInRecords, unsentRecordsOf } from '../../common/cache/overtaking';
import type { EntityRecord, EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { environment } from '../../core/environment';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { ReadMode } from '../../core/types';
import { zelk } from '../../core/zelk';
import { isCalledOff, isCompletedByOffice, isTaken, steersWork, takenAway } from '../assignments/takenAway';
import { EntityService } from '../EntityService';
import { refusalStatus } from '../executor/errorText';
import { FilterListService } from '../FilterListService';
import { startOfToday } from '../filterlists/contentRequest';

const ELEMENT = 'ServiceAssignmentElement';
/** Whoever has just changed a job has it, unless it was called off unseen. The server's list holds as long. */
const SURE_FOR_MS = 60_000;

/** Whether the change would give work that the office has completed another status. */
const opensAgain = ({ entityMap }: EntityUploadRecord, element: EntityRecord | undefined): boolean =>
  isCompletedByOffice(element?.Status) && !isCompletedByOffice(entityMap[ELEMENT]?.Status ?? element?.Status);

/**
 * Whether an event would steer work that is somebody else's by now, or that the office has called off or completed, and its
 * records can wait on. A server that refuses to say how the work stands judges the event itself. Gives 'UNANSWERED' when it
 * says nothing.
 */
export async function steersOthersWork(event: StoredEvent): Promise<boolean | 'UNANSWERED'> {
  const change = (await unsentRecordsOf(event)).find(steersWork);
  if (!change || !(await isKeptInRecords(event))) return false;
  const assignmentId = assignmentOf(change);
  const madeAt = Date.parse(event.createDate);
  const sureSince = environment.now() - SURE_FOR_MS;
  const isSure = madeAt > sureSince && !takenAway.has(assignmentId);
  const since = Math.max(madeAt, sureSince);
  const elementId = String(change.entityMap.ServiceAssignmentElement?.PrimaryKey ?? '');
  if (elementId && change.filterGroupId) {
    try {
      const element = await EntityService.get(ELEMENT, elementId, false, 'WAIT_FOR_NETWORK');
      if (opensAgain(change, element)) return true;
      const isGone =
        isCalledOff(element?.Status) ||
        (!isSure && isTaken(element) && !(await isListed(elementId, change.filterGroupId, since)));
      takenAway[isGone ? 'add' : 'remove'](assignmentId);
    } catch (error) {
      if (refusalStatus(error) === undefined) return 'UNANSWERED';
    }
  }
  return takenAway.has(assignmentId);
}

/** Whether the list from which the technician has taken the work held it for him since then. One answer serves all. */
async function isListed(elementId: string, filterGroupId: string, since: number): Promise<boolean> {
  const read = (mode: ReadMode) =>
    FilterListService.getContentAsShown(filterGroupId, { P8: startOfToday() }, { mode });
  const kept = await read('ONLY_FROM_CACHE').catch(() => undefined);
  const { FilterRow } = kept && zelk.askedAtOf(kept) > since ? kept : await read('WAIT_FOR_NETWORK');
  const names = ({ Value }: { Value: unknown }) => StringUtils.equalsIgnoreCase(String(Value), elementId);
  return FilterRow.some(({ Row }) => Row.some(names));
}
