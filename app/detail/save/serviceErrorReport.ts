// The upload of an assignment that the server knows: its service report, or the customer's order number.

import { NotebookActionCreator } from 'tavrin-common/actions/NotebookActionCreator';
import { ServiceAssignmentEntityActionCreator } from 'tavrin-common/actions/ServiceAssignmentEntityActionCreator';
import { ServiceOrderHeadActionCreator } from 'tavrin-common/actions/ServiceOrderHeadActionCreator';
import { sendOtherSaveFirst } from 'tavrin-common/api/upload/sendOtherSaveFirst';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { ServiceReportStatus } from 'tavrin-common/common/constants';
import { UuidGenerator } from 'tavrin-common/common/utils/UuidGenerator';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { extractEntity } from '../../rules/RecordCheck';
import { ASSIGNMENT, changesOrder, isOfOrder, NOTEBOOK, NOTES_TO_SEND } from './assignment';
import { changeOf } from './changeOf';
import { correctedRequest } from './correction';
import { endWith, type Save, type SaveEnd, type SaveStep, setColumns } from './Save';
import { writeRecord } from './writeRecord';

async function uploadOrderNumber({ record, entities }: Save): Promise<SaveEnd> {
  const change = changeOf(record, entities);
  await sendOtherSaveFirst(change);
  const outcome = await ServiceOrderHeadActionCreator.updateOrderHeadEntity(change, record.changes);
  DetailStore.setOrderHeadUpdated(outcome.ok);
  return endWith(record, outcome);
}

/**
 * Sends an order number that was entered together with a report, and leaves the report to the save. They share the job's
 * record and no request carries both, so the one that is sent would mark the other as sent too.
 */
export const orderBesideReport: SaveStep = async (save) => {
  const { record } = save;
  if (record.table !== ASSIGNMENT || correctedRequest(record)?.id) return undefined;
  const changes = Object.entries(record.changes);
  const [order = {}, report = {}] = [true, false].map((wanted) =>
    Object.fromEntries(changes.filter(([column]) => isOfOrder(column) === wanted)),
  );
  if (!Object.keys(order).length || !Object.keys(report).length) return undefined;
  const end = await uploadOrderNumber({
    ...save,
    record: { ...record, changes: order },
    entities: record.loaded,
  });
  save.record = { ...record, changes: report };
  return end === 'saved' ? undefined : end;
};

/** Gives the notes their first notebook. Without the server's template its key is enough. */
async function createNotebook(save: Save, assignmentId: string): Promise<void> {
  const { TextData = null } = extractEntity(save.entities, NOTEBOOK);
  const template = await NotebookActionCreator.createNotebook(String(TextData ?? ''));
  const notebook = template.ok ? template.result : { PrimaryKey: UuidGenerator.generateUUID() };
  setColumns(save, NOTEBOOK, { ...notebook, TextData, ServiceAssignmentID: assignmentId });
  setColumns(save, ASSIGNMENT, { ServiceReportStatus: ServiceReportStatus.Draft });
}

async function uploadReport(save: Save): Promise<SaveEnd> {
  const { record } = save;
  const assignmentId = String(extractEntity(save.entities, ASSIGNMENT).PrimaryKey);
  const { PrimaryKey, TextData } = extractEntity(save.entities, NOTEBOOK);
  // A sync point may have made the notebook since the form was loaded.
  const key = PrimaryKey || (await LocalCache.getEntityUpload(assignmentId))?.entityMap[NOTEBOOK]?.PrimaryKey;
  // Without notes there is nothing to send yet, but the other entries are kept. Notes that were emptied are sent, empty.
  if (key && !TextData && TextData !== '') return writeRecord(save);
  if (key) setColumns(save, NOTEBOOK, { PrimaryKey: key });
  else await createNotebook(save, assignmentId);
  setColumns(save, NOTEBOOK, { Status: NOTES_TO_SEND });

  const change = {
    ...changeOf(record, save.entities),
    childFilterParams: {},
    linkEntityParams: { params: { serviceErrorReportStatus: 'Sent' } },
  };
  await sendOtherSaveFirst(change);
  return endWith(
    record,
    await ServiceAssignmentEntityActionCreator.submitErrorReportAndRepairNote(change, Boolean(key)),
  );
}

export const uploadAssignment = (save: Save): Promise<SaveEnd> =>
  changesOrder(save.record) ? uploadOrderNumber(save) : uploadReport(save);
