import { assignmentOf, isKeptInRecords, unsentRecordsOf } from '../../common/cache/overtaking';
import { StringUtils } from '../../common/utils/StringUtils';
import { environment } from '../../core/environment';
import type { StoredEvent } from '../../core/queue/storedEvent';
import type { ReadMode } from '../../core/types';
import { zelk } from '../../core/zelk';
import { isTaken, steersWork, takenAway } from '../assignments/takenAway';
import { EntityService } from '../EntityService';
import { refusalStatus } from '../executor/errorText';
import { FilterListService } from '../FilterListService';
import { startOfToday } from '../filterlists/contentRequest';

const ELEMENT = 'ServiceAssignmentElement';
/**
 * Whoever has just changed a job has it: the server is asked only about what has waited longer, or is in doubt. Its answer
 * holds as long: a change that it refuses may be sent again much later.
 */
const SURE_FOR_MS = 60_000;

/**
 * Whether an event would steer work that is somebody else's by now, and its records can wait on. A server that refuses to
 * say whose the work is judges the event itself. Gives 'UNANSWERED' when it says nothing.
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
  if (!isSure && elementId && change.filterGroupId) {
    try {
      const isGone =
        !(await isListed(elementId, change.filterGroupId, since)) &&
        isTaken(await answeredSince(since, (mode) => EntityService.get(ELEMENT, elementId, false, mode)));
      takenAway[isGone ? 'add' : 'remove'](assignmentId);
    } catch (error) {
      if (refusalStatus(error) === undefined) return 'UNANSWERED';
    }
  }
  return takenAway.has(assignmentId);
}

/** Whether the list from which the technician has taken the work still holds it for him. */
async function isListed(elementId: string, filterGroupId: string, since: number): Promise<boolean> {
  const { FilterRow } = await answeredSince(since, (mode) =>
    FilterListService.getContentAsShown(filterGroupId, { P8: startOfToday() }, { mode }),
  );
  const names = ({ Value }: { Value: unknown }) => StringUtils.equalsIgnoreCase(String(Value), elementId);
  return FilterRow.some(({ Row }) => Row.some(names));
}

/** Gives what the server has answered since then, or else asks it: one answer serves all that has waited. */
async function answeredSince<T extends object | undefined>(
  time: number,
  read: (mode: ReadMode) => Promise<T>,
): Promise<T> {
  const kept = await read('ONLY_FROM_CACHE').catch(() => undefined);
  return kept && zelk.askedAtOf(kept) > time ? kept : read('WAIT_FOR_NETWORK');
}
