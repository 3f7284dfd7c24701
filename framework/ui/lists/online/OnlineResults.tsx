import './OnlineResults.css';
import { Fragment, type ReactNode, useState } from 'react';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import { useModel } from '../../kit/follow';
import { PagedWindow, type PageSource } from '../../kit/paging/PagedWindow';
import { useEndlessScroll } from '../../kit/paging/useEndlessScroll';
import { FilterSearchBar } from '../../kit/search/FilterSearchBar';
import { OnlineMessage, type OnlineMessageProps } from './OnlineMessage';
import { PAGE_SIZE } from './onlinePages';

/** Each search costs a request, so the typing has to pause for long. */
const SEARCH_DELAY_MS = 1000;

export interface OnlineResultsProps<T> extends Pick<OnlineMessageProps, 'wayWithoutList'> {
  pagesFor: (searchString: string) => PageSource<T, unknown>;
  /** Lists all rows while nothing is searched for. Else the list is empty until the first search. */
  listsAll?: boolean;
  hasBarcode?: boolean;
  /** Draws the card of a row. */
  renderRow: (row: T) => ReactNode;
  /** The values that the card of a row shows. */
  shownIn: (row: T) => readonly unknown[];
  /** Takes the one row that a scanned code has found, and that shows it: the server also finds what holds the code in a longer one. */
  onOnlyResult: (row: T) => void;
}

/** A search bar and the rows that the server finds, read page by page in both directions as they are scrolled. */
export function OnlineResults<T>({
  pagesFor,
  listsAll,
  hasBarcode,
  wayWithoutList,
  renderRow,
  shownIn,
  onOnlyResult,
}: OnlineResultsProps<T>) {
  const unsearched = () => (listsAll ? pagesFor('') : undefined);
  const pages = useModel(() => new PagedWindow<T>(unsearched()));
  const scroller = useEndlessScroll(pages);
  const [searchString, setSearchString] = useState<string>();

  async function search(typed: string, takesOnlyResult: boolean): Promise<void> {
    setSearchString(typed);
    const isTaken = await pages.restart(pagesFor(typed));
    const [only, ...others] = pages.rows;
    if (!isTaken || !takesOnlyResult || only === undefined || others.length) return;
    if (!shownIn(only).some((value) => StringUtils.equalsIgnoreCase(String(value), typed.trim()))) return;
    try {
      onOnlyResult(only);
    } catch (error) {
      LoggerUtils.error(`[OnlineResults - search] Error: ${error}`);
    }
  }
  function clear(): void {
    setSearchString(undefined);
    void pages.restart(unsearched());
  }

  const { rows } = pages;
  const rowsAbove = (pages.firstPage - 1) * PAGE_SIZE;
  return (
    <div className="online-results">
      <FilterSearchBar
        text={searchString ?? ''}
        delayMs={SEARCH_DELAY_MS}
        hasFocus={!listsAll}
        hasBarcode={hasBarcode}
        onSearchClick={(typed, takesOnlyResult) => void search(typed, takesOnlyResult)}
        onClearSearchText={clear}
      />
      {rows.length > 0 && (
        <ul ref={scroller} className="online-filter-browse">
          {rows.map((row, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: results need not have keys, and a row's number in the whole result lasts
            <Fragment key={rowsAbove + index}>{renderRow(row)}</Fragment>
          ))}
        </ul>
      )}
      <OnlineMessage
        isLoading={pages.isLoading}
        isEmpty={!rows.length && (listsAll || searchString !== undefined)}
        error={pages.error}
        wayWithoutList={wayWithoutList}
        onRetry={() => void pages.retry()}
      />
    </div>
  );
}
