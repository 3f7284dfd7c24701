/*
 * Keeps the search text of a modal dialog and hands it to the list of users below the search
 * field. The field passes its text on after the typing delay. Picking a user and cancelling end in
 * the same close callback.
 */
import './SalesPersonResponsibleBrowseDialog.css';
import { useState } from 'react';
import { ModalDialog } from '../../kit/dialogs/ModalDialog';
import { TYPING_DELAY_MS } from '../../kit/fields/useDelayedChange';
import { SearchField } from '../../kit/search/SearchField';
import { text } from '../../kit/text';
import type { PersonProps } from './personTypes';
import { SalesPersonResponsibleItem } from './SalesPersonResponsibleItem';

export interface SalesPersonResponsibleBrowseDialogProps extends PersonProps {
  title?: string;
  onCloseDialogContainer: () => void;
}

/** The dialog in which a user is searched for and picked. */
export function SalesPersonResponsibleBrowseDialog(props: SalesPersonResponsibleBrowseDialogProps) {
  // What is left in `picker` goes to the list unchanged, so a new prop of PersonProps reaches it
  // without a change here.
  const { title, onCloseDialogContainer, ...picker } = props;
  // Kept as typed; the list gets it trimmed, so a trailing space starts no new search.
  const [searchKey, setSearchKey] = useState('');
  return (
    <ModalDialog
      title={title || text('Label_Search', 'Search')}
      secondaryButtonText={text('Button_Cancel', 'Cancel')}
      onClose={onCloseDialogContainer}
      content={
        <div className="person-browse">
          <SearchField text={searchKey} delayMs={TYPING_DELAY_MS} onTextChange={setSearchKey} />
          <SalesPersonResponsibleItem
            {...picker}
            searchKey={searchKey.trim()}
            onCloseClicked={onCloseDialogContainer}
          />
        </div>
      }
    />
  );
}
