/*
 * Draws the header of a server list and offers the actions that the selected record allows at the
 * moment. What may be done is asked of GenericListModel, and the buttons call back into it. The
 * search writes to FilterListStore, whose events clear it or run it again once the rows have
 * arrived. Anything that would leave an edit first passes the model's cancelEdit, which can
 * refuse.
 */
import { useEffect, useState } from 'react';
import { FilterListActionCreator } from 'tavrin-common/actions/FilterListActionCreator';
import { FilterUtils } from 'tavrin-common/common/lists/FilterUtils';
import { FilterListStore } from 'tavrin-common/stores/FilterListStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { listen } from 'tavrin-common/ui/kit/follow';
import { useIsWide } from 'tavrin-common/ui/kit/layout/useIsWide';
import { text } from 'tavrin-common/ui/kit/text';
import { useBackButton } from 'tavrin-common/ui/kit/useBackButton';
import { HeaderSearch } from '../../base/kit/headerSearch';
import { MorePopupMenu } from '../../base/kit/MorePopupMenu';
import { SearchHeader } from '../../base/kit/SearchHeader';
import { GiveUpButton } from '../../detail/pending/GiveUpButton';
import type { GenericListModel } from './GenericListModel';

/** The search in the rows that the list has. It is kept for the next visit. */
export const searchOfList = (filterGroupId: string): HeaderSearch =>
  new HeaderSearch({
    kept: {
      text: FilterListStore.getFilterSearchString(filterGroupId),
      isOpen: FilterListStore.getFilterSearchVisibility(filterGroupId),
    },
    filter(searched) {
      // Looked up at each search, since the layout may not be there yet when the search is made.
      // Without it the text isn't applied to the rows; INITIAL_CONTENT_RETRIEVED repeats it later.
      const layout = FilterListStore.getLayout(filterGroupId);
      if (layout) void FilterListActionCreator.filterFilterListContent(layout, searched);
    },
    keepOpen: (isOpen) => FilterListStore.setFilterSearchVisibility(filterGroupId, isOpen),
  });

/** The device's back button ends the edit, or closes the record, before it leaves the screen. */
function RecordBackButton({ model }: { model: GenericListModel }) {
  // Mounted on a phone whenever the record hides the list, but on a tablet only during an edit.
  useBackButton(() => void model.goBack());
  return null;
}

export interface GenericListHeaderProps {
  model: GenericListModel;
  /**
   * Made outside the header, so its text outlives the new SearchHeader that the changing key
   * brings.
   */
  search: HeaderSearch;
  onActionButtonClick: () => void;
}

export function GenericListHeader({ model, search, onActionButtonClick }: GenericListHeaderProps) {
  // Both are getters that are read anew at each drawing. canDelete is true only within an edit, so
  // the delete button needs no check of its own for that.
  const { isEditMode, canDelete } = model;
  const isWide = useIsWide();
  const [isMoreShown, setIsMoreShown] = useState(false);
  // Must follow the same rule as in GenericList, or a record's header would stand above the list.
  const hidesList = model.state.visibleView === 'detail' && !isWide;
  // On a wide screen this holds even with nothing selected. The buttons still stay away then,
  // because isEditable and fateOfRefused both need a selection.
  const showsRecord = hidesList || isWide;
  useEffect(
    () =>
      listen(FilterListStore, {
        // A closed search is left alone, text included.
        RESET_SEARCH_BAR: () => search.isOpen && search.clear(),
        // Rows that have just been read are unfiltered by a kept text, so a search with text runs
        // once more.
        INITIAL_CONTENT_RETRIEVED: () => search.text && search.repeat(),
      }),
    [search],
  );
  async function openMenu(): Promise<void> {
    // Without an edit cancelEdit answers true at once. If the technician keeps unsaved entries it
    // answers false, and the menu stays shut.
    if (await model.cancelEdit()) onActionButtonClick();
  }

  return (
    <SearchHeader
      // The record that takes the list's place has a heading of its own, which is read out.
      key={String(hidesList)}
      title={model.menu.name}
      detailView={hidesList}
      search={hidesList || isEditMode ? undefined : search}
      placeholder={FilterUtils.getPlaceholderFromLayout(
        FilterListStore.getLayout(model.filterGroupId) ?? null,
        model.menu.name,
      )}
      onActionButtonClick={() => void (hidesList ? model.goBack() : openMenu())}
    >
      {(hidesList || isEditMode) && <RecordBackButton model={model} />}
      {!isEditMode && showsRecord && model.fateOfRefused && (
        <GiveUpButton fate={model.fateOfRefused} onClick={() => void model.giveUpRefused()} />
      )}
      {!isEditMode && showsRecord && model.isEditable && (
        <IconButton
          source="#icon-edit"
          label={text('Button_Edit', 'Edit')}
          onClick={() => void model.edit()}
        />
      )}
      {canDelete && (
        <IconButton
          source="#icon-delete"
          label={text('Button_Delete', 'Delete')}
          onClick={() => void model.delete()}
        />
      )}
      {!isEditMode && (
        <IconButton
          source="#icon-more"
          label={text('Label_More', 'More')}
          onClick={() => setIsMoreShown(true)}
        />
      )}
      {isMoreShown && (
        <MorePopupMenu onRefresh={() => void model.refresh()} onClose={() => setIsMoreShown(false)} />
      )}
    </SearchHeader>
  );
}
