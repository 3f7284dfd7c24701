import {
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ReportingSettingConstants as Parallel,
  StatusType,
} from 'tavrin-common/common/constants';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { type Finding, type OtherReport, refuse } from '../RecordCheck';
import { checkIfReportedTimeIsOverlapping, intervalOf } from './overlap';
import { REPORT } from './reportedTime';
import { timeRefusals } from './timeRefusals';

type StartedStatus = 'WorkStarted' | 'TravelStarted';

export type Admission =
  | { readonly end: 'admitted' }
  | ({ readonly end: 'refused' } & Omit<Finding, 'kind'>)
  /** The report may be saved once the other started work is stopped and the assignment has `status`. */
  | {
      readonly end: 'needs a start';
      readonly status: StartedStatus;
      readonly isStatusRight: boolean;
      readonly stopsOthers: boolean;
    };

/** The technician's day, as far as it decides on a report. */
export interface WorkInHand {
  /** The status of the report's assignment. */
  readonly status: unknown;
  /** The other reports of all assignments. */
  readonly reports: readonly OtherReport[];
  readonly parallelOperation: number;
  /** Whether work or travel is started on another assignment. */
  readonly isOtherStarted: boolean;
  /** The report was saved before with its finish: its correction begins no work. */
  readonly isCorrection?: boolean;
}

/** The status in which each kind of report is made, and what is said when the assignment is in another. */
const STARTED: Readonly<Record<number, readonly [status: StartedStatus, otherwise: string]>> = {
  [LineTypes.LaborByStartStop]: ['WorkStarted', 'MessageBox_OperationHasNotBeenStarted'],
  [LineTypes.TravelByStartStop]: ['TravelStarted', 'MessageBox_TravelHasNotBeenStarted'],
};

/** Says why time of that type cannot be reported now, whatever else the report says. */
export function refusalOfType(
  type: unknown,
  { status, parallelOperation, isCorrection }: Omit<WorkInHand, 'reports' | 'isOtherStarted'>,
): Finding | undefined {
  const started = STARTED[ParseUtils.parseInt(type)];
  if (!started || isCorrection || parallelOperation !== Parallel.NOT_ALLOWED_PARALLEL_OPERATION)
    return undefined;
  const [needed, otherwise] = started;
  return ParseUtils.parseInt(status) === StatusType[needed]
    ? undefined
    : refuse(otherwise, undefined, `${REPORT}.TimeReportLineType`);
}

/** Decides whether a valid time report may be made now. Reports by hours always may. */
export function admit(report: OtherReport, work: WorkInHand): Admission {
  const started = STARTED[ParseUtils.parseInt(report.TimeReportLineType)];
  if (!started) return { end: 'admitted' };
  const finished = work.reports.filter(({ ActualFinishDATE }) => ActualFinishDATE);
  const collision = checkIfReportedTimeIsOverlapping(intervalOf(report), finished);
  if (collision) return { end: 'refused', ...timeRefusals(REPORT).alreadyReported(collision.other) };
  if (work.isCorrection) return { end: 'admitted' };
  const refusal = refusalOfType(report.TimeReportLineType, work);
  if (refusal) return { end: 'refused', ...refusal };

  const [status] = started;
  const isStatusRight = ParseUtils.parseInt(work.status) === StatusType[status];
  const isOneAtATime = work.parallelOperation === Parallel.CANCEL_ALL_STARTED_OPERATION_AND_START_CURRENT;
  return isOneAtATime && (work.isOtherStarted || !isStatusRight)
    ? { end: 'needs a start', status, isStatusRight, stopsOthers: work.isOtherStarted }
    : { end: 'admitted' };
}
