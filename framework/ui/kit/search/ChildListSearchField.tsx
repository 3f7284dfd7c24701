import { TYPING_DELAY_MS } from '../fields/useDelayedChange';
import { SearchField, type SearchFieldProps, type SearchProps } from './SearchField';

export interface ChildListSearchFieldProps extends SearchProps, Pick<SearchFieldProps, 'onFocus' | 'onBlur'> {
  /** Gets each new text, and '' when the field is cleared. */
  onTextChange: (text: string) => void;
  /** Report when the typing pauses, not at every key. */
  applyChangeDelay?: boolean;
}

/** The search field of child lists in the modern look. */
export const ChildListSearchField = ({ applyChangeDelay, ...rest }: ChildListSearchFieldProps) => (
  <SearchField {...rest} delayMs={applyChangeDelay ? TYPING_DELAY_MS : 0} />
);
