import { Dispatcher } from '../../base/dispatch/Dispatcher';
import { offerServiceReport } from '../../documents/print/offerServiceReport';
import { requestFailure } from '../checks/refusalTexts';
import type { StatusChangeRequest, StatusRefusal } from '../StatusChange';
import { settleSignOffs } from './signOffQuestion';

/** Ends approved work: the question about sign-offs, the offer to print, the closing. Gives what could not be queued. */
export async function completeApproval(request: StatusChangeRequest): Promise<StatusRefusal | undefined> {
  const appended = await settleSignOffs(request.assignmentID);
  await offerServiceReport(request.job, request.accountID);
  Dispatcher.dispatch('CLOSE_ASSIGNMENT', { assignmentID: request.assignmentID });
  return appended.ok ? undefined : requestFailure(appended.error);
}
