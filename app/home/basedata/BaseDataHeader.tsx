/*
 * Ties the search and the buttons above the base-data list to BaseDataStore. Typed text leaves
 * through BaseDataActionCreator, while events of the store come back to refresh the tables or to
 * clear or blur the search. The store's selection decides on a narrow screen between two headers:
 * one with the search and the menu button, and one for the record, whose button closes it.
 */
import { useEffect, useState } from 'react';
import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import type { GenericBaseDataType } from 'tavrin-common/common/constants';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';
import { UXSettingsStore } from 'tavrin-common/stores/UXSettingsStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { listen, useModel, useStore } from 'tavrin-common/ui/kit/follow';
import { useIsWide } from 'tavrin-common/ui/kit/layout/useIsWide';
import { text } from 'tavrin-common/ui/kit/text';
import { useBackButton } from 'tavrin-common/ui/kit/useBackButton';
import { HeaderSearch } from '../../base/kit/headerSearch';
import { MorePopupMenu } from '../../base/kit/MorePopupMenu';
import { SearchHeader } from '../../base/kit/SearchHeader';
import type { ContainerProps } from '../containers';
import { refreshFilter } from './refreshFilter';

export interface BaseDataHeaderProps
  extends Pick<ContainerProps, 'menu' | 'onActionButtonClick' | 'syncStatus' | 'onSyncNotify'> {
  baseDataType: GenericBaseDataType | undefined;
}

/**
 * The search starts from the text and the visibility that the store still holds, so a header that
 * is mounted again goes on where the last one stopped.
 */
const newSearch = (): HeaderSearch =>
  new HeaderSearch({
    kept: { text: BaseDataStore.getSearchString(), isOpen: BaseDataStore.getSearchBarVisible() },
    filter(searched) {
      // The selection is dropped before the rows are filtered, so a record picked under the old
      // text isn't kept for the new one.
      BaseDataActionCreator.selectItem(null);
      void BaseDataActionCreator.filterBaseDataListContent(searched);
    },
    keepOpen: BaseDataActionCreator.updateFilterSearchBarVisibility,
  });

/** Brings a phone back to the list, and forgets the tab of the record. */
function closeRecord(): void {
  // The stack is popped only when exactly one dialog is on it. With none, or with two or more,
  // dialogId is false, the stack stays as it is and no storage is cleared.
  const dialogId = DialogLocalStorage.countDialogsInStack() === 1 && DialogLocalStorage.popDialogIdStack();
  if (dialogId) DialogLocalStorage.clearStorage(dialogId);
  BaseDataActionCreator.selectItem(null);
}

/** The device's back button closes the record before it leaves the screen. */
function RecordBackButton() {
  // A hook can't be called conditionally, so it has a component of its own, which is mounted only
  // while the record hides the list.
  useBackButton(closeRecord);
  return null;
}

/** The header of customers, equipment and the van's inventory: the search, and the menu that loads their tables anew. */
export function BaseDataHeader(props: BaseDataHeaderProps) {
  const { menu, baseDataType, syncStatus, onSyncNotify } = props;
  const search = useModel(newSearch);
  const [isMoreShown, setIsMoreShown] = useState(false);
  const isWide = useIsWide();
  const hidesList = useStore(BaseDataStore, (store) => store.hasItemSelected()) && !isWide;
  useEffect(
    () =>
      listen(BaseDataStore, {
        // A second request during a download does nothing, since refreshFilter returns early then,
        // as it does without a type.
        REFRESH_BASEDATA: () => void refreshFilter(baseDataType),
        RESET_SEARCH_BASEDATA: () => search.isOpen && search.clear(),
        BLURRED_SEARCH_BASEDATA: () => search.blur(),
      }),
    [search, baseDataType],
  );
  useEffect(
    () => () => {
      // The flag is read when the header goes, not when it comes. In the classic look the search
      // stays in the store, for newSearch to pick up.
      if (UXSettingsStore.useModernUi) BaseDataStore.clearSearchSetting();
    },
    [],
  );
  function openMenu(): void {
    BaseDataActionCreator.selectItem(null);
    props.onActionButtonClick();
  }

  return (
    <SearchHeader
      title={menu.name}
      detailView={hidesList}
      search={hidesList ? undefined : search}
      onActionButtonClick={hidesList ? closeRecord : openMenu}
    >
      {hidesList && <RecordBackButton />}
      <IconButton
        source="#icon-more"
        label={text('Label_More', 'More')}
        onClick={() => setIsMoreShown(true)}
      />
      {isMoreShown && (
        <MorePopupMenu
          syncStatus={syncStatus}
          onSyncNotify={onSyncNotify}
          onRefresh={() => void refreshFilter(baseDataType)}
          onClose={() => setIsMoreShown(false)}
        />
      )}
    </SearchHeader>
  );
}
