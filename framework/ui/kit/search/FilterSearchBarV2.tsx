import { TYPING_DELAY_MS } from '../fields/useDelayedChange';
import { SearchField, type SearchProps } from './SearchField';

export interface FilterSearchBarV2Props extends SearchProps {
  /** Gets the text at Enter; the field then gives up the focus. */
  onSearchClick: (text: string) => void;
  /** Gets the text when the typing pauses: for an owner that searches while one types. */
  onTextChange?: (text: string) => void;
  onClearSearchText: () => void;
  onSearchbarFocused?: () => void;
  /** Gets the text that the field shows. */
  onSearchbarBlurred?: (text: string) => void;
}

/** The search field of list headers in the modern look. */
export function FilterSearchBarV2(props: FilterSearchBarV2Props) {
  const { onSearchClick, onClearSearchText, onSearchbarFocused, onSearchbarBlurred, ...rest } = props;
  return (
    <SearchField
      {...rest}
      delayMs={TYPING_DELAY_MS}
      onSubmit={onSearchClick}
      onClear={onClearSearchText}
      onFocus={onSearchbarFocused}
      onBlur={onSearchbarBlurred}
    />
  );
}
