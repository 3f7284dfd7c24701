import { type OpenRecord, readOpenRecord } from '../OpenRecord';
import { createNewEntities, needsNewEntities } from '../pending/failedTransaction';
import { ASSIGNMENT } from './assignment';
import { correctedRequest } from './correction';
import { beginSave, type Save, type SaveEnd, type StartWork, saveAlone, walk } from './Save';
import { CHECKS, PREPARE } from './saveToCache';
import { uploadAssignment } from './serviceErrorReport';
import { awaitedBy } from './timeReport';
import { sendRecord, writeRecord } from './writeRecord';

function send(save: Save): Promise<SaveEnd> {
  const { record, isUpload } = save;
  if (!isUpload) return writeRecord(save);
  return record.table === ASSIGNMENT && !correctedRequest(save) ? uploadAssignment(save) : sendRecord(save);
}

async function upload(record: OpenRecord, startWork?: StartWork): Promise<SaveEnd | undefined> {
  // The report that a status change waits for is kept, and sent with that change.
  const save = await beginSave(record, startWork, !awaitedBy(record));
  const end = await walk(save, CHECKS);
  if (end) return end;
  if (needsNewEntities(record)) {
    const renewed = (await createNewEntities(record)) && readOpenRecord(record.route, record.view);
    return renewed ? upload(renewed, startWork) : 'stopped';
  }
  return walk(save, [...PREPARE, send]);
}

/** Saves what the screen shows and queues it at once. It asks and tells by itself, and never rejects. */
export const uploadRecord = (record: OpenRecord, startWork?: StartWork): Promise<SaveEnd> =>
  saveAlone(record, () => upload(record, startWork));
