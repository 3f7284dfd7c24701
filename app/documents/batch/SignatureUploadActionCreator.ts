/*
 * Runs the check and the upload of a shared signature through `announce`, and dispatches how they
 * ended. A refused check dispatches nothing and is told only by the returned value, whereas an
 * upload dispatches complete, partial or failed. Uploads share one module-wide promise, so two
 * never run at once.
 */
import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { Dispatcher } from '../../base/dispatch/Dispatcher';
import type { BatchRefusal, BatchResult, Selection } from '../../selection/Batch';
import { failureText } from '../failureText';
import type { GivenSignature, SignatureKind } from '../signatureRecords';
import { SignatureUploadAPI } from './SignatureUploadAPI';

let runningUpload: Promise<Outcome<BatchResult>> | undefined;

/** One signature for several assignments. */
export const SignatureUploadActionCreator = {
  /** Gives undefined when the selection may be signed off. */
  async validateMultipleSelection(
    selection: Selection,
    kind: SignatureKind,
  ): Promise<BatchRefusal | undefined> {
    const outcome = await announce(
      'error validating multiple selection',
      () => SignatureUploadAPI.validateForSignOff(kind, selection),
      (refusal) => {
        if (!refusal)
          Dispatcher.dispatch('VALIDATE_MULTIPLE_SIGNATURE_DONE', { isCustomer: kind === 'customer' });
      },
      (error) => Dispatcher.dispatch('VALIDATE_MULTIPLE_SIGNATURE_ERROR', { error }),
    );
    // A check that broke down is turned into a refusal, so undefined always means that signing may
    // go ahead.
    return outcome.ok ? outcome.result : { reason: 'check failed' };
  },

  /** Fails when no assignment has got the signature. A call during an upload starts nothing, and ends with that one. */
  uploadSignature(selection: Selection, given: GivenSignature): Promise<Outcome<BatchResult>> {
    const isCustomer = given.kind === 'customer';
    // The right side is evaluated only when no upload is running. A second call's selection and
    // signature are therefore dropped, and it receives the first call's outcome.
    runningUpload ??= announce(
      'Error encountered while uploading multiple signature',
      () => SignatureUploadAPI.uploadMultipleSignature(selection, given),
      ({ failed }) =>
        failed.length
          ? Dispatcher.dispatch('UPLOAD_MULTIPLE_SIGNATURE_PARTIAL_DONE', {
              failedUploads: failed,
              isCustomer,
            })
          : Dispatcher.dispatch('UPLOAD_MULTIPLE_SIGNATURE_DONE', { isCustomer }),
      (error) =>
        Dispatcher.dispatch('UPLOAD_MULTIPLE_SIGNATURE_FAILED', {
          isCustomer,
          errorMessage: failureText(error),
        }),
    ).finally(() => {
      // Cleared after success and failure alike; otherwise each later call would get this old
      // outcome and upload nothing.
      runningUpload = undefined;
    });
    return runningUpload;
  },
};
