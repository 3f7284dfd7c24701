import { BackButton } from '../buttons/BackButton';
import { TYPING_DELAY_MS } from '../fields/useDelayedChange';
import { useBackButton } from '../useBackButton';
import { ScanButton } from './ScanButton';
import { SearchField, type SearchProps } from './SearchField';

export interface FilterSearchBarProps extends SearchProps {
  /**
   * Gets the text when the typing pauses, at Enter, and after a scan; the owner hands it back as `text`. A scanned
   * code names one thing, so a single result may then be taken at once.
   */
  onSearchClick: (text: string, takesOnlyResult: boolean) => void;
  /** The text was cleared or deleted. Without it that is a search for ''. */
  onClearSearchText?: () => void;
  /** The pause in typing; longer where a search costs a request. */
  delayMs?: number;
  hasBarcode?: boolean;
  hasBackButton?: boolean;
  onBackButtonClick?: () => void;
}

/** The device's back button ends the search as well, before it leaves the screen. */
export function EndSearchButton({ onBack }: { onBack: () => void }) {
  useBackButton(onBack);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the field beside it keeps the focus, or it would count as left before the tap has ended the search
    <span onMouseDown={(event) => event.preventDefault()}>
      <BackButton onBackButtonClick={onBack} />
    </span>
  );
}

/** The search bar of list headers and search dialogs. It opens with the focus unless `hasFocus` is false. */
export function FilterSearchBar(props: FilterSearchBarProps) {
  const { text, onSearchClick, onClearSearchText, hasFocus = true, className = '' } = props;
  const search = (typed: string): void => onSearchClick(typed, false);
  return (
    <div className={`search-row ${className}`.trim()}>
      {props.hasBackButton && <EndSearchButton onBack={() => props.onBackButtonClick?.()} />}
      <SearchField
        text={text}
        placeholder={props.placeholder}
        hasFocus={hasFocus}
        delayMs={props.delayMs ?? TYPING_DELAY_MS}
        onTextChange={(typed) => (typed || !onClearSearchText ? search(typed) : onClearSearchText())}
        onSubmit={search}
      />
      {props.hasBarcode && <ScanButton onScanned={(code) => onSearchClick(code, true)} />}
    </div>
  );
}
