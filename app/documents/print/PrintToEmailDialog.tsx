import { useEffect, useState } from 'react';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { waitsForNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { isServerUsable } from 'tavrin-common/core/net/usableServer';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';
import type { PrintableDocument } from 'tavrin-common/services/PrintDocumentService';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { Dropdown } from 'tavrin-common/ui/kit/fields/Dropdown';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { text } from 'tavrin-common/ui/kit/text';
import { failureText } from '../failureText';
import { Message, type MessageText } from '../Message';
import { useOneAtATime } from '../useOneAtATime';
import { PrintDocumentActionCreator } from './PrintDocumentActionCreator';
import { type Contact, contactList, isEmailAddress } from './recipients';

export interface PrintRequest {
  serviceAssignmentID: string;
  documentType: PrintableDocument;
}
export interface PrintToEmailDialogProps {
  /** The customer whose contacts are offered. Without one the dialog has no fields. */
  accountID?: string | number | null;
  /** Goes with a service report. */
  usePrint?: boolean;
  documentTypes: readonly PrintRequest[];
  /** An order confirmation was requested beside them, which goes to nobody. */
  hasConfirmation?: boolean;
  /** What is queued already. A second try does not mail it again, also after the dialog was closed in between. */
  queued?: Set<string>;
  /** Called at Cancel, and when the last message has been read: then all documents are requested. */
  onClose: (isRequested: boolean) => void;
}

/**
 * What is said once all requests are queued: nobody knows yet whether they arrive. Without a recipient the office prints
 * the documents, and always an order confirmation. One that is lost or refused shows among the unsent changes.
 */
export function printBegun(hasConfirmation = false, recipient = ''): MessageText {
  const begun = recipient
    ? text('MessageBox_PrintSentTo', 'The office sends this to {0} once it has your request.', recipient)
    : text('MessageBox_PrintBegun', 'The office prints this once it has your request.');
  return {
    title: text('Label_PrintDocument'),
    message: isServerUsable() ? begun : waitsForNetworkText(),
    details: hasConfirmation
      ? text(
          'MessageBox_ConfirmationIsPrinted',
          'An order confirmation is never mailed: the office prints it.',
        )
      : undefined,
  };
}

/** Gives undefined until the account's contacts are read, and when they cannot be. */
function useContacts(accountId: string): readonly Contact[] | undefined {
  const [contacts, setContacts] = useState<readonly Contact[]>();
  useEffect(() => {
    if (!accountId) return;
    BaseDataDbService.fetchTableByColumnFromDb('Contact', 'AccountID', [accountId]).then(
      (rows) => setContacts(contactList(rows)),
      (error: unknown) => LoggerUtils.logZelkError('Error retrieving contact list', error),
    );
  }, [accountId]);
  return contacts;
}

/** Asks who is to get the documents, and queues one request for each. */
export function PrintToEmailDialog(props: PrintToEmailDialogProps) {
  const { accountID, usePrint, documentTypes, hasConfirmation, onClose } = props;
  const contacts = useContacts(String(accountID ?? ''));
  const [contact, setContact] = useState<Contact>();
  const [email, setEmail] = useState('');
  const [message, setMessage] = useState<MessageText>();
  const [isBusy, run] = useOneAtATime();
  const [queued] = useState(props.queued ?? new Set<string>());

  async function submit(): Promise<void> {
    const address = email.trim();
    if (!documentTypes.length) return;
    if (address && !isEmailAddress(address))
      return setMessage({
        message: text('MessageBox_EmailWrongFormat', 'The e-mail address you entered is incorrect.'),
      });
    for (const { serviceAssignmentID, documentType } of documentTypes) {
      const request = [serviceAssignmentID, documentType, contact?.value, address, usePrint] as const;
      if (queued.has(request.join())) continue;
      const outcome = await PrintDocumentActionCreator.printDocument(...request);
      if (!outcome.ok)
        return setMessage({
          message: text('MessageBox_ErrorFailedToPrint'),
          details: failureText(outcome.error),
        });
      queued.add(request.join());
    }
    queued.clear();
    setMessage(printBegun(hasConfirmation, address || contact?.description));
  }

  return (
    <>
      <ModalDialog
        name="PrintToEmail"
        title={text('Label_SendPrintTo')}
        disableCloseOverlayOnClick
        onClose={() => !isBusy && onClose(false)}
        secondaryButtonText={text('Button_Cancel')}
        primaryButtonText={text('Button_Submit')}
        onPrimaryButtonClick={() => run(submit)}
        content={
          <>
            {contacts && (
              <>
                <Dropdown
                  label={text('Label_Contact', 'Contact')}
                  menuItems={contacts}
                  selectedDropDownMenu={contact}
                  onDropDownMenuItemSelected={(chosen) => {
                    setContact(chosen);
                    setEmail(chosen.email);
                  }}
                />
                <Textbox
                  label={text('Label_Email', 'Email')}
                  inputMode="email"
                  value={email}
                  onValueChange={setEmail}
                />
              </>
            )}
            <p className="note">
              {text('Label_PrintWithoutRecipient', 'Without a recipient, the office prints it.')}
            </p>
          </>
        }
      />
      {message && (
        <Message {...message} onClose={() => (message.title ? onClose(true) : setMessage(undefined))} />
      )}
    </>
  );
}
