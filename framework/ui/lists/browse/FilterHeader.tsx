/*
 * Draws a layer over a form in which one list is browsed, searched and picked from. The outer
 * component works out the title and what stands beside it, and draws nothing when there is nothing
 * to browse. The inner one holds the rows model and the search text for a single list id. Choosing
 * another list goes up to the owner and comes back as a new `filterGroupId`, which starts the
 * inner part afresh. A picked row travels from its card to `onValueChange`, and the layer stays
 * until the owner removes it.
 */
import '../filter/FilterList.css';
import './BrowseLayer.css';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { StringUtils } from '../../../common/utils/StringUtils';
import { DetailStore } from '../../../stores/DetailStore';
import { BackButton } from '../../kit/buttons/BackButton';
import { IconButton } from '../../kit/buttons/IconButton';
import { useModel } from '../../kit/follow';
import { BusyIndicator } from '../../kit/notices/BusyIndicator';
import { OfflineBanner } from '../../kit/notices/OfflineBanner';
import { OverlayLayer } from '../../kit/popups/BodyLayer';
import { FilterSearchBar } from '../../kit/search/FilterSearchBar';
import { text } from '../../kit/text';
import { ListBody, listEmptyState } from '../cards/ListBody';
import { FilterRows } from '../filter/FilterRows';
import { SubFilterChoice } from '../filter/SubFilterChoice';
import { type SubFilterEntry, subFilterDisplay, withoutRepeats } from './browseEntries';
import { FilterListItemV2, type FilterListItemV2Props } from './FilterListItemV2';

/**
 * The id is matched without regard to case, and the spelling found in `data` is handed on, so that
 * it equals the id of one of the choices. An entry without `Lbl` is offered with an empty name.
 */
interface SubFilterSelectProps {
  data: readonly SubFilterEntry[];
  /** The list that is shown; without it the first. */
  filterGroupId?: string;
  onSubFilterChanged?: (filterGroupId: string) => void;
}

/** Chooses among the lists that can be browsed. */
export const SubFilterSelect = ({ data, filterGroupId, onSubFilterChanged }: SubFilterSelectProps) => (
  <SubFilterChoice
    choices={data.map((entry) => ({ id: entry.filterGroupId, name: entry.Lbl ? text(entry.Lbl) : '' }))}
    chosenId={
      data.find((entry) => StringUtils.equalsIgnoreCase(entry.filterGroupId, filterGroupId))?.filterGroupId
    }
    onChoose={(id) => onSubFilterChanged?.(id)}
  />
);

/**
 * The cards' own `onClose` is not among these, so a pick reports the row and leaves the layer
 * open. Without it a card takes taps only when `allowSelect` or `showDetail` is set.
 */
type Picking = Pick<
  FilterListItemV2Props,
  'mainTableName' | 'statusList' | 'allowSelect' | 'showDetail' | 'onValueChange'
>;

export interface FilterHeaderProps extends Picking {
  filterGroupId: string;
  /** The lists among which can be chosen. The first one gives the title. */
  data?: readonly SubFilterEntry[];
  /** Another list was chosen: the owner hands its id back as `filterGroupId`. */
  onSubFilterChanged?: (filterGroupId: string) => void;
  onClose: () => void;
}

