import { StatusType } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import type { TableName } from 'tavrin-common/common/records/tables';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import type { StatusChangeRequest, StatusCheckSkips, StatusRefusal } from '../StatusChange';
import { targetOf } from '../statusNames';
import { asBuiltFailed, asBuiltPending } from './asBuiltTransactions';
import { getServiceAssignmentRecord, isOfNormalOrder, isSiteRequest } from './assignmentRecord';
import type { Check, CheckRun, Flag } from './CheckRun';
import { failedCosts, failedTimeReports } from './failedRequests';
import { inspectionTasks } from './inspectionTasks';
import { pendingMaterial } from './materialLines';
import { meterReadings } from './meterReadings';
import { pendingCosts } from './pendingCosts';
import { labourTime, pendingTimeReports } from './pendingTimeReports';
import { checkFailure, REFUSALS } from './refusalTexts';
import { serviceReport } from './serviceReport';

/** `not`: left out for requests on a position or equipment ('site'), or when the request skips it. */
type Step =
  | { readonly check: Check; readonly not?: readonly ('site' | keyof StatusCheckSkips)[] }
  | { readonly refuse: keyof typeof REFUSALS; readonly on: readonly Flag[] };

const FAILED = ['HAS_FAILED_TIME_REQUEST', 'HAS_FAILED_MISC_COST_REQUEST'] as const;
const WRONG_TIME = ['HAS_FUTURE_TIME_REPORT', 'HAS_24_HRS_TIME_REPORT'] as const;

const READ_COSTS: Step = { check: pendingCosts, not: ['miscCost', 'site'] };
const ASK_COSTS: Step = { refuse: 'HAS_PENDING_MISC_COST', on: ['HAS_PENDING_MISC_COST'] };
const READ_TIME: Step = { check: pendingTimeReports, not: ['timeReport'] };
const ASK_TIME: Step = { refuse: 'HAS_PENDING_TIME_REPORT', on: ['HAS_PENDING_TIME_REPORT'] };

const TIME: readonly Step[] = [READ_TIME, ASK_TIME, { refuse: 'HAS_PENDING_LINES', on: WRONG_TIME }];
const HANDED_BACK: readonly Step[] = [
  { check: failedTimeReports },
  { check: failedCosts, not: ['site'] },
  { refuse: 'HAS_PENDING_LINES', on: FAILED },
  READ_COSTS, // once the job has left the agenda, nobody can hand them in
  ASK_COSTS,
  ...TIME,
];

/** The steps of each status in their order. Other statuses have no checks. */
const CHECK_CHAINS: Readonly<Record<number, readonly Step[]>> = {
  [StatusType.WorkCompleted]: [
    { check: serviceReport },
    { check: meterReadings, not: ['site'] },
    { check: inspectionTasks },
    { check: failedTimeReports },
    READ_COSTS,
    { check: failedCosts, not: ['site'] },
    READ_TIME,
    {
      refuse: 'HAS_PENDING_LINES',
      on: [
        'HAS_NO_SERVICE_REPORT',
        'HAS_NO_REPAIR_NOTES',
        'HAS_UNREPORTED_INSPECTION_TASKS',
        'HAS_UNREPORTED_SAFETY_INSPECTION_TASKS',
        'HAS_UNREPORTED_MANDATORY_METER_READINGS',
        ...FAILED,
        ...WRONG_TIME,
      ],
    },
    ASK_COSTS,
    ASK_TIME,
  ],
  [StatusType.WorkApprovedByCustomer]: [
    { check: serviceReport },
    { check: failedTimeReports },
    { check: failedCosts, not: ['site'] },
    { check: asBuiltPending, not: ['site'] },
    { check: asBuiltFailed, not: ['site'] },
    {
      refuse: 'HAS_PENDING_LINES',
      on: [
        'HAS_NO_SERVICE_REPORT',
        'HAS_NO_REPAIR_NOTES',
        'HAS_PENDING_ASBUILT_TRANSACTIONS',
        'HAS_FAILED_ASBUILT_TRANSACTIONS',
        ...FAILED,
      ],
    },
    READ_COSTS,
    ASK_COSTS,
    ...TIME,
    { check: pendingMaterial },
    { refuse: 'HAS_PENDING_LINES', on: ['HAS_PENDING_LINES'] },
    { check: labourTime },
  ],
  [StatusType.Rejected]: HANDED_BACK,
  [StatusType.ToBeReasigned]: HANDED_BACK,
};

