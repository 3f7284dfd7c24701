/*
 * Draws the menu beside a row from the two counts it is given, and sends the taps on to the action
 * creator with the row's key and table. It holds no state: the owner decides whether the menu
 * shows.
 */
import { FilterListActionCreatorV2 } from '../../../actions/FilterListActionCreatorV2';
import { IconButton } from '../../kit/buttons/IconButton';
import { text } from '../../kit/text';
import { useIsOnline } from '../../kit/useIsOnline';

export interface ItemSlidingMenuProps {
  isSlidingMenuVisible: boolean;
  primaryKey: string;
  mainTableId: string;
  documentCount: number;
  noteBookCount: number;
  onDocumentButtonClicked?: () => void;
}

/** The buttons that a swipe uncovers: the row's documents, which need a network, and its notes. */
export function ItemSlidingMenu(props: ItemSlidingMenuProps) {
  const { primaryKey, mainTableId, documentCount, noteBookCount } = props;
  // This hook must stay above the early return, since React needs the same hooks in each render.
  const isOnline = useIsOnline();
  if (!props.isSlidingMenuVisible) return null;
  // Sets the class for the slide: 3 documents and 0 notes give slide-animation-1. Being offline
  // changes nothing here, as the documents button is then disabled but still drawn.
  const buttons = Number(documentCount > 0) + Number(noteBookCount > 0);
  function openDocuments(): void {
    // The owner hears of the tap before the document list is asked to open.
    props.onDocumentButtonClicked?.();
    FilterListActionCreatorV2.openDocumentList(primaryKey, mainTableId);
  }
  return (
    <div className={`filter-item-sliding-menu ${buttons ? `slide-animation-${buttons}` : ''}`.trim()}>
      {documentCount > 0 && (
        <IconButton
          source="#icon-attach"
          className="document-button"
          label={text('Label_Documents', 'Documents')}
          count={isOnline ? documentCount : 0}
          isDisabled={!isOnline}
          onClick={openDocuments}
        />
      )}
      {noteBookCount > 0 && (
        <IconButton
          source="#icon-notes"
          className="notebook-button"
          label={text('Label_Notes', 'Notes')}
          count={noteBookCount}
          onClick={() => FilterListActionCreatorV2.openNoteBookDialog(primaryKey, mainTableId)}
        />
      )}
    </div>
  );
}
