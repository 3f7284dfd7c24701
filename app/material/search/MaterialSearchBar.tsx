/*
 * Holds the search text in local state and passes it to onSearch when the field is submitted, the
 * button is pressed or a code is scanned. Typed text is trimmed on its way out, so the field
 * itself keeps its spaces.
 */
import { useState } from 'react';
import { useLook } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { ScanButton } from 'tavrin-common/ui/kit/search/ScanButton';
import { SearchField } from 'tavrin-common/ui/kit/search/SearchField';
import { text } from 'tavrin-common/ui/kit/text';

export const SEARCH_INPUT_NAME = 'materialSearchBar';

/**
 * Being a function, it looks the texts up when the placeholder is rendered and not once when the
 * module loads.
 */
const whatIsSearched = (): string =>
  text(
    'Label_SearchForPlaceholder',
    'Search for {0}, {1}, {2}, or {3}',
    text('Label_ProductNo', 'Item number'),
    text('Label_ProductName', 'Name'),
    text('Label_ProductDescription', 'Description'),
    text('Label_AliasNumber', 'Alias number'),
  );

/** Takes a typed text or a scanned code. A scan starts the search at once, with the code as it was read. */
export function MaterialSearchBar({ onSearch }: { onSearch: (text: string) => void }) {
  const [typed, setTyped] = useState('');
  const isModern = useLook() === 'modern';
  // The code is handed to onSearch directly, because setTyped takes effect with the next render
  // and typed would still hold the old text here.
  function onScanned(code: string): void {
    setTyped(code);
    onSearch(code);
  }
  return (
    <>
      <SearchField
        text={typed}
        hasFocus
        placeholder={isModern ? whatIsSearched() : undefined}
        inputAttributes={{ name: SEARCH_INPUT_NAME }}
        onTextChange={setTyped}
        onSubmit={(submitted) => onSearch(submitted.trim())}
      >
        <ScanButton onScanned={onScanned} />
      </SearchField>
      <button
        type="button"
        name="search-bar-btn-go"
        className="btn-primary"
        disabled={!typed.trim()}
        onClick={() => onSearch(typed.trim())}
      >
        {isModern ? text('Button_Search', 'Search') : text('Button_Go', 'Go')}
      </button>
    </>
  );
}
