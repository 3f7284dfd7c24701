/*
 * Chooses, from the route's facts about a record, which action creator reads or makes it. Without
 * a primary key a record is created, by the table's own entry where that applies and by the
 * general way otherwise. With a key it is read from a transaction, the base data or the usual
 * entities. Separately, the device's own copy can be shown for the usual entities while the server
 * is being waited for.
 */
import type { Outcome } from '../../../actions/announce';
import { BaseDataActionCreator } from '../../../actions/BaseDataActionCreator';
import { EntityActionCreator } from '../../../actions/EntityActionCreator';
import { MaterialActionCreator } from '../../../actions/MaterialActionCreator';
import {
  isCreationMode,
  ServiceAssignmentEntityActionCreator,
} from '../../../actions/ServiceAssignmentEntityActionCreator';
import { ServiceAssignmentReportedTimeActionCreator } from '../../../actions/ServiceAssignmentReportedTimeActionCreator';
import { ServiceLineActionCreator } from '../../../actions/ServiceLineActionCreator';
import { ServiceMiscCostLineActionCreator } from '../../../actions/ServiceMiscCostLineActionCreator';
import { ViewTransactionActionCreator } from '../../../actions/ViewTransactionActionCreator';
import { RowLinks, TableIDs } from '../../../common/constants';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { DialogDefinition } from '../../../common/records/dialogs';
import { StringUtils } from '../../../common/utils/StringUtils';
import { isServerUsable } from '../../../core/net/usableServer';
import type { DetailRecord } from '../detailProps';

type Read = Promise<Outcome<unknown>>;
/** Makes the new record of a table; gives undefined where the usual way applies. */
type Creation = (name: string, record: DetailRecord) => Read | undefined;

/** A key as it comes from a route; null where it stands for none. */
export const keyOrNull = (key: string | null | undefined): string | null =>
  StringUtils.isNullOrEmptyOrNULLString(key) ? null : key;

/**
 * What the fetch returns is not looked at here, so the ok says only that it was called, not that a
 * line has arrived.
 */
async function createMaterialLine({ lineType = '' }: DetailRecord): Read {
  MaterialActionCreator.fetchTransactionEntity(RowLinks.material, 'ServiceLine', lineType);
  return { ok: true, result: undefined };
}

/**
 * The lookup upper-cases the table id of the record, so a key is found only if it is in upper case
 * itself.
 */
const CREATIONS: Readonly<Record<string, Creation>> = {
  [TableIDs.ServiceLine]: (name, record) =>
    record.isFromAddMaterial
      ? createMaterialLine(record)
      : ServiceLineActionCreator.createEntity(record.rowLink ?? '', name),
  // A row link that is no creation link gives undefined, and the assignment is then made the
  // general way.
  [TableIDs.ServiceAssignment]: (name, { rowLink }) =>
    isCreationMode(rowLink) ? ServiceAssignmentEntityActionCreator.createEntity(rowLink, name) : undefined,
  [TableIDs.ServiceAssignmentReportedTime]: (name) =>
    ServiceAssignmentReportedTimeActionCreator.createEntity(name),
  [TableIDs.ServiceMiscCostLine]: (name) =>
    IsFeatureEnabled('UseTkw402MiForMiscCost')
      ? ServiceMiscCostLineActionCreator.createEntity(name)
      : undefined,
};

/**
 * Shows what the device has of the form's record, where that comes from the server and can be waited for. `isLate`: the
 * server has answered, after the form had to go on without it.
 */
export async function showKeptRecord(
  { maintables, subtables }: DialogDefinition,
  { primaryKey, subTablePrimaryKey, isFromTransaction, isFromGeneric }: DetailRecord,
  isLate = false,
): Promise<void> {
  const key = keyOrNull(primaryKey);
  // A new record has nothing kept, and the two other sources are read through creators of their
  // own in `readRecord`. Without a usable server there is no answer to bridge.
  if (!key || isFromTransaction || isFromGeneric || !isServerUsable()) return;
  // The method is taken off its object and called bare, so neither of the two may rely on `this`.
  const show = isLate ? EntityActionCreator.showLateAnswers : EntityActionCreator.showKeptEntity;
  await show(maintables.table, subtables.table, key, keyOrNull(subTablePrimaryKey));
}

/** Reads or creates the record of a form. It arrives in `DetailStore`. */
export function readRecord({ maintables, subtables }: DialogDefinition, record: DetailRecord): Read {
  const [mainTable, subTables] = [maintables.table, subtables.table];
  const primaryKey = keyOrNull(record.primaryKey);
  const subTableKey = keyOrNull(record.subTablePrimaryKey);
  if (!primaryKey) {
    const { name } = mainTable['@attributes'];
    const create = CREATIONS[record.mainTableId?.toUpperCase() ?? ''];
    // The fallback serves two cases: a table with no entry, and an entry that declined by
    // returning undefined. An entry that returns a promise is final, even if its outcome is a
    // failure.
    return create?.(name, record) ?? EntityActionCreator.createEntity(name);
  }
  // Asked before isFromGeneric, so the transaction wins if both are set.
  if (record.isFromTransaction)
    return ViewTransactionActionCreator.fetchTransactionEntity({
      requestId: record.orrexRequestTableId,
      transactionType: String(record.transactionType ?? ''),
      mainTable,
      subTables,
      primaryKey,
      subTableKey,
    });
  return record.isFromGeneric
    ? BaseDataActionCreator.fetchAllEntity({ ...mainTable, primaryKey }, subTables)
    : EntityActionCreator.fetchAllEntity(mainTable, subTables, primaryKey, subTableKey);
}
