import './SearchHeader.css';
import type { ReactNode } from 'react';
import { FilterUtils } from 'tavrin-common/common/lists/FilterUtils';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { ScreenTitle } from 'tavrin-common/ui/kit/layout/ScreenTitle';
import { useLook } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { EndSearchButton, FilterSearchBar } from 'tavrin-common/ui/kit/search/FilterSearchBar';
import { FilterSearchBarV2 } from 'tavrin-common/ui/kit/search/FilterSearchBarV2';
import { text } from 'tavrin-common/ui/kit/text';
import type { HeaderSearch } from './headerSearch';
import { TitleWithButtons, type TitleWithButtonsProps } from './TitleWithButtons';

export interface SearchHeaderProps extends TitleWithButtonsProps {
  /** The list's search; absent while a record stands in place of the list. */
  search?: HeaderSearch;
  /** Stands in the empty field; by default "Search For" and the title. */
  placeholder?: string;
  /** The buttons behind the search, and their menus. */
  children?: ReactNode;
}

/** The header of a list with its search, in both looks. */
export function SearchHeader({ search, placeholder, children, ...title }: SearchHeaderProps) {
  const isModern = useLook() === 'modern';
  const field = {
    text: search?.text ?? '',
    placeholder: placeholder ?? FilterUtils.getPlaceholderFromLayout(null, title.title),
  };
  if (search?.isOpen && !isModern)
    return (
      <header className="header search-header is-searching">
        <ScreenTitle className="title" name={title.title} />
        <FilterSearchBar
          {...field}
          hasBarcode
          hasBackButton
          hasFocus={search.hasFocus}
          onSearchClick={(typed) => search.submit(typed)}
          onClearSearchText={() => search.clear()}
          onBackButtonClick={() => search.close()}
        />
      </header>
    );
  // The field stays the same element while it grows and shrinks, or it would lose the focus.
  return (
    <header className={search?.hasFocus ? 'header search-header is-searching' : 'header search-header'}>
      {search?.hasFocus ? (
        <>
          <ScreenTitle className="title" name={title.title} />
          <EndSearchButton onBack={() => search.close()} />
        </>
      ) : (
        <TitleWithButtons {...title} />
      )}
      {search?.isOpen && (
        <FilterSearchBarV2
          {...field}
          hasFocus={search.hasFocus}
          onTextChange={(typed) => search.type(typed)}
          onSearchClick={(typed) => search.submit(typed)}
          onClearSearchText={() => search.clear()}
          onSearchbarFocused={() => search.open()}
          onSearchbarBlurred={(shown) => (shown === search.text ? search.blur() : search.submit(shown))}
        />
      )}
      <div className="buttonset">
        {search && !search.isOpen && (
          <IconButton
            source="#icon-search"
            label={text('Label_Search', 'Search')}
            onClick={() => search.open()}
          />
        )}
        {children}
      </div>
    </header>
  );
}
