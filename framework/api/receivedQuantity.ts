// The quantity of a receipt. The office adds each one to those before it, so that it can be corrected only until it leaves.
import { LocalCache } from '../common/cache/LocalCache';
import { isFailedStatus } from '../common/constants/syncStatuses';
import { savedWith } from '../common/entities/news';
import type { RefusedRequest } from '../common/entities/standing';
import { refusedIn } from '../common/lists/transactionStatus';
import type { FilterRow } from '../common/records/lists';
import type { EntityRecord } from '../common/records/uploads';
import { FilterSelectedItemLocalStorage } from '../common/storage/FilterSelectedItemLocalStorage';
import { StringUtils } from '../common/utils/StringUtils';
import { distributionLinesIsForEdit } from '../common/validation/openOrder';
import { expectedQuantity } from '../common/validation/submitRules';
import { isRefusedOrUnposted } from '../core/queue/storedEvent';
import { zelk } from '../core/zelk';
import { FilterListStore } from '../stores/FilterListStore';
import { NavigationStore } from '../stores/NavigationStore';
import type { LoadedEntity } from './EntityAPI';

const TABLES: readonly string[] = ['PurchaseOrderLine', 'DistributionOrderLine'];

interface LastReport {
  /** The line as this device has last reported a quantity on it. */
  readonly line: EntityRecord;
  /** The quantity can no longer be corrected. Until then it is on this device, where another one takes its place. */
  readonly hasLeft: boolean;
  /** It goes as the correction of a refused receipt. */
  readonly isCorrection: boolean;
}
async function lastReport(table: string, key: unknown): Promise<LastReport | undefined> {
  const change = TABLES.includes(table) ? await LocalCache.getEntityUpload(String(key)) : null;
  const line = change?.entityMap[table];
  if (!change || !line?.ReportQuantity) return undefined;
  const revision = Math.min(change.revision, savedWith(change, table, 'ReportQuantity'));
  const events = revision ? await zelk.queue.getEvents(change.queueId || change.entityId) : [];
  const carrying = events.filter(({ carries }) =>
    carries.some((own) => own.id === change.entityId && own.revision >= revision),
  );
  const isHere = carrying.length ? carrying.every(isRefusedOrUnposted) : revision > change.queuedRevision;
  return { line, hasLeft: !isHere, isCorrection: carrying.some(({ url }) => url.includes('/Correction?')) };
}
export async function sentQuantity(table: string, key: unknown): Promise<unknown> {
  const last = await lastReport(table, key);
  return last?.hasLeft ? last.line.ReportQuantity : undefined;
}

/** Lists what the office has refused of the receipt of the row that was opened. */
function refusedOf(key: unknown): readonly RefusedRequest[] {
  const { filterGroupId = '' } = NavigationStore.getSelectedStartMenu() ?? {};
  const row = FilterSelectedItemLocalStorage.row(filterGroupId).get() as FilterRow | null;
  const isOwn = StringUtils.equalsIgnoreCase(row?.PrimaryKey, String(key));
  return isOwn ? refusedIn(FilterListStore.getLayout(filterGroupId), row) : [];
}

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

/**
 * The line as its form begins with it. The next receipt has a quantity and a time of its own: with those of one that has
 * left, it could not be told from a repeated request. Nothing more may have come, and only a lot number follow.
 */
export async function forNextReceipt(table: string, read: LoadedEntity): Promise<LoadedEntity> {
  if (!ARRIVALS[table]) return read;
  const loaded = withoutEarlierTime(table, read);
  const line = loaded.Entity[table];
  const refused = refusedOf(line?.PrimaryKey);
  // The list goes on telling of a refusal while its correction is under way, which is the last receipt by then.
  const isOnItsWay = loaded.CacheStatus === 'QM_SYNC_IN_PROGRESS';
  // The correction begins with the same quantity. From here on, whatever the form says and saves goes by this answer.
  if (!isOnItsWay && (refused.length || isFailedStatus(loaded.CacheStatus)))
    return { ...loaded, lastReceipt: { quantity: Number(line?.ReportQuantity), state: 'REFUSED', refused } };
  // A package is received as a whole, with its first save, and nothing more can come.
  const expected = expectedQuantity(line);
  if (table === 'PackageLine' && (loaded.CacheStatus || !expected))
    return { ...loaded, lastReceipt: { quantity: expected || Number(line?.ReceivedQty), state: 'HERE' } };
  const { line: sent, hasLeft, isCorrection } = (await lastReport(table, line?.PrimaryKey)) ?? {};
  // The office may propose another quantity.
  const isOther = Number(line?.ReportQuantity || sent?.ReportQuantity) !== Number(sent?.ReportQuantity);
  if (!sent || isOther) return loaded;
  const quantity = Number(line?.ReportQuantity);
  if (!hasLeft)
    return { ...loaded, lastReceipt: { quantity, state: 'HERE', ...(isCorrection && { refused }) } };
  const Entity = { ...loaded.Entity, [table]: { ...line, ReportQuantity: 0, TransactionDATE: null } };
  // The quantity stands there until an answer is newer than the receipt. One from meanwhile may count it already.
  const isAsBefore = Number(line?.ReceivedQty) === Number(sent.ReceivedQty);
  const mayBeUncounted = isOnItsWay || isAsBefore;
  const state = quantity && mayBeUncounted ? 'LEFT' : 'COUNTED';
  return { ...loaded, Entity, lastReceipt: { quantity, state } };
}
