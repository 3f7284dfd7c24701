import { ServiceReportStatus, WebApiModes } from '../common/constants';
import { IsFeatureEnabled } from '../common/facts/features';
import type { EntityRecord } from '../common/records/uploads';
import { EntityService, type Removal } from './EntityService';
import { address, type Carrying, queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

const NOTEBOOK = 'ServiceRepairNotebook';
/** Notes are sent in turn with the other changes of their assignment. */
const queueOf = (notebook: EntityRecord): string => String(notebook.ServiceAssignmentID ?? '');

/** The repair notes of an assignment. Writes give the id of their queued event. */
export const NotebookService = {
  create: (): Promise<EntityRecord> => EntityService.newRecord(NOTEBOOK),

  /** `appendsSignOff`: the server adds to the notes who has signed. */
  save: (
    notebook: EntityRecord,
    {
      overwrites = true,
      appendsSignOff = false,
      ...carrying
    }: Carrying & { overwrites?: boolean; appendsSignOff?: boolean } = {},
  ): Promise<string> =>
    EntityService.updateToQM(NOTEBOOK, notebook, {
      queueId: queueOf(notebook),
      mode: WebApiModes.SAVE,
      ...carrying,
      query: {
        ...(overwrites && { Overwrite: true }),
        ...(IsFeatureEnabled('AllowAppendSignOffEventsInRepairNotes') && { AppendSignOff: appendsSignOff }),
      },
    }),
  /**
   * Queues the removal behind the saves in the assignment's queue, so that none of them can bring the notes back. It is
   * no retry: the first change there may be of another record.
   */
  remove: (notebookId: string, assignmentId: string, write: Removal = {}): Promise<string> =>
    EntityService.remove(NOTEBOOK, notebookId, { ...write, queueId: assignmentId, isRetry: false }),

  // This app uses nothing of what follows.
  get: (notebookId: string): Promise<EntityRecord | undefined> => EntityService.get(NOTEBOOK, notebookId),
  update: (notebook: EntityRecord, { carries }: Carrying = {}): Promise<string> =>
    EntityService.updateToQM(NOTEBOOK, notebook, { queueId: queueOf(notebook), carries }),

  /** Sets the status of the assignment's service report. */
  UpdateServiceErrorReportStatus: (
    assignmentId: string,
    status: ServiceReportStatus = ServiceReportStatus.Printed,
  ): Promise<string> =>
    queueWrite(['ServiceAssignment', 'Update', 'ServiceErrorReport', 'Status'], undefined, {
      about: { kind: 'UpdateServiceReportStatus', assignmentId },
      queueId: `${assignmentId}_REPORT_${status}`,
      mode: WebApiModes.UPDATE_WITHOUT_CACHE,
      query: { ServiceAssignmentID: assignmentId, ServiceReportStatus: status },
    }),

  /** Gives what new notes of a kind, such as "ServiceRepair", are called. */
  getDefaultNotebookDescription: (kind: string): Promise<unknown> =>
    WebAPIExecutor.getRequest({ urlResource: address([`${kind}Notebook`, 'DefaultNotebookDescription']) }),
};
