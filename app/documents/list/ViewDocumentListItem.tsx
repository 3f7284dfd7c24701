/*
 * Draws one row of the document list and runs the download, opening and deletion question that
 * belong to it. What a tap does follows from the row and from local state: a signature goes to the
 * parent's viewer, a copy on the device is opened, and anything else with a file is downloaded. A
 * deletion is asked for here and carried out by the parent.
 */
import { useState } from 'react';
import { KabroService } from 'tavrin-common/services/KabroService';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { type DocumentRow, nameOf } from './documentSections';
import { downloadDocument, openDocument } from './downloadDocument';

export interface ViewDocumentListItemProps {
  row: DocumentRow;
  onShowSignature: () => void;
  onDelete: () => void;
}

/**
 * One document. The whole row is its button: it opens what the device has, and downloads what it has not. A download
 * goes on when the list is closed.
 */
export function ViewDocumentListItem({ row, onShowSignature, onDelete }: ViewDocumentListItemProps) {
  const { title, note, file, signature, copyStatus, refusal } = row;
  // The row's copy status counts at mount; afterwards the row's own downloads and openings decide.
  const [hasCopy, setHasCopy] = useState(copyStatus === 'EXIST');
  // The controller of the running download, which also serves as the sign that one is running.
  const [download, setDownload] = useState<AbortController>();
  const [isAsking, setIsAsking] = useState(false);
  const opens = Boolean(signature) || hasCopy;
  const opensAnything = Boolean(signature || copyStatus);
  // Compared with undefined because a refusal may be an empty text, which is then shown as a
  // general error.
  const isRefused = refusal !== undefined;

  async function act(): Promise<void> {
    if (signature) return onShowSignature();
    if (!file || download) return;
    // A copy that cannot be opened is offered for download again.
    if (hasCopy) return setHasCopy(await openDocument(file.id));
    // Kept in a local constant so that this run can tell its own controller from a later one.
    const own = new AbortController();
    setDownload(own);
    if (await downloadDocument(file, own.signal)) setHasCopy(true);
    // If A is cancelled and B started before A settles, the running controller is B, and A's end
    // must leave it in place.
    setDownload((running) => (running === own ? undefined : running));
  }
  function cancelDownload(): void {
    KabroService.abortFileDownloadFromKABRO(download);
    setDownload(undefined);
  }

  // The last button of a row stays the same element. It keeps the focus, and a double tap on it deletes nothing.
  const cancel = { source: '#icon-close', label: text('Button_Cancel') };
  // The question comes before a running download, and that before deletion. A row that can neither
  // be opened nor downloaded gets no delete button, unless it was refused.
  const last =
    (isAsking && { ...cancel, onClick: () => setIsAsking(false) }) ||
    (download && { ...cancel, onClick: cancelDownload }) ||
    (row.canDelete &&
      (opensAnything || isRefused) && {
        source: '#icon-delete',
        label: text('Button_Delete'),
        onClick: () => setIsAsking(true),
      });
  const action = opens
    ? ['launch', text('Button_Open', 'Open')]
    : ['download', text('Button_Download', 'Download')];
  const kindOfFile = row.isPicture ? '#icon-insert-image' : '#icon-document';
  const lines = (
    <span className="lines">
      <b>{title}</b>
      {note && <span className="note">{note}</span>}
      {isRefused && <span className="refusal">{refusal || text('Label_Error')}</span>}
    </span>
  );

  // A refused row is plain text even if it has a signature; its one action is the deletion.
  return (
    <li className={isAsking ? 'is-asking' : undefined}>
      {isAsking ? (
        <>
          <p className="document" role="alert">
            <Icon source="#icon-alert" />
            <b>{text('Label_ConfirmDelete', 'Delete?', nameOf(row))}</b>
          </p>
          <IconButton
            className="is-delete"
            source="#icon-check"
            label={text('Button_Delete')}
            onClick={onDelete}
          />
        </>
      ) : isRefused ? (
        <div className="document">
          <Icon source="#icon-alert" />
          {lines}
        </div>
      ) : (
        <button
          type="button"
          className="document"
          disabled={!opensAnything}
          aria-busy={Boolean(download)}
          onClick={() => void act()}
        >
          <Icon source={kindOfFile} />
          {lines}
          {opensAnything && (
            <Icon className="action" source={`#icon-${download ? 'in-progress' : action[0]}`} />
          )}
          {opensAnything && <span className="audible">{action[1]}</span>}
        </button>
      )}
      {last && <IconButton {...last} />}
    </li>
  );
}
