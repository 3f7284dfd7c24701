import type { EntitySyncStatus } from './sync';

type Statuses = readonly EntitySyncStatus[];

const draft: Statuses = ['CACHED', 'CACHED_NEW'];
const stopped: Statuses = ['QM_SYNC_STOPPED_SINCE_ERROR', 'QM_SYNC_STOPPED_SINCE_TIMEOUT'];
const kept: Statuses = [...draft, 'CACHED_WITHOUT_STATUS_DISPLAY'];
const failed: Statuses = [...stopped, 'CACHED_SERVICE_REPORT_FAILED'];
const unsent: Statuses = [...kept, 'QM_SYNC_IN_PROGRESS', ...failed];

/** The sets of sync statuses that rules and queries ask for. They are spelled out here and nowhere else. */
export const SyncStatuses = {
  /** Saved on the device, and shown as a draft. */
  draft,
  /** Saved on the device and not queued, shown as a draft or not. */
  kept,
  /** Handed to a queue, and not completed. */
  queued: ['QM_SYNC_IN_PROGRESS', ...stopped],
  /** Refused or timed out: the technician has to resend or correct it. */
  failed,
  /** The server has taken the record as it is here. */
  sent: ['QM_SYNC_WITH_SUCCESS', 'CACHED_SERVICE_REPORT'],
  /** What a sync point looks at: drafts, and assignments whose report may still be due. */
  dueAtSyncPoint: [...draft, 'CACHED_SERVICE_REPORT', 'CACHED_SERVICE_REPORT_FAILED'],
  /** The technician's changes that the server does not have. */
  unsent,
  /** What a move to another server would leave behind: unsent changes, and reports that may still be due. */
  leftBehind: [...unsent, 'CACHED_SERVICE_REPORT'],
} as const satisfies Record<string, Statuses>;

const isIn =
  (statuses: readonly string[]) =>
  (status: string | null | undefined): boolean =>
    statuses.includes(status ?? '');

export const isDraftStatus = isIn(SyncStatuses.draft);
export const isKeptStatus = isIn(SyncStatuses.kept);
export const isFailedStatus = isIn(SyncStatuses.failed);
export const isUnsentStatus = isIn(SyncStatuses.unsent);
export const isSentStatus = isIn(SyncStatuses.sent);
