// The last receipt of a line that this device has sent, or is still to send.
import { LocalCache } from '../../common/cache/LocalCache';
import { savedWith } from '../../common/entities/news';
import { isReceivedInParts } from '../../common/entities/receipt';
import type { EntityRecord } from '../../common/records/uploads';
import { isRefusedOrUnposted } from '../../core/queue/storedEvent';
import { zelk } from '../../core/zelk';
import { mendedBy } from '../../services/ViewTransactionService';

export interface LastReport {
  /** The line as this device has last reported a quantity on it. */
  readonly line: EntityRecord;
  /** The quantity can no longer be corrected. Until then it is on this device, where another one takes its place. */
  readonly hasLeft: boolean;
  /** The refused request that it corrects. */
  readonly corrects: string | undefined;
  /** Epoch ms. */
  readonly savedAt: number;
}

/** Reads what this device has last reported on a line. */
export async function lastReport(table: string, key: unknown): Promise<LastReport | undefined> {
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
