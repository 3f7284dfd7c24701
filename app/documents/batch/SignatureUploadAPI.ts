/*
 * Decides whether one signature may be given for a selection of service assignments, and stores it
 * for each of them. The check first replaces what the rows say about signatures and statuses with
 * fresher values, then leaves the verdict to `refuseSignOff`. A lookup that fails does not stop
 * the check; the row's own values stand in. The upload does not repeat the check, so validation
 * has to come first.
 */
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { KabroService } from 'tavrin-common/services/KabroService';
import { ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import { latestStatus } from '../../base/state/jobStatus';
import type { BatchRefusal, BatchResult, Selection, ServiceAssignmentDetail } from '../../selection/Batch';
import { labelOf } from '../../selection/MultipleSelectionAPI';
import { lastSignature, signaturesOf } from '../jobSignatures';
import { maySignAgain } from '../maySignAgain';
import { storeSignature } from '../requests/storeSignature';
import { type GivenSignature, newGuvIdentifier, type SignatureKind } from '../signatureRecords';
import { refuseSignOff, signatureFieldOf } from './signOffRules';

/**
 * Ids become strings because the statuses are matched with `===`: a row's 7 has to equal a stored
 * '7'. A missing id becomes an empty string.
 */
const keysOf = (detail: ServiceAssignmentDetail) => ({
  assignmentId: String(detail.ServiceAssignmentID ?? ''),
  elementId: String(detail.ServiceAssignmentElementID ?? ''),
});

/** Gives each job the status in which it stands. When the device's cannot be read, those of the rows do. */
async function getUpdatedStatuses(selection: Selection): Promise<Selection> {
  const user = UserLocalStorage.getCrmUserId() ?? '';
  // One call covers the whole selection. A failed read counts as no changes, so `latestStatus`
  // then gets only the row's status.
  const changes = await LocalCache.getMaxChangeStatusDatePerId(selection.map(keysOf), user).catch(() => []);
  return selection.map((detail) => {
    const { assignmentId, elementId } = keysOf(detail);
    const latest = changes.find(
      (change) =>
        change.ServiceAssignmentId === assignmentId && change.ServiceAssignmentElementId === elementId,
    );
    const Status = latestStatus(detail.Status, latest?.Status);
    // The row is copied, not changed, since the caller still holds the selection. Without any
    // status the row passes through as it is.
    return Status ? { ...detail, Status } : detail;
  });
}

/** Names the signature of that kind that counts, which the agenda's row may not know yet. */
async function withOwnSignature(
  kind: SignatureKind,
  detail: ServiceAssignmentDetail,
): Promise<ServiceAssignmentDetail> {
  const field = signatureFieldOf(kind);
  const listed = { [kind]: detail[field] as string | null };
  const signatures = await signaturesOf(keysOf(detail).assignmentId, listed).catch(() => undefined);
  // A lookup that succeeds overrules the row even when it finds no signature of this kind: the
  // field then becomes undefined. Only a failed lookup keeps the row's value.
  return signatures ? { ...detail, [field]: lastSignature(signatures, kind)?.guvIdentifier } : detail;
}

async function signFor(detail: ServiceAssignmentDetail, given: GivenSignature): Promise<void> {
  const assignment = {
    serviceAssignmentID: keysOf(detail).assignmentId,
    workOrderNo: detail.OrderNumber,
    workOrderOperationNo: detail.AssignmentNumber,
  };
  try {
    const template = await ServiceAssignmentService.createServiceAssignmentDocument();
    // The identifier is made inside the call for one assignment, so two assignments never share
    // one, although `given` is the same for both.
    await storeSignature({ given, assignment, guvIdentifier: newGuvIdentifier(), road: 'batch' }, template);
  } catch (error) {
    const what = `Failed to upload signature (${labelOf(detail)}) error: `;
    LoggerUtils.logZelkError(`[SignatureUploadAPI - uploadMultipleSignature] ${what}`, error);
    // Thrown again after logging, because `uploadMultipleSignature` tells success from failure by
    // whether this promise rejects.
    throw error;
  }
}

export const SignatureUploadAPI = {
  async validateForSignOff(kind: SignatureKind, selection: Selection): Promise<BatchRefusal | undefined> {
    const signed = await Promise.all(selection.map((detail) => withOwnSignature(kind, detail)));
    return refuseSignOff(kind, await getUpdatedStatuses(signed), {
      handlesSeveral: IsFeatureEnabled('HandlingMultipleSignatures'),
      maySignAgain: maySignAgain(kind),
    });
  },

  /** Gives each assignment a copy of its own. Rejects when none has got one, so that the signature is not given up. */
  async uploadMultipleSignature(selection: Selection, given: GivenSignature): Promise<BatchResult> {
    // Awaited before anything is signed: if this rejects, no assignment has been started.
    await KabroService.requireDocumentServer();
    const ends = await Promise.allSettled(selection.map((detail) => signFor(detail, given)));
    // `allSettled` keeps the order of the selection, so the index links each end to its
    // assignment. If the second of three rejects, `done` holds the first and third, and `failed`
    // the second.
    const done = selection.filter((_, index) => ends[index]?.status === 'fulfilled');
    const failure = ends.find((end) => end.status === 'rejected');
    // With several failures, the first in selection order is the one reported. An empty selection
    // has no failure and gives two empty lists.
    if (failure && !done.length) throw failure.reason;
    return { done, failed: selection.filter((detail) => !done.includes(detail)) };
  },
};
