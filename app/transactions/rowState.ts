import {
  DRAFT_REQUEST,
  TransactionQueueStatus,
  TransactionStatus,
  TransactionType,
} from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { StatusMark } from 'tavrin-common/stores/ViewTransactionStore';

/** The server's log of requests, or the changes that are still on the device. */
export type Table = 'processed' | 'cached';

export interface RowState {
  /** The row's own, or the one that is remembered for its request. */
  readonly status: string;
  /** A button shows the row's error. */
  readonly hasError: boolean;
  readonly isClickable: boolean;
  /** The row is of a kind that cannot be worked on here. */
  readonly isDisabled: boolean;
  /** The change waits for an upload. */
  readonly isPending: boolean;
}

const FAILED = TransactionStatus.failed.description;
const QUEUED = TransactionQueueStatus.queued.description;
const IN_PROGRESS = TransactionQueueStatus.inProgress.description;
export const FOR_RESENDING = TransactionQueueStatus.forResending.description;

/** Whether the technician may open, delete and upload the changes of this table. */
export const isEditable = (table: Table): boolean =>
  table === 'cached' && IsFeatureEnabled('AllowTechEditCacheInTransactionManager');

const K = TransactionType;
const DISABLED: readonly {
  kinds: readonly { Name: string }[];
  when(row: TransactionRow, isRefused: boolean): boolean;
}[] = [
  {
    kinds: [K.AddTimeTransaction, K.UpdateTimeTransaction, K.DeleteTimeTransaction],
    when: () => !IsFeatureEnabled('EnhancedTimeReporting'),
  },
  {
    kinds: [K.UpdateAsBuiltStructureMeters, K.AsBuiltRemove, K.AsBuiltInstall],
    when: () => !IsFeatureEnabled('AsBuiltRemoveAndInstall'),
  },
  {
    // These leave at once. Only a refusal leaves something to change.
    kinds: [K.ChangeStatus, K.AddWorkRequest, K.AddWorkOrder, K.AddOperation],
    when: ({ ORREXRequestTableID }, isRefused) =>
      !isRefused &&
      IsFeatureEnabled('AllowTechEditCacheInTransactionManager') &&
      StringUtils.isNullOrEmptyOrNULLString(ORREXRequestTableID),
  },
];

const isOf = (row: TransactionRow, { orrexRequestTableId }: StatusMark): boolean =>
  row.ORREXRequestTableID === orrexRequestTableId;

/** Whether an upload sends the change. Drafts stay, but an opportunity has no other way to be sent as it is. */
const isSentByUpload = (status: string, { DataMap, IsUnreadable }: TransactionRow): boolean =>
  status !== IN_PROGRESS &&
  status !== FOR_RESENDING &&
  !IsUnreadable &&
  (status !== DRAFT_REQUEST || Boolean(DataMap?.Opportunity));

/** What a row shows, and whether it answers a tap. */
export function rowState(row: TransactionRow, table: Table, marks: readonly StatusMark[]): RowState {
  const status = marks.findLast((mark) => isOf(row, mark))?.requestStatus ?? row.RequestStatus;
  const isPending = isSentByUpload(status, row);
  if (row.IsUnreadable) {
    const canBeDeleted = isEditable(table) && status !== IN_PROGRESS;
    return { status, isPending, hasError: true, isDisabled: false, isClickable: canBeDeleted };
  }
  // A refused change holds up what follows it, so it opens always: one without a form can be given up.
  const holdsUpOthers = table === 'cached' && status === FOR_RESENDING;
  const canBeGivenUp = holdsUpOthers && !row.CanEdit;
  const isDisabled =
    !canBeGivenUp &&
    DISABLED.some(
      ({ kinds, when }) => kinds.some(({ Name }) => Name === row.Request) && when(row, holdsUpOthers),
    );
  return {
    status,
    isPending,
    isDisabled,
    // A change that holds up its queue always says why.
    hasError: status === FOR_RESENDING || (status === FAILED && !isDisabled),
    isClickable:
      !isDisabled &&
      (status === FAILED || holdsUpOthers || (isEditable(table) && [QUEUED, DRAFT_REQUEST].includes(status))),
  };
}

/**
 * Whether the server has caught up with what the technician did about a failed request. It may have gone past the
 * remembered status, from "Failed" straight to "Completed". `trustsFailure`: a "Failed" is a new refusal by now.
 */
export const isOvertaken = (
  mark: StatusMark,
  rows: readonly TransactionRow[],
  trustsFailure: boolean,
): boolean => rows.some((row) => isOf(row, mark) && (trustsFailure || row.RequestStatus !== FAILED));
