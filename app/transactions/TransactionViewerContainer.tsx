/*
 * Builds the transaction screen around a single model that header, table and dialogs share. A
 * filter set in the header therefore changes the table, and a tap on a row can open a question in
 * the dialogs.
 */
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { useIsWide } from 'tavrin-common/ui/kit/layout/useIsWide';
import { text } from 'tavrin-common/ui/kit/text';
import { TransactionDialogs } from './TransactionDialogs';
import { TransactionModel } from './TransactionModel';
import { TransactionTable } from './TransactionTable';
import { TransactionViewerHeader } from './TransactionViewerHeader';

/** The transaction manager: what is unsent, on its way, done or refused, and what can be done about it. */
export function TransactionViewerContainer({ onActionButtonClick }: { onActionButtonClick: () => void }) {
  const model = useModel(() => new TransactionModel());
  const isWide = useIsWide();
  // On a narrow screen without the feature only the table gives way to a text. The header and the
  // dialogs stay, and the model reads the list all the same.
  const hasRoom = isWide || IsFeatureEnabled('OptimizedViewingOfTransactionManagerInMobile');
  return (
    <>
      <TransactionViewerHeader model={model} onActionButtonClick={onActionButtonClick} />
      <main className="transactions">
        {hasRoom ? (
          <TransactionTable model={model} />
        ) : (
          <p className="transactions-unsupported">
            {text(
              'Label_ResolutionNotSupported',
              'Resolution detected is not optimized or supported for this view.',
            )}
          </p>
        )}
      </main>
      <TransactionDialogs repairs={model.repairs} />
    </>
  );
}
