import { WebApiModes } from '../common/constants';
import { hasStopped } from '../core/queue/storedEvent';
import type { QmEvent } from '../core/types';
import { zelk } from '../core/zelk';
import { type Carrying, queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

const queueOfReplaced = (workId: string): string => `${workId}_CANCEL`;
/** Whether an event cancels the requests of work that the back office has cancelled, closed or replaced. */
export const isOfReplacedWork = ({ queueId, url }: Pick<QmEvent, 'queueId' | 'url'>): boolean =>
  queueId.endsWith(queueOfReplaced('')) && url.startsWith('/Transaction/Cancel?');
/** The assignment or element whose requests such an event cancels. */
export const replacedWorkOf = ({ queueId }: Pick<QmEvent, 'queueId'>): string =>
  queueId.slice(0, -queueOfReplaced('').length);

const cancel = (
  queueId: string,
  query: Readonly<Record<string, string>>,
  {
    carries,
    kind = 'CancelTransaction',
    assignmentId = query.ServiceAssignmentID,
  }: Carrying & { kind?: 'CancelTransaction' | 'ConfirmReplaced'; assignmentId?: string | null } = {},
): Promise<string> =>
  queueWrite(['Transaction', 'Cancel'], undefined, {
    about: { kind, assignmentId },
    queueId,
    mode: WebApiModes.UPDATE_WITHOUT_CACHE,
    query,
    carries,
  });

/** Takes back what the server has not passed on yet. Queued; gives the id of the event. */
export const CancelTransactionService = {
  /** Cancels the requests of an assignment and of all that belongs to it. */
  cancelServiceAssignmentTransactions: (
    assignmentId: string,
    queueId: string,
    carrying?: Carrying,
  ): Promise<string> => cancel(queueId, { ServiceAssignmentID: assignmentId }, carrying),
  /**
   * Cancels the requests of work that the back office has cancelled or replaced by a new version: of the whole
   * assignment, or of one of its elements.
   * Afterwards the work counts as known to be gone or new.
   */
  cancelReplacedWork: (
    assignmentId: string,
    { elementId, hasNewVersion = false }: { elementId?: string; hasNewVersion?: boolean } = {},
  ): Promise<string> =>
    cancel(
      queueOfReplaced(elementId ?? assignmentId),
      {
        ServiceAssignmentID: assignmentId,
        ...(elementId && { ServiceAssignmentElementID: elementId }),
        ...(hasNewVersion && { NewVersion: 'true' }),
      },
      { kind: 'ConfirmReplaced' },
    ),
  /** Whether that request for an assignment or an element is still on the device. */
  isCancellingReplacedWork: async (workId: string): Promise<boolean> =>
    (await zelk.queue.getEvents(queueOfReplaced(workId))).length > 0,
  /** Whether the server will hear that the technician knows that work was called off. One that has stopped may never arrive. */
  async isConfirmingCallOff(workId: string): Promise<boolean> {
    const events = await zelk.queue.getEvents(queueOfReplaced(workId));
    return !hasStopped(events) && events.some(({ url }) => !url.includes('NewVersion='));
  },
  /** Cancels one request, and the others of its record. */
  cancelTransaction: (
    transactionId: string,
    primaryKey: string,
    assignmentId?: string | null,
  ): Promise<string> =>
    cancel(primaryKey, { TransactionID: transactionId, PrimaryKey: primaryKey }, { assignmentId }),
  /** Finds the failed request of a record; the list is empty when there is none. */
  getTransactionDetails: (primaryKey: string): Promise<readonly { Id: string }[]> =>
    WebAPIExecutor.getList({ urlResource: '/Transaction/GetDetails', data: { PrimaryKey: primaryKey } }),
};
