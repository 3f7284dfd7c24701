// Meter readings, and the values of inspection tasks.

import { assignmentOf } from '../../../common/cache/jobOf';
import { DateUtils } from '../../../common/dates/DateUtils';
import { mergeEntityMaps } from '../../../common/entities/entityMaps';
import type { EntityRecord, EntityUpload } from '../../../common/records/uploads';
import { ViewTransactionService } from '../../../services/ViewTransactionService';
import { ViewTransactionStore } from '../../../stores/ViewTransactionStore';
import { EntityAPI } from '../../EntityAPI';
import { MeterAPI } from '../../MeterAPI';
import {
  type Correction,
  correctRecord,
  correctWith,
  type Kind,
  type Kinds,
  mainRecord,
  type Sender,
} from './Kind';

/**
 * An upload may come without filter parameters, and assignmentOf then gets an empty object.
 */
const jobOf = ({ childFilterParams = {} }: EntityUpload): string => assignmentOf({ childFilterParams });

/**
 * Serves both requests for a reading on a job. The stored record need not name the job itself, so
 * it is looked for in three places.
 */
const correctionOnJob: Correction = {
  tables: ['EquipmentMeter'],
  correct: correctWith((requestId, { EquipmentMeter }, queue, stored) => {
    const row = ViewTransactionStore.getSelectedTransactionRow();
    // The selected row counts only if it belongs to this request; otherwise the reading could end
    // up on the job of another row.
    const ofRow = row.ORREXRequestTableID === requestId ? row.ServiceAssignmentID : undefined;
    const meter: EntityRecord = stored.entityMap.EquipmentMeter ?? {};
    // The row comes first, then the reading, then the filter parameters. `||` also passes over an
    // empty text, which `??` would keep.
    const assignmentId = String(ofRow || meter.ServiceAssignmentID || assignmentOf(stored));
    return ViewTransactionService.editFailedAssignmentMeterTransaction(
      assignmentId,
      requestId,
      EquipmentMeter,
      queue,
    );
  }),
};

/**
 * A reading that waited is sent as a first try, and an update sent at once as a retry. There is no
 * `create`, so a new reading waits for a sync point.
 */
const meter = (send: (change: EntityUpload, isRetry: boolean) => Promise<void>): Kind => ({
  send: (change) => send(change, false),
  update: (change) => send(change, true),
});

/**
 * Gives an inspection value without a ReportingDATE today's date when it is sent. A date that is
 * there is kept, and the dated map goes into a copy of the change.
 */
const sendInspection: Sender = (change) => {
  // Keyed by the entity's name, so that the merge puts the date into the main record.
  const today = { [change.entityName]: { ReportingDATE: DateUtils.todayToEpochTime() } };
  const entityMap = mainRecord(change).ReportingDATE
    ? change.entityMap
    : mergeEntityMaps(change.entityMap, today);
  return EntityAPI.updateInspectionEntityOnly({ ...change, entityMap });
};

export const readings: Kinds = {
  AssignmentMeter: {
    ...meter((change, isRetry) => MeterAPI.updateAssignmentMeterEntity(jobOf(change), change, isRetry)),
    corrections: { AddMeterReading: correctionOnJob, UpdateAssignmentMeter: correctionOnJob },
  },
  EquipmentMeter: {
    ...meter(MeterAPI.updateEquipmentMeterEntity),
    corrections: {
      UpdateEquipmentMeter: correctRecord('UpdateEquipmentMeterReading', 'EquipmentMeter'),
    },
  },
  AsBuiltStructureMeters: meter((change, isRetry) =>
    MeterAPI.updateAsBuiltMeterEntity(jobOf(change), change, isRetry),
  ),
  ServiceAssignmentElementValue: {
    send: sendInspection,
    // Passes the change on as it is: the date is filled in only on the way through sendInspection.
    update: (change) => EntityAPI.updateInspectionEntityOnly(change, true),
    corrections: { ChangeInspection: correctRecord('ChangeInspection', 'ServiceAssignmentElementValue') },
  },
};