/** The tables of the assignment that a check must not take for missing when they could not be read. */
const JUDGES_BY: ReadonlyMap<Check, TableName> = new Map([
  [serviceReport, 'ServiceRepairNotebook'],
  [labourTime, 'ServiceAssignmentElement'], // it has the planned hours
]);

export interface Checked {
  readonly refusal?: StatusRefusal;
  /** The assignment's records, if the status has checks. */
  readonly record?: EntityMap;
  readonly isTimeMissing?: boolean;
  /** There may be time reports that could not be read. */
  readonly isTimeUnread?: boolean;
  /** Time reports to be saved with the status. */
  readonly laborTime?: readonly EntityUpload[];
}

/** Runs the checks between two refusals side by side: each has a request of its own, and the technician waits. */
async function walk(steps: readonly Step[], run: CheckRun, skips: StatusCheckSkips): Promise<Checked> {
  const isLeftOut = {
    ...skips,
    miscCost: skips.miscCost || isOfNormalOrder(run.record),
    site: isSiteRequest(run.record),
  };
  const started: Promise<void>[] = [];
  for (const step of steps) {
    if ('check' in step) {
      if (!step.not?.some((reason) => isLeftOut[reason])) started.push(step.check(run));
      continue;
    }
    await Promise.all(started);
    if (step.on.some((flag) => run.flags.has(flag))) return { refusal: REFUSALS[step.refuse](run) };
  }
  await Promise.all(started);
  const { record, flags, laborTime } = run;
  return {
    record,
    isTimeMissing: flags.has('HAS_NO_TIME_REPORT'),
    isTimeUnread: flags.has('HAS_UNREAD_TIME_REPORTS'),
    laborTime,
  };
}

async function run(
  steps: readonly Step[],
  request: StatusChangeRequest,
  skips: StatusCheckSkips,
): Promise<Checked> {
  const status = targetOf(request);
  try {
    const needed = steps.flatMap((step) => ('check' in step && JUDGES_BY.get(step.check)) || []);
    const record = await getServiceAssignmentRecord(request, request.isRevert ? [] : needed);
    return await walk(
      steps,
      { request, status, record, flags: new Set(), details: new Map(), pending: {}, laborTime: [] },
      skips,
    );
  } catch (error) {
    LoggerUtils.logZelkError('[StatusCheckChain - checkStatusChange]', error);
    return { refusal: checkFailure(error) };
  }
}

/** Decides whether the change may go ahead. It never rejects: a change that cannot be checked is refused. */
export async function checkStatusChange(
  request: StatusChangeRequest,
  skips: StatusCheckSkips,
): Promise<Checked> {
  const steps = CHECK_CHAINS[targetOf(request)];
  return steps ? run(steps, request, skips) : {};
}

/**
 * Finds all that has to be seen to before the change, in one refusal, and whether the technician will be asked about time.
 * Costs and hours that are only to be handed in are none of that. It never rejects.
 */
export function findObstacles(request: StatusChangeRequest): Promise<Checked> {
  const steps = CHECK_CHAINS[targetOf(request)] ?? [];
  const checks = steps.filter((step) => 'check' in step);
  const on = steps.flatMap((step) =>
    'refuse' in step && step.refuse === 'HAS_PENDING_LINES' ? step.on : [],
  );
  const all: Step = { refuse: 'HAS_PENDING_LINES', on };
  return run([...checks, all], request, { miscCost: true });
}
