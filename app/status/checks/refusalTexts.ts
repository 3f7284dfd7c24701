import { UnreadTablesError } from 'tavrin-common/api/EntityAPI';
import { StatusType } from 'tavrin-common/common/constants';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { messageOf } from 'tavrin-common/core/messageOf';
import { text } from 'tavrin-common/ui/kit/text';
import type { JobTab } from '../../base/navigation/showInJob';
import type { StatusRefusal } from '../StatusChange';
import type { CheckRun, Flag } from './CheckRun';

type Words = readonly [key: string, english: string];
type Reason = readonly [...Words, tab?: JobTab];

/** The flags that refuse a change. The technician is asked about the other two. */
type Refusing = Exclude<Flag, 'HAS_NO_TIME_REPORT' | 'HAS_UNREAD_TIME_REPORTS'>;

/**
 * What blocks a change, in the order in which it is listed, and the tab of the job where that is mended. "{0}" is the name
 * of the status.
 */
const REASONS: Readonly<Record<Refusing, Reason>> = {
  HAS_NO_SERVICE_REPORT: [
    'MessageBox_UnfiledServiceReport',
    'Service report for this assignment has not been filed yet.',
    'report',
  ],
  HAS_NO_REPAIR_NOTES: [
    'MessageBox_RepairNotesMissing',
    'The repair notes of the service report are missing.',
    'report',
  ],
  HAS_UNREPORTED_SAFETY_INSPECTION_TASKS: [
    'MessageBox_UnreportedSafetyInspectionTasks',
    'Some Safety check tasks for this operation remains unreported.',
    'safetyCheck',
  ],
  HAS_UNREPORTED_INSPECTION_TASKS: [
    'MessageBox_UnreportedInspectionTasks',
    'Inspection tasks for this assignment have not been reported yet.',
    'inspection',
  ],
  HAS_UNREPORTED_MANDATORY_METER_READINGS: [
    'MessageBox_MeterReadingsNotFullyReported',
    'Meter readings are not fully reported.',
    'meters',
  ],
  HAS_FAILED_TIME_REQUEST: [
    'MessageBox_FailedTimeTransactionExist',
    'Some time report transaction/s failed. See transaction manager',
    'time',
  ],
  HAS_PENDING_ASBUILT_TRANSACTIONS: [
    'MessageBox_PendingAsBuiltInstallation',
    'Pending installation in as built structure.',
  ],
  HAS_FAILED_ASBUILT_TRANSACTIONS: [
    'MessageBox_FailedAsBuiltInstallation',
    'Some as built transaction/s failed. See transaction manager',
  ],
  HAS_FAILED_MISC_COST_REQUEST: [
    'MessageBox_FailedMiscCostExist',
    'Some misc cost transaction/s failed. See transaction manager',
    'costs',
  ],
  HAS_24_HRS_TIME_REPORT: [
    'MessageBox_24HrsTimePreventsChangeStatus',
    'One or more time transactions exceed a one-day difference between start and stop.',
    'time',
  ],
  HAS_FUTURE_TIME_REPORT: [
    'MessageBox_FutureTimePreventsChangeStatus',
    'One or more time transactions are set in the future date and time. The status change to {0} will not proceed.',
    'time',
  ],
  HAS_PENDING_LINES: ['MessageBox_NotAllLinesReported', 'Not all lines are reported.'],
};

const STATUS_NAMES: Readonly<Record<number, Words>> = {
  [StatusType.WorkCompleted]: ['ServiceAssignStatus_WorkCompleted', 'Finished'],
  [StatusType.WorkApprovedByCustomer]: ['ServiceAssignStatus_WorkApprovedByCustomer', 'Completed'],
  [StatusType.Rejected]: ['ServiceAssignStatus_Rejected', 'Declined'],
  [StatusType.ToBeReasigned]: ['ServiceAssignStatus_ToBeReasigned', 'To be reallocated'],
};

/** What a run has found that holds the change back: first what has to be mended, then what nobody has handed in. */
export function refusalOf({ status, flags, details, pending }: CheckRun): StatusRefusal | undefined {
  const found = (Object.entries(REASONS) as [Refusing, Reason][]).filter(([flag]) => flags.has(flag));
  if (found.length) {
    const words = STATUS_NAMES[status];
    const name = words ? text(...words) : '';
    const reasons = found.map(([flag, [key, english]]) =>
      [text(key, english, name), details.get(flag)].filter(Boolean).join(' '),
    );
    const { material } = pending;
    return {
      type: 'HAS_PENDING_LINES',
      text: [...reasons, material?.text].filter(Boolean).join('\n'),
      // The last line may name parts that are still to come. Nothing can be done about them there.
      tabs: [
        ...found.map(([, [, , tab]]) => tab),
        ...(material?.records ?? []).map(() => 'material' as const),
      ],
    };
  }
  const { costs, hours } = pending;
  if (!costs && !hours) return undefined;
  return {
    type: 'HAS_PENDING_REPORTS',
    text: [costs, hours].flatMap((some) => some?.text ?? []).join('\n'),
    costs: costs?.records ?? [],
    hours: hours?.records ?? [],
  };
}

function failureText(error: unknown): string {
  if (!ZelkUtils.isServerUsable())
    return text(
      'MessageBox_JobNotOnDevice',
      'This job is not on the device yet. Go online until your jobs are loaded, then try again.',
    );
  if (!(error instanceof UnreadTablesError))
    return text('MessageBox_ErrorEncountered', 'Encountered an error. Please try again later.');
  return error.tables.includes('ServiceRepairNotebook')
    ? text('MessageBox_RepairNotesNotRead', 'The repair notes could not be read. Try again in a moment.')
    : text('MessageBox_OrderNotRead', 'The work order could not be read. Try again in a moment.');
}

/** The refusal of a change that could not be checked. */
export const checkFailure = (error: unknown): StatusRefusal => ({
  type: 'HAS_PENDING_LINES',
  text: failureText(error),
});

/** The refusal of a change when something of it could not be written or queued. */
export const requestFailure = (error: unknown): StatusRefusal => ({ type: null, text: messageOf(error) });
