/*
 * Shows the attachments of one assignment in a modal, and leads from a row to its signature or its
 * deletion. The model fetches the lists; each render joins them with what this device knows of the
 * connection, the user and the signing rules, and makes the sections from that. A deletion goes
 * back to the model, which drops its lists before it fetches them anew, so the busy indicator
 * returns meanwhile.
 */
import './ViewDocumentDialog.css';
import { useState } from 'react';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { WarningMessage } from 'tavrin-common/ui/kit/notices/WarningMessage';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import type { DocParams } from '../Documents';
import { Message } from '../Message';
import { maySignAgain } from '../maySignAgain';
import { ViewSignatureDialog } from '../signatures/ViewSignatureDialog';
import { DocumentListModel } from './DocumentListModel';
import { type DocumentRow, type DocumentSection, documentSections } from './documentSections';
import { ViewDocumentListItem } from './ViewDocumentListItem';

export interface ViewDocumentProps {
  assignmentId: string;
  docParams: DocParams;
  onClose: () => void;
}

/** All documents of an assignment, by section. A signature's viewer opens over the list, which keeps its place. */
export function ViewDocumentDialog({ assignmentId, docParams, onClose }: ViewDocumentProps) {
  const model = useModel(() => new DocumentListModel(assignmentId, docParams));
  const isOnline = useIsServerUsable();
  // Held apart from the model's lists, so a new fetch does not close the viewer that stands over
  // them.
  const [viewed, setViewed] = useState<DocumentRow['signature']>();
  const { lists, isOld, error, advice } = model.state;
  // Undefined as long as the model has no lists, which is what brings up the busy indicator. Made
  // anew in each render: when the connection goes, rows of sections with online deletion lose
  // their button without another request.
  const sections =
    lists &&
    documentSections({
      ...lists,
      isOnline,
      handlesSignatures: IsFeatureEnabled('HandlingMultipleSignatures'),
      maySignAgain,
      user: SigninStore.getCurrentUser()?.user,
    });

  // Undefined rows mean that the server gave no answer for the section and bring the warning; an
  // empty array means that it answered with nothing.
  const section = ({ heading, rows }: DocumentSection) => (
    <section key={heading} className="document-section">
      <h2>{text(heading)}</h2>
      {!rows && <WarningMessage text={text('MessageBox_ErrorDocumentRetrieval')} />}
      {rows?.length === 0 && <p className="note">{text('MessageBox_NoDocumentFound')}</p>}
      {!!rows?.length && (
        <ul>
          {rows.map((row) => (
            <ViewDocumentListItem
              key={row.key}
              row={row}
              onShowSignature={() => setViewed(row.signature)}
              onDelete={() => void model.remove(row)}
            />
          ))}
        </ul>
      )}
    </section>
  );

  // The state with an error has no lists, so the indicator stops and the message stands over an
  // empty dialog; dismissing it closes the whole dialog.
  return (
    <>
      <ModalDialog
        name="ViewDocuments"
        title={text('Label_Attachments')}
        width="560px"
        height="760px"
        onClose={onClose}
        primaryButtonText={text('Button_Close')}
        onPrimaryButtonClick={onClose}
        content={
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard can scroll it, also while it has no rows
          <div className="document-sections" tabIndex={0}>
            {isOld && (
              <p className="note">
                {text('Label_DocumentsLastSeen', 'As last seen online: newer documents may be missing.')}
              </p>
            )}
            {sections?.map(section) ?? (
              <BusyIndicator isActive={!error} text={text('MessageBox_Retrieving')} />
            )}
          </div>
        }
      />
      {viewed && (
        <ViewSignatureDialog
          kind={viewed.kind}
          guvIdentifier={viewed.sigInfo.guvIdentifier}
          sigInfo={viewed.sigInfo}
          onClose={() => setViewed(undefined)}
        />
      )}
      {error && <Message message={error} details={advice} button={text('Button_Ok')} onClose={onClose} />}
    </>
  );
}
