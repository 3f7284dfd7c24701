import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import type { BrowseEntry } from '../../kit/fields/fieldTypes';
import { PickerButton } from '../../kit/fields/PickerButton';
import { moveFocus } from '../../kit/popups/arrowKeys';
import { PopupBeside } from '../../kit/popups/PopupBeside';
import { ScanButton } from '../../kit/search/ScanButton';
import { SearchField } from '../../kit/search/SearchField';
import { ControlFrame } from '../ControlFrame';
import type { ControlProps } from '../controlTypes';
import type { BrowseList } from './BrowseList';
import { DropdownMenu, type DropdownMenuProps } from './DropdownMenu';

const SEARCH_DELAY_MS = 200;

export interface DropdownControlProps {
  control: ControlProps;
  /** What the closed field shows. */
  description: string;
  /** Gives the list, each time the menu opens. */
  onDisplayDropDown: () => BrowseList;
  onDropDownMenuItemSelected: (entry: BrowseEntry) => void;
  /** A code can be scanned. It picks the row that has it; else the list stays open. */
  barcodeEnabled?: boolean;
}
type Search = DropdownMenuProps['search'];

/** A field that opens a searchable menu over a table of any size. */
export function DropdownControl(props: DropdownControlProps) {
  const { control, barcodeEnabled } = props;
  const field = useRef<HTMLButtonElement>(null);
  const [opened, setOpened] = useState<{ list: BrowseList; search: Search }>();
  const open = (search: Search): void => setOpened({ list: props.onDisplayDropDown(), search });
  function pick(entry: BrowseEntry): void {
    setOpened(undefined);
    props.onDropDownMenuItemSelected(entry);
    void opened?.list.remember(entry);
  }
  const scanButton = barcodeEnabled && (
    <ScanButton onScanned={(code) => open({ textFilter: code.trim(), picks: 'the row of this code' })} />
  );
  return (
    <>
      <ControlFrame control={control} buttons={scanButton}>
        {(attributes) => (
          <PickerButton
            {...attributes}
            ref={field}
            text={props.description}
            placeholder={control.placeholder}
            icon="#icon-search-list"
            isOpen={Boolean(opened)}
            onOpen={() => open({ textFilter: '' })}
          />
        )}
      </ControlFrame>
      {opened && field.current && (
        <SearchedMenu
          {...opened}
          anchor={field.current}
          label={control.label}
          selectedValue={control.value}
          onDropDownMenuItemSelected={pick}
          onSearch={(search) => setOpened((now) => now && { ...now, search })}
          onClose={() => setOpened(undefined)}
        />
      )}
    </>
  );
}

interface SearchedMenuProps extends DropdownMenuProps {
  anchor: Element;
  onSearch: (search: Search) => void;
  onClose: () => void;
}

function SearchedMenu({ anchor, onSearch, onClose, ...menu }: SearchedMenuProps) {
  const popup = useRef<HTMLDivElement>(null);
  // The popup has the focus first, not its search field: no keyboard covers the list before somebody wants to type.
  useEffect(() => popup.current?.focus(), []);

  /** A letter typed anywhere goes into the search. */
  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const isInSearch = event.target instanceof HTMLInputElement;
    if (/^\S$/.test(event.key) && !event.ctrlKey && !event.metaKey)
      popup.current?.querySelector('input')?.focus();
    if (!isInSearch || /^Arrow/.test(event.key)) moveFocus(event, '[role=option]');
    // The search field gives the focus up at Enter.
    if (isInSearch && event.key === 'Enter') popup.current?.focus();
  }
  return (
    <PopupBeside
      ref={popup}
      anchor={anchor}
      className="dropdown-list"
      startsInside={false}
      tabIndex={-1}
      onClose={onClose}
      onKeyDown={onKeyDown}
    >
      <div className="tc-dropdown-search">
        <SearchField
          text={menu.search.textFilter}
          delayMs={SEARCH_DELAY_MS}
          onTextChange={(textFilter) => onSearch({ textFilter })}
          onSubmit={(textFilter) => onSearch({ textFilter, picks: textFilter ? 'the only row' : undefined })}
        />
      </div>
      <DropdownMenu {...menu} />
    </PopupBeside>
  );
}
