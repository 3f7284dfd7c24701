import { LocalCache } from '../../common/cache/LocalCache';
import type { EntitySyncStatus } from '../../common/constants';
import { recordKeyOf } from '../../common/entities/recordKeyOf';
import type { FilterContentResponse, FilterRow } from '../../common/records/lists';
import { asOldAs } from '../../core/read/answerOrigin';
import { isRefusedWork } from '../newwork/creation';

/** A row of the agenda. */
interface SyncedFilterRow extends FilterRow {
  /** The sync status of the latest change of the assignment's status. */
  readonly elementSyncStatus?: EntitySyncStatus;
  /** The assignment was made on this device, and the server has refused it. */
  readonly isRefusedWork?: boolean;
  /** The number of an order that was made on this device. */
  readonly ServiceOrderHeadInternalOrderNumber?: string;
}
type Content = Omit<FilterContentResponse, 'FilterRow'> & { readonly FilterRow: readonly SyncedFilterRow[] };

/** The rows with what has become of the changes to their assignments. */
export async function updateCompleteFilterRowWithSyncStatus(
  content: FilterContentResponse,
): Promise<Content> {
  if (!content.FilterRow?.length) return content;
  const changes = await LocalCache.getUnsentAssignments();
  const latest = new Map<string, Partial<SyncedFilterRow>>();
  for (const change of changes.toReversed()) {
    const isStatusChange = change.entityId.includes('_');
    const number = change.entityMap.ServiceOrderHead?.InternalOrderNumber;
    latest.set(recordKeyOf(change), {
      ...latest.get(recordKeyOf(change)),
      ...(isStatusChange && { elementSyncStatus: change.status }),
      ...(isRefusedWork(change) && { isRefusedWork: true }),
      ...(!isStatusChange && number ? { ServiceOrderHeadInternalOrderNumber: String(number) } : {}),
    });
  }
  return {
    ...content,
    FilterRow: content.FilterRow.map((row) =>
      asOldAs(row, { ...row, ...latest.get(row.PrimaryKey.toUpperCase()) }),
    ),
  };
}
