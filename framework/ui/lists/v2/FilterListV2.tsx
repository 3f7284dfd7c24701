/*
 * Shows one filter group's rows, page by page, with search, selection and a slide-out menu. Two
 * sources feed it: the store holds layout, rights and paging, and a `ListV2` model holds what
 * belongs to this view, such as picked rows and the open menu. Rendering reads both, effects ask
 * the model for rows and rights, and taps change the model or go to the owner. While rows are
 * being fetched a busy sign replaces the whole list, unless the list is disabled.
 */
import './FilterListV2.css';
import { type ReactNode, type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { FilterListActionCreatorV2 } from '../../../actions/FilterListActionCreatorV2';
import { EmptyStateIconTypes, huxTableName } from '../../../common/constants';
import { DownloadedSALocalStorage } from '../../../common/storage/DownloadedSALocalStorage';
import type { ListCard } from '../../../stores/FilterListState';
import { FilterListStoreV2 } from '../../../stores/FilterListStoreV2';
import { ModalDialog } from '../../kit/dialogs/ModalDialog';
import { useModel, useStore } from '../../kit/follow';
import { useLook } from '../../kit/layout/UISwitcher';
import { BusyIndicator } from '../../kit/notices/BusyIndicator';
import { useVisible } from '../../kit/paging/useVisible';
import { text } from '../../kit/text';
import { useIsOnline } from '../../kit/useIsOnline';
import { ListBody, listEmptyState, notDownloadedText } from '../cards/ListBody';
import { currentTabName } from '../currentTabName';
import { FilterListItem, type FilterListItemProps } from './FilterListItem';
import { FilterSearchBox } from './FilterSearchBox';
import { type ListOptions, ListV2 } from './ListV2';
import { selectionStateOf } from './rowSelection';

export interface FilterListV2Props
  extends ListOptions,
    Pick<FilterListItemProps, 'hasDeleteButton' | 'onDelete'> {
  /**
   * Another id makes a new component with a new model, so picks and an open menu do not carry over
   * to the other list.
   */
  filterGroupId: string;
  title?: string;
  isMultiSelection?: boolean;
  /** Downloaded accounts stand picked, and cannot be unpicked. */
  canDisableSelectionCheckbox?: boolean;
  /** Another value reads the rows again, unless the list belongs to a record. */
  reloadFilterData?: unknown;
  /**
   * For an owner that shows a search box of its own. The modern look has none here in any case.
   */
  disableSearch?: boolean;
  /**
   * Not called during a multi-selection, where a tap picks or unpicks the row in the model
   * instead.
   */
  onItemSelected?: (row: ListCard) => void;
  /** Stands under the rows while a page loads. */
  loadingComponent?: ReactNode;
  /** Gives the owner the model, for `refresh` and the picked rows. */
  ref?: Ref<ListV2>;
}

/** The other application's list of accounts and contacts: pages of 30 rows, check boxes by rights, a menu behind a swipe. */
export const FilterListV2 = (props: FilterListV2Props) => <OneList key={props.filterGroupId} {...props} />;

function OneList(props: FilterListV2Props) {
  const { isMultiSelection, reloadFilterData } = props;
  // The model is made with a function that reads this ref, so it sees the props of the latest
  // render. Given the props directly, it would go on with those from when it was made.
  const latest = useRef(props);
  latest.current = props;
  const model = useModel(() => new ListV2(props.filterGroupId, () => latest.current));
  useImperativeHandle(props.ref, () => model, [model]);
  const { layout, accessRights, hasNextPage, loadMore } = useStore(FilterListStoreV2, () => model.list);
  const { fetching, isRefreshing, isSearching, hasError, lacksRights, selectedItems, selectedPrimaryKey } =
    model.state;
  const isModern = useLook() === 'modern';
  const isOnline = useIsOnline();

  // Does nothing for a record's list or while a load is under way. As an effect event it reads the
  // current `fetching` without the effect depending on it; otherwise the end of each load would
  // start the next one. The effect also runs once after mounting.
  const reload = useEffectEvent(() => void (props.isChildFilter || fetching || model.loadRows()));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each value of it asks for one reload
  useEffect(() => reload(), [reloadFilterData]);
  // Leaving the multi-selection drops the picks and closes an open menu, so that neither comes
  // back when the selection is turned on again.
  useEffect(() => {
    if (!isMultiSelection) model.set({ selectedItems: new Set(), selectedPrimaryKey: null });
  }, [model, isMultiSelection]);
  // The modern look leaves out the notes of a machine that have no heading.
  const isFilterEquipmentNotes = layout?.ColumnList.some(({ ColumnName }) =>
    ColumnName.includes('EquipmentNotes'),
  );
  const rows = model.rows.filter(({ CardHeading }) => CardHeading || !(isModern && isFilterEquipmentNotes));
  // Its ref sits on the element under the rows, which is there only while a further page can be
  // loaded, so the last page ends the paging.
  const endOfRows = useVisible(() => model.loadNextPage(), rows.length);
  // Filtering gives a new array with each render, but a joined string compares by its content.
  // Rows A and B give "A,B", and rights are read again only when that text changes, as with a
  // further page, or when the device comes back online or a selection begins.
  const shownKeys = rows.map(({ PrimaryKey }) => PrimaryKey).join();
  useEffect(() => {
    if (isMultiSelection && isOnline && shownKeys) void model.readRights();
  }, [model, isMultiSelection, isOnline, shownKeys]);

  // Has to stay below all hooks, since React needs the same hooks in each render. A refresh draws
  // nothing instead of the busy sign.
  if (fetching && !props.disabled)
    return isRefreshing ? null : <BusyIndicator text={text('ToolTip_Loading', 'Loading...')} />;
  // A record's list goes by the open tab. Others are named after their table, and by the given
  // title only when the table has no known name.
  const name = props.isChildFilter ? currentTabName() : (pluralOf(layout?.MainTableID) ?? props.title);
  const empty = listEmptyState({
    name,
    hasError,
    isSearching,
    onReload: () => model.reloadFilter(),
    onResetSearch: () => FilterListActionCreatorV2.resetSearchBar(model.filterGroupId),
  });
  // False unless the device is offline with neither an error nor a search, and then the usual text
  // is used further down.
  const offlineInfo = !isOnline && !hasError && !isSearching && notDownloadedText();
  // A failure outranks a search: with an error the type from `listEmptyState` stays, even while a
  // search is open.
  const messageType = isSearching && !hasError ? EmptyStateIconTypes.EmptySearchData : empty.messageType;
  const hasSearchBar = !isModern && !props.disableSearch;

  // One key in the model marks the open menu, so opening another row's menu closes the first.
  // `isDownloaded` stays undefined unless the owner asked for locked downloads, because false is
  // an answer too and would free a row whatever its rights are. The element that loads further
  // pages is left out during a search, and offline when the list needs the server.
  return (
    <div className="filter-list-v2">
      {hasSearchBar && (
        <div className="filter-list-search header-fixed">
          <FilterSearchBox filterGroupId={model.filterGroupId} title={props.title} disabled={isRefreshing} />
        </div>
      )}
      <ListBody
        className={hasSearchBar ? 'filter-list search-displayed' : 'filter-list'}
        aria-label={name ?? undefined}
        empty={{ ...empty, messageType, messageInfo: offlineInfo || empty.messageInfo }}
      >
        {layout &&
          rows.map((row) => (
            <FilterListItem
              key={row.PrimaryKey}
              filterContent={row}
              filterLayout={layout}
              mainTableId={layout.MainTableID}
              hasDeleteButton={props.hasDeleteButton}
              onDelete={props.onDelete}
              onSelected={isMultiSelection ? () => model.togglePicked(row.PrimaryKey) : props.onItemSelected}
              isSlidingMenuVisible={!isMultiSelection && selectedPrimaryKey === row.PrimaryKey}
              handleSwipeAction={(key) => model.set({ selectedPrimaryKey: key })}
              selectionState={
                isMultiSelection
                  ? selectionStateOf({
                      mainTableId: layout.MainTableID,
                      rights: accessRights[row.PrimaryKey],
                      isPicked: selectedItems.has(row.PrimaryKey),
                      isDownloaded: props.canDisableSelectionCheckbox
                        ? DownloadedSALocalStorage.has(row.PrimaryKey)
                        : undefined,
                    })
                  : null
              }
            />
          ))}
      </ListBody>
      {hasNextPage && !isSearching && (isOnline || !model.needsServer) && (
        <div ref={endOfRows} className="load-more">
          {loadMore && (props.loadingComponent ?? <BusyIndicator />)}
        </div>
      )}
      {lacksRights && (
        <ModalDialog
          title={text('WindowTitle_Permission')}
          content={<h2>{text('MessageBox_FailedGettingPermission')}</h2>}
          secondaryButtonText={text('Button_Close')}
          onClose={() => model.set({ lacksRights: false })}
        />
      )}
    </div>
  );
}

/** What the records of a table of the other application are called. */
function pluralOf(mainTableId = ''): string | undefined {
  // A name such as 'Account' asks for the text 'Label_AccountPlural'. Without a name the undefined
  // is passed on, which lets the caller fall back to the title.
  const name = huxTableName(mainTableId.toUpperCase());
  return name && text(`Label_${name}Plural`);
}
