// The quantity of a receipt. The office adds each one to those before it, so that it can be corrected only until it leaves.
import { LocalCache } from '../common/cache/LocalCache';
import { savedWith } from '../common/entities/news';
import { refusedIn } from '../common/lists/transactionStatus';
import type { EntityUploadRecord } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { isRefusedOrUnposted } from '../core/queue/storedEvent';
import { zelk } from '../core/zelk';
import { DetailDataStore } from '../stores/DetailDataStore';
import type { LoadedEntity } from './EntityAPI';

const TABLES: readonly string[] = ['PurchaseOrderLine', 'DistributionOrderLine'];

/** Whether the change's quantity is still on this device, where another one takes its place. */
async function isHere(table: string, change: EntityUploadRecord): Promise<boolean> {
  const revision = Math.min(change.revision, savedWith(change, table, 'ReportQuantity'));
  if (!revision) return false;
  const events = await zelk.queue.getEvents(change.queueId || change.entityId);
  const carrying = events.filter(({ carries }) =>
    carries.some((own) => own.id === change.entityId && own.revision >= revision),
  );
  return carrying.length ? carrying.every(isRefusedOrUnposted) : revision > change.queuedRevision;
}

/** The quantity that this device has reported on the line last, if it has left; undefined while it can be corrected. */
export async function sentQuantity(table: string, key: unknown): Promise<unknown> {
  const change = TABLES.includes(table) ? await LocalCache.getEntityUpload(String(key)) : null;
  const quantity = change?.entityMap[table]?.ReportQuantity;
  return change && quantity && !(await isHere(table, change)) ? quantity : undefined;
}

/** Whether the office has refused the receipt of the row that was opened. Its correction begins with the same quantity. */
function isRefused(key: unknown): boolean {
  const { Layout, Content } = DetailDataStore.getData().mergedFilter;
  const row = Content?.FilterRow[0];
  return StringUtils.equalsIgnoreCase(row?.PrimaryKey, String(key)) && refusedIn(Layout, row).length > 0;
}

/**
 * The line as its form begins with it. The next receipt has a quantity and a time of its own: with those of one that has
 * left, it could not be told from a repeated request. Nothing more may have come, and only a lot number follow.
 */
export async function forNextReceipt(table: string, loaded: LoadedEntity): Promise<LoadedEntity> {
  const line = loaded.Entity[table];
  const sent = await sentQuantity(table, line?.PrimaryKey);
  // The office may propose another quantity.
  if (!sent || Number(line?.ReportQuantity || sent) !== Number(sent) || isRefused(line?.PrimaryKey))
    return loaded;
  const Entity = { ...loaded.Entity, [table]: { ...line, ReportQuantity: 0, TransactionDATE: null } };
  return { ...loaded, Entity };
}
