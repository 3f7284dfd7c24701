import { text as textOf } from '../text';
import { SearchField, type SearchFieldProps, type SearchProps } from './SearchField';

const PAUSE_MS = 200;

export interface SearchBarProps extends SearchProps, Pick<SearchFieldProps, 'onFocus' | 'onBlur'> {
  /** Gets the text when the typing pauses, and '' at once when the bar is cleared. */
  onTextChange: (text: string) => void;
}

/** The search field of child lists in the classic look. */
export const SearchBar = ({ placeholder, ...rest }: SearchBarProps) => (
  <SearchField
    {...rest}
    placeholder={placeholder || textOf('Label_SearchHint', 'Search list')}
    delayMs={PAUSE_MS}
  />
);
