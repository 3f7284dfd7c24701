import './Dropdown.css';
import { type KeyboardEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { findItems } from '../../../common/utils/findItems';
import { Icon } from '../icons/Icon';
import { WarningMessage } from '../notices/WarningMessage';
import { moveFocus } from '../popups/arrowKeys';
import { PopupBeside } from '../popups/PopupBeside';
import { text } from '../text';
import type { DropdownEntry } from './fieldTypes';
import { LabeledControlWrapper } from './LabeledControlWrapper';
import { OptionGroup } from './OptionGroup';
import { PickerButton } from './PickerButton';

/** Shorter lists are seen at a glance: they are searched once somebody types. */
const SEARCHED_FROM = 8;
const NO_BREAK_SPACE = '\u00a0';

export interface DropdownProps<E extends DropdownEntry> {
  /** The choices; absent while they are being read. */
  menuItems?: readonly E[] | null;
  /** Stands in place of the choices: why there are none. */
  notice?: string;
  /** The entry, or its value. */
  selectedDropDownMenu?: E | E['value'];
  /** Gets the very record. */
  onDropDownMenuItemSelected: (entry: E) => void;
  onDisplayDropDown?: () => void;
  /** Stand above the others: what was chosen before. */
  topEntries?: readonly E[];
  /** Whether the two have headings. By default they do. */
  shouldSeparatorDisplay?: boolean;
  searchable?: boolean;
  /**
   * Whether the field takes typed text that is not in the list; with `isNumeric`, whole numbers up to `maxInputValue`
   * only.
   */
  editable?: boolean;
  isNumeric?: boolean;
  maxInputValue?: number;
  label?: string;
  placeholder?: string;
  isRequired?: boolean;
  isDisabled?: boolean;
  hasError?: boolean;
  /** Stands under the field, and marks it as `hasError` does. */
  errorMessage?: string | null;
  id?: string;
  name?: string;
  controlName?: string;
  className?: string;
  /** Stand under the field. */
  children?: ReactNode;
}

/** One choice out of a list. It shows what it is given: the owner hands the picked entry back. */
export function Dropdown<E extends DropdownEntry>(props: DropdownProps<E>) {
  const { menuItems, selectedDropDownMenu: given, onDisplayDropDown, label, className = '' } = props;
  const hasError = Boolean(props.hasError || props.errorMessage);
  const ownId = useId();
  const id = props.id ?? ownId;
  const field = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const selected =
    typeof given === 'object' && given
      ? given
      : menuItems?.find(({ value }) => value === given && given !== '');

  function open(): void {
    onDisplayDropDown?.();
    setIsOpen(true);
  }
  return (
    <LabeledControlWrapper label={label} controlId={id} isRequired={props.isRequired}>
      <PickerButton
        ref={field}
        id={id}
        name={props.name ?? props.controlName}
        className={className}
        aria-haspopup="listbox"
        aria-controls={`${id}-list`}
        aria-required={props.isRequired || undefined}
        aria-invalid={hasError || undefined}
        aria-describedby={props.errorMessage ? `${id}-error` : undefined}
        disabled={props.isDisabled}
        text={selected?.description ?? ''}
        placeholder={props.placeholder || NO_BREAK_SPACE}
        icon="#icon-dropdown"
        isOpen={isOpen}
        onOpen={open}
      />
      {props.errorMessage && <WarningMessage id={`${id}-error`} text={props.errorMessage} />}
      {props.children}
      {isOpen && field.current && (
        <DropdownList
          {...props}
          id={id}
          anchor={field.current}
          selected={selected}
          onClose={() => setIsOpen(false)}
        />
      )}
    </LabeledControlWrapper>
  );
}

/** What an entry of a list says. The empty entry has a word too. */
export const EntryText = ({ entry: { description } }: { entry: DropdownEntry }) => (
  <bdi className={description ? undefined : 'placeholder'}>{description || text('Label_None', 'None')}</bdi>
);

interface ListProps<E extends DropdownEntry> extends DropdownProps<E> {
  anchor: Element;
  selected: E | undefined;
  onClose: () => void;
}

function DropdownList<E extends DropdownEntry>(props: ListProps<E>) {
  const {
    id,
    anchor,
    menuItems,
    topEntries = [],
    selected,
    searchable = true,
    editable,
    onClose,
    label,
  } = props;
  const isEscaped = useRef(false);
  const list = useRef<HTMLDivElement>(null);
  const search = useRef<HTMLInputElement>(null);
  const [typed, setTyped] = useState('');
  const [searchedFrom, setSearchedFrom] = useState(SEARCHED_FROM);
  const isSearched = editable || (searchable && (menuItems?.length ?? 0) >= searchedFrom);

  const isRead = Boolean(menuItems);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the entries may come while it is open
  useEffect(() => {
    const options = list.current?.querySelectorAll<HTMLElement>('[role=option]');
    const current = list.current?.querySelector<HTMLElement>('[aria-selected=true]');
    (current ?? options?.[0])?.focus();
  }, [isRead]);

  const found = findItems(menuItems ?? [], typed, ({ description }) => [description]);
  const listed = found.find(({ description }) => description === typed);
  const { isNumeric, maxInputValue = Number.POSITIVE_INFINITY } = props;
  const isRefused = isNumeric && typed !== '' && !(/^\d+$/.test(typed) && Number(typed) <= maxInputValue);
  const ownEntry =
    editable && typed && !isRefused && !listed ? [{ value: typed, description: typed } as E] : [];
  const above = typed ? ownEntry : topEntries;
  const below = typed
    ? found
    : found.filter(({ value }) => !topEntries.some((entry) => entry.value === value));

  function notice(): string | undefined {
    if (!menuItems) return props.notice ?? text('Label_Loading', 'Loading...');
    if (isRefused || [...above, ...below].some(({ description }) => description)) return undefined;
    if (typed) return text('Label_NoMatchesFoundEmptySearch', 'No Matches Found');
    return props.notice ?? text('Label_NothingToChoose', 'There is nothing to choose here.');
  }
  const pick = (entry: E): void => {
    onClose();
    props.onDropDownMenuItemSelected(entry);
  };
  /** Keeps what was typed, unless Escape has dropped it. A text that is refused stays where it can be seen. */
  function leave(): void {
    if (isRefused && !isEscaped.current) return;
    const own = editable && typed && !isEscaped.current ? (listed ?? ownEntry[0]) : undefined;
    if (own) pick(own);
    else onClose();
  }
  const option = (entry: E) => (
    <button
      key={String(entry.value)}
      type="button"
      role="option"
      aria-selected={entry.value === selected?.value}
      onClick={() => pick(entry)}
    >
      <EntryText entry={entry} />
      <Icon source="#icon-check" />
    </button>
  );
  /** A letter typed anywhere goes into the search. */
  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    isEscaped.current = event.key === 'Escape';
    if (event.key === 'Tab' && isRefused) event.preventDefault();
    else if (event.key === 'Tab') leave();
    if (event.key.length === 1 && event.key !== ' ' && !event.ctrlKey && !event.metaKey) {
      flushSync(() => setSearchedFrom(1));
      search.current?.focus();
    }
    if (event.target !== search.current || /^Arrow/.test(event.key)) moveFocus(event, '[role=option]');
    if (event.target !== search.current || event.key !== 'Enter') return;
    const [first] = [...above, ...found];
    if (!first && typed) return;
    event.preventDefault(); // else the same key opens the list again
    if (first && typed && !editable) pick(first);
    else leave();
  }
  return (
    <PopupBeside
      anchor={anchor}
      className="dropdown-list"
      startsInside={false}
      onClose={leave}
      onKeyDown={onKeyDown}
    >
      {isSearched && (
        <div className="field">
          <input
            ref={search}
            type="search"
            autoComplete="off"
            inputMode={isNumeric ? 'numeric' : undefined}
            aria-invalid={isRefused || undefined}
            aria-describedby={isRefused ? `${id}-refused` : undefined}
            aria-label={text('Label_Search', 'Search')}
            placeholder={text('Label_Search', 'Search')}
            value={typed}
            onChange={(event) => setTyped(event.currentTarget.value)}
          />
          {isRefused && (
            <WarningMessage
              id={`${id}-refused`}
              text={text('MessageBox_NumberUpTo', 'Please enter a number from 0 to {0}.', maxInputValue)}
            />
          )}
        </div>
      )}
      {menuItems && (
        <div ref={list} id={`${id}-list`} role="listbox" aria-label={label}>
          {!typed && topEntries.length > 0 && (props.shouldSeparatorDisplay ?? true) ? (
            <>
              <OptionGroup title={text('dropdown_mostlyUsed', 'Mostly used')}>
                {above.map(option)}
              </OptionGroup>
              <OptionGroup title={text('dropdown_all', 'All')}>{below.map(option)}</OptionGroup>
            </>
          ) : (
            [...above, ...below].map(option)
          )}
        </div>
      )}
      {notice() && (
        <p className="note" role="status">
          {notice()}
        </p>
      )}
    </PopupBeside>
  );
}
