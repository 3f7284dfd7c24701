import './DataGrid.css';
import { Children, type ReactNode, useRef } from 'react';
import { BusyIndicator } from '../../kit/notices/BusyIndicator';
import { text } from '../../kit/text';
import { orderOf, useSafeTaps } from '../../kit/useSafeTaps';
import { ListBody, listEmptyState } from '../cards/ListBody';
import { GridPager, type GridPagerProps } from './GridPager';

export interface DataGridProps extends GridPagerProps {
  /** One for each column; an empty one for a column without a title. */
  headers?: readonly string[];
  /** The `<tr>`s of the page. */
  rows?: ReactNode;
  isListEmpty?: boolean;
  isTableLoading?: boolean;
  busyIndicatorText?: string;
  /** Gives the card that stands in place of the rows. */
  renderEmptyStateMessage?: () => ReactNode;
  /** Names the table for those who do not see the screen's title. */
  label?: string;
  className?: string;
  headerStyleClassNames?: string;
  bodyStyleClassNames?: string;
}

/** One page of a table, with a pager below it. The owner has the rows and reads the page that is asked for. */
export function DataGrid(props: DataGridProps) {
  const { headers = [], isListEmpty = true, isTableLoading = false, className = '' } = props;
  const hasRows = !isListEmpty && !isTableLoading;
  const table = useRef<HTMLDivElement>(null);
  useSafeTaps(table, orderOf(Children.toArray(props.rows)));
  return (
    <div className={`data-grid ${className}`.trim()}>
      {hasRows && (
        <div className="data-grid-table" ref={table}>
          <table aria-label={props.label}>
            <thead className={props.headerStyleClassNames}>
              <tr>
                {headers.map((header, index) => {
                  const Cell = header ? 'th' : 'td';
                  // biome-ignore lint/suspicious/noArrayIndexKey: a column is known by its place
                  return <Cell key={index}>{header}</Cell>;
                })}
              </tr>
            </thead>
            <tbody className={props.bodyStyleClassNames}>{props.rows}</tbody>
          </table>
        </div>
      )}
      <BusyIndicator
        isActive={isTableLoading}
        text={props.busyIndicatorText ?? text('Label_LoadingTransactions', 'Loading Transactions')}
      />
      {isListEmpty && !isTableLoading && (props.renderEmptyStateMessage?.() ?? <NoRecords />)}
      <GridPager {...props} />
    </div>
  );
}

const NoRecords = () => (
  <ListBody
    empty={{ ...listEmptyState({}), messageTitle: text('Label_NoRecordsFound', 'No records found.') }}
  />
);
