import { AsBuiltRemoveInstallActionCreator } from 'tavrin-common/actions/AsBuiltRemoveInstallActionCreator';
import type { Outcome } from 'tavrin-common/actions/announce';
import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { MeterActionCreator } from 'tavrin-common/actions/MeterActionCreator';
import { ServiceLineActionCreator } from 'tavrin-common/actions/ServiceLineActionCreator';
import { RowLinks } from 'tavrin-common/common/constants';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { stamped } from '../../rules/cacheRecord';
import { isNewOrCachedNew, type OpenRecord, readOpenRecord } from '../OpenRecord';
import { createNewEntities, needsNewEntities } from '../pending/failedTransaction';
import { ASSIGNMENT } from './assignment';
import { changeOf } from './changeOf';
import { correctedRequest, correctTransaction } from './correction';
import { INSPECTION } from './inspectionList';
import { keepMeterRow } from './meterReading';
import { OPPORTUNITY } from './opportunity';
import { beginSave, endWith, type Save, type SaveEnd, type StartWork, saveAlone, walk } from './Save';
import { CHECKS, PREPARE } from './saveToCache';
import { uploadAssignment } from './serviceErrorReport';
import { saveServiceLine } from './serviceLine';
import { awaitedBy } from './timeReport';
import { writeRecord } from './writeRecord';

type Send = (save: Save) => Promise<SaveEnd | undefined>;

/** Sends the record's change with that request. */
const by =
  (request: (change: EntityUpload) => Promise<Outcome>): Send =>
  async ({ record, entities }) => {
    const outcome = await request(changeOf(record, entities));
    if (outcome.ok) await keepMeterRow(record);
    return endWith(record, outcome);
  };

const newOpportunity: Send = by((change) =>
  EntityActionCreator.saveEntityMainOnly(stamped(change), {
    isSave: true,
    isResponsible: true,
  }),
);

/** How a record is sent that the server knows: by its table, else by its row link. */
const UPDATES: Readonly<Record<string, Send>> = {
  ServiceLine: by(ServiceLineActionCreator.updateEntity),
  [INSPECTION]: by((change) => EntityActionCreator.updateInspectionEntityOnly(change, true)),
  [ASSIGNMENT]: uploadAssignment,
};
const READINGS: Readonly<Record<string, Send>> = {
  [RowLinks.assignmentMeterReading]: by((change) =>
    MeterActionCreator.updateAssignmentMeterEntity(ParamLocalStorage.getParentKey(), change),
  ),
  [RowLinks.equipmentMeterReading]: by(MeterActionCreator.updateEquipmentMeterEntity),
  [RowLinks.asBuiltMeterReading]: by((change) =>
    MeterActionCreator.updateAsBuiltMeterEntity(ParamLocalStorage.getParentKey(), change),
  ),
};
const anyUpdate = by((change) => EntityActionCreator.updateEntityMainOnly(change));

/** How a new record is sent. One of any other table is kept for the next sync point. */
const CREATIONS: Readonly<Record<string, Send>> = {
  ServiceLine: saveServiceLine,
  [ASSIGNMENT]: uploadAssignment,
  [OPPORTUNITY]: newOpportunity,
  AsBuiltRemoveInstall: by(AsBuiltRemoveInstallActionCreator.saveAsBuiltRemoveInstall),
};

function senderOf(record: OpenRecord): Send {
  const { table, route } = record;
  const request = correctedRequest(record);
  if (request) return (save) => correctTransaction(save, request);
  if (isNewOrCachedNew(record)) return CREATIONS[table] ?? writeRecord;
  return UPDATES[table] ?? READINGS[route.rowLink ?? ''] ?? anyUpdate;
}

async function upload(record: OpenRecord, startWork: StartWork): Promise<SaveEnd | undefined> {
  // The report that a status change waits for is kept, and sent with that change.
  const save = await beginSave(record, startWork, !awaitedBy(record));
  const end = await walk(save, CHECKS);
  if (end) return end;
  if (needsNewEntities(record)) {
    const renewed = (await createNewEntities(record)) && readOpenRecord(record.route, record.view);
    return renewed ? upload(renewed, startWork) : 'stopped';
  }
  return walk(save, [
    ...PREPARE,
    (prepared) => (prepared.isUpload ? senderOf(prepared.record) : writeRecord)(prepared),
  ]);
}

/** Saves what the screen shows and queues it at once. It asks and tells by itself, and never rejects. */
export const uploadRecord = (record: OpenRecord, startWork: StartWork): Promise<SaveEnd> =>
  saveAlone(record, () => upload(record, startWork));
