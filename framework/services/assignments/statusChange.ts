import { TableIDs } from '../../common/constants';
import type { EntityListItem } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';

export interface StatusChange {
  readonly assignmentId: string;
  readonly elementId: string;
  readonly status: number;
  /** The time of the change, in epoch ms. */
  readonly date: number;
  readonly reasonCode?: string | null;
  readonly reasonText?: string | null;
  /** Who does the element from now on. */
  readonly elementUserId?: string | null;
  /** Back to a former status. */
  readonly isRevert?: boolean;
}

export type StatusBody = readonly EntityListItem[];

/** What the server is sent: the reason, the element's new status, and who set it when. */
export function statusChangeBody(change: StatusChange, timeId: string): StatusBody {
  const { assignmentId, elementId, status, date, reasonCode, reasonText, elementUserId } = change;
  return [
    {
      TableID: TableIDs.ServiceAssignment,
      Value: {
        PrimaryKey: assignmentId,
        ...(reasonCode && { TransactionReasonCODE: reasonCode }),
        ...(reasonText && { TransactionReasonText: reasonText }),
      },
    },
    {
      TableID: TableIDs.ServiceAssignmentElement,
      Value: {
        PrimaryKey: elementId,
        ServiceAssignmentID: assignmentId,
        Status: status,
        StatusChangeDATE: date,
        ...(elementUserId && { CRMUserID: elementUserId }),
      },
    },
    {
      TableID: TableIDs.ServiceAssignmentTime,
      Value: {
        PrimaryKey: timeId,
        ServiceAssignmentID: assignmentId,
        ServiceAssignmentElementID: elementId,
        CRMUserID: UserLocalStorage.getCrmUserId(),
        Status: status,
        UpdateDATE: date,
      },
    },
  ];
}
