import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import type { ServiceAssignmentReportedTime } from 'tavrin-common/common/records/transactions';
import type { EntityMap, EntityRecord, EntityUpload } from 'tavrin-common/common/records/uploads';
import type { StatusChangeRequest } from '../StatusChange';

export type Flag = `HAS_${
  | 'NO_SERVICE_REPORT'
  | 'NO_REPAIR_NOTES'
  | 'UNREPORTED_MANDATORY_METER_READINGS'
  | 'UNREPORTED_INSPECTION_TASKS'
  | 'UNREPORTED_SAFETY_INSPECTION_TASKS'
  | 'FAILED_TIME_REQUEST'
  | 'FAILED_MISC_COST_REQUEST'
  | 'FUTURE_TIME_REPORT'
  | '24_HRS_TIME_REPORT'
  | 'PENDING_ASBUILT_TRANSACTIONS'
  | 'FAILED_ASBUILT_TRANSACTIONS'
  | 'PENDING_LINES'
  | 'NO_TIME_REPORT'
  | 'UNREAD_TIME_REPORTS'}`;

/** Records that stand in the way, and the lines that describe them. */
interface Pending<T> {
  readonly records: readonly T[];
  readonly text: string;
}

/** What one run is about. */
export interface Asked {
  readonly request: StatusChangeRequest;
  readonly status: number;
  /** The assignment's records by table, with this device's changes. */
  readonly record: Promise<EntityMap>;
}
/** What checks have found; nothing of it outlives their run. */
export interface Findings {
  readonly flags: Set<Flag>;
  /** What the reason of a flag says beside its text. */
  readonly details: Map<Flag, string>;
  readonly pending: {
    costs?: Pending<EntityRecord>;
    hours?: Pending<ServiceAssignmentReportedTime>;
    material?: Pending<EntityRecord>;
  };
  /** The reports that the settings want made of the planned hours. They are saved with the status. */
  readonly laborTime: EntityUpload[];
}

export interface CheckRun extends Asked, Findings {}

/** Reads and raises flags. One that rejects ends the run with a general error. */
export type Check = (run: CheckRun) => Promise<void>;

/** Logs the failure of a check that lets the run go on: work must be finished without a network, too. */
export const logFailure =
  (check: string, message: string) =>
  (error: unknown): undefined => {
    LoggerUtils.logZelkError(`[StatusCheckChain - ${check}] ${message}`, error);
  };

export const tolerant =
  (name: string, message: string, check: Check): Check =>
  (run) =>
    check(run).catch(logFailure(name, message));
