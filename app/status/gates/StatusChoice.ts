import type { EntitySyncStatus } from 'tavrin-common/common/constants';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import type { JobInQuestion } from '../../base/dialogs/askAbout';
import type { ListedSignatures } from '../../documents/jobSignatures';

/** The assignment whose status is changed, as its card or the left panel knows it. */
export interface AssignmentForStatus extends JobInQuestion {
  elementId: string;
  filterGroupId: string;
  accountID?: string;
  equipmentId?: string;
  workOrderNumber: string;
  operationNumber: string;
  /** The status's name, as `statusNameOf` gives it. */
  status: string;
  elementSyncStatus?: EntitySyncStatus;
  /** The time of the latest status change, in epoch ms. */
  lastChangeStatusDate?: number;
  /** This date and the next two are UTC texts. */
  plannedStartDate?: string;
  plannedFinishDate?: string;
  acceptedStatusDate?: string;
  /** What the list that shows the job names of its signatures. */
  listedSignatures: ListedSignatures;
}

/** What is about to happen; each gate hands it on, perhaps with more in it. Times are epoch ms. */
export interface StatusChoice {
  readonly assignment: AssignmentForStatus;
  readonly newStatus: string;
  /** A time report needs this status. Other started work has been dealt with. */
  readonly isForTimeReport?: boolean;
  /** The report that is saved with the status, or not at all. */
  readonly timeReport?: EntityUpload;
  /** The technician wants this in place of all other started work. */
  readonly stopsOthers?: boolean;
  /** The checks have run already. */
  readonly isChecked?: boolean;
  readonly isConfirmed?: boolean;
  readonly date?: number;
  readonly isRevert?: boolean;
  readonly reasonCode?: string;
  readonly reasonText?: string;
  /** The technician who is to take the work over. */
  readonly user?: string;
  readonly plannedStart?: number;
  readonly plannedFinish?: number;
  readonly isReschedule?: boolean;
}

/** Gives nothing when the technician or a rule has stopped the change. */
export type Gate = (choice: StatusChoice) => Promise<StatusChoice | undefined>;
