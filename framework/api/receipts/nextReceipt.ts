// How the form of a line begins when more goods have come. The office adds each receipt to those before it.
import { isFailedStatus } from '../../common/constants/syncStatuses';
import { arrivalOf, isReceivedInParts } from '../../common/entities/receipt';
import { distributionLinesIsForEdit } from '../../common/validation/openOrder';
import { expectedQuantity } from '../../common/validation/submitRules';
import type { ReadMode } from '../../core/types';
import type { LoadedEntity } from '../EntityAPI';
import { lastReport } from './lastReport';
import { refusedOf, withRefusedReceipt } from './refusedReceipt';

/** What the office tells of goods that are still to come has the time of those that have. Of a closed order it is left to be read. */
function withoutEarlierTime(arrival: string, loaded: LoadedEntity): LoadedEntity {
  const { Entity, CacheStatus } = loaded;
  const line = Entity[arrival];
  if (!line?.TransactionDATE || CacheStatus || !distributionLinesIsForEdit(Entity)) return loaded;
  return { ...loaded, Entity: { ...Entity, [arrival]: { ...line, TransactionDATE: null } } };
}

/** The line without the quantity and the time of a receipt that is not the next one. */
function withoutReceipt(table: string, loaded: LoadedEntity): LoadedEntity {
  const line = { ...loaded.Entity[table], ReportQuantity: 0, TransactionDATE: null };
  return { ...loaded, Entity: { ...loaded.Entity, [table]: line } };
}

/**
 * The line as its form begins with it. The next receipt has a quantity and a time of its own: with those of one that has
 * left, it could not be told from a repeated request. Nothing more may have come, and only a lot number follow.
 */
export async function forNextReceipt(
  table: string,
  read: LoadedEntity,
  mode?: ReadMode,
): Promise<LoadedEntity> {
  const arrival = arrivalOf(table);
  if (!arrival) return read;
  const key = read.Entity[table]?.PrimaryKey;
  const [last, ofRow] = [await lastReport(table, key), await refusedOf(key)];
  const isOfReceipt = isReceivedInParts(table)
    ? Number(read.Entity[table]?.ReportQuantity)
    : ofRow.refused.length;
  const loaded = isOfReceipt ? read : withoutEarlierTime(arrival, read);
  const line = loaded.Entity[table];
  // What is still on this device names what it corrects, or is a receipt of its own.
  const ofLast = last?.corrects ? [{ id: last.corrects, key: String(key) }] : [];
  const refused = last && !last.hasLeft ? ofLast : ofRow.refused;
  // The list goes on telling of a refusal while its correction is under way, which is the last receipt by then.
  const isOnItsWay = loaded.CacheStatus === 'QM_SYNC_IN_PROGRESS';
  // The correction begins with the same quantity. From here on, whatever the form says and saves goes by this answer.
  if (!isOnItsWay && (refused.length || isFailedStatus(loaded.CacheStatus))) {
    const ofRefused = await withRefusedReceipt(table, loaded, refused[0]?.id, mode).catch(() => undefined);
    if (!ofRefused)
      return { ...withoutReceipt(table, loaded), lastReceipt: { quantity: 0, state: 'UNREAD' } };
    const quantity = Number(ofRefused.Entity[table]?.ReportQuantity);
    return { ...ofRefused, lastReceipt: { quantity, state: 'REFUSED', refused } };
  }
  // A package is received as a whole, with its first save, and nothing more can come.
  const expected = expectedQuantity(line);
  if (table === 'PackageLine' && (loaded.CacheStatus || !expected))
    return { ...loaded, lastReceipt: { quantity: expected || Number(line?.ReceivedQty), state: 'HERE' } };
  if (!last) return loaded;
  const { line: sent, hasLeft, corrects } = last;
  // The office may propose another quantity.
  if (Number(line?.ReportQuantity || sent.ReportQuantity) !== Number(sent.ReportQuantity)) return loaded;
  const quantity = Number(line?.ReportQuantity);
  if (!hasLeft) return { ...loaded, lastReceipt: { quantity, state: 'HERE', ...(corrects && { refused }) } };
  // The quantity stands there until an answer is newer than the receipt. One from meanwhile may count it already.
  const isAsBefore = Number(line?.ReceivedQty) === Number(sent.ReceivedQty);
  const mayBeUncounted = last.savedAt > ofRow.givenUpAt && (isOnItsWay || isAsBefore);
  const state = quantity && mayBeUncounted ? 'LEFT' : 'COUNTED';
  // One that was refused and given up counts for nothing.
  const counts = state === 'LEFT' || !isAsBefore;
  const lastReceipt = { quantity: counts ? Number(sent.ReportQuantity) : 0, state } as const;
  return { ...withoutReceipt(table, loaded), lastReceipt };
}
