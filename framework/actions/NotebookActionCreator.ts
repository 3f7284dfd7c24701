import { LocalCache } from '../common/cache/LocalCache';
import { queueAndMark } from '../common/cache/queueAndMark';
import { ServiceReportStatus } from '../common/constants';
import type { ActionData } from '../common/dispatch/ActionData';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { mergeEntityMaps } from '../common/entities/entityMaps';
import type { EntityRecord, EntityUpload } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import type { Carrying } from '../services/executor/queueWrite';
import { NotebookService } from '../services/NotebookService';
import { announce } from './announce';

const NAME = 'NotebookActionCreator';

type SignOff = ActionData['SET_APPEND_SIGN_OFF_UPON_COMPLETION']['appendSignOffUponCompletion'];

/** Saves the notebook within the change, queues it, and gives it as it is stored. */
async function send(
  notebook: EntityRecord,
  change: EntityUpload,
  request: (notebook: EntityRecord, write: Carrying) => Promise<string>,
): Promise<EntityRecord> {
  let stored = notebook;
  const entityMap = mergeEntityMaps(change.entityMap, { ServiceRepairNotebook: notebook });
  await queueAndMark({ ...change, entityMap }, (record, { carries }) => {
    stored = record.entityMap.ServiceRepairNotebook ?? notebook;
    return request(stored, { carries });
  });
  return stored;
}

/** Queues the removal, and takes the notes out of the assignment's record: its next report would bring them back. */
async function remove(notebookId: string, assignmentId: string): Promise<string> {
  const eventId = await NotebookService.remove(notebookId, assignmentId);
  const kept = (await LocalCache.getEntityUpload(assignmentId))?.entityMap.ServiceRepairNotebook;
  if (kept && StringUtils.equalsIgnoreCase(String(kept.PrimaryKey), notebookId)) {
    const ServiceRepairNotebook = { PrimaryKey: null, TextData: null };
    await LocalCache.amendEntityUpload({ entityId: assignmentId, entityMap: { ServiceRepairNotebook } });
  }
  return eventId;
}

/** The actions that tell the stores how the work on a notebook has ended. */
const outcomes = {
  createNotebookDone: (entityData: EntityRecord, textData: string): void =>
    dispatch('CREATE_NOTEBOOK_DONE', { entityData, textData }),
  createNotebookFailed: (error: unknown): void => dispatch('CREATE_NOTEBOOK_FAILED', { error }),
  fetchNotebookDone: (entityData: EntityRecord): void => dispatch('FETCH_NOTEBOOK_DONE', { entityData }),
  fetchNotebookFailed: (error: unknown): void => dispatch('FETCH_NOTEBOOK_FAILED', { error }),
  saveNotebookDone: (result: EntityRecord): void => dispatch('SAVE_NOTEBOOK_DONE', { result }),
  saveNotebookFailed: (error: unknown): void => dispatch('SAVE_NOTEBOOK_FAILED', { error }),
  updateNotebookDone: (result: EntityRecord): void => dispatch('UPDATE_NOTEBOOK_DONE', { result }),
  updateNotebookFailed: (error: unknown): void => dispatch('UPDATE_NOTEBOOK_FAILED', { error }),
  notebookRemoveSuccess: (data: string): void => dispatch('REMOVE_NOTEBOOK_DONE', { data }),
  notebookRemoveFailed: (error: unknown): void => dispatch('REMOVE_NOTEBOOK_FAILED', { error }),
  UpdateServiceErrorReportStatusDone: (): void => dispatch('UPDATE_SERVICE_ERROR_REPORT_STATUS_DONE'),
  UpdateServiceErrorReportStatusFailed: (error: unknown): void =>
    dispatch('UPDATE_SERVICE_ERROR_REPORT_STATUS_FAILED', { error }),
};

/** The repair notes of an assignment, and the status of its service report. */
export const NotebookActionCreator = {
  // This app uses nothing of what follows.
  ...outcomes,

  /** Makes an unsaved notebook. `NotebookStore` keeps it beside the text that the technician has written. */
  createNotebook: (textData: string) =>
    announce(
      `${NAME} - createNotebook`,
      NotebookService.create,
      (entityData) => outcomes.createNotebookDone(entityData, textData),
      outcomes.createNotebookFailed,
    ),
  setAppendSignOffUponCompletion: (appendSignOffUponCompletion: SignOff): void =>
    dispatch('SET_APPEND_SIGN_OFF_UPON_COMPLETION', { appendSignOffUponCompletion }),
  fetchNotebook: (notebookId: string) =>
    announce(
      `${NAME} - fetchNotebook`,
      async () => (await NotebookService.get(notebookId)) ?? {},
      outcomes.fetchNotebookDone,
      outcomes.fetchNotebookFailed,
    ),
  /** Sends a notebook that the server may not know yet. `change` is the record of its assignment. */
  saveNotebook: (notebook: EntityRecord, change: EntityUpload) =>
    announce(
      `${NAME} - saveNotebook`,
      () => send(notebook, change, NotebookService.save),
      outcomes.saveNotebookDone,
      outcomes.saveNotebookFailed,
    ),
  updateNotebook: (notebook: EntityRecord, change: EntityUpload) =>
    announce(
      `${NAME} - updateNotebook`,
      () => send(notebook, change, NotebookService.update),
      outcomes.updateNotebookDone,
      outcomes.updateNotebookFailed,
    ),
  /** The removal waits behind the notes' saves in the queue of their assignment. */
  removeNotebook: (notebookId: string, assignmentId: string) =>
    announce(
      `${NAME} - removeNotebook`,
      () => remove(notebookId, assignmentId),
      outcomes.notebookRemoveSuccess,
      outcomes.notebookRemoveFailed,
    ),

  /** Has the server mark the assignment's service report as printed. */
  updateServiceErrorReportStatus: (assignmentId: string) =>
    announce(
      `${NAME} - updateServiceErrorReportStatus`,
      () => NotebookService.UpdateServiceErrorReportStatus(assignmentId, ServiceReportStatus.Printed),
      outcomes.UpdateServiceErrorReportStatusDone,
      outcomes.UpdateServiceErrorReportStatusFailed,
    ),
};
