import { StatusType } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import type { TableName } from 'tavrin-common/common/records/tables';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import type { StatusChangeRequest, StatusRefusal } from '../StatusChange';
import { targetOf } from '../statusNames';
import { asBuiltFailed, asBuiltPending } from './asBuiltTransactions';
import { getServiceAssignmentRecord, isOfNormalOrder, isSiteRequest } from './assignmentRecord';
import type { Asked, Check, Findings } from './CheckRun';
import { failedCosts, failedTimeReports } from './failedRequests';
import { inspectionTasks } from './inspectionTasks';
import { pendingMaterial } from './materialLines';
import { meterReadings } from './meterReadings';
import { pendingCosts } from './pendingCosts';
import { labourTime, pendingTimeReports } from './pendingTimeReports';
import { checkFailure, refusalOf } from './refusalTexts';
import { serviceReport } from './serviceReport';

/** Why a check is left out: the request is on a position or equipment, costs are no matter of its order, or all is handed in. */
type Reason = 'site' | 'normal order' | 'handed in';
interface Step {
  readonly check: Check;
  readonly not?: readonly Reason[];
}

/** Once the job has left the agenda, nobody can mend or hand in what these find. */
const REPORTS: readonly Step[] = [
  { check: failedTimeReports },
  { check: failedCosts, not: ['site'] },
  { check: pendingCosts, not: ['site', 'normal order', 'handed in'] },
  { check: pendingTimeReports, not: ['handed in'] },
];

/** The checks of each status. Other statuses have none. */
const CHECKS: Readonly<Record<number, readonly Step[]>> = {
  [StatusType.WorkCompleted]: [
    { check: serviceReport },
    { check: meterReadings, not: ['site'] },
    { check: inspectionTasks },
    ...REPORTS,
  ],
  [StatusType.WorkApprovedByCustomer]: [
    { check: serviceReport },
    { check: asBuiltPending, not: ['site'] },
    { check: asBuiltFailed, not: ['site'] },
    ...REPORTS,
    { check: pendingMaterial },
    { check: labourTime },
  ],
  [StatusType.Rejected]: REPORTS,
  [StatusType.ToBeReasigned]: REPORTS,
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
 * Makes all checks at once: each has a request of its own, and the technician waits. What has to be mended is told in one
 * refusal, and before a check that has failed is.
 */
async function walk(steps: readonly Step[], asked: Asked, isHandedIn: boolean): Promise<Checked> {
  const begun = steps
    .filter(({ not }) => !(isHandedIn && not?.includes('handed in')))
    .map(({ check, not }) => {
      const found = nothingFound();
      return { not, found, end: check({ ...asked, ...found }).catch((error: unknown) => ({ error })) };
    });
  const record = await asked.record;
  const isLeftOut = {
    site: isSiteRequest(record),
    'normal order': isOfNormalOrder(record),
    'handed in': false,
  };
  const all = nothingFound();
  let failure: { error: unknown } | undefined;
  for (const { not, found, end } of begun) {
    if (not?.some((reason) => isLeftOut[reason])) continue;
    failure = (await end) ?? failure;
    for (const flag of found.flags) all.flags.add(flag);
    for (const [flag, detail] of found.details) all.details.set(flag, detail);
    Object.assign(all.pending, found.pending);
    all.laborTime.push(...found.laborTime);
  }
  const refusal = refusalOf({ ...asked, ...all });
  if (failure && refusal?.type !== 'HAS_PENDING_LINES') throw failure.error;
  return {
    refusal,
    record,
    isTimeMissing: all.flags.has('HAS_NO_TIME_REPORT'),
    isTimeUnread: all.flags.has('HAS_UNREAD_TIME_REPORTS'),
    laborTime: all.laborTime,
  };
}

/**
 * Decides whether the change may go ahead. It never rejects: a change that cannot be checked is refused. `isHandedIn`: whether
 * costs and hours are handed in has been asked.
 */
export async function checkStatusChange(request: StatusChangeRequest, isHandedIn = false): Promise<Checked> {
  const steps = CHECKS[targetOf(request)];
  if (!steps) return {};
  try {
    const needed = steps.flatMap(({ check }) => JUDGES_BY.get(check) ?? []);
    const record = getServiceAssignmentRecord(request, request.isRevert ? [] : needed);
    return await walk(steps, { request, status: targetOf(request), record }, isHandedIn);
  } catch (error) {
    LoggerUtils.logZelkError('[StatusCheckChain - checkStatusChange]', error);
    return { refusal: checkFailure(error) };
  }
}
