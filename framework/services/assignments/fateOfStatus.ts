import { assignmentOf } from '../../common/cache/jobOf';
import { StatusType } from '../../common/constants';
import { features } from '../../common/facts/features';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import type { ReadMode } from '../../core/types';
import { DayFactsStore } from '../../stores/DayFactsStore';
import { isCompletedByOffice, takenAway } from './takenAway';
import { type ListedElements, whoseJob } from './whoseJob';

/** What the office has done to the work of a status that can never reach it. */
export type Forgotten = 'completed' | 'planned anew';
/**
 * What becomes of a change that steers work and is not sent yet: it may go; the server doesn't say; it waits, as the work is
 * somebody else's or called off, and the technician is asked; or it is forgotten.
 */
export type Fate = 'SEND' | 'ASK_LATER' | 'KEEP' | Forgotten;

/** Asks the server what becomes of such a change. One that refuses to say how the work stands judges the change itself. */
export async function fateOfStatus(
  change: EntityUploadRecord,
  listed: ListedElements,
  mode?: ReadMode,
): Promise<Fate> {
  const assignmentId = assignmentOf(change);
  const { PrimaryKey, Status } = change.entityMap.ServiceAssignmentElement ?? {};
  const elementId = String(PrimaryKey ?? '');
  const whose = elementId && (await whoseJob({ assignmentId, elementId }, listed, mode));
  if (!whose || whose.is === 'UNTOLD') return takenAway.has(assignmentId) ? 'KEEP' : 'SEND';
  if (whose.is === 'NOT_KNOWN') return 'ASK_LATER';
  if (whose.is !== 'HIS') return 'KEEP';
  if (!StringUtils.equalsIgnoreCase(whose.elementId, elementId)) return 'planned anew';
  // A queue asks at the start, before the features say whether the office's word completes the work.
  const isTooEarly = !features.list.length && !DayFactsStore.isAnswered('features');
  if (isTooEarly && Number(whose.status) === StatusType.WorkApprovedByCustomer) return 'ASK_LATER';
  return isCompletedByOffice(whose.status) && !isCompletedByOffice(Status ?? whose.status)
    ? 'completed'
    : 'SEND';
}

/** What the office has done, where a queue has found that the change is to be forgotten. */
export function forgottenAs({ linkEntityParams: { fate } }: EntityUploadRecord): Forgotten | undefined {
  return fate === 'completed' || fate === 'planned anew' ? fate : undefined;
}
