import { useState } from 'react';

/** The search of one list: what `ListToolbar` shows and works. */
export interface ListSearch {
  /** Search mode: the field is shown. */
  readonly isOpen: boolean;
  /** The text to search for; empty while the search is closed. */
  readonly text: string;
  readonly hasFocus: boolean;
  /** Opens the search with an empty field that has the focus. Also the action of the card "No Matches Found". */
  reset(): void;
  close(): void;
  searchFor(text: string): void;
  setHasFocus(hasFocus: boolean): void;
}

/** `onSearch` hears each new text, and '' when the search ends: for a list whose model does the searching. */
export function useListSearch(onSearch?: (text: string) => void): ListSearch {
  const [isOpen, setIsOpen] = useState(false);
  const [text, setText] = useState('');
  const [hasFocus, setHasFocus] = useState(false);
  function searchFor(next: string): void {
    setText(next);
    onSearch?.(next);
  }
  function show(shows: boolean): void {
    setIsOpen(shows);
    setHasFocus(shows);
    if (text) searchFor('');
  }
  return {
    isOpen,
    text,
    hasFocus,
    reset: () => show(true),
    close: () => show(false),
    searchFor,
    setHasFocus,
  };
}
