/*
 * Turns ticked documents into print requests, in one or two steps. An order confirmation is queued
 * directly, while the others are handed to PrintToEmailDialog, which asks for a recipient and
 * queues them itself. What has been requested loses its tick and is listed below the boxes, so the
 * dialog can stay open for more. The set of queued requests is shared with the mail dialog and
 * outlives it, which lets an interrupted attempt resume without sending twice.
 */
import { useState } from 'react';
import type { PrintableDocuments } from 'tavrin-common/common/validation/printableDocuments';
import type { PrintableDocument } from 'tavrin-common/services/PrintDocumentService';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { Checkbox } from 'tavrin-common/ui/kit/fields/Checkbox';
import { text } from 'tavrin-common/ui/kit/text';
import { failureText } from '../failureText';
import { Message, type MessageText } from '../Message';
import { useOneAtATime } from '../useOneAtATime';
import { PrintDocumentActionCreator } from './PrintDocumentActionCreator';
import { type PrintRequest, PrintToEmailDialog, printBegun } from './PrintToEmailDialog';

/** The documents in the order of the list, each with the key of its name. */
const DOCUMENTS: readonly (readonly [PrintableDocument, label: string])[] = [
  ['WorkOrder', 'PrintDocument_WorkOrder'],
  ['OrderConfirmation', 'PrintDocument_OrderConfirmation'],
  ['Quotation', 'PrintDocument_Quotation'],
  ['InvoiceProposal', 'PrintDocument_InvoiceProposal'],
  ['Invoice', 'PrintDocument_Invoice'],
  ['ErrorReport', 'PrintDocument_ServiceErrorReport'],
];

export interface PrintDocumentDialogProps {
  printableDocuments: PrintableDocuments;
  serviceAssignmentID: string;
  /**
   * With null or undefined the mail dialog reads no contacts and shows no fields, so the documents
   * go without a recipient.
   */
  accountID?: string | number | null;
  onClose: () => void;
}

/** Lets the technician tick documents to print. All but the order confirmation go on to ask for their recipient. */
export function PrintDocumentDialog(props: PrintDocumentDialogProps) {
  const { printableDocuments, serviceAssignmentID, accountID, onClose } = props;
  // A map keeps the order in which the boxes were first touched, and that is the order of the requests.
  const [ticks, setTicks] = useState<ReadonlyMap<PrintableDocument, boolean>>(new Map());
  /** What these ticks have queued so far. */
  const [queued, setQueued] = useState(new Set<string>());
  // Only grows while the dialog is open. It feeds the note, turns Cancel into Close, and tells the
  // mail dialog whether to mention the confirmation.
  const [requested, setRequested] = useState<ReadonlySet<PrintableDocument>>(new Set());
  // Serves as list and as switch: the mail dialog is mounted while this is set, and each opening
  // starts with empty fields.
  const [toMail, setToMail] = useState<readonly PrintRequest[]>();
  const [message, setMessage] = useState<MessageText>();
  const [isBusy, run] = useOneAtATime();

  /** Takes away the ticks, too: the next press would request the same once more. */
  function addRequested(types: readonly PrintableDocument[]): void {
    // Both setters build on the state at the time of the update, because this runs after awaits,
    // when the values captured by the caller may be old.
    setRequested((earlier) => new Set([...earlier, ...types]));
    setTicks((earlier) => new Map([...earlier].filter(([type]) => !types.includes(type))));
  }
  async function print(): Promise<void> {
    // Unticking leaves the type in the map with false, so the keys alone would include it.
    const ticked = [...ticks.keys()].filter((type) => ticks.get(type));
    if (!ticked.length)
      return setMessage({
        message: text('MessageBox_PleaseSelectAnItemToPrint', 'Please select an item to print'),
      });
    // With WorkOrder, OrderConfirmation and Quotation ticked, this gives WorkOrder and Quotation.
    // The confirmation is queued first, and the mail dialog then opens for these two.
    const others = ticked.filter((type) => type !== 'OrderConfirmation');
    if (ticked.includes('OrderConfirmation')) {
      const outcome = await PrintDocumentActionCreator.printDocument(
        serviceAssignmentID,
        'OrderConfirmation',
      );
      // Stops before the mail dialog opens. All ticks stay, so the next press tries the whole
      // selection again.
      if (!outcome.ok)
        return setMessage({ message: `${text('MessageBox_PrintFailed')}. ${failureText(outcome.error)}` });
      // Must happen before the mail dialog opens: after a Cancel there, the next press would
      // otherwise queue the confirmation a second time.
      addRequested(['OrderConfirmation']);
    }
    if (others.length) setToMail(others.map((documentType) => ({ serviceAssignmentID, documentType })));
    else setMessage(printBegun(true));
  }

  // Follows the fixed list, not the order of the requests: a confirmation queued before a work
  // order is still named after it.
  const names = DOCUMENTS.filter(([type]) => requested.has(type)).map(([, label]) => text(label));
  return (
    <>
      <ModalDialog
        name="PrintDocument"
        title={text('Label_PrintDocument')}
        disableCloseOverlayOnClick
        onClose={() => !isBusy && onClose()}
        secondaryButtonText={requested.size ? text('Button_Close') : text('Button_Cancel')}
        primaryButtonText={text('Button_Print')}
        onPrimaryButtonClick={() => run(print)}
        content={
          <div>
            {DOCUMENTS.filter(([type]) => printableDocuments[`show${type}`]).map(([type, label]) => (
              <Checkbox
                key={type}
                controlName={type}
                label={text(label)}
                value={ticks.get(type) ?? false}
                onValueChange={(isTicked) => {
                  setTicks(new Map(ticks).set(type, isTicked));
                  // A changed selection starts a new attempt, so what was queued for the old one
                  // no longer holds anything back. A new set is made, since the mail dialog adds
                  // to the one it was given.
                  setQueued(new Set());
                }}
              />
            ))}
            {requested.size > 0 && (
              <p className="note">{text('Label_PrintRequested', 'Requested: {0}', names.join(', '))}</p>
            )}
          </div>
        }
      />
      {toMail && (
        <PrintToEmailDialog
          accountID={accountID}
          usePrint={SettingsStore.getDisablePrintPrompt()}
          documentTypes={toMail}
          hasConfirmation={requested.has('OrderConfirmation')}
          queued={queued}
          onClose={(isRequested) => {
            // After a Cancel the ticks and the queued set stay, so pressing Print again leaves out
            // what was already queued for the same recipient.
            if (isRequested) addRequested(toMail.map(({ documentType }) => documentType));
            setToMail(undefined);
          }}
        />
      )}
      {message && <Message {...message} onClose={() => setMessage(undefined)} />}
    </>
  );
}
