// What a save does with a material, cost, labour or travel line.
import { ServiceLineUtils } from 'tavrin-common/api/ServiceLineUtils';
import {
  isTimeLineType,
  RowLinks,
  ServiceLineStatus,
  ServiceLineTypes,
} from 'tavrin-common/common/constants';
import { signedUse } from 'tavrin-common/common/entities/lineQuantities';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { UuidGenerator } from 'tavrin-common/common/utils/UuidGenerator';
import { awaitedText, isAwaited } from 'tavrin-common/common/validation/awaitedMaterial';
import { hintOfUse, type PartUse, readPartUse } from 'tavrin-common/common/validation/usedQuantity';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { say } from '../../base/dialogs/say';
import { isReturned } from '../../rules/materialLine';
import { extractEntity } from '../../rules/RecordCheck';
import { isMaterialLineType0WithZeroReporting, isMaterialWithZeroReporting } from '../../rules/zeroReporting';
import { isNew, isNewOrCachedNew } from '../OpenRecord';
import { correctedRequest } from './correction';
import { changedColumns, refuse, type Save, type SaveStep, setColumns } from './Save';
import { isCostSyncPoint, isLineSyncPoint } from './syncPoints';

const LINE = 'ServiceLine';
const USED = `${LINE}.UsedQty`;
const TIME_LISTS: readonly unknown[] = [RowLinks.labor, RowLinks.travel];

const amount = ParseUtils.parseFloat;
const lineOf = ({ entities }: Save): EntityRecord => extractEntity(entities, LINE);
/** An empty text counts as 0, a missing value does not. */
const isZero = (value: unknown): boolean => !StringUtils.isNull(value) && Number(value) === 0;
const isTimeSentAtOnce = (line: EntityRecord): boolean =>
  isTimeLineType(ParseUtils.parseInt(line.LineType)) && SettingsStore.getTimeReportsTravelLabor();

/** Gives a new material line the type that its template leaves open. */
function setMaterialType(save: Save): void {
  if (save.record.route.rowLink === RowLinks.material && isZero(lineOf(save).LineType))
    setColumns(save, LINE, { LineType: ServiceLineTypes.Material_LineType_0 });
}

function setFirstStatus(save: Save, loaded: EntityRecord): void {
  const line = lineOf(save);
  if (!isZero(line.LineStatus)) return;
  const isClosed = isTimeSentAtOnce(line) || isMaterialLineType0WithZeroReporting(line, loaded.IsComplete);
  setColumns(save, LINE, { LineStatus: isClosed ? ServiceLineStatus.Closed : ServiceLineStatus.Definite });
}

/** Time is never given back. */
function signReturn(save: Save): void {
  const isReturn = isReturned({ current: save.entities, changes: save.record.changes });
  if (isReturn && !TIME_LISTS.includes(save.record.route.rowLink))
    setColumns(save, LINE, { UsedQty: signedUse(amount(lineOf(save).UsedQty), lineOf(save)) });
}

/** How much was used of the part before the save. */
const partUseIn = ({ record: { row, loaded } }: Save): PartUse =>
  readPartUse(row?.Layout, row?.Content?.FilterRow[0], extractEntity(loaded, LINE));

/** The form fetches the stock beside the line by itself. */
const changesOnlyUse = ({ record }: Save): boolean =>
  changedColumns(record).every((column) => column === USED || column.startsWith('ProductWarehouse.'));

/**
 * Whether the save of a known line is worth it. It is not when it only says that nothing more was used, or goes back, unless
 * that mends what the office has refused.
 */
function isWorthSaving(save: Save): boolean {
  if (correctedRequest(save)?.id) return true;
  const line = lineOf(save);
  const isStillUnused = amount(line.UsedQty) === 0 && !partUseIn(save).last;
  return !ServiceLineUtils.isMaterial(line.LineType) || !isStillUnused || !changesOnlyUse(save);
}

/**
 * Whoever enters the used quantity that stands there and is not booked yet may mean one more, and hears how that is reported.
 * What the office has refused is sent again.
 */
function hintOfRepeatedUse(save: Save): string | undefined {
  const { record } = save;
  const use = partUseIn(save);
  const isRepeated =
    record.row?.Content?.FilterRow.length &&
    Object.hasOwn(record.changes, USED) &&
    signedUse(amount(lineOf(save).UsedQty), lineOf(save)) === use.last;
  return isRepeated &&
    ServiceLineUtils.isMaterial(use.line.LineType) &&
    changesOnlyUse(save) &&
    !correctedRequest(save)?.id
    ? hintOfUse(use)
    : undefined;
}

/**
 * Whether the line takes no entries, since it is still to come. Its form opens all the same once the office has refused
 * something of it. That may have been its deletion, which no save corrects.
 */
const isStillAwaited = (save: Save, loaded: EntityRecord): boolean =>
  save.record.route.rowLink === RowLinks.material &&
  isAwaited(loaded.LineStatus) &&
  changedColumns(save.record).length > 0 &&
  !correctedRequest(save);

/** Gives an address that was typed for a line without one its key, without which no request would carry it. */
export const tieAddress: SaveStep = (save) => {
  const address = save.entities.ServiceLineAddress;
  if (address && !address.PrimaryKey)
    setColumns(save, 'ServiceLineAddress', {
      PrimaryKey: UuidGenerator.generateUUID(),
      ServiceLineID: lineOf(save).PrimaryKey,
    });
  return undefined;
};

export const prepareServiceLine: SaveStep = async (save) => {
  const { record } = save;
  const loaded = extractEntity(record.loaded, LINE);
  if (isStillAwaited(save, loaded)) return refuse(awaitedText(loaded.ProductNo));
  const hint = hintOfRepeatedUse(save);
  if (hint) {
    await say(save.check.labelOf(LINE, 'UsedQty'), hint);
    return 'stopped';
  }
  if (isNewOrCachedNew(record)) {
    setMaterialType(save);
    setFirstStatus(save, loaded);
  } else if (isMaterialWithZeroReporting(lineOf(save), loaded.IsComplete)) {
    setColumns(save, LINE, { LineStatus: ServiceLineStatus.Closed });
  } else if (!isWorthSaving(save)) {
    return 'saved';
  }
  signReturn(save);
  save.isSyncPoint ||= isLineSyncPoint(save.entities) || (isNew(record) && isTimeSentAtOnce(lineOf(save)));
  return undefined;
};

export const prepareCost: SaveStep = (save) => {
  save.isSyncPoint = isCostSyncPoint(save.entities);
  return undefined;
};
