import './ListToolbar.css';
import type { ReactNode } from 'react';
import { FilterUtils } from '../../../common/lists/FilterUtils';
import { IconButton } from '../buttons/IconButton';
import { RefreshButton } from '../buttons/RefreshButton';
import { Icon } from '../icons/Icon';
import { useLook } from '../layout/UISwitcher';
import { text } from '../text';
import { ChildListSearchField } from './ChildListSearchField';
import { SearchBar } from './SearchBar';
import type { ListSearch } from './useListSearch';

export { useListSearch } from './useListSearch';

/** Each button is there only with its handler. */
export interface ListToolbarProps {
  search?: ListSearch;
  /** What is searched, for the placeholder of the modern look: the name of the list's tab. */
  listName?: string | null;
  onSort?: () => void;
  /** Which way the sort button's sign points. */
  sortDown?: boolean;
  onRefresh?: () => void;
  onAdd?: () => void;
  /** Further buttons, before Add. */
  children?: ReactNode;
}

/** The modern field closes when it is left empty; the classic one stays until its button is tapped again. */
function ListSearchField({
  search,
  listName,
  isModern,
}: {
  search: ListSearch;
  listName: string;
  isModern: boolean;
}) {
  const shared = {
    className: 'cf-tb-search-visible',
    text: search.text,
    hasFocus: search.hasFocus,
    onTextChange: search.searchFor,
    onFocus: () => search.setHasFocus(true),
    onBlur: (shown: string) => (isModern && !shown ? search.close() : search.setHasFocus(false)),
  };
  if (!isModern) return <SearchBar {...shared} />;
  const placeholder = FilterUtils.getPlaceholderFromLayout(null, listName, true);
  return <ChildListSearchField {...shared} placeholder={placeholder} applyChangeDelay />;
}

/** Search, sort, refresh and add above a list in a form. */
export function ListToolbar(props: ListToolbarProps) {
  const { search, onSort, sortDown = true, onRefresh, onAdd } = props;
  const isModern = useLook() === 'modern';
  const button = (icon: string, label: string, click: () => void) => (
    <IconButton source={`#icon-${icon}`} className="btn-actions" label={label} onClick={() => click()} />
  );
  const sortButton =
    onSort && button(sortDown ? 'sort-down' : 'sort-up', text('Button_Sort', 'Sort'), onSort);
  const searchButton =
    search && button('search', text('Label_Search', 'Search'), search.isOpen ? search.close : search.reset);

  return (
    <div className={`child-filter-toolbar ${isModern ? 'has-vosk-searchbar' : ''}`.trim()}>
      {search?.isOpen && (
        <ListSearchField search={search} listName={props.listName ?? ''} isModern={isModern} />
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the field keeps the focus, or it would close and move the button from under the finger */}
      <div className="toolbar-buttons" onMouseDown={(event) => search?.hasFocus && event.preventDefault()}>
        {isModern && !search?.isOpen && searchButton}
        {sortButton}
        {!isModern && searchButton}
        {onRefresh && <RefreshButton className="btn-actions" onRefresh={onRefresh} />}
        {props.children}
        {onAdd && (
          <button type="button" className="btn-secondary" onClick={() => onAdd()}>
            <Icon source="#icon-add" />
            <span className={search?.isOpen ? 'audible' : undefined}>{text('Button_Add', 'Add')}</span>
          </button>
        )}
      </div>
    </div>
  );
}
