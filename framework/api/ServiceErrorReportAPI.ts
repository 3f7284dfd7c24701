import { LocalCache } from '../common/cache/LocalCache';
import { queueAndMark, type Send } from '../common/cache/queueAndMark';
import { isWaiting } from '../common/cache/recordLife';
import { WebApiModes } from '../common/constants';
import { changedIn, toBeWhole } from '../common/entities/news';
import type { EntityListItem, EntityMap, EntityRecord, EntityUpload } from '../common/records/uploads';
import { ParamLocalStorage } from '../common/storage/ParamLocalStorage';
import { UuidGenerator } from '../common/utils/UuidGenerator';
import { zelk } from '../core/zelk';
import { EntityService } from '../services/EntityService';
import type { Carrying } from '../services/executor/queueWrite';
import { MultipleEntityService } from '../services/MultipleEntityService';
import { NotebookService } from '../services/NotebookService';
import { ServiceAssignmentService } from '../services/ServiceAssignmentService';
import { entityListOf } from './entityLists';
import { requireComplete } from './requireComplete';

const ASSIGNMENT_UPDATE = '/ServiceAssignment/Update';
const REPORT_UPDATE = '/ServiceAssignment/UpdateMultiple/ServiceErrorReport';
const mode = WebApiModes.UPDATE_WITHOUT_CACHE;

/** Which request of a service report has stopped its queue. */
export const FailedRequest = { none: 0, assignment: 1, report: 2 } as const;
export type FailedRequest = (typeof FailedRequest)[keyof typeof FailedRequest];

/** The records of a report. The element stays out: its status on this device may be an old one. */
const prepareServiceAssignmentEntities = (entities: EntityMap): EntityListItem[] =>
  entityListOf(entities, 'ServiceAssignment', 'ServiceRepairNotebook');

/** Sends what was changed in the assignment's own columns, which hold the report. */
export const sendAssignment =
  (values: EntityRecord = {}): Send =>
  (record, write) =>
    EntityService.updateToQM(
      'ServiceAssignment',
      { ...changedIn(record).ServiceAssignment, ...values },
      { ...write, mode },
    );
const sendAssignmentAtSyncPoint = sendAssignment({ ServiceReportSequenceNumber: 0 });

const sendReport =
  (isRetry = false): Send =>
  (record, write) =>
    MultipleEntityService.updateToQM(
      'ServiceAssignment',
      prepareServiceAssignmentEntities(changedIn(record)),
      {
        ...write,
        mode,
        isRetry,
        path: ['ServiceErrorReport'],
      },
    );

/** Sends the repair notes. `appendsSignOff`: the server adds to them who has signed. */
export const sendNotes =
  (appendsSignOff = false): Send =>
  (record, { carries }) => {
    // The sign-offs belong below the notes as the office has them by then.
    const { records, whole } = appendsSignOff
      ? toBeWhole(record)
      : { records: record.entityMap, whole: undefined };
    return NotebookService.save(notebookOf(records), { appendsSignOff, carries, whole });
  };

/** The repair notes with their keys. Notes that were typed into an assignment without a notebook have none yet. */
function notebookOf({ ServiceAssignment, ServiceRepairNotebook: notebook }: EntityMap): EntityRecord {
  return {
    ...notebook,
    PrimaryKey: notebook?.PrimaryKey || UuidGenerator.generateUUID(),
    ServiceAssignmentID: notebook?.ServiceAssignmentID || ServiceAssignment?.PrimaryKey,
  };
}

/** Whether there are notes to send: a text, or the emptying of one that the server has. Notes that are null were never written. */
function hasNotes({ entityMap = {}, knownSince }: EntityUpload): boolean {
  const { ServiceRepairNotebook: notebook } = changedIn({ entityId: '', entityMap, knownSince });
  return Boolean(notebook?.TextData || (notebook?.TextData === '' && notebook.PrimaryKey));
}

