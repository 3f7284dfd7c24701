// What a technician reports on a job: material, costs, labour and travel, as lines or as records of their own.

import { ServiceLineStatus, ServiceLineTypes } from '../../../common/constants';
import { replacedUseOf } from '../../../common/entities/replacedUse';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { EntityRecord } from '../../../common/records/uploads';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { ViewTransactionService } from '../../../services/ViewTransactionService';
import { prepareServiceLineEntities } from '../../lines/sendLine';
import { ServiceAssignmentReportedTimeAPI } from '../../ServiceAssignmentReportedTimeAPI';
import { ServiceLineAPI } from '../../ServiceLineAPI';
import { ServiceMiscCostLineAPI } from '../../ServiceMiscCostLineAPI';
import { type Correction, correctRecord, correctWith, type Kinds, mainRecord, type Sender } from './Kind';

/**
 * Columns pass through this before they are compared, since a number held as text would never be
 * `===` to a constant.
 */
const whole = ParseUtils.parseInt;

/** The status with which a cost, labour or travel line is reported, by its type. */
const REPORTED_AS: Readonly<Record<number, number>> = {
  [ServiceLineTypes.MiscCost]: ServiceLineStatus.Approved,
  [ServiceLineTypes.Labor]: 90,
  [ServiceLineTypes.Travel]: 90,
};
/**
 * Gives just the columns to overwrite, for `saveEntity` to apply. A labour line whose status is at
 * most Definite gets `{ LineStatus: 90 }`; one that is already beyond Definite gets `{}` and so is
 * not set back.
 */
function reportedStatus({ LineType, LineStatus }: EntityRecord): EntityRecord {
  const status = REPORTED_AS[whole(LineType)];
  // A type without an entry in the table gives undefined here, and its line keeps the status it
  // has.
  return status && whole(LineStatus) <= ServiceLineStatus.Definite ? { LineStatus: status } : {};
}
/** Whether the line is a cost that came with the order. Never reported, it is saved as deleted rather than removed. */
const isPlannedCost = (line: EntityRecord): boolean =>
  IsFeatureEnabled('MiscCostReporting') &&
  whole(line.LineType) === ServiceLineTypes.MiscCost &&
  whole(line.TransactionNumber) === 0 &&
  whole(line.ServiceLineNumber) > 0;

const sendLine: Sender = (change) => {
  const line = mainRecord(change);
  // With the feature on, a deleted cost with TransactionNumber 0 and ServiceLineNumber 4 is saved;
  // with ServiceLineNumber 0, or with the feature off, it is removed.
  const isToBeRemoved = whole(line.LineStatus) === ServiceLineStatus.Deleted && !isPlannedCost(line);
  return isToBeRemoved
    ? ServiceLineAPI.entityRemoveInTvrCore(change)
    : ServiceLineAPI.saveEntity(change, reportedStatus);
};

/**
 * The kind given here has to equal the key under which the correction is listed, as it names the
 * failed transactions to edit. Address and text are corrected together with their line.
 */
const line = (kind: string): Correction => ({
  tables: ['ServiceLine', 'ServiceLineAddress', 'ServiceLineText'],
  correct: correctWith((requestId, records, queue, stored) => {
    // Asks whether the column is present, not what it holds, so a used quantity of 0 counts too.
    // The `{}` is needed because `in` throws on undefined when the correction has no ServiceLine
    // record.
    const isUseTold = 'UsedQty' in (records.ServiceLine ?? {});
    return ViewTransactionService.editFailedTransactions(
      requestId,
      kind,
      prepareServiceLineEntities(records),
      { ...queue, replacedUse: isUseTold ? replacedUseOf(stored) : undefined },
    );
  }),
});
/**
 * Unlike `line`, this hands on the records and the queue as they are, and has no use for what was
 * stored.
 */
const cost = (kind: string): Correction => ({
  tables: ['ServiceMiscCostLine'],
  correct: correctWith((requestId, records, queue) =>
    ViewTransactionService.editFailedMiscCostTransactions(requestId, kind, records, queue),
  ),
});

/**
 * A line's status is raised only by way of `sendLine`: `sendingAtOnce` passes the change alone, so
 * `create` calls `saveEntity` without `reportedStatus`.
 */
export const reportedWork: Kinds = {
  ServiceMiscCostLine: {
    // A function, so that the feature is looked up when asked and not once when the module loads.
    isOn: () => IsFeatureEnabled('UseTkw402MiForMiscCost'),
    send: ServiceMiscCostLineAPI.saveEntity,
    corrections: { AddMiscCost: cost('AddMiscCost'), ChangeMiscCost: cost('ChangeMiscCost') },
  },
  ServiceLine: {
    send: sendLine,
    update: ServiceLineAPI.updateEntity,
    create: ServiceLineAPI.saveEntity,
    remove: ServiceLineAPI.entityRemoveInTvrCore,
    corrections: {
      AddMaterial: line('AddMaterial'),
      ChangeMaterial: line('ChangeMaterial'),
      AddLabor: line('AddLabor'),
      AddTravel: line('AddTravel'),
      AddMiscCost: line('AddMiscCost'),
      ChangeMiscCost: line('ChangeMiscCost'),
    },
  },
  ServiceAssignmentReportedTime: {
    send: ServiceAssignmentReportedTimeAPI.saveEntity,
    remove: ServiceAssignmentReportedTimeAPI.entityRemove,
    corrections: {
      AddTimeTransaction: correctRecord('AddTimeTransaction', 'ServiceAssignmentReportedTime'),
      UpdateTimeTransaction: correctRecord('UpdateTimeTransaction', 'ServiceAssignmentReportedTime'),
    },
  },
};
