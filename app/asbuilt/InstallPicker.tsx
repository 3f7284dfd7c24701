/*
 * Shows a button that opens a searchable list of parts for the selected position. A choice goes to
 * the caller through `onPick` as column updates, so nothing is written to a store here. The open
 * flag and the search text are local, and both are reset when the dialog closes.
 */
import { useState } from 'react';
import type { AsBuiltSelection } from 'tavrin-common/stores/AsBuiltRemoveInstallStore';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import type { ColumnUpdate } from 'tavrin-common/ui/kit/fields/fieldTypes';
import { SearchBar } from 'tavrin-common/ui/kit/search/SearchBar';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { AsBuiltInstallList } from 'tavrin-common/ui/lists/asbuilt/AsBuiltInstallList';

export interface InstallPickerProps {
  selection: AsBuiltSelection;
  onPick: (updates: readonly ColumnUpdate[]) => void;
}

/** Offers the parts that fit into the position. The server alone knows them: without a network they are typed. */
export function InstallPicker({ selection, onPick }: InstallPickerProps) {
  const [isOpen, setIsOpen] = useState(false);
  const [searchKey, setSearchKey] = useState('');
  const isOnline = useIsOnline();
  const title = text('Label_SelectComponent', 'Select the part to install');
  // Serves the dialog and the list alike. Clearing the key makes the next opening start with an
  // unfiltered search.
  const close = (): void => {
    setIsOpen(false);
    setSearchKey('');
  };
  // Stands after the hooks, because React needs the same hooks at every render. The state survives
  // a lost network: a dialog that was open comes back with its search text once the connection
  // returns.
  if (!isOnline) return null;
  return (
    <>
      <button type="button" className="btn-secondary" onClick={() => setIsOpen(true)}>
        {title}
      </button>
      {isOpen && (
        <ModalDialog
          title={title}
          content={
            <>
              <SearchBar text={searchKey} onTextChange={setSearchKey} />
              <AsBuiltInstallList
                selection={selection}
                searchKey={searchKey}
                onSetValueOfCustomizedComboBox={onPick}
                onCloseAsBuiltItemsForInstallClicked={close}
              />
            </>
          }
          secondaryButtonText={text('Button_Cancel', 'Cancel')}
          onClose={close}
        />
      )}
    </>
  );
}
