/*
 * Looks up the first page for each search text, then asks for another whenever the end of the list
 * comes into reach. Rows come from the shared store, while the outcome of the latest request
 * decides between loading, notice and end. A page shorter than `pageSize` ends the list: 7 of 10
 * stops, a full 10 asks once more.
 */
import { useState } from 'react';
import type { Outcome } from '../../../actions/announce';
import { SalesPersonResponsibleStore } from '../../../stores/SalesPersonResponsibleStore';
import { useStore } from '../../kit/follow';
import { text } from '../../kit/text';
import { useLookup } from '../useLookup';
import { type PersonProps, readsOf } from './personTypes';
import { SalesPersonResponsibleCard } from './SalesPersonResponsibleCard';
import { SalesPersonResponsibleLoadNextPage } from './SalesPersonResponsibleLoadNextPage';

export interface SalesPersonResponsibleItemProps extends PersonProps {
  searchKey?: string;
  pageSize?: number;
  onCloseClicked?: () => void;
}
type Page = Outcome<readonly unknown[] | undefined>;

/** The users that fit a search, read page by page as the list is scrolled. */
export function SalesPersonResponsibleItem(props: SalesPersonResponsibleItemProps) {
  const { searchKey = '', pageSize = 10, controlName, onSetValueOfCustomizedComboBox } = props;
  const reads = readsOf(props.controlType);
  const first = useLookup<Page>(searchKey, () => reads.firstPage(searchKey, pageSize));
  /** The page that was asked for last, and the first page that it continues. */
  const [next, setNext] = useState<{ after: Page | undefined; page?: Page }>();
  // A following page counts only for the first page it continues, so a new search drops it. While
  // it is awaited `last` is undefined, which means loading.
  const last = next && next.after === first ? next.page : first;
  // Until the first page has come, the store holds the rows of another search.
  const rows = useStore(SalesPersonResponsibleStore, (store) => (first?.ok ? store.getSearchResult() : []));

  async function loadNext(): Promise<void> {
    const asked = { after: first };
    setNext(asked);
    const page = await reads.nextPage(searchKey, pageSize);
    // Compared by identity: an answer that comes after a newer request must not replace that
    // request's state.
    setNext((now) => (now === asked ? { ...asked, page } : now));
  }
  // A failed page shows the error below the rows already read and ends the paging.
  const notice = last?.ok
    ? !rows.length && text('Label_NoMatchesFoundEmptySearch', 'No Matches Found')
    : last && text('Label_ErrorLoadingData', 'Error Loading Data');
  return (
    <div className="person-list">
      <ul>
        {rows.map((row) => (
          <SalesPersonResponsibleCard
            key={`${row.Identifier} ${row.FullName}`}
            itemDetails={row}
            controlName={controlName}
            onSetValueOfCustomizedComboBox={onSetValueOfCustomizedComboBox}
            onCloseDialogHandler={props.onCloseClicked}
          />
        ))}
      </ul>
      {notice && (
        <p className="note loading-bar" role="status">
          {notice}
        </p>
      )}
      <SalesPersonResponsibleLoadNextPage
        key={rows.length}
        isLoading={!last}
        endOfResult={!last?.ok || (last.result?.length ?? 0) < pageSize}
        onEnter={() => void loadNext()}
      />
    </div>
  );
}
