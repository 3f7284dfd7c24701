/*
 * Works out the range of rows and the reachable pages from its props alone. It keeps no page
 * number: a click or a new size goes to the owner, who must pass the new values back in.
 */
import './GridPager.css';
import { IconButton } from '../../kit/buttons/IconButton';
import { Dropdown } from '../../kit/fields/Dropdown';
import { text } from '../../kit/text';

const PAGE_SIZES = [10, 25, 50, 100];

export interface GridPagerProps {
  /** Counts from 1. */
  pageNumber?: number;
  pageLimit?: number;
  totalNumberOfRecords?: number;
  /** False locks the pager, for a table whose pages only the server has. */
  isOnline?: boolean;
  paginationButtonClick: (pageNumber: number) => void;
  /** The owner then shows page 1. */
  changePageLimit: (pageLimit: number) => void;
  bottomStyleClassNames?: string;
}

/** The size of a page, which rows are shown, and the way to the other pages. A table without records has none. */
export function GridPager(props: GridPagerProps) {
  const { pageNumber = 1, pageLimit = 50, totalNumberOfRecords: total = 0, isOnline = true } = props;
  if (!total) return null;
  const lastPage = Math.ceil(total / pageLimit);
  // Page 4 of 31 records at 10 a page gives min(40, 31) = 31 here and 31 for the first row. The
  // limits also hold a page number past the end to the last row.
  const lastRow = Math.min(pageNumber * pageLimit, total);
  const firstRow = Math.min((pageNumber - 1) * pageLimit + 1, lastRow);
  // A size that is not among the usual ones joins them, so 20 gives 10, 20, 25, 50, 100; the set
  // drops a duplicate. Without the comparison the numbers would be sorted as text, with 100 before
  // 25.
  const sizes = [...new Set([...PAGE_SIZES, pageLimit])].sort((a, b) => a - b);

  // The range check locks "previous" on page 1 and "next" on the last page, so the callers need no
  // conditions of their own. The page already shown is locked too.
  const button = (icon: string, label: string, page: number, className?: string) => (
    <IconButton
      source={`#icon-${icon}-page`}
      className={className}
      label={label}
      isDisabled={!isOnline || page < 1 || page > lastPage || page === pageNumber}
      onClick={() => props.paginationButtonClick(page)}
    />
  );
  // With two pages, previous and next already reach both ends.
  const hasFarEnds = lastPage > 2;
  return (
    <div className={`data-grid-pager ${props.bottomStyleClassNames ?? ''}`.trim()}>
      <Dropdown
        label={text('Label_Rows', 'Rows')}
        menuItems={sizes.map((value) => ({ value, description: String(value) }))}
        selectedDropDownMenu={pageLimit}
        isDisabled={!isOnline}
        onDropDownMenuItemSelected={({ value }) => value !== pageLimit && props.changePageLimit(value)}
      />
      <p className="note" aria-live="polite">
        {text('Label_RowsOfTotal', '{0} to {1} of {2}', firstRow, lastRow, total)}
      </p>
      {hasFarEnds && button('first', text('Button_FirstPage', 'First page'), 1, 'to-end')}
      {button('previous', text('Button_PreviousPage', 'Previous page'), Math.min(pageNumber - 1, lastPage))}
      {button('next', text('Button_NextPage', 'Next page'), pageNumber + 1)}
      {hasFarEnds && button('last', text('Button_LastPage', 'Last page'), lastPage, 'to-end')}
    </div>
  );
}
