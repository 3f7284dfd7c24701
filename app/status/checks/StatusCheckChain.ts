import { StatusType } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import type { TableName } from 'tavrin-common/common/records/tables';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import type { StatusChangeRequest, StatusCheckSkips, StatusRefusal } from '../StatusChange';
import { targetOf } from '../statusNames';
import { asBuiltFailed, asBuiltPending } from './asBuiltTransactions';
import { getServiceAssignmentRecord, isOfNormalOrder, isSiteRequest } from './assignmentRecord';
import type { Asked, Check, Findings, Flag } from './CheckRun';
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

const nothingFound = (): Findings => ({ flags: new Set(), details: new Map(), pending: {}, laborTime: [] });

/**
 * Begins all checks at once: each has a request of its own, and the technician waits. What they find counts in the order of the
 * steps, whichever answers first.
 */
async function walk(steps: readonly Step[], asked: Asked, skips: StatusCheckSkips): Promise<Checked> {
  const begun = steps.map((step) => {
    if (!('check' in step) || step.not?.some((reason) => reason !== 'site' && skips[reason]))
      return undefined;
    const own = nothingFound();
    const end = step.check({ ...asked, ...own }).then(() => own);
    end.catch(() => undefined); // an earlier refusal may end the walk before its turn
    return end;
  });
  const record = await asked.record;
  const isLeftOut = {
    ...skips,
    miscCost: skips.miscCost || isOfNormalOrder(record),
    site: isSiteRequest(record),
  };
  const all = nothingFound();
  for (const [place, step] of steps.entries()) {
    if ('refuse' in step) {
      if (step.on.some((flag) => all.flags.has(flag)))
        return { refusal: REFUSALS[step.refuse]({ ...asked, ...all }) };
      continue;
    }
    if (step.not?.some((reason) => isLeftOut[reason])) continue;
    const found = await begun[place];
    if (!found) continue;
    for (const flag of found.flags) all.flags.add(flag);
    for (const [flag, detail] of found.details) all.details.set(flag, detail);
    Object.assign(all.pending, found.pending);
    all.laborTime.push(...found.laborTime);
  }
  const { flags, laborTime } = all;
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
  try {
    const needed = steps.flatMap((step) => ('check' in step && JUDGES_BY.get(step.check)) || []);
    const record = getServiceAssignmentRecord(request, request.isRevert ? [] : needed);
    return await walk(steps, { request, status: targetOf(request), record }, skips);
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
