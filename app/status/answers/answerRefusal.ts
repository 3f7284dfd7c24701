import { announce } from 'tavrin-common/actions/announce';
import { MiscCostReportingActionCreator } from 'tavrin-common/actions/MiscCostReportingActionCreator';
import { ServiceAssignmentReportedTimeActionCreator as TimeReports } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { ServiceLineActionCreator } from 'tavrin-common/actions/ServiceLineActionCreator';
import { ServiceMiscCostLineActionCreator } from 'tavrin-common/actions/ServiceMiscCostLineActionCreator';
import { ServiceAssignmentReportedTimeStatus } from 'tavrin-common/common/constants';
import { waitsForNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { messageOf } from 'tavrin-common/core/messageOf';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { type JobInQuestion, tellAbout } from '../../base/dialogs/askAbout';
import type { StatusChangeRequest, StatusRefusal } from '../StatusChange';
import { refuseWithWay } from './refuseWithWay';
import { askToGoOn, showRefusal } from './StatusMessage';

const TOAST_MS = 2_000;

const submitCosts = (costs: readonly EntityRecord[]): Promise<void> =>
  IsFeatureEnabled('UseTkw402MiForMiscCost')
    ? ServiceMiscCostLineActionCreator.submitServiceMiscCostLineForApproval(costs)
    : MiscCostReportingActionCreator.submitServiceLineMiscCostForApproval(costs);

type Pending = Extract<StatusRefusal, { type: 'HAS_PENDING_REPORTS' }>;

/**
 * Asks whether hours and costs are handed in. That takes along drafts, and what the office has rejected and may want
 * corrected first. What has reported itself is nobody's draft.
 */
function questionOf({ costs, hours }: Pending): string {
  const has = (status: number, among = hours) => among.some(({ Status }) => Number(Status) === status);
  const entered = hours.filter(({ AutoReporting }) => !Number(AutoReporting));
  const ofHours = costs.length
    ? text(
        'MessageBox_PendingReportsConfirmation',
        'These costs and hours are not handed in for approval yet. Hand them in and go on?',
      )
    : text('MessageBox_PendingTimeReportConfirmation');
  return [
    hours.length ? ofHours : text('MessageBox_PendingMiscCostConfirmation'),
    has(ServiceAssignmentReportedTimeStatus.Draft, entered) &&
      text('MessageBox_DraftsToo', 'Drafts are handed in, too.'),
    has(ServiceAssignmentReportedTimeStatus.Rejected) &&
      text(
        'MessageBox_RejectedHours',
        'Rejected hours go in again as they stand. To correct them first, choose "No" and open them in the job.',
      ),
  ]
    .filter(Boolean)
    .join(' ');
}

export async function handIn({ costs, hours }: Pick<Pending, 'costs' | 'hours'>): Promise<void> {
  if (costs.length) await submitCosts(costs);
  if (hours.length) await TimeReports.submitServiceAssignmentReportedTimeForApproval(hours);
}

async function reportLines(lineIds: readonly string[]): Promise<void> {
  const outcome = await ServiceLineActionCreator.processUnreportedLines(lineIds);
  // The error itself only says "HAS_UNREPORTED_LINES".
  if (!outcome.ok) throw outcome.error.cause ?? outcome.error;
  if (ZelkUtils.isServerUsable())
    ToastActionCreator.displayToast(text('MessageBox_HandingIn', 'Processing'), TOAST_MS);
  else ToastActionCreator.displayToast(waitsForNetworkText(true));
}

/** Saves something that a status change needs, and says so if it could not. */
export async function isSaved(job: JobInQuestion, what: string, save: () => Promise<void>): Promise<boolean> {
  const outcome = await announce(what, save);
  if (!outcome.ok) await showRefusal(job, text('MessageBox_RequestError'), messageOf(outcome.error));
  return outcome.ok;
}

/**
 * Shows a refusal, or asks its question and submits the records. True: the change may be tried again. That is so only once
 * the submission is saved: the upload behind the change must find it.
 */
export async function answerRefusal(
  refusal: StatusRefusal,
  { job, statusText: newStatus }: StatusChangeRequest,
): Promise<boolean> {
  const submit = (work: () => Promise<void>) => isSaved(job, 'answerRefusal - submit', work);
  if (refusal.type === 'HAS_PENDING_REPORTS')
    return (await askToGoOn(job, questionOf(refusal), refusal.text)) && submit(() => handIn(refusal));

  if (refusal.type === 'HAS_UNREPORTED_LINES') {
    // The change is made. Nothing asks again, so this comes by the job's name, whatever is open by then.
    const question = text('MessageBox_UnreportedLinesConfirmation');
    if (await askToGoOn(job, question, refusal.text, tellAbout))
      await submit(() => reportLines(refusal.lineIds));
    return false;
  }

  const message = text(refusal.type ? 'MessageBox_PendingTransactionExist' : 'MessageBox_RequestError');
  const tabs = refusal.tabs;
  if (tabs?.some(Boolean)) await refuseWithWay(job, { newStatus, message, details: refusal.text, tabs });
  else await showRefusal(job, message, refusal.text);
  return false;
}
