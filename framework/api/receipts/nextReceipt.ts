// How the form of a line begins when more goods have come. The office adds each receipt to those before it.
import { isFailedStatus } from '../../common/constants/syncStatuses';
import { distributionLinesIsForEdit } from '../../common/validation/openOrder';
import { expectedQuantity } from '../../common/validation/submitRules';
import type { ReadMode } from '../../core/types';
import type { LoadedEntity } from '../EntityAPI';
import { lastReport } from './lastReport';
import { givenUpAt, refusedFor, refusedOf, withRefusedReceipt } from './refusedReceipt';

/** The tables whose line says when goods have come. That of a package is the line that it was packed for. */
const ARRIVALS: Readonly<Partial<Record<string, string>>> = {
  PurchaseOrderLine: 'PurchaseOrderLine',
  DistributionOrderLine: 'DistributionOrderLine',
  PackageLine: 'DistributionOrderLine',
};
/** What the office tells of goods that are still to come has the time of those that have. Of a closed order it is left to be read. */
function withoutEarlierTime(table: string, loaded: LoadedEntity): LoadedEntity {
  const { Entity, CacheStatus } = loaded;
  const { [ARRIVALS[table] ?? '']: line } = Entity;
  const isOfQuantity =
    table === 'PackageLine' ? refusedOf(Entity[table]?.PrimaryKey).length : Number(line?.ReportQuantity);
  if (!line?.TransactionDATE || isOfQuantity || CacheStatus || !distributionLinesIsForEdit(Entity))
    return loaded;
  return { ...loaded, Entity: { ...Entity, [String(ARRIVALS[table])]: { ...line, TransactionDATE: null } } };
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
  if (!ARRIVALS[table]) return read;
  const loaded = withoutEarlierTime(table, read);
  const line = loaded.Entity[table];
  const key = line?.PrimaryKey;
  const last = await lastReport(table, key);
  const refused = refusedFor(key, last);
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
  const mayBeUncounted = last.savedAt > givenUpAt(key) && (isOnItsWay || isAsBefore);
  const state = quantity && mayBeUncounted ? 'LEFT' : 'COUNTED';
  // One that was refused and given up counts for nothing.
  const counts = state === 'LEFT' || !isAsBefore;
  const lastReceipt = { quantity: counts ? Number(sent.ReportQuantity) : 0, state } as const;
  return { ...withoutReceipt(table, loaded), lastReceipt };
}
