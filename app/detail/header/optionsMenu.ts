/*
 * Builds the entries of the header's menu from the open record, as it is at the moment of the
 * call. Status, connection, papers and signatures are read once and held by the entries, so a
 * change shows only when the menu is built again. Entries that cannot be used now mostly stay in
 * the list, disabled and with a reason; the sign-offs are left out instead. The callbacks lead to
 * the document dialogs or to a new assignment.
 */
import { StatusType } from 'tavrin-common/common/constants';
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { isNumbered } from 'tavrin-common/common/entities/isNumbered';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { MenuOption } from 'tavrin-common/ui/kit/popups/OptionsMenu';
import { text } from 'tavrin-common/ui/kit/text';
import type { AssignmentSummary } from '../../base/state/assignmentSummary';
import { isSignable } from '../../documents/isSignable';
import { maySignAgain } from '../../documents/maySignAgain';
import type { SignatureKind } from '../../documents/signatureRecords';
import { statusNameOf } from '../../status/statusNames';
import { ChildDetailStore } from '../assignment/ChildDetailStore';
import { siteServiceOf } from '../assignment/siteServiceOf';
import type { OpenRecord } from '../OpenRecord';
import { createAssignment } from '../records/addItem';
import { assignmentStatus, isApproved } from './buttonRule';
import {
  attachFile,
  captureImage,
  captureSignature,
  captureVideo,
  printableOf,
  printDocuments,
  viewSignature,
} from './documentDialogs';

const SIGN_OFFS = {
  customer: {
    signKey: 'Label_ConfirmSignOff',
    viewKey: 'Label_ViewSignOff',
  },
  technician: {
    signKey: 'Label_ConfirmTechSignOff',
    viewKey: 'Label_ViewTechSignOff',
  },
} as const;

const entry = (key: string, run: () => unknown, disabled = false): MenuOption => ({
  label: text(key),
  callback: run,
  disabled,
});

/** Who may sign more than once does so from the arrival on; the others sign once, when the work is done. */
function signOff(kind: SignatureKind, status: number, summary: AssignmentSummary): MenuOption[] {
  const { signKey, viewKey } = SIGN_OFFS[kind];
  const sign = entry(signKey, () => captureSignature(kind, summary));
  // Both bounds are exclusive: at ArrivedOnSite itself there is no entry yet, and at
  // WorkApprovedByCustomer there is none any more. This branch offers signing only, never viewing.
  if (IsFeatureEnabled('HandlingMultipleSignatures') && maySignAgain(kind))
    return status > StatusType.ArrivedOnSite && status < StatusType.WorkApprovedByCustomer ? [sign] : [];
  if (!isSignable(status)) return [];
  const signature = ChildDetailStore.signatureOf(kind);
  // With single signing, a stored signature turns the entry from signing into viewing, so the same
  // kind is not signed twice from here.
  return [signature ? entry(viewKey, () => viewSignature(signature)) : sign];
}

/** Says why the job's order takes no further operation; undefined where it does. */
function whyNoOperation(summary: AssignmentSummary): string | undefined {
  // The plant comes first, so its reason is given whatever the switch and the order number say.
  if (siteServiceOf(summary))
    return text('MessageBox_NoMoreWorkOnPlant', 'No more work can be added to a job of a plant.');
  if (IsFeatureEnabled('RemoveCreateOperation') && !isNumbered(summary.ServiceOrderHead_OrderNumber))
    return text('Label_NoOrderNumber_Online');
  return undefined;
}

/** The entries under the header's "more" button. Approved work can only be printed. */
export function optionsMenu(record: OpenRecord): readonly MenuOption[] {
  const { summary, route, current, isOnline } = record;
  if (!summary) return [];
  const status = assignmentStatus(record);
  const papers = printableOf(summary, current);
  // One printable paper is enough, but a dispatched job has none to offer, even if printableOf
  // names some.
  const hasPapers = statusNameOf(status) !== 'Dispatched' && Object.values(papers).some(Boolean);
  const print = {
    ...entry('Label_PrintDocument', () => printDocuments(summary, papers), !hasPapers),
    whyDisabled: text('MessageBox_NoPaperwork', 'There is no paperwork to send for this job yet.'),
  };
  // Must come before the other entries are put together. The print entry can still be disabled
  // here, when there are no papers.
  if (isApproved(record)) return [print];
  const later = text(
    'MessageBox_AttachLater',
    'Take pictures with the camera of your device, and attach them here once you are online, before the job is signed off.',
  );
  // For entries that need the network. Signing and printing do not use it, and stay enabled
  // offline.
  const online = (key: string, run: () => unknown): MenuOption => ({
    ...entry(key, run, !isOnline),
    whyDisabled: noConnectionText(later),
  });
  const whyDisabled = whyNoOperation(summary);
  // The reason also decides the state: undefined means enabled. Each sign-off adds one entry or
  // none, so the menu has five to seven entries.
  return [
    {
      ...entry('Button_CreateNewAssignment', () => createAssignment(route), whyDisabled !== undefined),
      whyDisabled,
    },
    ...signOff('customer', status, summary),
    ...signOff('technician', status, summary),
    online('Label_CaptureImage', () => captureImage(summary)),
    online('Label_CaptureVideo', () => captureVideo(summary)),
    online('Label_AttachFile', () => attachFile(summary)),
    print,
  ];
}
