import type { StatusSince } from 'tavrin-common/api/time/statusHistory';
import type { ServiceAssignmentReportedTime } from 'tavrin-common/common/records/transactions';
import type { EntityRecord, EntityUpload } from 'tavrin-common/common/records/uploads';
import type { JobInQuestion } from '../base/dialogs/askAbout';
import type { JobTab } from '../base/navigation/showInJob';

/** One requested status change, from the button to the update. A refusal hands it back for a second try. */
export interface StatusChangeRequest {
  /** The assignment as questions name it. */
  job: JobInQuestion;
  assignmentID: string;
  assignmentElementID: string;
  accountID?: string;
  /** The assignment's signatures are found under these two numbers. */
  workOrderNumber?: string;
  operationNumber?: string;
  filterGroupId: string;
  /** The status's number in the server's status list, such as "189". */
  status: string;
  /** The status's name in that list, such as "WorkCompleted". */
  statusText: string;
  /** The status that the change ends; absent when that is not known. */
  before?: StatusSince;
  reasonCode: string | null;
  reasonText: string | null;
  user: string | null;
  isRevert: boolean;
  isReschedule: boolean;
  /** The time of the change in epoch ms, without seconds. */
  changeStatusDate: number | null;
  data: EntityUpload;
  /** A typed time report that is saved with the change, or not at all. */
  timeReport?: EntityUpload;
}

/** Why a status change was refused. The type is null when a request failed. */
export type StatusRefusal = { text: string } & (
  | {
      type: 'HAS_PENDING_LINES' | null;
      /** Where in the job each line of the text can be mended. */
      tabs?: readonly (JobTab | undefined)[];
    }
  | { type: 'HAS_UNREPORTED_LINES'; lineIds: readonly string[] }
  | {
      /** Nobody has handed these in. */
      type: 'HAS_PENDING_REPORTS';
      costs: readonly EntityRecord[];
      hours: readonly ServiceAssignmentReportedTime[];
    }
);

export type StatusOutcome =
  /**
   * The status has changed. `warning` says what became of an automatic time report; `question` is about unreported
   * lines, or about an upload that could not begin.
   */
  | { end: 'done'; warning?: string; question?: StatusRefusal }
  | { end: 'refused'; refusal: StatusRefusal }
  /** A rejection or reassignment has passed its checks, and its confirmation may open. */
  | { end: 'admitted' }
  /** Work that is to be approved has no labour time; `isUnread`: none that could be read. */
  | { end: 'time missing'; request: StatusChangeRequest; isUnread?: boolean };
