/*
 * Shows the rows of a browse list in two option groups and reads them page by page as the user
 * scrolls. A new list, search or readiness restarts the page window, and when that read succeeds,
 * a search that asks for it may pick a row without a tap. The remembered choices must be looked up
 * before paging starts. What the window holds then decides which entries and which message appear.
 */
import './DropdownMenu.css';
import { useEffect, useEffectEvent } from 'react';
import { ZelkUtils } from '../../../common/device/ZelkUtils';
import { BaseDataStore } from '../../../stores/BaseDataStore';
import type { BrowseEntry } from '../../kit/fields/fieldTypes';
import { OptionGroup } from '../../kit/fields/OptionGroup';
import { useModel, useStore } from '../../kit/follow';
import { PagedWindow } from '../../kit/paging/PagedWindow';
import { useEndlessScroll } from '../../kit/paging/useEndlessScroll';
import { text } from '../../kit/text';
import { useLookup } from '../useLookup';
import type { BrowseList } from './BrowseList';
import { DropdownMenuItem } from './DropdownMenuItem';

export interface DropdownMenuProps {
  list: BrowseList;
  label?: string;
  /** What is searched for, and which row is picked at once, if there is one. Another record searches again. */
  search: { readonly textFilter: string; readonly picks?: 'the only row' | 'the row of this code' };
  selectedValue?: unknown;
  onDropDownMenuItemSelected: (entry: BrowseEntry) => void;
}

/** The entries of a browse field: those chosen most often, then all. Only a few pages are held at a time. */
export function DropdownMenu({
  list,
  label,
  search,
  selectedValue,
  onDropDownMenuItemSelected,
}: DropdownMenuProps) {
  const pages = useModel(() => new PagedWindow<BrowseEntry, string>());
  const scroller = useEndlessScroll(pages);
  const isDownloading = useStore(BaseDataStore, (store) => store.isDownloadingTable());
  // Only an unfiltered list waits for the download, and only online. A typed or scanned search
  // runs at once over what the device already has.
  const isWaiting = isDownloading && ZelkUtils.isOnline() && !search.textFilter;
  // A failed lookup counts as no remembered choices, since the list is not ready while this is
  // undefined.
  const recent = useLookup(list, () => list.recent().catch(() => []));
  const isReady = recent !== undefined && !isWaiting;

  // As an effect event it sees the latest props and rows, yet a new callback from the parent does
  // not restart the paging.
  const pickAtOnce = useEffectEvent(async (isCurrent: () => boolean) => {
    const { picks, textFilter } = search;
    const isScanned = picks === 'the row of this code';
    // A code is looked up by a query of its own, because its row may lie beyond the pages held.
    // For a typed search the first page tells whether there is just one row.
    const entry = isScanned
      ? await list.entryOfCode(textFilter).catch(() => undefined)
      : picks && list.onlyRow(pages.rows);
    // The menu may have closed or gone on to another search during the lookup, and a late answer
    // must not pick anything.
    if (entry && isCurrent()) onDropDownMenuItemSelected(entry);
  });
  useEffect(() => {
    let isCurrent = true;
    void pages.restart(isReady ? list.pages(search.textFilter) : undefined).then((isRead) => {
      if (isRead) void pickAtOnce(() => isCurrent);
    });
    return () => {
      isCurrent = false;
    };
  }, [pages, list, search, isReady]);

  // Remembered choices stand above the very first page, so they go once earlier rows have left the
  // window.
  const top = !search.textFilter && !pages.hasPrevious && pages.rows.length ? (recent ?? []) : [];
  const all = list
    .shown(pages.rows, !pages.hasPrevious)
    // Who searches wants a row: the first result must not be the entry that empties the field.
    .filter(({ item, value }) => (item ? !top.some((entry) => entry.value === value) : !search.textFilter));
  const section = (title: string, entries: readonly BrowseEntry[]) =>
    entries.length > 0 && (
      <OptionGroup title={title}>
        {entries.map((entry) => (
          <DropdownMenuItem
            key={entry.item ? `row ${entry.value}` : 'none'}
            menuItem={entry}
            selectedValue={selectedValue}
            onDropDownMenuItemSelected={onDropDownMenuItemSelected}
          />
        ))}
      </OptionGroup>
    );

  // The order matters: waiting also means not ready, so the download must be asked about before
  // the general loading text.
  function notice(): string | undefined {
    if (isWaiting) return text('AppData_DownloadStarted', 'Downloading {0}', '...');
    if (pages.isLoading || !isReady) return `${text('MessageBox_Loading', 'Loading')}...`;
    if (pages.error) return text('Label_ErrorLoadingData', 'Error Loading Data');
    // The empty entry is no result: a list that holds nothing else still gets a message.
    if (top.length || all.some(({ item }) => item)) return undefined;
    if (list.waitsForEquipment) return text('Label_ChooseEquipmentFirst', 'Choose the equipment first.');
    return text('Label_NoMatchesFoundEmptySearch', 'No Matches Found');
  }
  const message = notice() && (
    <p className="note tc-dropdown-message" role="status">
      {notice()}
    </p>
  );
  // The message stands at the end where rows are being added: above them when scrolling back,
  // otherwise below.
  const isReadingUp = pages.loadingDirection === 'previous';
  return (
    <div ref={scroller} className="tc-dropdown-menu">
      {isReadingUp && message}
      {top.length + all.length > 0 && (
        <div role="listbox" aria-label={label}>
          {section(text('dropdown_mostlyUsed', 'Mostly used'), top)}
          {section(text('dropdown_all', 'All'), all)}
        </div>
      )}
      {!isReadingUp && message}
    </div>
  );
}
