/*
 * Draws one page of the transaction list as a grid, with notices above it about what the list
 * lacks and a text in place of rows when there are none. Everything shown is worked out from the
 * model on each render, and nothing is remembered here. Paging, a new page size, a retry and
 * clearing the filter go back to the model, which reads the list again. The text for an empty grid
 * is chosen in a fixed order: a failed read, then a filter, then a list that is simply empty.
 */
import 'tavrin-common/ui/lists/cards/SyncMark.css';
import './TransactionTable.css';
import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { EmptyStateIconTypes, MenuItemTypes, TransactionStatus } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { EmptyStateComponent, type EmptyStateProps } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline, useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { ListFailure, listEmptyState } from 'tavrin-common/ui/lists/cards/ListBody';
import { DataGrid } from 'tavrin-common/ui/lists/grid/DataGrid';
import { isEditable, type Table } from './rowState';
import type { TransactionModel } from './TransactionModel';
import { SHORT_DATE_AND_TIME, TransactionTableRow, timeHeading } from './TransactionTableRow';

/**
 * These must match the cells of TransactionTableRow in number and order. Both ask isEditable about
 * the model's table, so the last column comes and goes in headings and rows together.
 */
const headingsOf = (table: Table): string[] => [
  timeHeading(table),
  text('Label_WorkOrderOperation', 'Work Order Operation'),
  text('Label_TransactionType', 'Transaction Type'),
  text('Label_Status', 'Status'),
  ...(isEditable(table) ? [text('Label_Actions', 'Actions')] : []),
];

/**
 * Gives undefined when the server did answer, so that callers can tell silence from another
 * failure.
 */
function notReachedText({ isUnanswered, askedAt }: TransactionModel): string | undefined {
  if (!isUnanswered) return undefined;
  // Without a page, and for unsent changes, askedAt is 0, which would otherwise be written as a
  // date in 1970.
  return askedAt
    ? text(
        'MessageBox_TransactionsAreKept',
        'The office cannot be reached. This list is of {0}.',
        DateUtils.utcDateTimeToLocalDateTime(askedAt, SHORT_DATE_AND_TIME),
      )
    : text('MessageBox_OfficeNotReached', 'The office cannot be reached. Try again later.');
}

/**
 * Only the info line is replaced, and only when the server was silent; the rest stays as
 * listEmptyState gives it. The notice above the grid takes its reload button from here too.
 */
function failureOf(model: TransactionModel): EmptyStateProps {
  const failure = listEmptyState({ hasError: true, onReload: () => void model.refresh() });
  return { ...failure, messageInfo: notReachedText(model) ?? failure.messageInfo };
}

function emptyStateOf(model: TransactionModel): EmptyStateProps {
  // This has to come before the filter: after a failed read nobody knows whether anything matches.
  if (model.hasFailed) return failureOf(model);
  if (model.filterCount) {
    // A card's red sign sets this filter. Who comes back from the last correction has looked for no match.
    const isForRefused =
      model.table === 'processed' &&
      model.filter.statusId === TransactionStatus.failed.id &&
      !model.filter.date;
    const agenda = NavigationStore.findEntry(MenuItemTypes.calendarfilter);
    // Without an agenda entry there is nowhere to lead back to, so the list falls through to the
    // text for no match.
    if (isForRefused && agenda)
      return {
        messageType: EmptyStateIconTypes.EmptyNoTasks,
        messageTitle: model.loggedJob
          ? text('Label_NothingRefusedOfJob', 'Nothing of {0} is refused', model.loggedJob)
          : text('Label_NothingRefused', 'Nothing is refused'),
        messageInfo: text('MessageBox_NothingToCorrect', 'There is nothing left to correct.'),
        messageAction: { type: 'back', action: () => NavigationActionCreator.setSelectedMenu(agenda) },
      };
    // Clearing also drops the job for which the list was opened, not just status and date, and
    // then reads page 1.
    return {
      ...listEmptyState({ isSearching: true }),
      messageInfo: text('MessageBox_NoTransactionMatches', 'No transaction matches the filter.'),
      messageAction: { type: 'clear', action: () => void model.clearFilter() },
    };
  }
  return {
    messageType: EmptyStateIconTypes.EmptyNoData,
    messageTitle: text('Label_NoTransactions', 'No transactions'),
    messageInfo:
      model.table === 'cached'
        ? text('MessageBox_NothingWaits', 'No changes are waiting on this device.')
        : text('MessageBox_NoRecordsAvailable', 'No records are available.'),
  };
}

/** The page of transactions with its pager. */
export function TransactionTable({ model }: { model: TransactionModel }) {
  // Asked once for the whole table, so that the rows of one render agree on whether they can be
  // uploaded.
  const isServerUsable = useIsServerUsable();
  // Who asks for one job's unsent changes misses nothing.
  const missesSent = !useIsOnline() && !model.filterCount;
  // After a failure the first notice needs rows below it, since an empty grid tells of the failure
  // itself. Without a failure it marks a page that the device had kept. Row keys prefer an id to
  // the index, because an index passes to another row when one above it goes.
  return (
    <>
      {(model.hasFailed ? model.rows.length > 0 : model.isUnanswered) && (
        <ListFailure messageAction={failureOf(model).messageAction} message={notReachedText(model)} />
      )}
      {missesSent && (
        <ListFailure
          message={text(
            'MessageBox_SentSeenOnline',
            'What has been sent can be seen here once you are online.',
          )}
        />
      )}
      <DataGrid
        headers={headingsOf(model.table)}
        rows={model.rows.map((row, index) => (
          <TransactionTableRow
            key={row.ChangeID ?? row.ORREXRequestTableID ?? index}
            model={model}
            row={row}
            isServerUsable={isServerUsable}
          />
        ))}
        isListEmpty={!model.rows.length}
        isTableLoading={model.isTableLoading}
        pageNumber={model.pageNumber}
        pageLimit={model.pageLimit}
        totalNumberOfRecords={model.total}
        paginationButtonClick={(pageNumber) => void model.fetchTransactions(pageNumber)}
        changePageLimit={(pageLimit) => void model.changePageLimit(pageLimit)}
        renderEmptyStateMessage={() => <EmptyStateComponent {...emptyStateOf(model)} />}
      />
    </>
  );
}
