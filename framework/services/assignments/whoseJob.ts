// Whose a job is by the server's word: the one answer for queues, agenda and notices.
import { OperationStatus, StatusType } from '../../common/constants';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import type { ListContent } from '../../common/records/lists';
import type { EntityRecord } from '../../common/records/uploads';
import type { ListedJob } from '../../common/storage/ListedJobsLocalStorage';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { environment } from '../../core/environment';
import type { ReadMode } from '../../core/types';
import { zelk } from '../../core/zelk';
import { EntityService } from '../EntityService';
import { isWithoutWord } from '../executor/errorText';
import { FilterListService } from '../FilterListService';
import { startOfToday } from '../filterlists/contentRequest';

const { CancelledNotification, Cancelled, Rejected, ToBeReasigned } = StatusType;
/** The statuses of an element that nobody works on, or that is to be given to somebody else. */
const GIVEN_UP: readonly number[] = [Cancelled, Rejected, ToBeReasigned];

/** A job, and the element through which the technician has had it. */
export type KnownJob = Pick<ListedJob, 'assignmentId' | 'elementId'>;

export type Whose =
  /** The technician's. After a new plan it is so through another element than before. */
  | { readonly is: 'HIS'; readonly elementId: string; readonly status?: unknown }
  /** Still on the technician's list, but called off. */
  | { readonly is: 'CALLED_OFF' }
  /** Somebody else's, withdrawn or deleted. */
  | { readonly is: 'LOST' }
  /** The server was not heard or has failed, or nobody is signed in: whoever can, waits for its word. */
  | { readonly is: 'NOT_KNOWN'; readonly error?: unknown }
  /** The server refuses to say it. */
  | { readonly is: 'UNTOLD'; readonly error: unknown };

/** Gives the elements through which the technician's list has a job; an empty id for each that it doesn't name. */
export type ListedElements = (job: KnownJob) => Promise<readonly string[]>;

/** Asks the technician's list, of which an answer that is no older than `since` counts. It is read once at most. */
export function listedElements(filterGroupId: string, since = environment.now()): ListedElements {
  async function readRows(): Promise<ListContent> {
    const read = (mode: ReadMode) =>
      FilterListService.getContentAsShown(filterGroupId, { P8: startOfToday() }, { mode });
    const kept = await read('ONLY_FROM_CACHE').catch(() => undefined);
    return kept && zelk.askedAtOf(kept) >= since ? kept : read('WAIT_FOR_NETWORK');
  }
  let reading: ReturnType<typeof readRows> | undefined;
  return async ({ assignmentId }) => {
    reading ??= readRows();
    const { Layout, FilterRow } = await reading;
    return FilterRow.filter(({ PrimaryKey }) => isSame(PrimaryKey, assignmentId)).map((row) =>
      String(getValueFromFilterRow(Layout, row, 'ServiceAssignmentElement.ServiceAssignmentElementID') ?? ''),
    );
  };
}

const isSame = (one: unknown, other: unknown): boolean =>
  StringUtils.equalsIgnoreCase(String(one), String(other));
const statusOf = (record: EntityRecord): number => ParseUtils.parseInt(record.Status);

/**
 * Asks the server whose a job is. Where its element is not the technician's, his list has the last word; but that may lag
 * behind, so an element that names somebody else isn't his because a row still has it. Never rejects.
 */
export async function whoseJob(
  job: KnownJob,
  listed: ListedElements,
  mode: ReadMode = 'ONLY_FROM_NETWORK',
): Promise<Whose> {
  const user = UserLocalStorage.getCrmUserId();
  if (!user) return { is: 'NOT_KNOWN' };
  try {
    const [element, operation] = await Promise.all([
      EntityService.get('ServiceAssignmentElement', job.elementId, false, mode),
      EntityService.get('ServiceAssignment', job.assignmentId, false, mode),
    ]);
    if (!operation || statusOf(operation) === OperationStatus.Cancelled) return { is: 'LOST' };
    const isKnown = (id: string): boolean => isSame(id, job.elementId);
    const owner = element?.CRMUserID || undefined;
    const isHis = element && isSame(owner, user) && !GIVEN_UP.includes(statusOf(element));
    const isOthers = owner && !isSame(owner, user);
    const elements = isHis ? [job.elementId] : (await listed(job)).filter((id) => !isOthers || !isKnown(id));
    const [first] = elements;
    if (first === undefined) return { is: 'LOST' };
    const elementId = elements.some((id) => !id || isKnown(id)) ? job.elementId : first; // a list need not name them
    const status = isKnown(elementId) ? element?.Status : undefined;
    return isCalledOff({ element: status, operation: operation.Status })
      ? { is: 'CALLED_OFF' }
      : { is: 'HIS', elementId, status };
  } catch (error) {
    return { is: isWithoutWord(error) ? 'NOT_KNOWN' : 'UNTOLD', error };
  }
}

/** Whether the office has called work off, by its statuses: the technician has still to confirm that, or has done so. */
export const isCalledOff = (status: { readonly element: unknown; readonly operation: unknown }): boolean =>
  [CancelledNotification, Cancelled].some((each) => each === ParseUtils.parseInt(status.element)) ||
  ParseUtils.parseInt(status.operation) === OperationStatus.CancelledNotification;
