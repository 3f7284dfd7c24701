// The upload of an assignment that the server knows: its service report, or the customer's order number.

import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { sendingAtOnce } from 'tavrin-common/api/upload/senders';
import { sendOtherSaveFirst } from 'tavrin-common/api/upload/sendOtherSaveFirst';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { ServiceReportStatus } from 'tavrin-common/common/constants';
import { convertMapToEntityAll, mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import { NotebookService } from 'tavrin-common/services/NotebookService';
import { QmListenerService } from 'tavrin-common/services/QmListenerService';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { extractEntity } from '../../rules/RecordCheck';
import { isBegun } from '../../status/checks/serviceReport';
import { isBatch } from '../batchTab';
import type { OpenRecord } from '../OpenRecord';
import { ASSIGNMENT, changesOrder, isOfOrder, NOTEBOOK, NOTES_TO_SEND } from './assignment';
import { changeOf } from './changeOf';
import { correctedRequest } from './correction';
import { WORK_DONE } from './edits';
import { changedColumns, endWith, type Save, type SaveEnd, type SaveStep, setColumns } from './Save';
import { writeRecord } from './writeRecord';

/**
 * Sends the job's own record by the request of its kind, after what waits there for another. `isNew`: the server has no
 * report yet.
 */
async function send(save: Save, isNew = false): Promise<SaveEnd> {
  const change = changeOf(save.record, save.entities);
  await sendOtherSaveFirst(change);
  const sending = sendingAtOnce(change, isNew);
  return sending ? endWith(save.record, await EntityActionCreator.sendEntity(sending)) : writeRecord(save);
}

/** Whether something was entered. The proposed time of the work is an entry only in a report that was begun before. */
function hasEntries({ loaded, changes }: OpenRecord): boolean {
  const isProposed = !Object.hasOwn(DetailStore.getTypedValues(), WORK_DONE);
  return changedColumns({ loaded, changes }).some(
    (column) => column !== WORK_DONE || !isProposed || isBegun(loaded),
  );
}

/**
 * Ends the save of an assignment in which nothing differs from what is stored: it would file a service report. What the server
 * has refused of it leaves again: that has stopped its queue, or the one of its new order.
 */
export const unchangedAssignment: SaveStep = async (save) => {
  const { table, route } = save.record;
  if (table !== ASSIGNMENT || !route.primaryKey || route.isFromTransaction || isBatch(route))
    return undefined;
  if (hasEntries(save.record) || correctedRequest(save)) return undefined;
  const stored = await LocalCache.getEntityUpload(route.primaryKey);
  for (const queueId of [stored?.parentQueueId, stored?.entityId])
    if (queueId) await QmListenerService.retryQueue(queueId);
  return 'saved';
};

async function uploadOrderNumber(save: Save): Promise<SaveEnd> {
  const end = await send(save);
  DetailStore.setOrderHeadUpdated(end === 'saved');
  return end;
}

/**
 * Sends an order number that was entered together with a report, and leaves the report to the save. They share the job's
 * record and no request carries both, so the one that is sent would mark the other as sent too.
 */
export const orderBesideReport: SaveStep = async (save) => {
  const { record } = save;
  if (correctedRequest(save)?.id) return undefined;
  const changes = Object.entries(record.changes);
  const [order = {}, report = {}] = [true, false].map((wanted) =>
    Object.fromEntries(changes.filter(([column]) => isOfOrder(record, column) === wanted)),
  );
  if (!Object.keys(order).length || !Object.keys(report).length) return undefined;
  const end = await uploadOrderNumber({
    ...save,
    record: { ...record, changes: order },
    entities: mergeEntityMaps(record.loaded, convertMapToEntityAll(order)),
  });
  save.record = { ...record, changes: report };
  return end === 'saved' ? undefined : end;
};

/** Gives the notes their first notebook. */
async function createNotebook(save: Save, assignmentId: string): Promise<void> {
  const { TextData = null } = extractEntity(save.entities, NOTEBOOK);
  const notebook = await NotebookService.create();
  setColumns(save, NOTEBOOK, { ...notebook, TextData, ServiceAssignmentID: assignmentId });
  setColumns(save, ASSIGNMENT, { ServiceReportStatus: ServiceReportStatus.Draft });
}

async function uploadReport(save: Save): Promise<SaveEnd> {
  const assignmentId = String(extractEntity(save.entities, ASSIGNMENT).PrimaryKey);
  const { PrimaryKey, TextData } = extractEntity(save.entities, NOTEBOOK);
  // A sync point may have made the notebook since the form was loaded.
  const key = PrimaryKey || (await LocalCache.getEntityUpload(assignmentId))?.entityMap[NOTEBOOK]?.PrimaryKey;
  // Without notes there is nothing to send yet, but the other entries are kept. Notes that were emptied are sent, empty.
  if (key && !TextData && TextData !== '') return writeRecord(save);
  if (key) setColumns(save, NOTEBOOK, { PrimaryKey: key });
  else await createNotebook(save, assignmentId);
  setColumns(save, NOTEBOOK, { Status: NOTES_TO_SEND });
  return send(save, !key);
}

export const uploadAssignment = (save: Save): Promise<SaveEnd> =>
  changesOrder(save.record) ? uploadOrderNumber(save) : uploadReport(save);
