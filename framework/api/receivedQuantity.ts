// The quantity of a receipt. The office adds each one to those before it, so that it can be corrected only until it leaves.
import { LocalCache } from '../common/cache/LocalCache';
import { RowLinks } from '../common/constants/screens';
import { TransactionStatus } from '../common/constants/sync';
import { isFailedStatus } from '../common/constants/syncStatuses';
import { savedWith } from '../common/entities/news';
import type { RefusedRequest } from '../common/entities/standing';
import { getValueFromFilterRow } from '../common/lists/rowValues';
import { refusedIn } from '../common/lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../common/records/lists';
import type { EntityRecord } from '../common/records/uploads';
import { FilterSelectedItemLocalStorage } from '../common/storage/FilterSelectedItemLocalStorage';
import { StringUtils } from '../common/utils/StringUtils';
import { distributionLinesIsForEdit } from '../common/validation/openOrder';
import { expectedQuantity } from '../common/validation/submitRules';
import { isRefusedOrUnposted } from '../core/queue/storedEvent';
import type { ReadMode } from '../core/types';
import { zelk } from '../core/zelk';
import { refusalStatus } from '../services/executor/errorText';
import { mendedBy, ViewTransactionService } from '../services/ViewTransactionService';
import { FilterListStore } from '../stores/FilterListStore';
import { NavigationStore } from '../stores/NavigationStore';
import { ViewTransactionStore } from '../stores/ViewTransactionStore';
import type { LoadedEntity } from './EntityAPI';

/** Whether goods of the table's lines may come in several receipts. A package is received as a whole. */
export const isReceivedInParts = (table: string): table is 'PurchaseOrderLine' | 'DistributionOrderLine' =>
  table === 'PurchaseOrderLine' || table === 'DistributionOrderLine';

interface LastReport {
  /** The line as this device has last reported a quantity on it. */
  readonly line: EntityRecord;
  /** The quantity can no longer be corrected. Until then it is on this device, where another one takes its place. */
  readonly hasLeft: boolean;
  /** The refused request that it corrects. */
  readonly corrects: string | undefined;
  /** Epoch ms. */
  readonly savedAt: number;
}
async function lastReport(table: string, key: unknown): Promise<LastReport | undefined> {
  const change = isReceivedInParts(table) ? await LocalCache.getEntityUpload(String(key)) : null;
  const line = change?.entityMap[table];
  if (!change || !line?.ReportQuantity) return undefined;
  const revision = Math.min(change.revision, savedWith(change, table, 'ReportQuantity'));
  const events = revision ? await zelk.queue.getEvents(change.queueId || change.entityId) : [];
  const carrying = events.filter(({ carries }) =>
    carries.some((own) => own.id === change.entityId && own.revision >= revision),
  );
  const isHere = carrying.length ? carrying.every(isRefusedOrUnposted) : revision > change.queuedRevision;
  const corrects = carrying.map((event) => mendedBy(event)?.requestId).find(Boolean);
  return { line, hasLeft: !isHere, corrects, savedAt: change.savedAt ?? 0 };
}
export async function sentQuantity(table: string, key: unknown): Promise<unknown> {
  const last = await lastReport(table, key);
  return last?.hasLeft ? last.line.ReportQuantity : undefined;
}

/** The layout of the list from which the line was opened, and its row there. */
function openedRow(key: unknown): [FilterLayoutResponse | undefined, FilterRow | undefined] {
  const { filterGroupId = '' } = NavigationStore.getSelectedStartMenu() ?? {};
  const row = FilterSelectedItemLocalStorage.row(filterGroupId).get() as FilterRow | null;
  const isOwn = row && StringUtils.equalsIgnoreCase(row.PrimaryKey, String(key));
  return [FilterListStore.getLayout(filterGroupId), isOwn ? row : undefined];
}
/**
 * Tells when the refused receipt of the opened row was given up, in epoch ms; 0 if it was not. The row may still call it refused,
 * or under way.
 */
function givenUpAt(key: unknown): number {
  const id = getValueFromFilterRow(...openedRow(key), 'ORREXRequestTable.ORREXRequestTableID');
  const { requestStatus, markedAt = 0 } = ViewTransactionStore.lastWordOn(String(id)) ?? {};
  return requestStatus === TransactionStatus.cancelled.value ? markedAt : 0;
}
/** Lists what the office has refused of the receipt of the row that was opened. */
const refusedOf = (key: unknown): readonly RefusedRequest[] =>
  givenUpAt(key) ? [] : refusedIn(...openedRow(key));

/** What a receipt says. */
const OF_RECEIPT = ['ReportQuantity', 'TransactionDATE', 'WarehouseLocationID', 'LotNumber'] as const;

/** Lists what the next save of a line corrects. What is still on this device names that itself, or is a receipt of its own. */
function refusedFor(key: unknown, last: LastReport | undefined): readonly RefusedRequest[] {
  if (!last || last.hasLeft) return refusedOf(key);
  return last.corrects ? [{ id: last.corrects, key: String(key) }] : [];
}

/**
 * Gives a line with what one of its refused receipts says, from which the correction begins. The request keeps that: on the line,
 * the next receipt takes its place. A correction that is still on this device goes on as it was entered, and a server that keeps
 * nothing leaves the line as it is. Rejects without an answer.
 */
export async function withRefusedReceipt(
  table: string,
  loaded: LoadedEntity,
  requestId: string | null | undefined,
  mode?: ReadMode,
): Promise<LoadedEntity> {
  const { Entity } = loaded;
  if (!isReceivedInParts(table) || !requestId) return loaded;
  const last = await lastReport(table, Entity[table]?.PrimaryKey);
  if (last?.corrects === requestId && !last.hasLeft) return loaded;
  const request = await ViewTransactionService.getReadableRequestData(requestId, mode).catch(
    (error: unknown) => {
      if (refusalStatus(error) === undefined) throw error;
      return null;
    },
  );
  const receipt = OF_RECEIPT.flatMap((column) => {
    const name = [`${table}.${column}`, column].find((each) => request && each in request);
    return name ? [[column, request?.[name]] as const] : [];
  });
  return { ...loaded, Entity: { ...Entity, [table]: { ...Entity[table], ...Object.fromEntries(receipt) } } };
}

const LISTS_OF_GOODS: readonly unknown[] = [
  RowLinks.orderLines,
  RowLinks.purchaseOrderLine,
  RowLinks.distributionOrderLine,
];
/** Has the refused receipts that a list tells of ready for whoever corrects them without a network. */
export function keepRefusedReceipts(rows: readonly FilterRow[], layout: FilterLayoutResponse): void {
  if (!LISTS_OF_GOODS.includes(layout.RowLink)) return;
  for (const { id } of rows.flatMap((row) => refusedIn(layout, row)))
    if (id) ViewTransactionService.getReadableRequestData(id).catch(() => undefined);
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
