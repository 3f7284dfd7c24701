/*
 * Listens to the framework's stores and opens the dialog that an event asks for, then reports the
 * outcome back by an action where one is due. The handlers do not wait for their dialogs, so the
 * stores are not held up.
 */
import { DetailActionCreator } from 'tavrin-common/actions/DetailActionCreator';
import { DetailActionStore } from 'tavrin-common/stores/DetailActionStore';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { yesOrNo } from '../../base/dialogs/yesOrNo';
import { readAssignmentSummary } from '../../base/state/assignmentSummary';
import type { SigInfo } from '../../documents/Documents';
import { viewDocuments, viewSignature } from './documentDialogs';

async function askAboutMissingItem(): Promise<void> {
  const proceeds = await ask({
    title: text('Label_Warning'),
    message: text('Warning_ItemNotInWarehouse', 'Item does not exist in warehouse. Proceed?'),
    ...yesOrNo(),
  });
  // Only a clear no discards the values. Any other outcome without a yes sends neither action.
  if (proceeds) DetailActionCreator.setValuesAndProceed();
  else if (proceeds === false) DetailActionCreator.discardValuesAndNotProceed();
}

/** The signature was chosen in the list of documents, which comes back after it. */
async function viewListedSignature({
  isCustomer,
  ...sigInfo
}: SigInfo & { isCustomer: boolean }): Promise<void> {
  await viewSignature({ ...sigInfo, kind: isCustomer ? 'customer' : 'technician' });
  DetailActionCreator.showViewDocumentDialog();
}

/** Shows the dialogs that the framework's controls ask for by an action. Gives the function that ends it. */
export function requestedDialogs(): () => void {
  const stops = [
    listen(DetailStore, { ITEM_NOT_EXIST_STILL_PROCEED: () => void askAboutMissingItem() }),
    listen(DetailActionStore, {
      // The summary is read when the event comes, not when listening starts, so the list belongs
      // to the assignment that is open then.
      SHOW_VIEW_DOCUMENT_DIALOG: () => void viewDocuments(readAssignmentSummary()),
      SHOW_SIGNATURE_DIALOG: (signature) =>
        void viewListedSignature(signature as SigInfo & { isCustomer: boolean }),
    }),
  ];
  // Ends the listening only; a dialog that is already open is not closed by it.
  return () => {
    for (const stop of stops) stop();
  };
}