/** A whole list over a form, from which a row is picked as a value for that form. Its owner closes it. */
export function FilterHeader({
  filterGroupId,
  data = [],
  onSubFilterChanged,
  onClose,
  ...picking
}: FilterHeaderProps) {
  // Read once, when the layer mounts: a later change in the store does not alter what is compared
  // here while the layer is open.
  const [lists] = useState(() => withoutRepeats(DetailStore.getFilterBrowseData()));
  // Kept from the first render, so the title stays even if the owner hands in other `data` along
  // with another list.
  const [title] = useState(() => (data[0]?.Grp ? text(data[0].Grp) : ''));
  // With two lists left and an id that is not always browsed by itself, two entries in `data` give
  // 'CHOICE', one entry gives its `Lbl`, and none gives undefined, which ends in null below.
  const display = subFilterDisplay(filterGroupId, lists, data);
  if (!display) return null;
  // An empty `nameKey` is falsy, so no empty paragraph is drawn for a list without a name.
  const subFilter =
    display === 'CHOICE' ? (
      <SubFilterSelect data={data} filterGroupId={filterGroupId} onSubFilterChanged={onSubFilterChanged} />
    ) : (
      display.nameKey && <p className="sub-filter-name">{text(display.nameKey)}</p>
    );
  // The key belongs to the rows and not to the layer: another id mounts `BrowsedRows` anew, with
  // its own model and a closed search bar, while the layer around it stays.
  return (
    <OverlayLayer className="closing-layer" id={filterGroupId} label={title} onCloseOverlay={onClose}>
      <BrowsedRows key={filterGroupId} filterGroupId={filterGroupId} title={title} picking={picking}>
        <BackButton className="branding-icon" onBackButtonClick={onClose} />
        <h1 className="title">{title}</h1>
        {subFilter}
      </BrowsedRows>
    </OverlayLayer>
  );
}

interface BrowsedRowsProps {
  filterGroupId: string;
  title: string;
  picking: Picking;
  /** What the header holds while nothing is searched. */
  children: ReactNode;
}

function BrowsedRows({ filterGroupId, title, picking, children }: BrowsedRowsProps) {
  // The id is read only when the model is made, so this relies on the key that the parent sets.
  const model = useModel(() => new FilterRows(filterGroupId));
  const { layout, rows } = model;
  /** The search text; undefined while the search bar is closed. */
  const [searchText, setSearchText] = useState<string>();
  // Undefined closes the bar and '' leaves it open without a text; in both cases the model is
  // asked for '', which brings back all rows.
  function search(next: string | undefined): void {
    setSearchText(next);
    void model.searchFor(next ?? '');
  }
  // Fresh rows are all rows: the search in force is applied to them again.
  const searchAgain = useEffectEvent(() => searchText && void model.searchFor(searchText));
  // Runs when `arrivals` changes, not when the technician types: the effect event reads the latest
  // search text without being a dependency. An empty text or a closed bar starts no search.
  useEffect(() => {
    if (model.arrivals) searchAgain();
  }, [model.arrivals]);
  // An open bar counts as searching even before anything is typed, since only undefined means
  // closed.
  const empty = listEmptyState({
    name: title,
    hasError: model.hasError,
    isNotDownloaded: model.isNotDownloaded,
    isSearching: searchText !== undefined,
    onReload: () => void model.load(),
    onResetSearch: () => search(''),
  });

  // The search bar takes the place of the title and its back button, so Back there ends the search
  // and does not close the layer. While further pages arrive, the count stands above the rows
  // already shown; loading and searching put the ring in place of the rows instead. Until there is
  // a layout no cards are drawn, because they need its columns.
  return (
    <div className="browse-layer">
      <OfflineBanner />
      <div className="header">
        {searchText === undefined ? (
          <>
            {children}
            <IconButton
              source="#icon-search"
              className="branding-icon"
              label={text('Label_Search', 'Search')}
              onClick={() => setSearchText('')}
            />
          </>
        ) : (
          <FilterSearchBar
            text={searchText}
            hasBackButton
            onBackButtonClick={() => search(undefined)}
            onSearchClick={(typed) => search(typed)}
          />
        )}
      </div>
      <div className="browse-layer-content filter-list">
        {model.isPaging && !model.isSearching && (
          <BusyIndicator text={text('Label_AvailableMaterials', '', model.rawRows.size)} />
        )}
        <ListBody isLoading={model.isLoading || model.isSearching} empty={empty} aria-label={title}>
          {layout &&
            rows.map((row) => (
              <FilterListItemV2
                key={row.PrimaryKey}
                {...picking}
                layout={layout}
                filterRow={row}
                codeGroups={model.codeGroups}
              />
            ))}
        </ListBody>
      </div>
    </div>
  );
}
