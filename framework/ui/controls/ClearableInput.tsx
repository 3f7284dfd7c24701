import { type CSSProperties, useEffect, useState } from 'react';
import { FilterSearchActionCreator } from '../../actions/FilterSearchActionCreator';
import { TYPING_DELAY_MS } from '../kit/fields/useDelayedChange';
import { SearchField } from '../kit/search/SearchField';
import { useChanged } from './useChanged';

export interface ClearableInputProps {
  placeholder?: string;
  disabled?: boolean;
  maxLength?: number;
  style?: CSSProperties;
  id?: string;
  name?: string;
  /** Searches when the typing pauses, not at every key. */
  applyChangeDelay?: boolean;
  /** The field has no focus and cannot be typed into. */
  searchBarIsBlur?: boolean;
  /** The search of a child list, which wakes up at a tap. */
  isChildFilter?: boolean;
}

/** A search field that does not know its list: it announces its text to whoever listens. */
export function ClearableInput(props: ClearableInputProps) {
  const {
    id,
    name = 'searchfield',
    disabled,
    maxLength,
    style,
    searchBarIsBlur = false,
    isChildFilter,
  } = props;
  const [searched, setSearched] = useState('');
  const [hasFocus, setHasFocus] = useState(!searchBarIsBlur);
  const [isExpanded, setIsExpanded] = useState(true);
  useEffect(() => FilterSearchActionCreator.triggerSearch(''), []);
  useChanged(searchBarIsBlur, () => setHasFocus(!searchBarIsBlur));

  function search(typed: string): void {
    setSearched(typed);
    FilterSearchActionCreator.triggerSearch(typed);
  }
  function setInUse(isInUse: boolean): void {
    setHasFocus(isInUse);
    setIsExpanded(isInUse);
  }
  const classes = [
    'hux-voskSearchBar-override',
    isExpanded ? 'expand' : 'withPreview',
    isChildFilter && 'isChildSearch',
  ];
  return (
    <SearchField
      className={classes.filter(Boolean).join(' ')}
      text={searched}
      placeholder={props.placeholder}
      hasFocus={hasFocus}
      isClearable={isExpanded}
      delayMs={props.applyChangeDelay ? TYPING_DELAY_MS : 0}
      inputAttributes={{
        id,
        name,
        disabled,
        maxLength,
        style,
        readOnly: isChildFilter ? !hasFocus : searchBarIsBlur,
      }}
      onTextChange={search}
      onFocus={() => setInUse(true)}
      onBlur={() => setInUse(false)}
    />
  );
}
