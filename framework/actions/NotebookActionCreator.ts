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

/** The repair notes of an assignment, and the status of its service report. */
export const NotebookActionCreator = {
  /** Makes an unsaved notebook. `NotebookStore` keeps it beside the text that the technician has written. */
  createNotebook: (textData: string) =>
    announce(
      `${NAME} - createNotebook`,
      NotebookService.create,
      (entityData) => dispatch('CREATE_NOTEBOOK_DONE', { entityData, textData }),
      (error) => dispatch('CREATE_NOTEBOOK_FAILED', { error }),
    ),
  fetchNotebook: (notebookId: string) =>
    announce(
      `${NAME} - fetchNotebook`,
      () => NotebookService.get(notebookId),
      (entityData) => dispatch('FETCH_NOTEBOOK_DONE', { entityData }),
      (error) => dispatch('FETCH_NOTEBOOK_FAILED', { error }),
    ),
  /** Sends a notebook that the server may not know yet. `change` is the record of its assignment. */
  saveNotebook: (notebook: EntityRecord, change: EntityUpload) =>
    announce(
      `${NAME} - saveNotebook`,
      () => send(notebook, change, NotebookService.save),
      (result) => dispatch('SAVE_NOTEBOOK_DONE', { result }),
      (error) => dispatch('SAVE_NOTEBOOK_FAILED', { error }),
    ),
  updateNotebook: (notebook: EntityRecord, change: EntityUpload) =>
    announce(
      `${NAME} - updateNotebook`,
      () => send(notebook, change, NotebookService.update),
      (result) => dispatch('UPDATE_NOTEBOOK_DONE', { result }),
      (error) => dispatch('UPDATE_NOTEBOOK_FAILED', { error }),
    ),
  /** The removal waits behind the notes' saves in the queue of their assignment. */
  removeNotebook: (notebookId: string, assignmentId: string) =>
    announce(
      `${NAME} - removeNotebook`,
      () => remove(notebookId, assignmentId),
      (data) => dispatch('REMOVE_NOTEBOOK_DONE', { data }),
      (error) => dispatch('REMOVE_NOTEBOOK_FAILED', { error }),
    ),

  /** Has the server mark the assignment's service report as printed. */
  updateServiceErrorReportStatus: (assignmentId: string) =>
    announce(
      `${NAME} - updateServiceErrorReportStatus`,
      () => NotebookService.UpdateServiceErrorReportStatus(assignmentId, ServiceReportStatus.Printed),
      () => dispatch('UPDATE_SERVICE_ERROR_REPORT_STATUS_DONE'),
      (error) => dispatch('UPDATE_SERVICE_ERROR_REPORT_STATUS_FAILED', { error }),
    ),
  setAppendSignOffUponCompletion: (appendSignOffUponCompletion: SignOff): void =>
    dispatch('SET_APPEND_SIGN_OFF_UPON_COMPLETION', { appendSignOffUponCompletion }),
};