/** The change with those keys saved in it, so that notes which are sent again stay one notebook. */
export function withNotebookKeys(change: EntityUpload): EntityUpload {
  const { entityMap } = change;
  if (!entityMap?.ServiceRepairNotebook?.TextData) return change;
  return { ...change, entityMap: { ...entityMap, ServiceRepairNotebook: notebookOf(entityMap) } };
}

async function hasErrorInUpdateServiceReport(queueId: string): Promise<FailedRequest> {
  try {
    if ((await zelk.queue.getSyncStatus(queueId)) !== 'SYNC_ERROR') return FailedRequest.none;
    const [first] = await zelk.queue.getEvents(queueId);
    if (first?.url === ASSIGNMENT_UPDATE) return FailedRequest.assignment;
    return first?.url === REPORT_UPDATE ? FailedRequest.report : FailedRequest.none;
  } catch {
    return FailedRequest.none; // a database that gives no queue takes no request either, and the save says so
  }
}

/** The service error report of an assignment and its repair notes. Each operation saves its change and queues it. */
export const ServiceErrorReportAPI = {
  /** Sends the report of a sync point. */
  submitServiceErrorReport: (change: EntityUpload): Promise<void> =>
    queueAndMark(change, sendAssignmentAtSyncPoint),
  /** Sends the repair notes in the change. `appendsSignOff`: the server adds to them who has signed. */
  saveRepairNotebook: (change: EntityUpload, appendsSignOff = false): Promise<void> =>
    queueAndMark(withNotebookKeys(change), sendNotes(appendsSignOff)),
  /** Sends both as one save, which counts as sent once the notes have arrived too. Notes without a text are left out. */
  submitServiceErrorReportWithNotes(change: EntityUpload, appendsSignOff = false): Promise<void> {
    const notes = hasNotes(change) ? [sendNotes(appendsSignOff)] : [];
    return queueAndMark(withNotebookKeys(change), sendAssignmentAtSyncPoint, ...notes);
  },

  /** Sends the report's records alone. */
  updateServiceReport: (change: EntityUpload): Promise<void> =>
    queueAndMark(withNotebookKeys(change), sendReport()),
  /**
   * Sends the report of the form: the assignment, then the report's records. A resubmission repeats the assignment only
   * if that was refused; each request takes the place of its forerunner that was refused or held up.
   */
  async submitErrorReportAndRepairNote(change: EntityUpload, isResubmit: boolean): Promise<void> {
    const withAssignment =
      !isResubmit ||
      (await hasErrorInUpdateServiceReport(change.queueId || change.entityId)) === FailedRequest.assignment;
    if (!withAssignment) return ServiceErrorReportAPI.updateServiceReport(change);
    await queueAndMark(withNotebookKeys(change), sendAssignment(), sendReport(isResubmit));
  },

  /**
   * Lets the server forget the failed transaction of a service line of the open assignment. Its request carries nothing of
   * the line, so a change that still waits there goes on waiting.
   */
  async ignoreEntityError(change: EntityUpload): Promise<void> {
    requireComplete(change, change.entityName);
    const assignmentId = ParamLocalStorage.getParentKey();
    const forget = (write?: Carrying): Promise<string> =>
      ServiceAssignmentService.emptyTransactionServiceLine(assignmentId, change.entityId, write);
    const stored = await LocalCache.getEntityUpload(change.entityId);
    if (stored && isWaiting(stored)) await forget();
    else await queueAndMark(change, (_, { carries }) => forget({ carries }));
  },

  // This app uses nothing of what follows.
  prepareServiceAssignmentEntities,
  hasErrorInUpdateServiceReport,

  /** Gives up a queue's report requests, but for a report that stands first. Their record then waits again. */
  async removeQueuedUpdateServiceErrorReport(queueId: string): Promise<void> {
    const events = await zelk.queue.getEvents(queueId);
    const given = events.filter(
      ({ url }, place) => url === ASSIGNMENT_UPDATE || (place > 0 && url === REPORT_UPDATE),
    );
    await Promise.allSettled(given.map(({ eventId }) => zelk.queueManager.temporaryDeleteEvent(eventId)));
  },
};
