import { announce } from 'tavrin-common/actions/announce';
import { MiscCostReportingActionCreator } from 'tavrin-common/actions/MiscCostReportingActionCreator';
import { ServiceAssignmentReportedTimeActionCreator as TimeReports } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { ServiceLineActionCreator } from 'tavrin-common/actions/ServiceLineActionCreator';
import { ServiceMiscCostLineActionCreator } from 'tavrin-common/actions/ServiceMiscCostLineActionCreator';
import { ServiceAssignmentReportedTimeStatus } from 'tavrin-common/common/constants';
import { waitsForNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { ServiceAssignmentReportedTime } from 'tavrin-common/common/records/transactions';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { messageOf } from 'tavrin-common/core/messageOf';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { type JobInQuestion, tellAbout } from '../../base/dialogs/askAbout';
import type { StatusChangeRequest, StatusCheckSkips, StatusRefusal } from '../StatusChange';
import { refuseWithWay } from './refuseWithWay';
import { askToGoOn, showRefusal } from './StatusMessage';

const TOAST_MS = 2_000;

/** What a refusal offers to do with the records that it names. */
interface Offer {
  readonly question: string;
  submit(): Promise<void>;
  /** The checks that a second try goes without; absent when the change is made already. */
  readonly skips?: StatusCheckSkips;
}

const submitCosts = (costs: readonly EntityRecord[]): Promise<void> =>
  IsFeatureEnabled('UseTkw402MiForMiscCost')
    ? ServiceMiscCostLineActionCreator.submitServiceMiscCostLineForApproval(costs)
    : MiscCostReportingActionCreator.submitServiceLineMiscCostForApproval(costs);

async function reportLines(lineIds: readonly string[]): Promise<void> {
  const outcome = await ServiceLineActionCreator.processUnreportedLines(lineIds);
  // The error itself only says "HAS_UNREPORTED_LINES".
  if (!outcome.ok) throw outcome.error.cause ?? outcome.error;
}

/**
 * Asks whether hours are handed in. That takes along drafts, and what the office has rejected and may want corrected first.
 * What has reported itself is nobody's draft.
 */
function questionOfHours(reports: readonly ServiceAssignmentReportedTime[]): string {
  const has = (status: number, among = reports) => among.some(({ Status }) => Number(Status) === status);
  const entered = reports.filter(({ AutoReporting }) => !Number(AutoReporting));
  return [
    text('MessageBox_PendingTimeReportConfirmation'),
    has(ServiceAssignmentReportedTimeStatus.Draft, entered) &&
      text('MessageBox_DraftsToo', 'Drafts are handed in, too.'),
    has(ServiceAssignmentReportedTimeStatus.Rejected) &&
      text(
        'MessageBox_RejectedHours',
        'Rejected hours are handed in again as they stand. To correct them first, choose "No" and open them in the job.',
      ),
  ]
    .filter(Boolean)
    .join(' ');
}

function offerOf(refusal: StatusRefusal): Offer | undefined {
  switch (refusal.type) {
    case 'HAS_UNREPORTED_LINES':
      return {
        question: text('MessageBox_UnreportedLinesConfirmation'),
        submit: () => reportLines(refusal.lineIds),
      };
    case 'HAS_PENDING_TIME_REPORT':
      return {
        question: questionOfHours(refusal.reports),
        submit: () => TimeReports.submitServiceAssignmentReportedTimeForApproval(refusal.reports),
        skips: { miscCost: true, timeReport: true },
      };
    case 'HAS_PENDING_MISC_COST':
      return {
        question: text('MessageBox_PendingMiscCostConfirmation'),
        submit: () => submitCosts(refusal.costs),
        skips: { miscCost: true, timeReport: false },
      };
    default:
      return undefined;
  }
}

/** Saves something that a status change needs, and says so if it could not. */
export async function isSaved(job: JobInQuestion, what: string, save: () => Promise<void>): Promise<boolean> {
  const outcome = await announce(what, save);
  if (!outcome.ok) await showRefusal(job, text('MessageBox_RequestError'), messageOf(outcome.error));
  return outcome.ok;
}

/**
 * Shows a refusal, or asks its question and submits the records. Gives the skips with which to try again, and only once
 * the submission is saved: the upload behind the change must find it.
 */
export async function answerRefusal(
  refusal: StatusRefusal,
  { job, statusText: newStatus }: StatusChangeRequest,
): Promise<StatusCheckSkips | undefined> {
  const offer = offerOf(refusal);
  if (!offer) {
    const message = text(refusal.type ? 'MessageBox_PendingTransactionExist' : 'MessageBox_RequestError');
    const tabs = 'tabs' in refusal ? refusal.tabs : undefined;
    if (tabs?.some(Boolean)) await refuseWithWay(job, { newStatus, message, details: refusal.text, tabs });
    else await showRefusal(job, message, refusal.text);
    return undefined;
  }
  // Once the change is made nothing asks again, so this comes by the job's name, whatever is open by then.
  const ask = offer.skips ? undefined : tellAbout;
  if (!(await askToGoOn(job, offer.question, refusal.text, ask))) return undefined;
  if (!(await isSaved(job, 'answerRefusal - submit', offer.submit))) return undefined;
  if (ZelkUtils.isServerUsable())
    ToastActionCreator.displayToast(text('MessageBox_HandingIn', 'Processing'), TOAST_MS);
  else ToastActionCreator.displayToast(waitsForNetworkText(true));
  return offer.skips;
}
