/*
 * Draws the header of the transaction screen and holds the one piece of state that is its own:
 * whether the filter or the menu is open. Table, counts and loading state come from the model, the
 * sign for stopped queues from CalendarFilterStore. What is chosen in the menu goes to the model
 * when it concerns the list, and to its repairs when it concerns sending.
 */
import './TransactionViewerHeader.css';
import { useState } from 'react';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { MorePopupMenu } from '../base/kit/MorePopupMenu';
import { TitleWithButtons } from '../base/kit/TitleWithButtons';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import type { Table } from './rowState';
import type { TransactionModel } from './TransactionModel';
import { ViewTransactionsFilter } from './ViewTransactionsFilter';

/**
 * Also called for the table that is not on show, to name the count on the badge for screen
 * readers.
 */
function titleOf(table: Table): string {
  if (table === 'processed') return text('Label_ProcessedTransactions', 'Processed transactions');
  // Either feature alone is enough for the newer wording.
  return IsFeatureEnabled('CachedTransactionsCount') ||
    IsFeatureEnabled('AllowTechEditCacheInTransactionManager')
    ? text('Label_UnsubmittedTransactions', 'Unsubmitted transactions')
    : text('Label_CachedTransactions', 'Cached transactions');
}

export interface TransactionViewerHeaderProps {
  model: TransactionModel;
  onActionButtonClick: () => void;
}

/** The name of the table, its filter, and the menu, whose button tells of changes that wait or have stopped. */
export function TransactionViewerHeader({ model, onActionButtonClick }: TransactionViewerHeaderProps) {
  // One value for both, so that filter and menu can't be open together; undefined means that both
  // are closed.
  const [opened, setOpened] = useState<'filter' | 'more'>();
  const isOnline = useIsOnline();
  const hasQMSyncError = useStore(CalendarFilterStore, (store) => store.isQMSyncErrorEncounterred());
  // The count begins at 0 and is renewed only with reads of the processed table, and only if its
  // feature is on. Hence the badge shows beside that table alone, and not at 0.
  const { table, repairs, cachedTransactionsCount: count } = model;
  const close = (): void => setOpened(undefined);
  // Uploading all does nothing while the table is loading, and otherwise hands over the rows of
  // the page on show, not those of further pages. The filter's key is a string because
  // model.filter is a new object at each reading. A status going from "" to "3" changes the key
  // and drops what was typed, while a mere reload leaves it alone.
  return (
    <header className="header transactions-header">
      <TitleWithButtons title={titleOf(table)} detailView={false} onActionButtonClick={onActionButtonClick} />
      <div className={model.isTableLoading ? 'buttonset is-loading' : 'buttonset'}>
        <IconButton
          source="#icon-filter"
          label={text('Label_Filter', 'Filter')}
          count={model.filterCount}
          onClick={() => setOpened('filter')}
        />
        {isOnline && (
          <IconButton
            source="#icon-more"
            label={text('Label_More', 'More')}
            onClick={() => setOpened('more')}
          />
        )}
        {isOnline && hasQMSyncError && (
          <span className="sync-error-dot" role="img" aria-label={text('Label_Error', 'Error')} />
        )}
        {table === 'processed' && opened !== 'more' && Boolean(count) && (
          <span className="badge count-badge">
            <span className="audible">{titleOf('cached')}: </span>
            {count}
          </span>
        )}
      </div>
      {opened === 'more' && (
        <MorePopupMenu
          onClose={close}
          isTransactionHistory={table === 'processed'}
          hasErrorBadge={hasQMSyncError}
          cachedTransactionsCount={count}
          onRefresh={() => void model.refresh()}
          onTableSwitch={() => void model.switchTable()}
          onUploadAll={() => void (model.isTableLoading || repairs.upload(model.rows))}
          onResendEventsWithSyncErrors={() => void repairs.resendStoppedQueues()}
        />
      )}
      {/* Its entries start anew from each filter that comes into force. */}
      <ViewTransactionsFilter
        key={JSON.stringify([table, model.filter])}
        model={model}
        isOpen={opened === 'filter'}
        onClose={close}
      />
    </header>
  );
}
